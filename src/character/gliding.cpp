// People take a seat or step up to the blackboard in a single frame. This lets the drawn body follow smoothly. (The
// animator turns bodies smoothly.)
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"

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
    lag = moveTowards(lag, vec3(0), haste * std::max(0.8f, 4 * glm::length(lag)));
    if (lagged || lag != vec3(0)) modelObject->setLocalPosition(object().toLocal(at + lag));
}
