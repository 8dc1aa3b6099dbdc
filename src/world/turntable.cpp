/*
 * Carries the player and people nearby on a turning platform. stepOnTurntable decides who gets on
 * or off and stores the result in inKrutil; turnWith reads that flag to turn the platform, and the
 * people on it turn along.
 */
#include "world/turntable.h"

#include "character/everybody.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "social/company.h"
#include "world/rides/rides.h"

namespace {
bool isTakenOn(const Object& table, vec3 at) {
    constexpr float room = 0.7f;
    for (const Character& one : everybody())
        if (one.object().isBelow(table) && flatDistance(at, one.object().position()) < room) return true;
    return false;
}

/// Puts people near the player on the platform, too. While it turns, only friends who follow get on: they would run in
/// circles after the player.
void takeAlong(const Character& player, const ObjectRef& table, bool turns) {
    constexpr int places = 8;
    constexpr float rim = 1.5f, near = 5;
    int next = 0;
    for (Character& one : everybody()) {
        if (one.no == player.no || one.object().parent() || apart(one, player) > near) continue;
        const bool isFriend = comesAlong(one, player);
        if (isFriend) one.stopTaklingEachOther();
        if (!isFree(one) || (turns && !isFriend)) continue;
        Hit ground;
        // The counter is shared by everybody in this call, so each of the 8 places, 45 degrees
        // apart, is tried at most once. The ray starts 1 above the place and reaches 1 below it.
        while (!ground && next < places) {
            const vec3 at = table->position() + yaw(360.f / places * float(next++)) * vec3(0, 0, rim);
            if (!isTakenOn(*table, at)) ground = castRay(at + vec3(0, 1, 0), {0, -1, 0}, 2, seesStandard | seesItems);
        }
        // All places are used up, so nobody later in the list could get one either.
        if (!ground) return;
        // The seat wants a rotation relative to the platform; this one keeps the person facing the
        // way they faced before.
        const quat facing = glm::inverse(table->rotation()) * one.object().rotation();
        boardSeat(one, table, table->toLocal(ground.point), facing, false);
        rideWith(one, player);
    }
}
}  // namespace

void stepOnTurntable(Character& player) {
    constexpr float rim = 2;
    Main& main = *player.main;
    const ObjectRef& table = main.krutil;
    if (!table) return;
    const float away = glm::distance(player.object().position(), table->position());
    const bool walks = !player.isJump && !isDriving(player) && !player.object().parent();
    if (away < rim && walks) {
        board(player, table);
        takeAlong(player, table, false);
    } else if (carrierOf(player) == table) {
        away > rim ? stepOff(player) : takeAlong(player, table, true);
    }
    // Read from the actual carrier instead of being set in the branches, so it is also right when
    // other code has taken the player off.
    main.inKrutil = carrierOf(player) == table;
}

bool isOnTurntable(const Character& who) {
    const ObjectRef& table = who.main->krutil;
    return table && carrierOf(who) == table;
}

void turnWith(const Character& player) {
    constexpr float pace = 70;  // degrees per second
    const ObjectRef& table = player.main->krutil;
    // A full turn takes 360 / 70, about 5.1 seconds.
    if (player.main->inKrutil && table) table->setLocalRotation(table->localRotation() * euler(0, 0, pace * frameTime));
}
