// What names and speech balloons over heads, and lines over the game, keep clear of.
#pragma once
#include <vector>

#include "engine/base/maths.h"

class Camera;
struct Place;

namespace labels {
struct Face {
    vec3 at;
    float radius;  ///< metres
};
/// The faces that matter in this frame: no name and no balloon lies over them.
extern std::vector<Face> faces;
/// Where a camera sees these faces on the screen.
std::vector<Place> facesIn(const Camera& camera);
/// The boards, windows and buttons on the screen.
std::vector<Place> boards();
}  // namespace labels
