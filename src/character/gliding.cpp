// Whoever takes a seat or steps up to the blackboard is there at once. The body takes its time. (How it comes round
// when somebody turns is the animator's business.)
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"

void Character::glide() {
    constexpr float seen = 25, anotherPlace = 1.6f, anotherFloor = 0.7f;
    const bool lagged = lag != vec3(0);
    if (!modelObject || (distCamera > seen && !lagged)) return;
    const vec3 at = object().position(), jump = std::exchange(stoodAt, at) - at;
    const bool goesOn = std::exchange(stoodIn, frameNumber()) == frameNumber() - 1;
    const float haste = frameTime * std::max(1.f, Main::speed4);
    if (goesOn && glm::length(jump) > haste * std::max(1.5f, 1.5f * speed)) lag += jump;  // that was no step

    const bool steers = no == playerNo && !Main::Auto;
    if (!goesOn || steers || isMobile || object().parent() || flatDistance(lag, vec3(0)) > anotherPlace ||
        std::abs(lag.y) > anotherFloor)
        lag = vec3(0);
    lag = moveTowards(lag, vec3(0), haste * std::max(0.8f, 4 * glm::length(lag)));
    if (lagged || lag != vec3(0)) modelObject->setLocalPosition(object().toLocal(at + lag));
}
