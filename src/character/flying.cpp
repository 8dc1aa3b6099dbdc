// How people fly the helicopter when the player doesn't.
#include "character/walking.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"

namespace {
/// Height of the highest roof at this place, without the helicopter's own cabin.
float roofAt(const Character& who, vec3 place) {
    constexpr float sky = 40;
    for (const Hit& roof : castRayThrough({place.x, sky, place.z}, {0, -1, 0}, sky, seesStandard))
        if (!roof.object->isBelow(who.object())) return roof.point.y;
    return 0;
}

/// A place in the air in front of the target, who can see it and shoot back. If a house is in the way, right above the
/// target.
vec3 hoverOver(const Character& who, const Character& other) {
    constexpr float above = 6, overRoof = 4, inView = 15, near = 4;
    const vec3 over = other.object().position() + vec3(0, above, 0), ahead = other.object().forward();
    const vec3 before = over + ahead * inView, close = over + ahead * near;
    if (roofAt(who, before) + overRoof <= before.y) return before;
    return {close.x, std::max(close.y, roofAt(who, close) + overRoof), close.z};
}
}  // namespace

void flyOn(Character& who) {
    constexpr float roofs = 18, far = 16, fast = 8;
    Ref<Character> other = followed(who);
    if (other) {
        who.goalPos = hoverOver(who, *other);
        if (ObjectRef carrier = who.object().parent()) who.goalPos = carrier->toLocal(who.goalPos);
    }
    const vec3 at = who.object().localPosition(), way = who.goalPos - at;
    const float distance = glm::length(way);
    const bool travels = flatDistance(at, who.goalPos) > far;
    who.speed = travels ? fast : distance < 2 ? 1 : other ? 1.5f : 3;
    who.isGoal = distance < nearEnough;
    if (who.isGoal) return who.object().setLocalPosition(who.goalPos);
    vec3 next = who.goalPos;
    if (travels) {
        constexpr float wide = 2.5f, ahead = 15;
        const bool rises = at.y < roofs || castSphere(who.object().position(), normalized(flat(way)), wide, ahead,
                                                      seesStandard, false, who.object());
        next = rises ? at + vec3(0, ahead, 0) : vec3(next.x, at.y, next.z);
    }
    const quat turn = who.object().localRotation();
    who.object().setLocalPose(moveTowards(at, next, stepTime() * who.speed * Main::speed2 * Main::speed4),
                              blend(turn, lookYaw(way, turn), stepTime() * Main::speed4));
}
