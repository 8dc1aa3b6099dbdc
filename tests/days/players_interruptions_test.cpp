// Every activity of the player is interrupted by every accident. Two seconds later, and after pressing what the screen
// offers for leaving, the player can walk again, the camera shows them, and nothing is left of the activity. A new
// activity or interruption is a line in its table. A study plays more than one of each: PAIRS=all every pair, PAIRS=bed
// one row or column, PAIRS=each every activity after every other; SEED=2 another day.
#include "doings.h"
#include "pastimes.h"

namespace {
/// A quarter of the activities, so that four processes can share them.
template <size_t part>
using Quarter = std::integral_constant<size_t, part>;
}  // namespace

TEST_CASE_TEMPLATE("the player can walk on after any activity is interrupted" * doctest::skip(slow), Part, Quarter<0>,
                   Quarter<1>, Quarter<2>, Quarter<3>) {
    const std::string pairs = asked("PAIRS");
    Life life;
    seedRandom(unsigned(std::atoi(asked("SEED").c_str())));
    auto check = [&](const std::string& what) {
        const bool stays = !life.place || flatDistance(*life.place, life.player().object().position()) < 3;
        CHECK_MESSAGE(stays, what << ": it was taken back");
        const std::string remains = walkOff(life);
        CHECK_MESSAGE(remains.empty(), what << ": " << remains);
    };
    for (size_t row = Part::value; row < std::size(doings); row += 4) {
        const Doing& doing = doings[row];
        for (size_t column = 0; column < std::size(interruptions); column++) {
            const Interruption& interruption = interruptions[column];
            const bool isPlayed = pairs.empty() ? (row + column) % 5 == 0
                                                : pairs == "all" || pairs == doing.name || pairs == interruption.name;
            if (!isPlayed) continue;
            const std::string what = std::string(doing.name) + " and " + interruption.name;
            INFO(what);
            tidy(life);
            doing.begin(life);
            life.crouched = life.player().isCrouch;
            CHECK_MESSAGE(doing.lasts(life), what << " didn't begin: " << life.player().preAction1);
            interruption.comes(life);
            life.pass(2);
            check(what);
        }
        if (pairs != "each") continue;
        for (const Doing& next : doings) {
            tidy(life);
            doing.begin(life);
            next.begin(life);
            life.crouched = life.player().isCrouch;
            life.pass(2);
            check(std::string(doing.name) + " and " + next.name);
        }
    }
}

TEST_CASE("the player can walk on after the autopilot is switched off during an activity" * doctest::skip(slow)) {
    Life life;
    seedRandom(unsigned(std::atoi(asked("SEED").c_str())));
    auto check = [&](int activity, float time) {
        tidy(life);
        life.main->leapTo(clockAt(15));
        life.main->onButtonClick(int(UiPanel::SetupMenu), 12);
        life.pass(0.2f);
        send(life.player(), activity);
        life.pass(time);
        const std::string what = std::string(st::name(activity)) + " and " + std::to_string(int(time)) + " s later";
        life.main->onButtonClick(int(UiPanel::SetupMenu), 12);
        life.pass(1);
        const std::string remains = walkOff(life);
        CHECK_MESSAGE(remains.empty(), what << ": " << remains);
    };
    if (const std::string pairs = asked("PAIRS"); !pairs.empty()) {
        for (int activity : pastimes)
            for (float time : {5, 20, 60, 120, 200})
                if (pairs == "all" || pairs == st::name(activity)) check(activity, time);
        return;
    }
    check(st::amusument, 60);     // on the Ferris wheel
    check(st::liftStop1, 200);    // on the ski slope
    check(st::toMusicClub, 120);  // with a guitar
    check(st::home, 60);
}
