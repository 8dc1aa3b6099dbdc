// What is seen of an object: a mesh, and materials by slot.
#pragma once
#include <array>

#include "engine/render/mesh.h"
#include "engine/scene/object.h"

/// Colours, and what covers them. `materials` hands out shared ones: changing one of them changes everything that uses
/// it. A renderer that is to look different takes its own copy first, by `Renderer::own`.
struct Material {
    static constexpr int colours = 12;
    std::string name;
    std::array<uint32_t, colours> palette{};  ///< 0: the mesh's own colour
    /// Which of the mesh's painted patterns this material replaces by another: a cardigan in place of a blazer.
    std::vector<std::pair<Surface, Surface>> patterns;
    enum class Cover : uint8_t { none, ice, stone, burnt, zombie, wet, glow } cover = Cover::none;
    float snow = 0;           ///< how much of it is covered with snow, 0..1
    int picture = 0;          ///< a texture made at run time (see textures.h), 0 none
    bool seeThrough = false;  ///< only its picture is drawn, as on a window
    bool outline = true;
};
using MaterialRef = std::shared_ptr<Material>;

namespace materials {
/// A stored material (assets/materials/*.json). If there is none, that is reported, and the result is grey.
MaterialRef get(std::string_view name);
bool has(std::string_view name);
void store(MaterialRef material);
/// A copy of a material with one colour replaced. The same arguments give the same copy.
MaterialRef coloured(const MaterialRef& material, int colour, uint32_t rgb);
}  // namespace materials

/// Draws a mesh where its object is. Things that never move are drawn together with their neighbours.
///     "Renderer": {"mesh": "desk"}                      a builder's mesh; its other fields are up to the builder
///     "Renderer": {"shapes": [{"box": [1, 0.7, 0.5], "colour": "wood", "surface": "boards"}]}      see shapes.h
/// and besides: "colours": {"wood": "C99762"} puts other colours in place of the mesh's, "material": "stone" or a list
/// by slot, "farthest": 60, "castsShadow": false, "darkensGround": true, "visible": false.
class Renderer final : public Component {
public:
    MeshRef mesh() const { return mesh_; }
    void setMesh(MeshRef mesh);
    int slots() const { return int(materials_.size()); }
    /// The shared material: for comparing, or for another renderer.
    MaterialRef material(int slot = 0) const;
    void setMaterial(int slot, MaterialRef material);
    /// This renderer's own copy of a material, made when first asked for. Changing it changes no other renderer.
    Material& own(int slot = 0);

    void setVisible(bool on);
    bool visible() const;  ///< false also if its object, or one above it, is hidden
    /// True if any camera drew it in the last frame.
    bool wasDrawn() const { return drawn_; }
    float farthest = 0;  ///< metres beyond which it isn't drawn; 0: this depends on its size
    bool castsShadow = true;
    bool darkensGround = false;  ///< draws a dark spot below it even at rest: a car, whose floor is low over the road

    void onCreate() override;
    void onSwitched(bool runs) override;
    void onHidden(bool hidden) override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    friend struct RenderParts;
    MeshRef mesh_;
    std::vector<MaterialRef> materials_;
    std::vector<bool> owned_;
    bool visible_ = true, drawn_ = false, changed_ = false;
    int worn_ = -1;   ///< its index in `RenderParts::worn`; -1: nobody can wear it
    int thing_ = -1;  ///< its number in things.h; -1: it isn't drawn there
};
