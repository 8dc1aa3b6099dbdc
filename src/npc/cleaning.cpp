// Cleaning time: every student sweeps around their own desk until the bell.
#include <algorithm>

#include "character/bystanders.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "ui/texts.h"

namespace {
bool isInChair(vec3 place) {
    constexpr float legRoom = 0.55f;
    return std::any_of(Main::studentChair.begin(), Main::studentChair.end(),
                       [&](const ObjectRef& seat) { return seat && glm::distance(seat->position(), place) < legRoom; });
}

/// True if somebody who sweeps blocks the way: there is no room to pass them between desks.
bool isSomebodyOnWay(const Character& who, vec3 place) {
    constexpr float step = 0.4f, body = 0.45f;
    vec3 at = who.object().position();
    for (const vec3 corner : nav::findPath(at, place).corners)
        while (flatDistance(at, corner) > step / 2) {
            at = moveTowards(at, corner, step);
            if (isAnybodyAt(at, body, who)) return true;
        }
    return false;
}

/// A free place to sweep, without a chair, other people or a wall in the way. In a full room less space is enough.
vec3 placeToSweep(Character& who, vec3 around) {
    constexpr float elbowRoom = 1.3f, little = 0.8f;
    constexpr int tries = 12;
    vec3 nearly = who.object().position();
    for (int i = 0; i < tries; i++) {
        const vec3 place = who.getEscapePos(around, 2);
        if (isInChair(place) || isOutside(place, around) || isTakenUp(place, little, who)) continue;
        if (!isTakenUp(place, elbowRoom, who) && !isSomebodyOnWay(who, place)) return place;
        nearly = place;
    }
    return nearly;
}

/// Turns the person to where the floor in front of them is free of desks and people.
void turnToFreeFloor(Character& who) {
    constexpr float brush = 1.2f;
    const vec3 here = who.object().position();
    for (float turn : {0, 35, -35, 70, -70, 105, -105, 140, -140, 180}) {
        const vec3 way = yaw(turn) * who.object().forward();
        const bool inTheWay = isTakenUp(here + way * brush, 0.6f, who) ||
                              lineBlocked(here + vec3(0, 1, 0) + way * 0.3f, here + vec3(0, 0.1f, 0) + way * brush,
                                          seesStandard | seesItems, who.tempItem);
        if (!inTheWay) return who.LookAtNow(here + way);
    }
}
}  // namespace

Routine<> Character::stateCleanSchool() {
    if (type != student) co_return goOnWith(st::freetime);
    showTalkText(words("掃除しよ", "Let's clean"));
    standUp();
    co_await goToMyDesk(*this);
    showTalkText("");

    const vec3 basePos = goal ? goal->position() : object().position();
    takeTool(*this, "deckbrush");
    for (;;) {
        speed = randomFloat(0.3f, 1);
        const bool there = co_await walkNear(placeToSweep(*this, basePos));
        turnToFreeFloor(*this);
        pose("Sanity", true);
        co_await (there ? scaledWait(5, 15) : scaledWait(3, 5));
        pose("Sanity", false);
    }
}
