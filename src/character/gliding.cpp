// People take a seat or step up to the blackboard in a single frame. This lets the drawn body follow smoothly. (The
// animator turns bodies smoothly.)
#include "character/character.h"
#include "character/everybody.h"
#include "character/unobserved.h"
#include "core/main_manager.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "world/landmarks.h"

namespace {
constexpr float atChair = 0.25f;

ObjectRef chairAt(const Character& who) {
    const vec3 at = who.object().position();
    for (const std::vector<ObjectRef>* chairs : {&Main::studentChair, &who.main2->libChairs, &who.main2->CouncilChairs})
        for (const ObjectRef& chair : *chairs)
            if (chair && glm::distance(chair->position(), at) < 2 * atChair) return chair;
    return nullptr;
}

/// The offset that puts a person beside a chair instead of inside it.
vec3 besideChair(Character& who, bool stays) {
    if (who.isSitdown || who.isSleep || who.isCrouch || who.isJump || !who.isNoRagDoll) return vec3(0);
    if (stays && who.main2 && takesTurn(who, 20)) who.atChair = chairAt(who);
    constexpr float aside = 0.42f;
    auto isAt = [&](const ObjectRef& chair) {
        const vec3 way = chair ? who.object().position() - chair->position() : vec3(9);
        return std::abs(way.y) < 0.5f && flatLength(way) < atChair;
    };
    const ObjectRef& chair = isAt(who.myChair) ? who.myChair : who.atChair;
    if (!isAt(chair)) return vec3(0);
    const Ref<Character> partner = who.isCommunicate ? person(who.lastCommunicateNo) : nullptr;
    const bool isRightTaken =
        partner && glm::dot(partner->object().position() - chair->position(), chair->right()) > 0.1f;
    return chair->right() * (isRightTaken ? -aside : aside);
}
}  // namespace

void Character::glide() {
    constexpr float seen = 25, anotherPlace = 1.6f, anotherFloor = 0.7f;
    const bool lagged = lag != vec3(0);
    if (!modelObject || (distCamera > seen && !lagged)) return;
    const vec3 at = object().position(), jump = std::exchange(stoodAt, at) - at;
    const bool goesOn = std::exchange(stoodIn, frameNumber()) == frameNumber() - 1;
    const float haste = stepTime() * std::max(1.f, Main::speed4);
    const bool steers = isSteered(*this);
    const float longest = steers ? 0.25f : haste * std::max(1.5f, 1.5f * speed);
    if (goesOn && glm::length(jump) > longest) lag += jump;  // too far for one step

    if (!goesOn || isMobile || object().parent() || flatLength(lag) > anotherPlace || std::abs(lag.y) > anotherFloor)
        lag = vec3(0);
    const vec3 wanted = besideChair(*this, jump == vec3(0));
    lag = moveTowards(lag, wanted, haste * std::max(0.8f, 4 * glm::distance(lag, wanted)));
    if (lagged || lag != vec3(0)) modelObject->setLocalPosition(object().toLocal(at + lag));
}
