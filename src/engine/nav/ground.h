// What the walking mesh is built from: solids, loose triangles, and volumes that say who may walk where.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/maths.h"

namespace nav {
/// What a thing is for those who walk. Everything solid counts unless a `NavShape` says otherwise.
enum class Use : uint8_t { solid, ground, nothing, avoid };

/// A unit shape (-1..1) brought to its place. Kept as a volume, so that its inside is never taken for a room.
struct Solid {
    enum class Kind : uint8_t { box, ball, cylinder };
    Kind kind = Kind::box;
    Use use = Use::solid;
    bool top = true;      ///< people may stand on it
    uint8_t gap = 0;      ///< named, so that the fingerprint of a ground reads no byte that nobody wrote
    vec3 rows[3], shift;  ///< from the world into the unit shape
    vec3 low, high;       ///< its bounds in the world

    /// `half` is half the size of a box, the radii of a ball, or radius, half the height, radius of a cylinder.
    static Solid make(Kind kind, const mat4& at, vec3 centre, vec3 half, Use use = Use::solid);
    /// The part of an upright line that lies inside. `flatness` is 1 where the upper end is level, 0 where it is steep.
    bool column(float x, float z, float& from, float& to, float& flatness) const;
    bool operator==(const Solid&) const = default;
};

/// A volume whose ground only planned walks enter, or nobody. Round a seat they lead only to it and away from it. The
/// door of a home is open to everybody, but on no way to somewhere else.
enum class Mark : uint32_t { planned, closed, seat, home };  // as wide as the rest, for the same reason as `gap`
struct Marked {
    vec3 centre, size;
    float yawDegrees;
    Mark as;
};

struct Ground {
    std::vector<Solid> solids;
    std::vector<vec3> points;
    std::vector<int> corners;  ///< three for each triangle
    std::vector<Marked> marks;

    void addBox(vec3 centre, vec3 size, float yawDegrees = 0, Use use = Use::solid);
    void addCapsule(const mat4& at, vec3 centre, float radius, float height, Use use = Use::solid);
    void bounds(vec3& low, vec3& high) const;
};

/// Every solid of the scene that stands for good: colliders of the standard layer without a `Body`.
Ground groundOfScene();

/// The mesh lies in square tiles, each built by itself.
inline constexpr float cellSize = 0.125f, cellHeight = 0.025f;
inline constexpr int tileCells = 256;
inline constexpr float tileSize = cellSize * tileCells;
/// Kinds of ground that polygons have besides the usual one.
inline constexpr uint8_t plannedGround = 2, seatGround = 3, homeGround = 4;
inline constexpr float bodyRadius = 0.25f, bodyHeight = 1.6f, stepHeight = 0.4f;

using Bytes = std::vector<unsigned char>;
/// One tile in the form of the navigation library; empty where nobody can stand. `obstacles` come on top of the ground.
Bytes buildTile(const Ground& ground, vec3 origin, int x, int z, std::span<const Solid> obstacles = {});

/// Builds all tiles, on all processors, and what makes searches quick: the content of a `.nav` file.
Bytes buildMesh(const Ground& ground);
/// A number that changes when the ground or the way it is built does; the file begins with it.
uint64_t fingerprint(const Ground& ground);
/// Walks on this mesh from now on; false when it is damaged.
bool use(const Bytes& mesh);
}  // namespace nav
