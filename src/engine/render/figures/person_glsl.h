// Shader texts that draw people. Colours are thought of as they look on the screen; only the light is counted in
// squares.
#pragma once
#include "engine/render/gl.h"

namespace glsl {
/// Numbers of everybody in view, as figures.cpp writes them.
extern const Glsl people;
extern const Glsl peopleVertex;
/// What each painted pattern looks like: `vec3 painted(vec3 c)`.
extern const Glsl faces, cloth;
extern const Glsl peopleFragment;
}  // namespace glsl
