// A skirt is one closed cloth round both legs. Its points follow no bones. Each point knows its place round the legs of
// the modelled body, and the shader moves it to where the legs are (`hung` in person_glsl.cpp).
#pragma once
#include "engine/render/figure.h"

/// The data that the shader needs for that, in texels.
struct SkirtNumbers {
    vec4 heights;  ///< of hip, knee and ankle as modelled, and how thick the legs are
    /// Hip, knee and ankle in the world; the first w is half the distance of the legs as modelled.
    std::array<vec4, 3> left;
    std::array<vec4, 3> right;    ///< the same; w isn't used
    std::array<quat, 4> bearing;  ///< of the cloth: at the hips, round both thighs, and round each shin
    vec4 sway;                    ///< how far the hem lags behind; w is the size of the person
};
static_assert(sizeof(SkirtNumbers) == 12 * 16);

class SkirtSwing {
public:
    SkirtNumbers hang(const Figure& figure);

private:
    vec3 hem_{0}, speed_{0};
    double last_ = -1;
};
/// For clothes on a hook.
SkirtNumbers hungUp(const Measures& measures, const mat4& place);
