// Every seat, tool or bed has one owner at a time, and becomes free again however an activity ends.
#include "character/claims.h"

#include <doctest/doctest.h>

#include <memory>

#include "character/poses.h"
#include "character/steps.h"
#include "combat/bodies.h"
#include "npc/activities.h"
#include "npc/every_activity.h"
#include "npc/room.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
/// Takes a library chair and reads without end.
Routine<> read(Character& who) {
    // The seat and the Holding below live in the coroutine's frame. Ending the routine while it is
    // suspended destroys both, which gives the chair back and clears wait without any code for
    // that case.
    Seat seat = takeNearest(who, who.main2->libChairs);
    if (!seat) co_return;
    Holding still(who, &Character::wait);
    co_await seconds(1000);
}
}  // namespace

TEST_CASE_FIXTURE(Room, "a seat has one owner at a time, and is free once they stop or die") {
    // With a single chair left, the second reader finds none and leaves the routine at once.
    landmarks->libChairs.resize(1);
    const Object& seat = *landmarks->libChairs[0];
    Ref<Character> first = add(3, {}, {8, 0, 0}), second = add(4, {}, {1, 0, 0});
    frames(1);
    first->state = second->state = st::idle;
    first->start(read(*first));
    // The checks follow without a frame in between, so they rely on start running a routine up to
    // its first co_await.
    second->start(read(*second));
    CHECK(whoHas(seat) == 3);
    CHECK(first->wait);
    CHECK(!second->wait);

    first->stopAll();
    CHECK(whoHas(seat) == -1);
    CHECK(!first->wait);

    // This time the claim is kept in the person's own seat field and not in a routine, so death
    // has to release it there. It also has to end the carrying, for the carrier and for the person
    // carried.
    first->seat = takeSeat(*first, landmarks->libChairs[0]);
    CHECK(whoHas(seat) == 3);
    first->isDakko = 4;  // carries the second person
    second->isDakkoed = 3;
    second->freeze = true;
    first->isDead = true;
    frames(70);
    CHECK(whoHas(seat) == -1);
    CHECK(first->isDakko == -1);
    CHECK(!second->freeze);
}

TEST_CASE_FIXTURE(Room, "a pose ends with its activity, unless the person has sat down or struck a new pose") {
    Ref<Character> who = add(3, {}, {0, 0, 0});
    frames(1);
    {
        const Posing peace(*who, "Peace");
        CHECK(who->isPoseDanceAnime);
    }
    CHECK_FALSE(who->isPoseDanceAnime);
    {
        // The pointer lets the older pose end while the newer one lasts, which plain scopes can't
        // do. Its end must not switch off the pose that replaced it.
        auto first = std::make_unique<Posing>(*who, "Peace");
        const Posing second(*who, "Pose2");
        first.reset();
        CHECK(who->isPoseDanceAnime);
        takePose(*who, Pose::sit);
        const Posing third(*who, "Peace");
        CHECK_FALSE(who->isPoseDanceAnime);
    }
    // Both poses have been destroyed by now, and neither may make a seated person stand up.
    CHECK(who->isSitdown);
    takePose(*who, Pose::stand);
    // This pose outlives the person: its destructor runs at the end of the test, after the object
    // is gone, and has to cope with that.
    const Posing last(*who, "Peace");
    who->object().destroy();
    frames(1);
}

TEST_CASE_FIXTURE(Room, "a bed is taken while a person lies on it or has claimed it") {
    const vec3 place(3, 0.4f, 0);
    // Two objects at the same place count as one bed, so claiming the first also blocks the
    // second.
    const ObjectRef bed = createObject("bed"), same = createObject("lying place");
    for (const ObjectRef& one : {bed, same}) one->setPosition(place);
    Ref<Character> first = add(3, {}, {8, 0, 0}), second = add(4, {}, {1, 0, 0});
    frames(1);
    // The owner never finds the place taken, the other person exactly when it is claimed or lain
    // on.
    auto isOnlyTheirs = [&](bool theirs) {
        CHECK_FALSE(isTaken(*same, *first));
        CHECK(isTaken(*same, *second) == theirs);
    };
    isOnlyTheirs(false);
    first->seat = takeSeat(*first, bed);
    isOnlyTheirs(true);
    // The new claim is made before the assignment drops the old one. Dropping the old one must not
    // free the bed that the new one holds.
    first->seat = takeSeat(*first, bed);  // taking the same bed again
    isOnlyTheirs(true);
    CHECK_FALSE(second->sitDown(*same));
    CHECK_FALSE(second->isSitdown);
    first->seat.giveBack();
    isOnlyTheirs(false);
    // No claim is made here, so it is the lying body alone that blocks the place.
    lieDownOn(*first, *bed);
    takePose(*first, Pose::sleep);
    isOnlyTheirs(true);
}

TEST_CASE_FIXTURE(Room, "a seat is taken while the player stands on it or a person gets up from it") {
    const ObjectRef seat = landmarks->libChairs[0];
    Ref<Character> player = add(Character::playerNo, {}, seat->position()), other = add(4, {}, {8, 0, 0});
    frames(1);
    CHECK(isTaken(*seat, *other));
    CHECK_FALSE(other->sitDown(*seat));
    player->object().setPosition(seat->position() + vec3(1, 0, 0));
    CHECK(other->sitDown(*seat));
    frames(60);
    other->standUp();
    // The claim is returned right after standUp, which leaves only the movement of getting up to
    // keep the seat taken.
    other->seat.giveBack();
    CHECK(isTaken(*seat, *player));  // taken until the sitter has stood up
    frames(60);
    // Unlike the player at the start, another person who merely stands on the seat doesn't block
    // it; one who is held there by wait does.
    other->object().setPosition(seat->position());
    CHECK_FALSE(isTaken(*seat, *player));
    other->wait = true;
    CHECK(isTaken(*seat, *player));
}

