// Triangles, and the few shapes nearly everything is made of. Detail (bricks, panes, buttons, leaves) is painted by the
// shader from `paint`, so a wall with forty windows is two triangles.
#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/maths.h"

/// What the shader paints on a face: one small program each, see surfaces.cpp. The order is that of drawing.
// clang-format off
enum class Surface : uint8_t {
    // places
    plain, smooth, windows, shopfront, tiles, boards, asphalt, grass, earth, sand, sea, water, snow, roof, stripes, sign,
    lamp, chalk, lockers, drinks, forest, court, glass,
    // people
    skin, face, hair, thin, shoe, blazer, shirt, cardigan, sailor, track, sleeve, skirt, trackLeg, apron, robe, knit,
    // with holes, or blended
    marking, fallen, cards, halo, beam, shadow, count
};
// clang-format on
inline constexpr size_t surfaceCount = size_t(Surface::count);

struct Vertex {
    vec3 position, normal;
    /// Where on its face the point lies: metres from the face's corner, then the size of the face. Some surfaces use it
    /// otherwise, see surfaces.cpp.
    vec4 paint;
    uint8_t red = 255, green = 255,
            blue = 255;  ///< its own colour; a palette colour counts instead when `palette` is set
    Surface surface = Surface::plain;
    uint8_t boneA = 0, boneB = 0, weightOfA = 255;
    uint8_t shade = 0;  ///< 0 open to the light, 255 always in shadow: under the chin, inside a sleeve
    /// 0: its own colour. Otherwise colour `palette - 1` of the material in `slot`, if the material has one.
    uint8_t palette = 0;
    uint8_t slot = 0;  ///< material slot
    uint8_t unused[2] = {};
};

inline uint32_t mixColours(uint32_t a, uint32_t b, float t) {
    uint32_t mixed = 0;
    for (int k = 0; k < 24; k += 8) mixed |= uint32_t(float(a >> k & 255) * (1 - t) + float(b >> k & 255) * t) << k;
    return mixed;
}

struct Paint {
    uint32_t rgb = 0xFFFFFF;
    Surface surface = Surface::plain;
    uint8_t palette = 0, slot = 0;
};

/// The two bones that carry a point.
struct Grip {
    uint8_t a = 0, b = 0;
    float weightOfA = 1;
};

/// A point in these colours, carried by these bones.
Vertex painted(Paint paint, Grip grip);

class Mesh {
public:
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    mat4 at{1};  ///< where the next shapes go
    Grip grip;   ///< which bones the next shapes follow
    /// With fewer triangles, for greater distances; null: this one is always drawn.
    std::shared_ptr<const Mesh> coarser;
    /// For bodies, clothes, hair and hats: the measures of the body on which it was modelled. For others, it is fitted
    /// bone by bone.
    std::shared_ptr<const struct Measures> wornBy;
    /// Names of the palette's colours, so that a renderer can replace them: palette number 1 is the first.
    std::vector<std::string> colours;

    // Filled by `meshes::keep`.
    struct Part {
        Surface surface;
        uint8_t fine;           ///< from 3, seen from everywhere, to 0, wires that are only seen from nearby
        uint32_t first, count;  ///< in `indices`
    };
    static constexpr size_t finenesses = 4;
    std::vector<Part> parts;
    vec3 low{0}, high{0};  ///< corners of a box that holds everything
    vec3 middle{0};
    float radius = 0;  ///< of a ball round `middle` that holds everything
    float width = 0;   ///< the smaller of its two sides on the ground
    /// A large mesh (a school, a long fence) cut into parts the size of a room, so that only those in sight are drawn.
    std::vector<std::shared_ptr<const Mesh>> rooms;

    int triangles() const { return int(indices.size() / 3); }
    void append(const Mesh& other);
    void bounds(vec3& low, vec3& high) const;

    /// Corners anticlockwise from the lower left, as seen from outside.
    void quad(vec3 a, vec3 b, vec3 c, vec3 d, Paint paint);
    /// A rectangle that looks along `normal`.
    void board(vec3 middle, vec3 normal, vec3 up, float width, float height, Paint paint);
    /// `foot` is the middle of the underside. What stands on the ground needs no underside.
    void box(vec3 foot, vec3 size, Paint sides, Paint top, bool underside = true);
    void box(vec3 foot, vec3 size, Paint paint) { box(foot, size, paint, paint); }
    /// Flat ground between two corners.
    void ground(float x0, float z0, float x1, float z1, float y, Paint paint);
    /// A round bar, tapering: trunks, poles, rails. Closed ends where asked for.
    void bar(vec3 a, vec3 b, float radiusA, float radiusB, Paint paint, int sides = 6, bool closed = false);
    /// A round plate facing along `normal`.
    void disc(vec3 middle, vec3 normal, float radius, Paint paint, int sides = 20);
    /// A ball, or an egg.
    void ball(vec3 middle, vec3 radii, Paint paint, int sides = 12);
    /// A body of revolution about y: pairs of height and radius, from below.
    void lathe(vec3 foot, const std::vector<vec2>& profile, Paint paint, int sides = 12);
    /// A square that turns towards the viewer: leaves, halos. `turn` rotates its picture.
    void card(vec3 middle, vec3 normal, float radius, float turn, Paint paint);

    void add(vec3 position, vec3 normal, vec4 face, Paint paint);
    void triangle(uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
};

/// A mesh that was handed to the renderer; kept by name and shared. Its triangles are in the order of their surfaces.
using MeshRef = std::shared_ptr<const Mesh>;

/// Meshes by resource name. Builders are functions for what is clumsy as data:
///     static MeshBuilder desk("desk", [](Mesh& mesh, const Data& data) { ... });
class Data;
namespace meshes {
using Build = void (*)(Mesh& mesh, const Data& data);
void add(std::string_view name, Build build);
bool has(std::string_view name);
/// Built once for each name and set of fields.
MeshRef get(std::string_view name, const Data& data);
MeshRef keep(Mesh mesh);  ///< prepares a mesh for drawing, without a name
}  // namespace meshes

struct MeshBuilder {
    MeshBuilder(std::string_view name, meshes::Build build) { meshes::add(name, build); }
};
