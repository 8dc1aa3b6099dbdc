// Four textures in one.
#pragma once
#include <array>
#include <vector>

#include "engine/render/renderer.h"

/// Packs the textures of a face, of hair, skin and cloth into one after three seconds, and has all that wore them draw
/// with a single material.
class atlas final : public Component {
public:
    static constexpr int largest = 2048, gap = 2;  ///< pixels

    int FaceTex = 0, HairTex = 0, SkinTex = 0, ClothTex = 0;  ///< see textures.h
    int AtlasTex = 0;
    MaterialRef AtlasMaterial;
    std::vector<Ref<Renderer>> FaceMeshs, HairMeshs, SkinMeshs, ClothMeshs;
    std::array<vec4, 4> Rects{};  ///< where each lies in the atlas, as shares of it: left, bottom, width, height

    void onStart() override;
    void onDestroy() override;
    void read(const Data& data) override;
    /// Moves the places of meshes on their texture into a part of the atlas.
    static void ApplyUVAndMaterial(const std::vector<Ref<Renderer>>& meshs, vec4 rect,
                                   const MaterialRef& atlasMaterial);

private:
    Routine<> pack();
    std::array<std::vector<std::string>, 4> wearers_;  ///< as a scene names them
};

/// Where rectangles of these sizes lie side by side in a square, `gap` apart, in pixels from its lower left corner;
/// none when there is no room.
std::vector<glm::ivec2> packed(const std::vector<glm::ivec2>& sizes, int square, int gap);
