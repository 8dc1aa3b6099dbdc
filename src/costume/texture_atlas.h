// Packs four textures into one.
#pragma once
#include <array>
#include <vector>

#include "engine/render/renderer.h"

/// Packs the textures of a face, of hair, skin and cloth into one, three seconds after the start. From then on all
/// meshes that show them are drawn with the same material.
class atlas final : public Component {
public:
    static constexpr int largest = 2048, gap = 2;  ///< pixels

    int FaceTex = 0, HairTex = 0, SkinTex = 0, ClothTex = 0;  ///< see textures.h
    int AtlasTex = 0;
    MaterialRef AtlasMaterial;
    std::vector<Ref<Renderer>> FaceMeshs, HairMeshs, SkinMeshs, ClothMeshs;
    /// The part of the atlas that each texture has, from 0 to 1: left, bottom, width, height.
    std::array<vec4, 4> Rects{};

    void onStart() override;
    void onDestroy() override;
    void read(const Data& data) override;
    /// Moves the texture coordinates of meshes into a part of the atlas.
    static void ApplyUVAndMaterial(const std::vector<Ref<Renderer>>& meshs, vec4 rect,
                                   const MaterialRef& atlasMaterial);

private:
    Routine<> pack();
    std::array<std::vector<std::string>, 4> wearers_;  ///< names of the objects that show each texture
};

/// Packs rectangles side by side into a square, `gap` apart. Returns the lower left corner of each, in pixels, or
/// nothing when there's no room.
std::vector<glm::ivec2> packed(const std::vector<glm::ivec2>& sizes, int square, int gap);
