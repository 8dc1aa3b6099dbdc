/*
 * Plays the first day of the game and checks the Ferris wheel, the ropeway, fireworks, the arrival
 * of masked killers and the wall round the school. The tests that need people call play() before
 * they fetch anybody with person() or pupil(). For the Ferris wheel they put a person at the
 * boarding place with the right state and the wait flag, set the angle of the axis, and call
 * rideFerrisWheel(), which settles both boarding and leaving in that one call. Fireworks, killers
 * and the wall run as activities started on Main, so some of their results are checked at once and
 * others only after a number of frames.
 */
#include <doctest/doctest.h>

#include "core/first_day.h"
#include "engine/base/one_of.h"
#include "npc/requests.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

TEST_CASE("the lowest gondola takes at most six of the people who wait") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    auto wait = [&](int slot) {
        person(slot)->state = st::amusument;
        person(slot)->wait = true;
        person(slot)->object().setPosition(main.main2->wayPoints[60]->position());
    };
    // Slots 10, 11 and 12 board in the loop, of whom 10 and 12 share gondola 6. The last angle
    // stays at 350, so the five people in slots 13 to 17 find the same gondola with four places
    // left, and one of them has to stay behind.
    int slot = 10;
    // 350 degrees gives the same gondola as 0, so it is already the lowest shortly before the turn
    // is complete.
    for (auto [angle, gondola] : {std::pair(0.f, 6), {180.f, 0}, {350.f, 6}}) {
        main.kanranAxisAngle = angle;
        wait(slot);
        main.rideFerrisWheel();
        CHECK_MESSAGE(person(slot)->rideLiftNo == gondola, angle);
        CHECK(person(slot)->object().parent() == main.kanranGondra[size_t(gondola)]);
        slot++;
    }
    for (; slot < 18; slot++) wait(slot);
    main.rideFerrisWheel();
    CHECK(main.kanranGondraRideCount[6] == 6);
    // Compares the wheel's own counter with the riders themselves, as the two are stored
    // separately.
    CHECK(std::count_if(Main::chcc.begin(), Main::chcc.end(), [](auto& who) { return who->rideLiftNo == 6; }) == 6);
}

TEST_CASE("riders get off the Ferris wheel at the exit after one turn") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    Ref<Character> rider = person(10);
    rider->state = st::amusument;
    rider->wait = true;
    rider->object().setPosition(landmark(main.main2, mark::wheelBoarding)->position());
    main.kanranAxisAngle = 0;
    main.rideFerrisWheel();
    REQUIRE(rider->rideLiftNo == 6);
    // Almost round, but not yet at the ground, so the rider has to stay aboard.
    main.kanranAxisAngle = 330;
    main.rideFerrisWheel();
    CHECK(rider->rideLiftNo == 6);
    main.kanranAxisAngle = 343;  // the next gondola to reach the ground
    main.rideFerrisWheel();
    CHECK(rider->rideLiftNo == -1);
    // Leaving has to give the place back, or the gondola would fill up for good.
    CHECK(main.kanranGondraRideCount[6] == 0);
    CHECK(glm::distance(rider->object().position(), landmark(main.main2, mark::wheelExit)->position()) < 3);
}

TEST_CASE("people who walk past or have a lesson soon don't board the Ferris wheel") {
    struct Case {
        const char* who;
        int day;
        float clock, speed;
        bool stands, rides;
    };
    FirstDay day;
    day.play();
    Main& main = *day.main;
    Character& pupil = FirstDay::pupil();
    // At normal speed a pupil boards twenty minutes before the lesson at eight, but not ten
    // minutes before. At speed 7 even an hour is too short, because the school clock runs on much
    // further during one ride.
    for (const Case& one : {Case{"waits", 5, clockAt(12), 1, true, true},
                            {"has just got off, and walks by", 5, clockAt(12), 1, false, false},
                            {"has a lesson", 0, clockAt(8, 10), 1, true, false},
                            {"has one soon", 0, clockAt(7, 50), 1, true, false},
                            {"has time until then", 0, clockAt(7, 40), 1, true, true},
                            {"has none in haste", 0, clockAt(7), 7, true, false}}) {
        CAPTURE(one.who);
        main.day = one.day, main.datetime = one.clock, Main::speed4 = one.speed;
        pupil.stopAll();
        pupil.state = st::amusument;
        pupil.wait = one.stands;
        pupil.object().setPosition(landmark(main.main2, mark::wheelBoarding)->position());
        main.rideFerrisWheel();
        CHECK((pupil.rideLiftNo >= 0) == one.rides);
        // Makes the pupil free to board again in the next case.
        getOff(pupil);
    }
    // This is static and outlives the day, so later tests would run at the wrong speed.
    Main::speed4 = 1;
}

