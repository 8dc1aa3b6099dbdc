// A skirt is one closed cloth round both legs. Its points have no bones: each knows how it lies round the legs of who
// stands, and the shader takes it to where the legs are (`hung` in person_glsl.cpp).
#pragma once
#include "engine/render/figure.h"

/// What the shader needs for that, in texels.
struct SkirtNumbers {
    vec4 heights;                 ///< of hip, knee and ankle as modelled, and how thick the legs are
    std::array<vec4, 3> left;     ///< hip, knee and ankle in the world; the first one's w is half the distance between
    std::array<vec4, 3> right;    ///< both legs as modelled
    std::array<quat, 4> bearing;  ///< of the cloth at the hips, round both thighs, and round either shin
    vec4 sway;                    ///< how far the hem lags behind; and the size of the person
};
static_assert(sizeof(SkirtNumbers) == 12 * 16);

class SkirtSwing {
public:
    SkirtNumbers hang(const Figure& figure);

private:
    vec3 hem_{0}, speed_{0};
    double last_ = -1;
};
/// Of clothes on a hook.
SkirtNumbers hungUp(const Measures& measures, const mat4& place);
