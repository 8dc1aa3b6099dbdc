// Shader source that draws people. Its colours are as on the screen; only light is linear.
#pragma once
#include "engine/render/gl.h"

namespace glsl {
/// Reads the data of the people in view, which figures.cpp writes.
extern const Glsl people;
extern const Glsl peopleVertex;
/// What each painted pattern looks like: `vec3 painted(vec3 c)`.
extern const Glsl faces, cloth;
extern const Glsl peopleFragment;
}  // namespace glsl
