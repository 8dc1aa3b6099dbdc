/*
 * Works out where the legs are and how the cloth is turned round them, for the shader to hang a
 * skirt by. `hang` reads the bones of a living figure and lets the hem lag behind on a spring,
 * whose state it keeps from call to call. `hungUp` puts the same numbers together for a skirt
 * without a wearer, with straight legs and no lag.
 */
#include "engine/render/figures/skirt.h"

#include <glm/gtx/quaternion.hpp>

#include "engine/scene/scene.h"

namespace {
SkirtNumbers modelled(const Measures& m) {
    SkirtNumbers n{};
    n.heights = {m.hip, m.knee, m.ankle, m.limb};
    n.left[0].w = m.legApart();
    return n;
}
/// Turns `above` by the shortest way, so that the cloth hangs along `down`.
quat hanging(const quat& above, vec3 down) { return glm::rotation(above * vec3(0, -1, 0), down) * above; }
}  // namespace

SkirtNumbers hungUp(const Measures& m, const mat4& place) {
    SkirtNumbers n = modelled(m);
    const float heights[] = {m.hip, m.knee, m.ankle};
    for (size_t i = 0; i < 3; i++) {
        // The w has to be kept: it holds the distance of the legs.
        n.left[i] = vec4(vec3(place * vec4(-m.legApart(), heights[i], 0, 1)), n.left[i].w);
        n.right[i] = place * vec4(m.legApart(), heights[i], 0, 1);
    }
    // A quaternion can't hold a scale, so `place` may only turn and move.
    n.bearing.fill(glm::quat_cast(glm::mat3(place)));
    n.sway.w = 1;
    return n;
}

SkirtNumbers SkirtSwing::hang(const Figure& figure) {
    const Measures& m = figure.measures();
    SkirtNumbers n = modelled(m);
    std::array<vec3, 3> left, right;
    for (size_t i = 0; i < 3; i++) {
        // Counts on knee and ankle following the hip in `Bone`.
        left[i] = figure.bone(Bone(size_t(Bone::leftUpLeg) + i))->position();
        right[i] = figure.bone(Bone(size_t(Bone::rightUpLeg) + i))->position();
    }
    n.bearing[0] = figure.bone(Bone::hips)->rotation();
    vec3 down = normalized(left[1] - left[0]) + normalized(right[1] - right[0]);
    // Legs spread in opposite directions cancel out and give no direction, so the cloth keeps the
    // bearing of the hips.
    n.bearing[1] = glm::length(down) > 0.1f ? hanging(n.bearing[0], normalized(down)) : n.bearing[0];
    n.bearing[2] = hanging(n.bearing[1], normalized(left[2] - left[1]));
    n.bearing[3] = hanging(n.bearing[1], normalized(right[2] - right[1]));
    for (size_t i = 0; i < 3; i++) {
        n.left[i] = vec4(left[i], n.left[i].w);
        n.right[i] = vec4(right[i], 0);
    }

    // The hem follows the legs, a moment later.
    const vec3 wanted = (left[1] + right[1]) * 0.5f;
    const float size = figure.object().size().y;
    const double now = timeNow();
    auto passed = float(now - last_);
    last_ = now;
    // After a pause or a jump, the hem starts at rest in its place, or it would fly across the
    // room. This also limits the loop below to about twelve steps.
    if (passed > 0.2f || passed < 0 || glm::distance(hem_, wanted) > 0.6f * size) {
        hem_ = wanted;
        speed_ = vec3(0);
    }
    // Steps have a fixed length, so the spring behaves alike at any frame rate. A remainder counts
    // as a whole step: 0.02 s takes two.
    for (; passed > 0; passed -= 1.f / 60) {
        speed_ += ((wanted - hem_) * 200.f - speed_ * 8.f) * (1.f / 60);
        hem_ += speed_ * (1.f / 60);
    }
    n.sway = vec4((hem_ - wanted) * 0.6f, size);
    return n;
}
