// The health check, and what students wear afterwards.
#include <doctest/doctest.h>

#include <algorithm>
#include <set>

#include "character/everybody.h"
#include "core/first_day.h"
#include "engine/base/random.h"
#include "npc/requests.h"

namespace {
struct HealthCheck : FirstDay {
    std::vector<int> expected;  ///< the numbers of the students who are examined
    HealthCheck() {
        main->env1.studentMax = 20;  // a small school: everybody uses the same two scales
        play();
        pass(5);  // the first bell of the day
        for (const Ref<Character>& who : Main::chcc)
            if (who && who->type < crowd) who->object().setPosition(find("/WayPoint/nurse4")->position());
        uint64_t seed = 1;  // one with which girls are examined first: so few students include only a few boys
        for (seedRandom(seed); chance(0.3f); seedRandom(++seed)) {}
        seedRandom(seed);
        main->physicalMeasure();
        for (Character& who : everybody())
            if (isExamined(who)) expected.push_back(who.no);
        REQUIRE(expected.size() > 5);
    }
    static bool isExamined(const Character& who) { return who.type == student && who.state == st::physicalMeasure; }
    bool isOver() const {
        return std::none_of(expected.begin(), expected.end(), [](int no) { return isExamined(*person(no)); });
    }
};
}  // namespace

TEST_CASE("at the health check every student is measured, and is in uniform again afterwards") {
    HealthCheck day;
    const vec3 queue = find("/WayPoint/nurse4")->position();
    auto waits = [&](Character& who) {
        return HealthCheck::isExamined(who) && who.isGoal && who.no != Main::mesure1 && who.no != Main::mesure2 &&
               flatDistance(who.object().position(), queue) < 3;
    };
    Ref<Character> visitor;  // goes to the restroom in between, and so does the nurse
    std::set<int> measured;
    int idle = 0, longest = 0;
    for (int frame = 0; !day.isOver() && frame < 900 * 60; frame++) {
        Engine::frame();
        bool somebodyWaits = false;
        for (Character& who : everybody()) {
            if (!waits(who)) continue;
            somebodyWaits = true;
            if (visitor || Main::mesure1 < 0) continue;
            visitor = who;
            who.urine = person(Main::nurseNo)->urine = 90;
        }
        const bool isOpen = Main::mesure1 == -1 && person(Main::nurseNo)->state == st::physicalMeasure;
        idle = somebodyWaits && isOpen ? idle + 1 : 0;
        longest = std::max(longest, idle);
        if (Main::mesure2 >= 0) measured.insert(Main::mesure2);
    }
    CHECK(day.isOver());
    REQUIRE(visitor);
    CHECK(visitor->urine < 80);
    CHECK(person(Main::nurseNo)->urine < 80);
    CHECK(longest < 30);  // nobody waits while a scale is free
    CHECK(day.main->datetime < 14.5f * 3600);
    for (int no : day.expected) {
        CAPTURE(no);
        CHECK(measured.contains(no));
        CHECK(day.within(60, [&] { return person(no)->isUniform(no); }));  // some go to the restroom first
    }
}

TEST_CASE("the health check ends for everybody when the nurse dies") {
    HealthCheck day;
    day.pass(60);
    REQUIRE(!day.isOver());
    person(Main::nurseNo)->isDead = true;
    CHECK(day.within(360, [&] { return day.isOver(); }));  // they change back first
    CHECK(Main::mesure1 < 0);
    CHECK(Main::mesure2 < 0);
}

TEST_CASE("on autopilot, a player in gym clothes changes into uniform for the lesson") {
    FirstDay day;
    day.play();
    Main::Auto = true;
    Character& player = *person(Character::playerNo);
    player.cosNo = player.sex ? 2 : 5;
    day.pass(5);  // the first bell of the day
    send(player, st::gotoClassRoom);
    day.pass(1);
    CHECK(player.isUniform(player.no));
    Main::Auto = false;
}
