// A whole school day that runs without a player. Everybody is where the timetable wants them or has a reason to be
// elsewhere, and nobody is stuck. To see what people did instead: quorvane --new-game --census.
#include <doctest/doctest.h>

#include <map>

#include "core/census.h"
#include "core/first_day.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "items/kinds.h"

namespace {
// Relies on the order of the types: everyone up to and including lecturer belongs to the school,
// so a type inserted before it would count too.
bool isSchoolPerson(const Character& who) { return who.type <= lecturer; }
float fromSeat(const Character& who) {
    ObjectRef seat = who.main->getMyDesk(who.no);
    // Without a desk the distance is 99, beyond the limits of 2 and 6 below, so a student without
    // one never counts as being in a lesson or cleaning.
    return seat ? flatDistance(seat->position(), who.object().position()) : 99;
}

// What the timetable expects some time after each bell.
bool hasArrived(const Character& who) { return !isSchoolPerson(who) || who.type == clerk || who.shoes == 1; }
// People whom the bell doesn't concern pass at once. They count as present, which raises the share
// that the test compares with three quarters.
bool isInLesson(const Character& who) { return (who.type != student && who.type != classTeacher) || fromSeat(who) < 2; }
bool hasEaten(const Character& who) { return !isSchoolPerson(who) || who.hungry < 90; }
// A wider circle than in a lesson, since cleaning means moving about near the desk.
bool isCleaning(const Character& who) { return who.type != student || fromSeat(who) < 6; }
// The counterpart of hasArrived(), which asks for shoes == 1.
bool hasLeftSchool(const Character& who) { return !isSchoolPerson(who) || who.shoes == 0; }
bool isHome(const Character& who) {
    return !isSchoolPerson(who) || who.isExit || who.state == st::home || who.state == st::home2;
}

struct Expectation {
    int day;
    float clock;
    std::string_view what;
    bool (*holds)(const Character&);
};
// The rows must stay in order of time, because until() only runs forward and returns at once for a
// moment that has passed. Lesson and meal are judged at 13:20 and 13:21, as each row asks one
// question.
constexpr Expectation timetable[] = {{0, clockAt(7, 50), "has arrived", hasArrived},
                                     {0, clockAt(8, 20), "is in the first lesson", isInLesson},
                                     {0, clockAt(9, 20), "is in the second lesson", isInLesson},
                                     {0, clockAt(10, 20), "is in the third lesson", isInLesson},
                                     {0, clockAt(11, 20), "is in the fourth lesson", isInLesson},
                                     {0, clockAt(13, 20), "is in the fifth lesson", isInLesson},
                                     {0, clockAt(13, 21), "has eaten", hasEaten},
                                     {0, clockAt(14, 20), "is in the sixth lesson", isInLesson},
                                     {0, clockAt(14, 42), "cleans", isCleaning},
                                     {0, clockAt(18, 55), "has left school", hasLeftSchool},
                                     {0, clockAt(23), "is home", isHome},
                                     {1, clockAt(6, 30), "is still home", isHome},
                                     {1, clockAt(7, 50), "has arrived again", hasArrived}};

// Runs the game and keeps a record of people. until() advances the frames and calls watch() for
// each person about once a minute of game time; watch() updates that person's Stay and passes
// oddities to complain(). The test then uses `stays` to excuse absences and prints `faults` at the
// end.
struct Play : FirstDay {
    struct Stay {
        vec3 at{0};
        int still = 0, held = 0;  ///< in minutes of the game
        // Starts far enough back to excuse nobody: at minute 0 the gap is already 99, more than
        // the 45 that the test allows.
        int otherwise = -99;      ///< minute of the last activity that no bell asks for
    };
    std::map<int, Stay> stays;
    std::map<std::string, std::string> faults;  ///< each complaint once, with its time and place
    int minutes = 0;

    static std::string where(const Character& who) {
        vec3 at = who.object().position();
        char text[80];
        // The clock counts seconds since midnight: 28500 gives 7 hours, and the remaining 3300
        // seconds give 55 minutes, so 07:55.
        std::snprintf(text, sizeof text, "%02d:%02d (%.1f %.1f %.1f)", int(who.main->datetime) / 3600,
                      int(who.main->datetime) % 3600 / 60, double(at.x), double(at.y), double(at.z));
        return text;
    }
    void complain(const Character& who, const std::string& what) {
        // try_emplace() leaves an existing entry alone, so the first time and place are kept. The
        // state is part of the key, so the same complaint in another state is a new entry.
        faults.try_emplace("#" + std::to_string(who.no) + " " + st::name(who.state) + ": " + what, where(who));
    }