TEST_CASE_FIXTURE(Room, "the player may sit down on a reserved seat while its owner is far away") {
    const ObjectRef seat = landmarks->libChairs[0];
    Ref<Character> player = add(Character::playerNo, {}, seat->position() + vec3(1, 0, 0)),
                   owner = add(4, {}, seat->position() + vec3(2, 0, 0));
    frames(1);
    owner->seat = takeSeat(*owner, seat);
    // At 2 m from the seat the owner keeps the right to it. At 4 m the seat still counts as taken,
    // yet comeFirst may hand it to the player, and the owner's own Seat then turns empty.
    CHECK_FALSE(mayComeFirst(*seat, *player));
    owner->object().setPosition(seat->position() + vec3(4, 0, 0));
    CHECK(isTaken(*seat, *player));
    player->seat = comeFirst(*player, seat);
    CHECK(player->seat);
    CHECK_FALSE(owner->seat);
    CHECK(isTaken(*seat, *owner));
}

TEST_CASE_FIXTURE(Room, "a carried person is put down before the carrier sits or lies down") {
    const ObjectRef place = landmarks->libChairs[0];
    Ref<Character> carrier = add(3, {}, place->position() + vec3(1, 0, 0)), carried = add(4, {}, {8, 0, 0});
    frames(1);
    // The plus turns the lambda into a plain function pointer, so that it has the same type as
    // settle and lieDownOn and the list can be deduced.
    for (auto rest : {settle, +[](Character& who, const Object& seat) { who.sitDown(seat); }, lieDownOn}) {
        // Undoes the rest of the round before, so that each way of resting starts from a standing
        // carrier 1 m beside the place.
        carrier->standUp();
        carrier->object().setPosition(place->position() + vec3(1, 0, 0));
        carry(*carrier, *carried);
        rest(*carrier, *place);
        CHECK(carrier->isDakko == -1);
        CHECK(carried->isDakkoed == -1);
        CHECK(flatDistance(carried->object().position(), place->position()) > 0.5f);
    }
}

TEST_CASE_FIXTURE(Room, "a girl in the girls' baths reports a boy there, even her sweetheart") {
    Ref<Character> girl = add(3, {}, {0, 0, 0}), sweetheart = add(4, boy, {0, 0, 2});
    frames(1);
    girl->lover = sweetheart->no;
    sweetheart->lover = girl->no;
    makeZone("onsen2", "girls");
    girl->inOnsen2 = true;
    girl->state = st::idle;
    girl->getAllDist();
    guardPrivacy(*girl);
    CHECK(girl->state == st::escape);
    // murderNo names the person to be reported, even where nobody was killed.
    CHECK(girl->murderNo == sweetheart->no);
}

TEST_CASE_FIXTURE(Room, "a person held by two others is free once both let go") {
    Ref<Character> held = add(3, {}, {0, 0, 0});
    auto first = std::make_unique<Holding>(*held, &Character::wait);
    auto second = std::make_unique<Holding>(*held, &Character::wait);
    const Holding other(*held, &Character::freeze);
    // The holds end in the order they began, so wait can't simply be cleared by the first to let
    // go. The hold on freeze is separate and stays untouched.
    first.reset();
    CHECK(held->wait);
    second.reset();
    CHECK(!held->wait);
    CHECK(held->freeze);
}

TEST_CASE_FIXTURE(Room, "a landmark keeps its number when another one is missing") {
    REQUIRE(landmarks->wayPoints.size() == 3);
    // The gap stays as an empty entry, because the number in a landmark's name is its index in the
    // list. Closing it would move "2 window" to index 1.
    CHECK(!landmarks->wayPoints[1]);
    CHECK(landmarks->wayPoints[2]->name() == "2 window");
}

TEST_CASE_FIXTURE(Room, "after a conversation people go on with what it interrupted, unless they are called away") {
    Ref<Character> one = add(3, {}, {0, 0, 0}), other = add(4, {}, {1, 0, 0});
    frames(1);
    // Builds a conversation by hand: each person's talkingNo names the other, and the stack holds
    // one entry, the library, as the activity to return to.
    auto talk = [&] {
        for (Ref<Character> who : {one, other}) {
            who->stackPoint = 1;
            who->stateStack[0].state = st::library;
            who->state = st::talking;
            who->isCommunicate = true;
            who->talkingNo = who == one ? 4 : 3;
            who->talkTimer = 20;
        }
    };
    talk();
    // Being called away ends the talk for both, but only the other person returns to the library.
    // The 20 frames below show that the saved activity doesn't come back later and displace the
    // new one.
    one->newGoal0(st::cleanSchool, nullptr);
    CHECK(one->state == st::cleanSchool);
    CHECK(!one->isCommunicate);
    CHECK(!other->isCommunicate);
    CHECK(other->state == st::library);
    frames(20);
    CHECK(one->state == st::cleanSchool);
    CHECK(!one->routine.done());

    talk();
    one->stopTaklingEachOther();
    CHECK(one->state == st::library);
}

TEST_CASE_FIXTURE(Room, "a person sent to an activity that doesn't exist has free time") {
    const EveryActivity restored;
    // The activity keeps its entry but can't begin, whereas talking has no entry at all. Whoever
    // is sent to live must end up with a running routine, not stand idle.
    activity(st::live)->begin = nullptr;
    REQUIRE(!activity(st::talking));
    Ref<Character> who = add(3, {}, {0, 0, 0});
    frames(1);
    who->state = st::live;
    who->shoes = 1;
    who->newGoal();
    frames(20);
    CHECK(who->state == st::freetime);
    CHECK(!who->routine.done());
}
