// The health check, with the whole cast.
#include <doctest/doctest.h>

#include <algorithm>

#include "core/first_day.h"

namespace {
struct HealthCheck : FirstDay {
    HealthCheck() {
        play();
        pass(5);  // the first bell of the day
        for (const Ref<Character>& who : Main::chcc)
            if (who && who->type < crowd) who->object().setPosition(find("/WayPoint/nurse4")->position());
        main->physicalMeasure();
    }
    static void pass(int seconds) {
        for (int i = 0; i < seconds * 60; i++) Engine::frame();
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
