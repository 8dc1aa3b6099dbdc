// Whoever takes a seat or steps up to the blackboard is there at once. The body takes its time. (How it comes round
// when somebody turns is the animator's business.)
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"

namespace {
/// Whoever stands at the own chair stands beside it, not in it.
vec3 besideChair(const Character& who) {
    if (!who.myChair || who.isSitdown || who.isSleep || who.isCrouch || who.isJump || !who.isNoRagDoll) return vec3(0);
    constexpr float within = 0.25f, aside = 0.42f;
    const vec3 way = who.object().position() - who.myChair->position();
    if (std::abs(way.y) > 0.5f || flatDistance(way, vec3(0)) > within) return vec3(0);
    return who.myChair->right() * aside;
}
}  // namespace

void Character::glide() {
    constexpr float seen = 25, anotherPlace = 1.6f, anotherFloor = 0.7f;
    const bool lagged = lag != vec3(0);
    if (!modelObject || (distCamera > seen && !lagged)) return;
    const vec3 at = object().position(), jump = std::exchange(stoodAt, at) - at;
    const bool goesOn = std::exchange(stoodIn, frameNumber()) == frameNumber() - 1;
    const float haste = frameTime * std::max(1.f, Main::speed4);
    const bool steers = no == playerNo && !Main::Auto;
    const float longest = steers ? 0.25f : haste * std::max(1.5f, 1.5f * speed);
    if (goesOn && glm::length(jump) > longest) lag += jump;  // that was no step

    if (!goesOn || isMobile || object().parent() || flatDistance(lag, vec3(0)) > anotherPlace ||
        std::abs(lag.y) > anotherFloor)
        lag = vec3(0);
    const vec3 wanted = besideChair(*this);
    lag = moveTowards(lag, wanted, haste * std::max(0.8f, 4 * glm::distance(lag, wanted)));
    if (lagged || lag != vec3(0)) modelObject->setLocalPosition(object().toLocal(at + lag));
}
