/*
 * Keeps a list of corners and the index of the next one; follow moves an object along them, and
 * the trail has ended once the index passes the last.
 */
#include "world/animals/trail.h"

#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"

bool Trail::seek(vec3 from, vec3 to) {
    nav::findPath(from, to, way_);
    // The first corner is the start itself, so it is skipped if there are others.
    next_ = way_.corners.size() > 1 ? 1 : 0;
    return !ended();
}

void Trail::straight(vec3 to) {
    way_.corners.assign(1, to);
    next_ = 0;
}

void Trail::follow(Object& who, float pace, bool swims) {
    if (ended()) return;
    constexpr float turn = 240, slowest = 0.15f;  // turn: degrees a second; slowest: share of the pace while turning
    vec3 at = who.position();
    quat facing = who.rotation();
    const vec3 ahead = way_.corners[next_] - at;
    facing = rotateTowards(facing, swims ? lookRotation(ahead, facing) : lookYaw(ahead, facing), turn * stepTime());
    const vec3 look = facing * vec3(0, 0, 1);
    const float aligned = glm::length(ahead) > 0.01f ? glm::dot(look, normalized(ahead)) : 1;
    // An animal that faces away still moves at 15% of its pace, so it turns in a small curve.
    float metres = pace * stepTime() * std::clamp(aligned, slowest, 1.f);
    // Spends the whole distance across corners: with 0.5 m to go and a corner 0.2 m ahead, 0.3 m
    // remain for the next stretch.
    while (!ended() && metres > 0) {
        const vec3 mark = way_.corners[next_];
        const float left = glm::distance(at, mark);
        at = moveTowards(at, mark, metres);
        if (left > metres) break;
        metres -= left;
        next_++;
    }
    who.setPose(at, facing);
}
