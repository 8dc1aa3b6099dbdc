/*
 * Blends and samples body poses, and bends legs to reach given foot positions. Clip::at lets span
 * find the keys around a time and how far to go between them, then blends these; in a loop, flow
 * keys get a curve through four keys instead. Ankles and soles are stored relative to the root and
 * not to the hips, so code that moves a whole pose must move them too, as carry does and lean does
 * not.
 */
#include "engine/animation/clips.h"

namespace {
Bone upLeg(int side) { return side == 0 ? Bone::leftUpLeg : Bone::rightUpLeg; }
float smooth(float t) { return t * t * (3 - 2 * t); }

/// Interpolates from b to c without a corner. a and d are the keys before and after them.
quat flowing(quat a, const quat& b, quat c, quat d, float t) {
    // A quaternion and its negative are the same rotation, but their sums differ. Without the flip
    // a key could pull the curve the long way round.
    for (quat* q : {&a, &c, &d})
        if (glm::dot(*q, b) < 0) *q = -*q;
    // Neighbouring sections work out the same slope at the key they share, which is why no corner
    // shows there.
    quat from = (c - a) * 0.5f, to = (d - b) * 0.5f;
    float t2 = t * t, t3 = t2 * t;
    return glm::normalize(b * (2 * t3 - 3 * t2 + 1) + from * (t3 - 2 * t2 + t) + c * (3 * t2 - 2 * t3) +
                          to * (t3 - t2));
}
vec3 flowing(vec3 a, vec3 b, vec3 c, vec3 d, float t) {
    vec3 from = (c - a) * 0.5f, to = (d - b) * 0.5f;
    float t2 = t * t, t3 = t2 * t;
    return b * (2 * t3 - 3 * t2 + 1) + from * (t3 - 2 * t2 + t) + c * (3 * t2 - 2 * t3) + to * (t3 - t2);
}
}  // namespace

// --- moments

quat between(const quat& a, const quat& b, float t) {
    float other = glm::dot(a, b) < 0 ? -t : t;
    return glm::normalize(a * (1 - t) + b * other);
}

Moment blend(const Moment& a, const Moment& b, float t) {
    Moment m;
    for (size_t i = 0; i < boneCount; i++) m.turn[i] = between(a.turn[i], b.turn[i], t);
    for (size_t i = 0; i < 2; i++) {
        m.ankle[i] = glm::mix(a.ankle[i], b.ankle[i], t);
        m.sole[i] = between(a.sole[i], b.sole[i], t);
    }
    m.shift = glm::mix(a.shift, b.shift, t);
    m.thing = between(a.thing, b.thing, t);
    m.grip = glm::mix(a.grip, b.grip, t);
    m.seated = glm::mix(a.seated, b.seated, t);
    // From standing (seat 0) to a chair of 0.45 m the height is 0.45 at once and only `seated`
    // grows, so no lower chair appears in between.
    m.seat = a.seated > 0 && b.seated > 0 ? glm::mix(a.seat, b.seat, t) : std::max(a.seat, b.seat);
    return m;
}

Moment stepOver(const Moment& from, const Moment& to, float t) {
    Moment m = blend(from, to, smooth(t));
    bool leftFirst = from.ankle[0].y > from.ankle[1].y || (from.ankle[0].y == from.ankle[1].y && from.shift.x > 0);
    for (size_t side : {0, 1}) {
        // The first foot moves while t runs from 0 to 0.65, the second from 0.35 to 1. At t = 0.5
        // they have used 77 % and 23 % of their time.
        float begin = (side == 0) == leftFirst ? 0.f : 0.35f;
        float own = smooth(std::clamp((t - begin) / 0.65f, 0.f, 1.f));
        float far = glm::length(vec2(to.ankle[side].x - from.ankle[side].x, to.ankle[side].z - from.ankle[side].z));
        m.ankle[side] = glm::mix(from.ankle[side], to.ankle[side], own);
        // A foot that goes 0.1 m rises 3.5 cm at the middle of its way; from about 0.23 m on it
        // rises the full 8 cm.
        m.ankle[side].y += std::min(0.08f, far * 0.35f) * 4 * own * (1 - own);
        m.sole[side] = between(from.sole[side], to.sole[side], own);
    }
    return m;
}

