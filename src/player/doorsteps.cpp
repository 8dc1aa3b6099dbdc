#include "player/doorsteps.h"

#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "engine/physics/physics.h"
#include "social/closeness.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"

namespace {
/// The person in the player's arms, under the player, or behind the player on a vehicle.
Ref<Character> boundTo(const Character& player) {
    for (int one : {player.isStraddle, player.isDakko})
        if (const Ref<Character> other = person(one)) return other;
    if (player.isMobile)
        for (Character& one : everybody())
            if (one.ridesWith == player.no) return &one;
    return nullptr;
}

/// Moves the player back outside the door. A vehicle is parked so that it leaves the door free. If the player didn't
/// come in forwards, takes the nearest place outside.
void stepBackOut(Character& player) {
    constexpr float step = 0.25f, doorway = 0.4f, itsLength = 1.5f;
    const vec3 here = player.object().position(), back = -player.object().forward();
    vec3 ground;
    const auto isOutside = [&](vec3 at) {
        return nav::nearest(at, step, ground) && privacyAt(ground, doorway) < Privacy::home;
    };
    bool isFound = false;
    for (float away = step; away < 2 && !isFound; away += step) isFound = isOutside(here + back * away);
    if (!isFound && !tryAround(here, back, {0.5f, 12, 0.5f}, isOutside)) return;
    player.going = vec3(0);
    if (player.isMobile) return void(player.MobileCC->move(ground - here + normalized(ground - here) * itsLength));
    player.object().setPosition(ground);
}

/// The reason why the player may not go on carrying this person, riding on their back or driving with them. Empty if
/// they may.
std::string whyNotOn(const Character& player, const Character& other) {
    if (player.isStraddle == other.no) return whyNot(Closeness::piggyback, player, other);
    if (player.isDakko == other.no) return whyNot(Closeness::carry, player, other);
    return sitsBehindDriver(other) ? whyNot(Closeness::shareSaddle, other, player) : "";
}
}  // namespace

void letGoAtDoor(Character& player) {
    const Ref<Character> other = boundTo(player);
    if (!other || other->isDead) return;
    const bool isAtDoor = std::max(privacyOf(player), privacyOf(*other)) >= Privacy::home;
    const std::string refusal = whyNotOn(player, *other);
    if (!isAtDoor && refusal.empty()) return;
    if (!refusal.empty()) player.showMessage(refusal);
    if (isAtDoor) stepBackOut(player);
    if (player.isMobile)
        getOff(isAtDoor ? player : *other);
    else
        letGo(player);
}
