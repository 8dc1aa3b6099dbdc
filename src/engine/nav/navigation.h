// Where people can walk. The mesh is built from the scene files by the build, not at every start.
#pragma once
#include <vector>

#include "engine/scene/object.h"

namespace nav {
/// Kinds of ground. Strolling and fleeing use `open` only; planned walks may also enter the rest.
enum Areas : uint16_t { open = 1, planned = 2, all = 3 };

struct Path {
    /// Where the way turns or its slope changes; between two of them it is straight. The first one is the start; none
    /// when the start is off the mesh.
    std::vector<vec3> corners;
    bool endsShort = false;  ///< the goal can't be reached: this leads to the nearest point
    int ground = 0;          ///< as it was then, see `groundNow`
    float length() const;
};

/// A way between two points. Corners keep off walls by a body's radius.
Path findPath(vec3 from, vec3 to, uint16_t areas = all);
/// Finds a way into a path that is used again, which costs no memory.
void findPath(vec3 from, vec3 to, Path& path, uint16_t areas = all);
/// The nearest point of the mesh within a sphere.
bool nearest(vec3 point, float radius, vec3& found, uint16_t areas = all);
/// A point to stroll to, within reach of a person who stands at `around`.
bool randomPoint(vec3 around, float radius, vec3& found, uint16_t areas = open);
bool canReach(vec3 from, vec3 to, uint16_t areas = all);
/// Straight on the mesh, as far as nothing is in the way.
vec3 walkStraight(vec3 from, vec3 to, uint16_t areas = all);
/// Does a straight walk end there, or so near?
inline bool leadsStraight(vec3 from, vec3 to, float near) { return flatDistance(walkStraight(from, to), to) < near; }
/// Straight on the mesh for whoever makes room: not from open ground into a seat, the water or the street.
vec3 stepAside(vec3 from, vec3 to);

/// A box nobody walks through; lasts until removed, and for so long at most when a time is given. Paths heed it a
/// quarter of a second later: the ground around it is worked out anew beside the game.
int addObstacle(vec3 centre, vec3 size, float yawDegrees, float seconds = 0);
void removeObstacle(int obstacle);
/// Grows whenever obstacles have given people other ground: older paths may lead through one.
int groundNow();
/// Does anything stand near the straight line that wasn't heeded yet when the ground was like that?
bool isObstructed(vec3 from, vec3 to, int since);

/// What the build wrote for a scene, in the folder `nav` beside the program; false when it is missing or damaged.
bool load(const std::string& scene);
void clear();
bool loaded();
void step();  ///< for the frame loop
}  // namespace nav
