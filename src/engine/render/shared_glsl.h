// Shader source that several files use. `common` is put before every shader.
#pragma once
#include "engine/render/gl.h"

namespace glsl {
/// The shared uniform block and noise.
extern const Glsl common;

/// For fragment shaders that want the light of the place:
///     void lightAt(vec3 p, vec3 n, out vec3 around, out vec3 sunshine);
///                                 light from everywhere, and sunlight with its shadow, whichever way `n` looks
///     vec3 inAir(vec3 colour, vec3 p);    adds the fog between the point and the camera
///     vec4 shown(vec3 colour);            the tone curve: what goes into the picture. Its alpha is 0; people write 1
///                                         where they want an outline
/// Colours are linear here: `c * c` of what a palette says.
extern const Glsl light;

/// A vertex shader for a triangle over the whole target; gives `at`, 0 to 1.
extern const Glsl full;
}  // namespace glsl
