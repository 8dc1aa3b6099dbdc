#include "world/turntable.h"

#include "character/everybody.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "world/rides/rides.h"

namespace {
/// Whoever stands round the player gets a place on it, too.
void takeAlong(const Character& player, const ObjectRef& table) {
    constexpr int places = 8;
    constexpr float rim = 1.5f, room = 0.7f, near = 5;
    int next = 0;
    for (Character& one : everybody()) {
        if (one.no == player.no || !isFree(one) || one.object().parent() || apart(one, player) > near) continue;
        Hit ground;
        while (!ground && next < places) {
            const vec3 at = table->position() + yaw(360.f / places * float(next++)) * vec3(0, 0, rim);
            if (flatDistance(at, player.object().position()) >= room)
                ground = castRay(at + vec3(0, 1, 0), {0, -1, 0}, 2, seesStandard | seesItems);
        }
        if (!ground) return;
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
        takeAlong(player, table);
    } else if (away > rim && carrierOf(player) == table) {
        stepOff(player);
    }
    main.inKrutil = carrierOf(player) == table;
}

void turnWith(const Character& player) {
    constexpr float pace = 70;  // degrees in a second
    const ObjectRef& table = player.main->krutil;
    if (player.main->inKrutil && table) table->setLocalRotation(table->localRotation() * euler(0, 0, pace * frameTime));
}
