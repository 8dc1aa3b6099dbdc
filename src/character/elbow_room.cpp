// People who walk leave each other room: whoever is behind slows down, and who meets somebody steps aside.
#include "character/character.h"
#include "core/main_manager.h"

void Character::mindOthers() {
    constexpr float inView = 1.6f, behind = 0.8f, shoulders = 0.5f;
    crowding = 1;
    sidestep = 0;
    const vec3 here = object().position(), ahead = transformForward, right(ahead.z, 0, -ahead.x);
    for (const Ref<Character>& other : Main::chcc) {
        if (!other || other == this || other->isExit || other->isDead || other->no == goalNo) continue;
        const vec3 to = other->object().position() - here;
        if (std::abs(to.x) > inView || std::abs(to.z) > inView || std::abs(to.y) > 1) continue;
        const float front = glm::dot(to, ahead), aside = glm::dot(to, right);
        if (front < -0.1f || std::abs(aside) > shoulders) continue;
        const bool sameWay = !other->isGoal && !other->wait && glm::dot(other->transformForward, ahead) > 0.5f;
        if (sameWay && front > behind) continue;
        if (sameWay && (front > 0.1f || other->no < no)) crowding = 0.6f;
        // Who come straight towards each other both go left.
        sidestep = aside > -0.05f ? -0.5f : 0.5f;
    }
}
