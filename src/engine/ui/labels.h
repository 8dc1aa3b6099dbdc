// What names and words over heads keep clear of.
#pragma once
#include <vector>

#include "engine/base/maths.h"

namespace labels {
struct Face {
    vec3 at;
    float radius;  ///< metres
};
/// The faces that matter in this frame: no name and no balloon lies over them.
extern std::vector<Face> faces;
}  // namespace labels