quat spineOn(const Moment& below, const Moment& above) {
    const quat hips = glm::conjugate(below[Bone::hips]) * above[Bone::hips];
    // w is the cosine of half the angle, so the hips may differ by about 59 degrees.
    const bool isAlike = std::abs(hips.w) >= 0.87f;  // otherwise one of the two poses lies or bends double
    return isAlike ? hips * above[Bone::spine] : above[Bone::spine];
}

Moment layered(const Moment& below, const Moment& above, float weight) {
    Moment m = below;
    m[Bone::spine] = between(below[Bone::spine], spineOn(below, above), weight);
    // Relies on the order of the bones: this range must hold no leg. Hips, feet and seat stay
    // those of `below`.
    for (size_t i = size_t(Bone::chest); i <= size_t(Bone::rightHand); i++)
        m.turn[i] = between(below.turn[i], above.turn[i], weight);
    m.thing = between(below.thing, above.thing, weight);
    m.grip = glm::mix(below.grip, above.grip, weight);
    return m;
}

void lean(Moment& m, const quat& turn) {
    static const vec3 hips(0, Measures({.height = authoredHeight}).hip, 0);
    // `shift` counts from the resting place of the hips, which must be added for a turn about the
    // root and taken off again.
    m.shift = turn * (m.shift + hips) - hips;
    m[Bone::hips] = turn * m[Bone::hips];
}

void carry(Moment& m, vec3 by, const quat& turn) {
    lean(m, turn);
    m.shift += by;
    for (size_t side : {0, 1}) {
        m.ankle[side] = turn * m.ankle[side] + by;
        m.sole[side] = turn * m.sole[side];
    }
}

Moment mirrored(const Moment& m) {
    auto other = [](const quat& q) { return quat(q.w, q.x, -q.y, -q.z); };
    Moment out = m;
    for (size_t i = 0; i < boneCount; i++) {
        size_t from = i;
        // From leftArm on, groups of three bones alternate between left and right: leftArm + 1 and
        // leftArm + 4 swap their turns. Bones before leftArm are mirrored in place.
        if (i >= size_t(Bone::leftArm)) from = (i - size_t(Bone::leftArm)) / 3 % 2 ? i - 3 : i + 3;
        out.turn[i] = other(m.turn[from]);
    }
    for (size_t side : {0, 1}) {
        out.ankle[side] = m.ankle[1 - side] * vec3(-1, 1, 1);
        out.sole[side] = other(m.sole[1 - side]);
    }
    out.shift.x = -m.shift.x;
    return out;
}

// --- legs

Leg legOf(const Joints& rest, const Moment& m, vec3 shift, int side) {
    size_t up = size_t(upLeg(side));
    Leg leg;
    quat turn = m[Bone::hips];
    leg.hip = rest[0] + shift + turn * (rest[up] - rest[0]);
    turn = turn * m.turn[up];
    leg.knee = leg.hip + turn * (rest[up + 1] - rest[up]);
    turn = turn * m.turn[up + 1];
    leg.ankle = leg.knee + turn * (rest[up + 2] - rest[up + 1]);
    leg.sole = turn * m.turn[up + 2];
    return leg;
}

