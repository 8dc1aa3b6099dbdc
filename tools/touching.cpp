/*
 * Reduces two people to a few spheres and capsules in world space and reports the single worst
 * contact between them. overlapOf first drops pairs that can't touch, then has partsOf measure
 * each figure once. compare tests the head and hands of one person against the body of the other,
 * so it runs once in each direction, while contacts that are the same from both sides are tested
 * once afterwards. Every test yields a depth in the same unit, and only a deeper one replaces the
 * worst so far.
 */
#include "touching.h"

#include <algorithm>

#include "combat/beside.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"

namespace {
/// A sphere or a capsule.
struct Part {
    // The ends of the centre line; in a sphere they are equal.
    vec3 a, b;
    float radius;
};

// One person's body in world space. Bone offsets pass through toWorld, but radii and lengths must
// be multiplied by the figure's height.
struct Parts {
    Part head, breast, hips, trunk, hands[2];
    float upright;  ///< 1 standing, 0 lying
    float legs;     ///< length
    bool stands;    ///< on straight legs
};

Parts partsOf(const Figure& figure) {
    const float size = figure.object().size().y;
    const Measures& body = figure.measures();
    auto at = [&](Bone bone, vec3 from = vec3(0)) { return figure.bone(bone)->toWorld(from); };
    auto hand = [&](Bone wrist, float side) {
        return Part{at(wrist), at(wrist, body.armDirection(side) * 0.1f), 0.02f * size};
    };
    const vec3 head = at(Bone::head, {0, body.head * 0.42f, 0}), hips = at(Bone::hips), neck = at(Bone::neck);
    const float front = body.depth * 0.6f;
    constexpr float straight = 0.85f;  // share of their length
    return {.head = {head, head, body.head * 0.4f * size},
            .breast = {at(Bone::chest, {-0.05f, 0.08f, front}), at(Bone::chest, {0.05f, 0.08f, front}), 0.05f * size},
            .hips = {at(Bone::leftUpLeg), at(Bone::rightUpLeg), 0.1f * size},
            .trunk = {hips, neck, 0.08f * size},
            .hands = {hand(Bone::leftHand, -1), hand(Bone::rightHand, 1)},
            .upright = normalized(neck - hips).y,
            .legs = body.hip * size,
            .stands = hips.y - figure.object().position().y > straight * body.hip * size};
}

/// Depth by which two parts overlap.
float meet(const Part& one, const Part& other) {
    float nearest = 1e9f;
    constexpr int steps = 6;  // steps along each part; both are short
    for (int i = 0; i <= steps; i++) {
        const vec3 from = glm::mix(one.a, one.b, float(i) / steps), way = other.b - other.a;
        // The nearest point on the other's centre line, kept between its ends. For a sphere the
        // line has no length; the lower bound then avoids 0 / 0 and t is 0.
        const float t = std::clamp(glm::dot(from - other.a, way) / std::max(glm::dot(way, way), 1e-6f), 0.f, 1.f);
        nearest = std::min(nearest, glm::distance(from, other.a + way * t));
    }
    // Two spheres of radius 0.1 with centres 0.15 apart give 0.05; at 0.3 apart they give -0.1, a
    // gap.
    return one.radius + other.radius - nearest;
}

/// How far a head is under a standing person's hips; -1 if it isn't.
float isUnder(const Parts& head, const Parts& hips) {
    constexpr float lies = 0.5f;
    const vec3 middle = (hips.hips.a + hips.hips.b) / 2.f;
    const float below = middle.y - head.head.a.y;
    // The range of heights is checked here, so the depth below is measured on the ground plan
    // alone. An `upright` of 0.5 is a trunk tilted by 60 degrees.
    if (head.upright > lies || hips.upright < lies || below < 0 || below > hips.legs) return -1;
    return head.head.radius + hips.hips.radius - flatDistance(middle, head.head.a);
}

/// How much too close a lowered head is to a standing person's hips. People who stand upright some steps below are just
/// the next in a queue.
float isLowBefore(const Parts& head, const Parts& hips) {
    const bool isBelow = head.stands && head.upright > 0.9f && head.legs > 0.75f * hips.legs;
    // Distances are meant for legs of 0.8 and scale with them. At a distance of 0.5 a lowered head
    // is 0.1 too close, while someone upright on lower steps is still 0.1 clear.
    const float apart = isBelow ? 0.4f : 0.6f;
    constexpr float above = 0.12f;
    const vec3 middle = (hips.hips.a + hips.hips.b) / 2.f;
    const float high = head.head.a.y - middle.y;
    if (!hips.stands || high > above * hips.legs / 0.8f || high < -hips.legs) return -1;
    return apart * hips.legs / 0.8f - flatDistance(middle, head.head.a);
}

void compare(Character& one, const Parts& his, Character& other, const Parts& theirs, Overlap& worst) {
    auto note = [&](const char* what, float deep) {
        if (deep > worst.deep) worst = {what, deep, one, other};
    };
    // The tests that don't apply return -1, which never exceeds the initial depth.
    note("head at hips", meet(his.head, theirs.hips));
    note("head at breast", meet(his.head, theirs.breast));
    note("head under hips", isUnder(his, theirs));
    const bool carries = isCarried(other, one) || isCarried(one, other);
    if (!carries) note("low head before hips", isLowBefore(his, theirs));
    // Leaves out only the hands of `one`; the head tests above still count.
    if (isCarried(other, one) && isHeldUp(other, one)) return;  // held by fingers as large as the trunk
    for (const Part& hand : his.hands) {
        // A hand within 0.07 of its owner's hips may brush a neighbour's hips, but is still tested
        // against the breast.
        const bool hangs = meet(hand, his.hips) > -0.07f;  // the hand hangs at its owner's side
        if (!hangs) note("hand at hips", meet(hand, theirs.hips));
        note("hand at breast", meet(hand, theirs.breast));
    }
}
}  // namespace

Overlap overlapOf(Character& one, Character& other) {
    Overlap worst;
    auto figureOf = [](const Character& who) { return who.modelObject ? who.modelObject->get<Figure>() : nullptr; };
    const Ref<Figure> first = figureOf(one), second = figureOf(other);
    if (!first || !second || &one == &other) return worst;
    constexpr float reach = 2;
    const float size = std::max(first->object().size().y, second->object().size().y);
    // Hips further apart than twice the taller person's height, such as 3.6 for 1.8, rule out
    // contact before the other bones are read.
    if (glm::distance(first->bone(Bone::hips)->position(), second->bone(Bone::hips)->position()) > reach * size)
        return worst;
    const Parts his = partsOf(*first), theirs = partsOf(*second);
    compare(one, his, other, theirs, worst);
    compare(other, theirs, one, his, worst);
    auto note = [&](const char* what, float deep) {
        if (deep > worst.deep) worst = {what, deep, one, other};
    };
    note("hips on hips", meet(his.hips, theirs.hips));
    constexpr float lies = 0.5f;
    // Trunks count only if at least one person is lying, since people who hug upright also press
    // them together.
    if (std::min(his.upright, theirs.upright) < lies) note("lies on", meet(his.trunk, theirs.trunk));
    return worst;
}
