#include "engine/render/figures/hair_swing.h"

#include "engine/scene/scene.h"

void HairSwing::apply(const Figure& figure, mat4& hair) {
    if (!moves) return;
    constexpr float length = 0.35f;
    const vec3 joint = figure.joints()[size_t(Bone::hairTail)];
    vec3 nape(hair * vec4(joint, 1)), modelled = normalized(vec3(hair * vec4(0, -1, 0, 0)));
    // Loose hair hangs straight down. But it rests on the back of a person who bends back, on a bag they carry, and on
    // what they lie on.
    constexpr float belowNape = 0.15f;  // metres; a bag begins there
    const vec3 back = normalized(vec3(hair * vec4(0, 0, -1, 0)));
    vec3 towards = modelled * 0.45f + vec3(0, -1, 0) + back * (figure.pack / belowNape);
    towards.y *= 1 - glm::smoothstep(0.6f, 0.85f, -back.y);
    const vec3 wanted = nape + normalized(towards) * length;
    const double now = timeNow();
    auto passed = float(now - last_);
    last_ = now;
    if (passed > 0.2f || passed < 0 || glm::distance(tip_, nape) > 2 * length) {  // it wasn't drawn for a while
        tip_ = wanted;
        speed_ = vec3(0);
    }
    for (; passed > 0; passed -= 1.f / 60) {
        speed_ += ((wanted - tip_) * 120.f - speed_ * 9.f) * (1.f / 60);
        tip_ += speed_ * (1.f / 60);
    }
    tip_ = nape + normalized(tip_ - nape) * length;
    vec3 hanging = normalized(tip_ - nape), axis = glm::cross(modelled, hanging);
    float sine = glm::length(axis);
    if (sine < 1e-4f) return;
    float angle = std::min(std::atan2(sine, glm::dot(modelled, hanging)), 0.9f);
    const mat4 one(1);
    hair = glm::translate(one, nape) * glm::rotate(one, angle, axis / sine) * glm::translate(one, -nape) * hair;
}
