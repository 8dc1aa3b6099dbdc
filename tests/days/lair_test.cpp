// The masked killer's cabin: its door, and the victims who are carried there.
#include "days/players_life.h"
#include "world/doors.h"

namespace {
struct Lair : Life {
    const vec3 place = landmark(player().main2, mark::killersLair)->position();
    /// A student that a killer has carried there. The killer leaves at once.
    Character& captive() {
        main->start(main->spawnJason());
        pass(1);
        Character& killer = *Main::chcc.back();
        Character& who = meet();
        killer.object().setPosition(place + vec3(12, 0, 0));
        carry(killer, who);
        send(killer, st::jason);
        killer.emotion = 0;
        REQUIRE(within(60, [&] { return who.isDakkoed < 0; }));
        CHECK(within(6, [&] { return glm::distance(killer.object().position(), place) > 7; }));
        killer.stopAll();
        killer.setEnabled(false);
        return who;
    }
};
}  // namespace

TEST_CASE("a shut cabin door keeps people out, but not the killer who lives there" * doctest::skip(slow)) {
    Lair lair;
    const vec3 outside = lair.place + vec3(9, 0, 0);
    CHECK(nav::canReach(outside, lair.place));
    lair.go(lair.place + vec3(3.6f, 0, 0.6f), 90);
    REQUIRE(lair.player().preAction1.find("ドアを閉める") != std::string::npos);
    lair.press("a");
    lair.pass(1);
    CHECK(!nav::canReach(outside, lair.place));
    lair.go("/WayPoint/way2");
    const Character& who = lair.captive();
    CHECK(glm::distance(who.object().position(), lair.place) < 4);
    CHECK(nav::canReach(outside, lair.place));
}

TEST_CASE("a person carried off by a killer can't be talked to and stays carried when the clock leaps") {
    Lair lair;
    lair.main->start(lair.main->spawnJason());
    lair.pass(1);
    Character &killer = *Main::chcc.back(), &who = lair.meet(), &passerBy = lair.player();
    killer.stopAll();
    carry(killer, who);
    who.mayuFlag = true;
    const auto isHeld = [&] {
        return who.freeze && who.object().parent() &&
               glm::distance(who.object().position(), killer.object().position()) < 2;
    };
    lair.pass(0.5f);
    REQUIRE(isHeld());
    passerBy.object().setPosition(who.object().position());
    CHECK(!Talkable(who, passerBy));
    for (float clock : {clockAt(10, 2), clockAt(15), clockAt(20, 30), clockAt(9)}) {
        CAPTURE(clock);
        lair.main->leapTo(clock);
        lair.pass(1);
        CHECK(isHeld());
    }
}

TEST_CASE("a captive freed from the lair follows the player" * doctest::skip(slow)) {
    Lair lair;
    Character& who = lair.captive();
    CHECK(who.freeze);
    lair.go(who.object().position() + vec3(0.8f, 0, 0), 270);
    lair.press("b");
    CHECK(!who.freeze);
    CHECK(who.state == st::FollowMe);
    lair.go(lair.place + vec3(9, 0, 0));
    CHECK(
        lair.within(30, [&] { return glm::distance(who.object().position(), lair.player().object().position()) < 3; }));
    CHECK(!who.killerFlag);
}
