// What the walking mesh is built from: solids, loose triangles, and volumes that say who may walk where.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/maths.h"

namespace nav {
/// What a solid is to people who walk. Every solid is an obstacle unless a `NavShape` says otherwise.
enum class Use : uint8_t { solid, ground, nothing };

/// A box, ball or cylinder in the world: a unit shape (-1..1) and its transform. It is kept as a volume, so that its
/// inside is never taken for a room.
struct Solid {
    enum class Kind : uint8_t { box, ball, cylinder };
    Kind kind = Kind::box;
    Use use = Use::solid;
    bool top = true;      ///< people may stand on its upper side
    uint8_t gap = 0;      ///< fills what would be padding, because the fingerprint of a ground reads every byte
    vec3 rows[3], shift;  ///< transform from the world into the unit shape
    vec3 low, high;       ///< its bounds in the world

    /// `half` is half the size of a box, the radii of a ball, or radius, half the height, radius of a cylinder.
    static Solid make(Kind kind, const mat4& at, vec3 centre, vec3 half, Use use = Use::solid);
    /// Finds the part of a vertical line that lies inside. `flatness` is 1 if the surface is level at its upper end, 0
    /// if it is steep.
    bool column(float x, float z, float& from, float& to, float& flatness) const;
    bool operator==(const Solid&) const = default;
};

/// Who may enter a marked volume. `planned`: only planned walks. `closed`: nobody. `home`: everybody, but not on the
/// way to somewhere else.
enum class Mark : uint32_t { planned, closed, home };  // as wide as the rest, to leave no padding: see `gap`
struct Marked {
    vec3 centre, size;
    float yawDegrees;
    Mark as;
};

struct Ground {
    std::vector<Solid> solids;
    std::vector<vec3> points;
    std::vector<int> corners;  ///< indices of `points`, three for each triangle
    std::vector<Marked> marks;

    void addBox(vec3 centre, vec3 size, float yawDegrees = 0, Use use = Use::solid);
    void addCapsule(const mat4& at, vec3 centre, float radius, float height, Use use = Use::solid);
    void bounds(vec3& low, vec3& high) const;
};

/// Every solid of the scene that stays in place: colliders of the standard layer without a `Body`, and all that a
/// `NavShape` names.
Ground groundOfScene();

/// The mesh consists of square tiles, each built by itself.
inline constexpr float cellSize = 0.125f, cellHeight = 0.025f;
inline constexpr int tileCells = 256;
inline constexpr float tileSize = cellSize * tileCells;
/// Kinds of ground that polygons have besides the usual one.
inline constexpr uint8_t plannedGround = 2, homeGround = 3;
inline constexpr float bodyRadius = 0.25f, bodyHeight = 1.6f, stepHeight = 0.4f;

using Bytes = std::vector<unsigned char>;
/// Builds one tile in the format of the navigation library. Empty where nobody can stand. `obstacles` are added to the
/// solids of the ground.
Bytes buildTile(const Ground& ground, vec3 origin, int x, int z, std::span<const Solid> obstacles = {});

/// Builds all tiles, on all processor cores, and the signposts that make searches quick: the content of a `.nav` file.
Bytes buildMesh(const Ground& ground);
/// A hash that changes when the ground does, or the way meshes are built. A `.nav` file begins with it.
uint64_t fingerprint(const Ground& ground);
/// Lets people walk on this mesh from now on. False if it is damaged.
bool use(const Bytes& mesh);
}  // namespace nav
