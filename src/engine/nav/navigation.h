// Where people can walk, and their paths. The build makes the mesh from the scene files, so that the game only has to
// load it.
#pragma once
#include <vector>

#include "engine/scene/object.h"

namespace nav {
/// Kinds of ground. Strolling and fleeing use `open` only; planned walks may also enter the rest.
enum Areas : uint16_t { open = 1, planned = 2, all = 3 };

struct Path {
    /// The points where the path turns or changes its slope; it is straight in between. The first is the start. Empty
    /// if the start is off the mesh.
    std::vector<vec3> corners;
    bool endsShort = false;  ///< the goal can't be reached, so the path leads to the nearest point that can
    int ground = 0;          ///< what `groundNow` was when the path was found
    float length() const;
};

/// Finds the path between two points. It keeps a body's radius away from walls.
Path findPath(vec3 from, vec3 to, uint16_t areas = all);
/// Writes the path into an existing one, which saves allocating memory.
void findPath(vec3 from, vec3 to, Path& path, uint16_t areas = all);
/// The nearest point of the mesh within a sphere.
bool nearest(vec3 point, float radius, vec3& found, uint16_t areas = all);
/// A random point to stroll to, which a person who stands at `around` can reach.
bool randomPoint(vec3 around, float radius, vec3& found, uint16_t areas = open);
bool canReach(vec3 from, vec3 to, uint16_t areas = all);
/// How far somebody gets who walks straight from one point towards another.
vec3 walkStraight(vec3 from, vec3 to, uint16_t areas = all);
/// True if a straight walk ends at `to`, or less than `near` metres from it.
inline bool leadsStraight(vec3 from, vec3 to, float near) { return flatDistance(walkStraight(from, to), to) < near; }
/// Like `walkStraight`, for somebody who makes room: they don't step from open ground into the water or the street.
vec3 stepAside(vec3 from, vec3 to);

/// Adds a box through which nobody walks. It lasts until it is removed, or for `seconds` if that is given. Paths avoid
/// it a quarter of a second later, because another thread first builds the ground round it anew.
int addObstacle(vec3 centre, vec3 size, float yawDegrees, float seconds = 0);
void removeObstacle(int obstacle);
/// Grows whenever obstacles have changed the ground. Older paths may lead through an obstacle.
int groundNow();
/// True if an obstacle stands near the straight line that wasn't part of the ground yet when `groundNow` was `since`.
bool isObstructed(vec3 from, vec3 to, int since);

/// Loads the mesh of a scene, which the build wrote into the folder `nav` beside the program. False if it is missing or
/// damaged.
bool load(const std::string& scene);
void clear();
bool loaded();
void step();  ///< for the frame loop
}  // namespace nav