TEST_CASE("the bell calls pupils from the amusement park and the ropeway to their lesson") {
    FirstDay day;
    day.play();
    day.main->leapTo(clockAt(7, 55));
    day.pass(1);
    const std::pair<size_t, int> outings[] = {{mark::amusementPark, st::amusument},
                                              {mark::ropewayQueue, st::liftStop1}};
    // The counter gives each outing its own pupil, 0 and 1, whom the loop below finds again by the
    // same numbers.
    for (int which = 0; const auto& [place, activity] : outings) {
        Character& pupil = FirstDay::pupil(which++);
        // The pupil is brought there before the activity is sent, so that it starts at the right
        // place.
        day.main->warp(pupil, landmark(day.main->main2, place)->position());
        send(pupil, activity);
    }
    for (int which : {0, 1})
        CHECK(day.within(120,
                         [&] { return isOneOf(FirstDay::pupil(which).state, {st::gotoClassRoom, st::gotoLocker}); }));
}

TEST_CASE("onlookers watch the fireworks, and then go on") {
    FirstDay day;
    day.play();
    vec3 at = person(30)->object().position() + vec3(3, 0, 0);
    // The player stands right at the fireworks, closer than the onlooker, and still must not be
    // made to wait.
    person(2)->object().setPosition(at);
    day.main->start(day.main->doFireWorks(1, at));
    CHECK(person(30)->wait);
    CHECK(person(30)->lookPoint);
    CHECK(!person(2)->wait);
    person(30)->object().setPosition(at + vec3(40, 0, 0));  // far away from the player; released all the same
    for (int i = 0; i < 60 * 12; i++) Engine::frame();
    CHECK(!person(30)->wait);
    CHECK(!person(30)->lookPoint);
}

TEST_CASE("at most five masked killers come, each with a different hairstyle") {
    FirstDay day;
    day.play();
    size_t before = Main::chcc.size();
    // Two attempts more than the limit; they have to end without adding anybody.
    for (int i = 0; i < 7; i++) day.main->start(day.main->spawnJason());
    CHECK(Main::chcc.size() == before + 5);
    for (int i = 0; i < 20; i++) Engine::frame();
    for (int i = 0; i < 5; i++) CHECK(person(int(before) + i)->hairNo == i);
}

TEST_CASE("the stone wall stands in straight rows round the school") {
    FirstDay day;
    day.main->start(day.main->MakeFence());
    // The wall is built over many frames, so the pieces are counted only after these.
    for (int i = 0; i < 200; i++) Engine::frame();
    const ObjectRef fence = find("/SCHOOL_ALL/Fence2");
    CHECK(fence->childCount() == 51 + 31 + 31 + 32 + 29);
    for (Object& piece : fence->children()) {
        const vec3 at = piece.localPosition();
        // Pieces without a turn belong to the rows along z and share one of two x values; the
        // others run along x and are checked by z.
        const bool northSouth = piece.localRotation() == yaw(0);
        CHECK((northSouth ? at.x == 50 || at.x == -44 : at.z < -153 || at.z == 33));
    }
}

TEST_CASE("a person who flees doesn't stop to watch fireworks") {
    FirstDay day;
    day.play();
    Character &runs = *person(30), &looks = *person(31);
    const vec3 at = runs.object().position() + vec3(3, 0, 0);
    looks.object().setPosition(at);
    // Set before the fireworks start, as onlookers are chosen at that moment.
    runs.state = st::escape2;
    day.main->start(day.main->doFireWorks(1, at));
    CHECK(!runs.wait);
    REQUIRE(looks.wait);
    // A new activity during the show has to release the onlooker promptly, long before the
    // fireworks end.
    looks.state = st::gotoCapture;
    day.pass(0.1f);
    CHECK(!looks.wait);
}
