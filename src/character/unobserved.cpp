#include "character/unobserved.h"

#include "character/everybody.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"

namespace {
bool isAfar(const Object& one, const Object& eye) {
    constexpr float far = 25;
    const Ref<Character> player = person(Character::playerNo);
    const vec3 at = one.position();
    return player && glm::distance(at, eye.position()) > far && glm::distance(at, player->object().position()) > far;
}

/// True if a camera could show the object, even if a wall hides it. Whether it was really drawn isn't used: that
/// depends on the graphics card's timing, and the same seed must give the same game.
bool isInView(const Object& one, const Object& eye) {
    constexpr float small = 200, wide = 60;  // metres beyond which a person is a dot; degrees to either side
    constexpr float tall = 2;                // metres: the head may be in the picture when the feet aren't
    const vec3 way = one.position() - eye.position();
    const float length = glm::length(way);
    return length < small && glm::dot(way, eye.forward()) > std::cos(glm::radians(wide)) * length - tall;
}
}  // namespace

bool isUnobserved(const Character& who) {
    if (isPlayer(who) || !who.isNoRagDoll || !who.cameraTransform) return false;
    return isAfar(who.object(), *who.cameraTransform) && !isInSight(who);
}

bool isInSight(const Character& who) {
    return who.skinRender && who.skinRender->visible() && who.cameraTransform &&
           isInView(who.object(), *who.cameraTransform);
}

bool isSeen(const Object& one) {
    const Ref<Camera> eye = Camera::main();
    return !eye || !isAfar(one, eye->object()) || isInView(one, eye->object());
}

void stepAsSeen(const Object& one) {
    constexpr int often = 6;  // frames between two checks
    if (frameNumber() % often == 0) stepOneIn(isSeen(one) ? 1 : 3);
}
