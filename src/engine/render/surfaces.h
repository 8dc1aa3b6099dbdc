// How each surface is painted. A new one is a name in mesh.h and an entry in surfaces.cpp.
#pragma once
#include "engine/render/gl.h"
#include "engine/render/mesh.h"

struct Look {
    Surface surface;
    float snow;    ///< how much of the snow cover stays on it, 0..1
    bool mirrors;  ///< level ground of this kind shines when it is wet
    Glsl paint;    ///< changes `c`, the colour; see `glsl::canvas` for what it may read
};
/// The looks that belong to places, in the order in which they are drawn.
extern const std::span<const Look> looks;

namespace glsl {
/// Shader source for the surfaces of places: the vertices, the variables and functions that a look may use, and the
/// lighting.
extern const Glsl placeVertex, canvas, lit;
/// The rest of a vertex shader that does nothing but `place`.
extern const Glsl placed;
/// `leafAt`, which tells where a card has a leaf and where a hole.
extern const Glsl holes;
}  // namespace glsl
