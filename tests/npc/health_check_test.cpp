// The health check, with the whole cast.
#include <doctest/doctest.h>

#include <algorithm>

#include "character/everybody.h"
#include "core/first_day.h"
#include "npc/requests.h"

namespace {
struct HealthCheck : FirstDay {
    HealthCheck() {
        play();
        pass(5);  // the first bell of the day
        for (const Ref<Character>& who : Main::chcc)
            if (who && who->type < crowd) who->object().setPosition(find("/WayPoint/nurse4")->position());
        main->physicalMeasure();
    }
    static long examined() {
        return std::count_if(Main::chcc.begin(), Main::chcc.end(), [](const Ref<Character>& who) {
            return who && who->type == student && who->state == st::physicalMeasure;
        });
    }
};
}  // namespace

TEST_CASE("at the health check all are measured in turn, and are in uniform again afterwards") {
    HealthCheck day;
    const long all = day.examined();
    REQUIRE(all > 5);
    int measured = 0, last = -1, waited = 0;
    for (; day.examined() && waited < 900 * 60; waited++) {
        Engine::frame();
        if (Main::mesure2 >= 0 && Main::mesure2 != last) measured++, last = Main::mesure2;
    }
    CHECK(day.examined() == 0);
    CHECK(measured >= all * 9 / 10);
}

TEST_CASE("nobody waits before a free scale, and who had to leave comes back to be measured") {
    HealthCheck day;
    const vec3 queue = find("/WayPoint/nurse4")->position();
    auto waits = [&](Character& who) {
        return who.type == student && who.state == st::physicalMeasure && who.isGoal && who.no != Main::mesure1 &&
               who.no != Main::mesure2 && flatDistance(who.object().position(), queue) < 3;
    };
    Ref<Character> visitor;
    bool wasMeasured = false;
    int idle = 0, longest = 0;
    for (int frame = 0; day.examined() && frame < 900 * 60; frame++) {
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
        wasMeasured = wasMeasured || (visitor && Main::mesure2 == visitor->no);
    }
    REQUIRE(visitor);
    CHECK(visitor->urine < 80);
    CHECK(person(Main::nurseNo)->urine < 80);
    CHECK(wasMeasured);
    CHECK(longest < 30);
    CHECK(day.main->datetime < 14.5f * 3600);
}

TEST_CASE("without the nurse the health check ends for everybody") {
    HealthCheck day;
    day.pass(60);
    REQUIRE(day.examined() > 5);
    person(Main::nurseNo)->isDead = true;
    for (int waited = 0; day.examined() && waited < 360; waited++) day.pass(1);  // they change first
    CHECK(day.examined() == 0);
    CHECK(Main::mesure1 < 0);
    CHECK(Main::mesure2 < 0);
}

TEST_CASE("whom the bell calls before the locker is in uniform at the desk, the autopilot too") {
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
