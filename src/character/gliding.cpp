// Whoever takes a seat, turns to somebody or steps up to the blackboard is there at once. The body takes its time.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"

void Character::glide() {
    constexpr float seen = 25, anotherPlace = 1.6f, anotherFloor = 0.7f;
    const quat none(1, 0, 0, 0);
    const bool lagged = lag != vec3(0) || lagTurn != none;
    if (!modelObject || (distCamera > seen && !lagged)) return;
    const vec3 at = object().position(), jump = std::exchange(stoodAt, at) - at;
    const quat turn = object().rotation(), swing = glm::inverse(turn) * std::exchange(stoodTurn, turn);
    const bool goesOn = std::exchange(stoodIn, frameNumber()) == frameNumber() - 1;
    const float haste = frameTime * std::max(1.f, Main::speed4);
    if (goesOn && glm::length(jump) > haste * std::max(1.5f, 1.5f * speed)) lag += jump;  // that was no step
    if (goesOn && std::abs(swing.w) < std::cos(glm::radians(500 * haste))) lagTurn = swing * lagTurn;

    const bool steers = no == playerNo && !Main::Auto;
    if (!goesOn || steers || isMobile || object().parent() || flatDistance(lag, vec3(0)) > anotherPlace ||
        std::abs(lag.y) > anotherFloor)
        lag = vec3(0), lagTurn = none;
    lag = moveTowards(lag, vec3(0), haste * std::max(0.8f, 4 * glm::length(lag)));
    lagTurn = rotateTowards(lagTurn, none, 480 * haste);
    if (lagged || lag != vec3(0) || lagTurn != none) modelObject->setLocalPose(object().toLocal(at + lag), lagTurn);
}