    void watch(const Character& who) {
        Stay& stay = stays[who.no];
        // Those who have left or died start afresh, so old counts aren't held against them when
        // they return.
        if (who.isExit || who.isDead) return void(stay = {});
        constexpr int asked[] = {st::freetime,    st::gotoGate,    st::gotoSchool, st::gotoClassRoom, st::finStudy,
                                 st::finStudyAll, st::cleanSchool, st::gotoGate2,  st::afterSchool};
        // A state outside the list, or a taikuNo other than 0, is a reason to be elsewhere. The
        // minute is noted each time, so the excuse outlasts the activity by 45 minutes.
        if (who.taikuNo || std::find(std::begin(asked), std::end(asked), who.state) == std::end(asked))
            stay.otherwise = minutes;

        constexpr int withCounters[] = {st::cafe,   st::StandStore, st::talking,  st::sea,
                                        st::shrine, st::onsen,      st::amusument};
        const bool isServed =
            std::find(std::begin(withCounters), std::end(withCounters), who.state) != std::end(withCounters);
        if (who.ordered.stage != Order::none && !isServed) complain(who, "still has an order");
        if (who.main->barber == who.no && who.state != st::barber) complain(who, "has the hairdresser's chair");
        if (who.main->clothes == who.no && who.state != st::clothes) complain(who, "has the fitting cabin");
        if (isCalled(who.holdItem, {"tray", "tray2"}) && who.state != st::buffets)
            complain(who, "carries a tray about");

        const vec3 at = who.object().position();
        vec3 found;
        // People who are attached to something or riding needn't be near walkable ground.
        const bool isCarried = who.object().parent() || who.isBus || who.isMobile;
        if (!isCarried && !nav::nearest(at, 1.2f, found)) complain(who, "is off the ground");
        // Counts in a row: a single look without freeze or wait starts again from 0, and the
        // complaint comes after more than 90.
        stay.held = who.freeze || who.wait ? stay.held + 1 : 0;
        if (stay.held > 90) complain(who, "is held");
        const bool minds = (who.state == st::library && who.clubNo == librarian) || who.state == st::barber ||
                           who.state == st::clothes || who.state == st::StandStoreClerk ||
                           who.state == st::reimu;  // these work at a counter
        const bool rests = who.isSitdown || who.isSleep || who.isAnime("Sleep") || minds;
        // Compares with the place at the previous look, so moving more than 0.3 since then resets
        // the count, as does resting or working at a counter.
        stay.still = rests || glm::distance(stay.at, at) > 0.3f ? 0 : stay.still + 1;
        stay.at = at;
        if (stay.still > 180) complain(who, "has stood there for three hours");
        const float beside = who.isSitdown && who.myChair ? flatDistance(who.myChair->position(), at) : 0;
        // Up to 0.05 counts as properly seated, and from 0.5 on the person is taken to sit
        // somewhere else. A gap of 0.3 is a complaint.
        if (beside > 0.05f && beside < 0.5f) complain(who, "sits in the air beside its chair");
        // Asking for the higher number reports each pair once and keeps people from being compared
        // with themselves.
        for (const Ref<Character>& other : Main::chcc)
            if (who.isSitdown && other && other->no > who.no && other->isSitdown && !other->isExit &&
                glm::distance(other->object().position(), at) < 0.3f)
                complain(who, "sits on #" + std::to_string(other->no));
    }

    void until(int day, float clock) {
        // Starting from the present moment makes the first look happen right away, not a minute
        // later.
        float next = main->datetime;
        while (main->day < day || (main->day == day && main->datetime < clock)) {
            Engine::frame();
            // The second condition handles midnight. At 86370 the next look is due at 86430; when
            // the clock restarts at 10, the gap is 86420, so the loop looks again and doesn't wait
            // a whole day.
            if (main->datetime < next && next - main->datetime < 120) continue;
            next = main->datetime + 60;
            minutes++;
            for (const Ref<Character>& who : Main::chcc)
                if (who && who->no != main->playerNo) watch(*who);
        }
    }
};
}  // namespace

TEST_CASE("people follow the timetable through a whole school day without the player" * doctest::skip(slow)) {
    Play play;
    play.main->env1.polMax = 4;
    play.play();
    for (const Expectation& bell : timetable) {
        play.until(bell.day, bell.clock);
        int there = 0, people = 0;
        for (const Ref<Character>& who : Main::chcc) {
            if (!who || who->no == play.main->playerNo) continue;
            people++;
            // Brings the record up to date at the bell, so that an activity just begun already
            // counts as a reason. It also adds one to the running counts, though `minutes` stays
            // the same.
            play.watch(*who);
            if (bell.holds(*who)) {
                there++;
            } else if (play.minutes - play.stays[who->no].otherwise > 45) {
                // FAIL_CHECK() notes the failure and goes on, so one run lists everybody who is
                // missing without a reason.
                FAIL_CHECK("nobody knows why #" << who->no << " isn't one who " << std::string(bell.what) << ": "
                                                << std::string(st::name(who->state)) << " " << Play::where(*who));
            }
        }
        const bool isMeeting = play.main->state == st::allSchoolMeetings || play.main->state == st::physicalMeasure;
        // Reasons for absence don't count here: more than three quarters must really be there,
        // except during a meeting or measurement. The division drops the remainder, so 50 people
        // give 37 and at least 38 are needed.
        CHECK_MESSAGE((isMeeting || there > people * 3 / 4),
                      there << " of " << people << " " << std::string(bell.what));
    }
    for (auto& [what, where] : play.faults) FAIL_CHECK(what << " " << where);
    for (const Ref<Body>& thing : everyOf<Body>(true))
        CHECK_MESSAGE(thing->object().position().y > -5, thing->object().path() << " has fallen out of the world");
}

TEST_CASE("the same seed gives the same morning whether or not the game is drawn" * doctest::skip(slow)) {
    // Plays a fresh game up to a time of day and returns a checksum of it, taken while that game
    // still exists.
    auto play = [](float until, Settings::Mode mode = Settings::Mode::headless, int drawnOneIn = 1) {
        FirstDay day("desktop", mode);
        // Set in every run, also to 1, so that no value from an earlier run carries over.
        Engine::drawOneIn(drawnOneIn);
        day.play();
        while (day.main->datetime < until) Engine::frame();
        return Census::checksum();
    };
    // The reference that the next two runs must match: first the same run again, which would
    // reveal chance that doesn't come from the seed, then one with a picture every 200 frames.
    const uint64_t morning = play(clockAt(8, 10));
    CHECK(play(clockAt(8, 10)) == morning);
    CHECK(play(clockAt(8, 10), Settings::Mode::offscreen, 200) == morning);  // people far away are drawn now and then
    // Drawing every frame is compared over a shorter stretch, up to 7:02, with its own headless
    // run.
    CHECK(play(clockAt(7, 2)) == play(clockAt(7, 2), Settings::Mode::offscreen));
}
