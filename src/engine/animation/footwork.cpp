#include "engine/animation/footwork.h"

namespace {
constexpr float onTheSpot = 300, otherwise = 420;  ///< degrees a second, at most
constexpr float stepTime = 0.17f;
constexpr float twist = 24;     ///< degrees between foot and hips that call for a step
constexpr float farthest = 62;  ///< no leg turns farther
constexpr float reachAhead = 48;
}  // namespace

void Footwork::advance(float seconds, float turned, bool stands, float haste) {
    landed_ = -1;
    if (turned == 0 && !busy()) return;
    behind_ -= turned;
    if (std::abs(behind_) > 200) behind_ = angleBetween(0.f, behind_);  // the way round that began goes on
    const float most = (stands ? onTheSpot : otherwise) * haste * seconds;
    // Slow turns are followed as they are; what is left of a sudden one runs out softly.
    const float step = std::clamp(std::max(std::abs(turned), 9 * std::abs(behind_) * seconds), 40 * seconds, most);
    const float before = behind_;
    behind_ = moveTowards(behind_, 0, step);
    const float bodyTurned = behind_ - before;
    if (stands) return this->step(seconds, bodyTurned);
    for (Foot& foot : feet_) foot = {.aside = moveTowards(foot.aside, 0, 400 * seconds)};
}

void Footwork::step(float seconds, float bodyTurned) {
    quiet_ = std::abs(bodyTurned) > 10 * seconds ? 0 : quiet_ + seconds;
    for (int side : {0, 1}) {
        Foot& foot = feet_[side];
        foot.aside -= bodyTurned;
        if (foot.left > 0) {
            foot.from -= bodyTurned, foot.to -= bodyTurned;
            foot.left = std::max(foot.left - seconds, 0.f);
            const float t = 1 - foot.left / stepTime;
            foot.aside = glm::mix(foot.from, foot.to, t * t * (3 - 2 * t));
            if (foot.left == 0) landed_ = side;
        }
        foot.aside = std::clamp(foot.aside, -farthest, farthest);
    }
    if (feet_[0].left > 0 || feet_[1].left > 0) return;
    const int next = std::abs(feet_[0].aside) >= std::abs(feet_[1].aside) ? 0 : 1;
    Foot& foot = feet_[next];
    const float wants = quiet_ > 0.15f ? 3 : twist;
    if (std::abs(foot.aside) < wants) {
        if (quiet_ > 0.15f) feet_[0].aside = feet_[1].aside = 0;
        return;
    }
    foot.from = foot.aside;
    foot.to = std::clamp(-behind_, -reachAhead, reachAhead);
    foot.left = stepTime;
}

void Footwork::place(Moment& m, bool animal) const {
    if (behind_ != 0) carry(m, vec3(0), yaw(behind_));
    if (animal) return;
    for (int side : {0, 1}) {
        const Foot& foot = feet_[side];
        if (!foot.isAside()) continue;
        const quat turn = yaw(foot.aside);
        m.ankle[size_t(side)] = turn * m.ankle[size_t(side)];
        m.sole[size_t(side)] = turn * m.sole[size_t(side)];
        quat& thigh = m[side ? Bone::rightUpLeg : Bone::leftUpLeg];
        thigh = yaw(foot.aside * 0.6f) * thigh;  // the knee points between hips and foot
        const float t = foot.left / stepTime;
        m.ankle[size_t(side)].y += 0.045f * 4 * t * (1 - t);
    }
}
