// The library, where people look for books and read, and the room of the student council.
#include <algorithm>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
Routine<> visitRoom(Character& who, vec3 room, const std::vector<ObjectRef>& chairs);
}  // namespace

Routine<> Character::stateLibrary() {
    if (hasLesson()) co_return goOnWith(st::gotoClassRoom);
    if (type == student && !isUniform(no)) co_await changeIntoUniform(*this);
    showTalkText(words("図書室に行きます", "I'll go to\nthe library."));
    standUp();
    ObjectRef counter = landmark(main2, mark::librarian), tables = landmark(main2, mark::libraryTables);
    if (!counter || !tables) co_return goOnWith(st::freetime);
    if (clubNo == librarian) {  // stays at the counter until the bell
        goalBias = vec3(0);
        while (!co_await walkNear(counter->position())) co_await scaledWait(2, 4);
        object().setPose(counter->position(), counter->rotation());
        showTalkText("");
        while (!hasLesson()) co_await seconds(1);
        co_return goOnWith(st::gotoClassRoom);
    }
    co_await visitRoom(*this, tables->position(), main2->libChairs);
}

Routine<> Character::stateCouncil() {
    showTalkText(words("生徒会室に行きます", "I'll go to\nthe council."));
    standUp();
    ObjectRef room = landmark(main2, mark::councilRoom);
    if (!room) co_return goOnWith(st::freetime);
    co_await visitRoom(*this, room->position(), main2->CouncilChairs);
}

namespace {
/// A free place a few steps away, near the seats but not between them. Without this limit people would soon end up on
/// the stairs.
vec3 placeToStroll(Character& who, vec3 room, const std::vector<ObjectRef>& chairs) {
    constexpr float among = 3, besideChair = 0.85f, apart = 0.9f;
    constexpr int fromHere = 8, all = 24;  // tries from here first, and then round the middle of the room
    for (int tries = 0; tries < all; tries++) {
        const vec3 place = tries < fromHere ? who.getPosInSight(2) : who.getEscapePos(room, 2);
        float nearest = among;
        for (const ObjectRef& chair : chairs)
            if (chair) nearest = std::min(nearest, glm::distance(chair->position(), place));
        const bool isAmong = nearest < among && nearest > besideChair;
        if (isAmong && !isOutside(place, room) && !isTakenUp(place, apart, who)) return place;
    }
    return who.object().position();
}

/// Sits, walks about, and sits again. Readers leave after a while, council members stay until the bell.
Routine<> visitRoom(Character& who, vec3 room, const std::vector<ObjectRef>& chairs) {
    const bool reads = who.state == st::library;
    if (!co_await who.walkNear(room)) co_return who.goOnWith(st::freetime);
    who.goalBias = vec3(0);
    for (;;) {
        while (who.isCommunicate) co_await nextFrame();
        co_await who.stateKaguChair();
        who.showTalkText("");
        if (who.hasLesson()) co_return who.goOnWith(st::gotoClassRoom);
        if (reads && chance(0.05f)) co_return who.goOnWith(st::freetime);
        who.speed = randomFloat(1, 2);
        if (chance(0.2f)) {
            Seat seat = takeNearest(who, chairs);
            if (!seat || !co_await who.walkTo(seat.place)) continue;
            if (!who.sitDown(*seat.place)) continue;
            who.object().setPosition(who.object().position() + who.object().forward() * 0.13f);
            co_await stay(who, 10, 25);
            who.standUp();
        } else {
            if (reads && chance(0.5f)) who.showTalkText(words("なんかいい本\nないかなあ", "Any good book?"));
            co_await who.walkNear(placeToStroll(who, room, chairs));
            who.personalSpace();
            co_await who.scaledWait(1, 10);
        }
    }
}
}  // namespace