void placeFoot(const Joints& rest, Moment& m, vec3 shift, int side, vec3 ankle, const quat& sole) {
    size_t up = size_t(upLeg(side));
    const quat& hips = m[Bone::hips];
    vec3 hip = rest[0] + shift + hips * (rest[up] - rest[0]), way = ankle - hip;
    float upper = rest[up].y - rest[up + 1].y, lower = rest[up + 1].y - rest[up + 2].y;
    // Keeps the triangle of hip, knee and ankle possible. With two bones of 0.4 m the distance
    // stays within 0.01 and 0.7996 m, and an ankle out of reach ends short of its goal.
    float far = std::clamp(glm::length(way), std::abs(upper - lower) + 0.01f, (upper + lower) * 0.9995f);
    way = normalized(way);
    vec3 hinge = hips * m.turn[up] * vec3(1, 0, 0);
    hinge = normalized(hinge - way * glm::dot(hinge, way));
    if (hinge == vec3(0)) return;
    auto corner = [](float a, float b, float opposite) {
        return std::acos(std::clamp((a * a + b * b - opposite * opposite) / (2 * a * b), -1.f, 1.f));
    };
    // If both bones and the distance measure 0.4 m, all corners are 60 degrees: the thigh turns 60
    // degrees off the line to the ankle, and the knee bends by 180 - 60 = 120 to lead back to it.
    vec3 down = glm::angleAxis(-corner(upper, far, lower), hinge) * way;
    quat turned = glm::quat_cast(glm::mat3(hinge, -down, glm::cross(hinge, -down)));
    m.turn[up] = glm::conjugate(hips) * turned;
    m.turn[up + 1] = glm::angleAxis(3.1415927f - corner(upper, lower, far), vec3(1, 0, 0));
    m.turn[up + 2] = glm::conjugate(turned * m.turn[up + 1]) * sole;
}

// --- sampling

Clip::Span Clip::span(float time) const {
    time = loop ? time - std::floor(time / length) * length : std::clamp(time, 0.f, length);
    // The keys must be sorted by time, and there must be at least one.
    size_t count = keys_.size(), next = 0;
    while (next < count && keys_[next].at <= time) next++;
    if (next == 0) return {&keys_[0], &keys_[0], 0, 0, 0};
    const Key& from = keys_[next - 1];
    if (next == count && !loop) return {&from, &from, next - 1, 0, 0};
    const Key& to = keys_[next % count];
    float end = next == count ? length : to.at, t = (time - from.at) / std::max(end - from.at, 1e-4f);
    // The key ahead sets the easing. After a quarter of the time, soft has covered 16 % of the
    // change, hit 6 % and settle 44 %.
    switch (to.ease) {
        case Ease::soft:
            return {&from, &to, next - 1, t, smooth(t)};
        case Ease::hit:
            return {&from, &to, next - 1, t, t * t};
        case Ease::settle:
            return {&from, &to, next - 1, t, 1 - (1 - t) * (1 - t)};
        default:
            return {&from, &to, next - 1, t, t};
    }
}

Moment Clip::at(float time, bool travelling) const {
    Span s = span(time);
    Moment m = blend(*s.from, *s.to, s.eased);
    if (s.to->ease == Ease::flow && loop) {
        size_t count = keys_.size();
        // Adding count first keeps the unsigned index from dropping below 0. With four keys, the
        // section from key 0 to key 1 has keys 3 and 2 as neighbours.
        const Key &before = keys_[(s.index + count - 1) % count], &after = keys_[(s.index + 2) % count];
        for (size_t i = 0; i < boneCount; i++)
            m.turn[i] = flowing(before.turn[i], s.from->turn[i], s.to->turn[i], after.turn[i], s.even);
        m.shift = flowing(before.shift, s.from->shift, s.to->shift, after.shift, s.even);
    }
    if (travels && !travelling) {
        vec3 gone = way(time);
        carry(m, {gone.x, 0, gone.z}, yaw(gone.y));
    }
    return m;
}

vec3 Clip::way(float time) const {
    Span s = span(time);
    // Blending here would carry the person back to the start. Movement::travel adds the distance
    // of the cycle when the loop begins again.
    if (s.to->at < s.from->at) return s.from->way;  // a loop on its way back to the first key
    return glm::mix(s.from->way, s.to->way, s.eased);
}
