// What people do next: after lessons, in their free time, and when they are asked to do something.
#include <set>

#include "npc/every_activity.h"
#include "npc/room.h"

namespace {
struct Chooser : Room {
    EveryActivity every;
    /// The activities that people choose after this one, in so many tries: "buffets cafe".
    std::string after(Character& who, int state, int tries = 1) {
        std::set<std::string> chosen;
        for (int i = 0; i < tries; i++) {
            who.state = state;
            who.timer5 = 1e6f;  // prevents the person's own ideas
            who.newGoal();
            frames(10);  // the dispatcher first lets the calling routine go on
            for (int wait = 0; wait < 20 && !who.routine.done(); wait++) frames(1);
            chosen.insert(st::name(who.state));
        }
        std::string names;
        for (const std::string& name : chosen) names += (names.empty() ? "" : " ") + name;
        return names;
    }
};
}  // namespace

TEST_CASE_FIXTURE(Chooser, "after the last lesson club members go to their club, or first to the locker to change") {
    struct {
        const char* what;
        int sex, club, outfit, then;
    } cases[] = {{"a tennis player in gym clothes", 0, tennisClub, 5, st::toTennisClub},
                 {"one in uniform", 0, tennisClub, 1, st::gotoLocker},
                 {"a boy wears another suit", 1, tennisClub, 5, st::gotoLocker},
                 {"cooks change nothing", 1, cookingClub, 0, st::toCookingClub},
                 {"karate", 0, karateClub, 11, st::toKarateClub}};
    main->datetime = 14.8f * 3600;
    for (const auto& c : cases) {
        CAPTURE(c.what);
        Ref<Character> who = add(5, {.sex = c.sex});
        frames(1);
        who->clubNo = c.club;
        who->cosNo = c.outfit;
        CHECK(after(*who, st::finStudyAll) == st::name(c.then));
        who->object().destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Chooser, "where people go in their free time") {
    constexpr float noon = 12 * 3600, evening = 18.5f * 3600;
    const char* outings = "busStop1 liftStop1 onsen shrine";
    struct {
        const char* what;
        int type;
        float now;
        int day;
        bool Character::* place;
        int money;
        std::string then;
    } cases[] = {
        {"an evening", student, evening, 0, nullptr, 0, outings},
        {"a Saturday", lecturer, noon, 5, nullptr, 0, "amusument busStop1 liftStop1 onsen shrine"},
        {"somebody sells lunch on a Saturday, too", clerk, noon, 5, nullptr, 0, "freetime"},
        {"bedtime", student, 21.5f * 3600, 5, nullptr, 0, "afterSchool"},
        {"on the beach", student, noon, 0, &Character::inBeach, 0, "sea"},
        {"at the shrine", classTeacher, noon, 0, &Character::inShrine, 0, "shrine"},
        {"at the shrine by night", badBoy, 21 * 3600, 0, &Character::inShrine, 0, "bad"},
        {"the girl of the shrine works there", reimu, noon, 0, &Character::inShrine, 0, "reimu"},
        {"the clerk of the stands doesn't bathe", standClerk, noon, 0, &Character::inBeach, 0, "StandStoreClerk"},
        {"the hairdresser does at times", hairdresser, noon, 0, &Character::inBeach, 0, "barber sea"},
        {"hungry in the town", badBoy, noon, 0, nullptr, 150, "bad buffets cafe"},
        {"hungry without money", badBoy, noon, 0, nullptr, 149, "bad"}};
    for (const auto& c : cases) {
        CAPTURE(c.what);
        main->datetime = c.now;
        main->day = c.day;
        Ref<Character> who = add(6, {.type = c.type});
        frames(1);
        if (c.place) (*who).*c.place = true;
        who->money = c.money;
        who->hungry = 21;
        CHECK(after(*who, st::freetime, 150) == c.then);
        who->object().destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Chooser, "a person with a clothes shop ticket goes to the clothes shop before anything else") {
    Ref<Character> who = add(6, {});
    frames(1);
    who->inBeach = true;
    who->holdItem = create("ClothTicket");
    CHECK(after(*who, st::freetime) == "clothes");
}

TEST_CASE_FIXTURE(Chooser, "the bell calls idle students and class teachers, but only in the first half of a lesson") {
    struct {
        const char* what;
        int type, state;
        float hour;
        int then, club = noClub, event = st::none;
    } cases[] = {
        {"eight o'clock", student, st::freetime, 8, st::gotoClassRoom},
        {"the class plays tennis", student, st::freetime, 8, st::gotoLocker, tennisClub},
        {"and so does its teacher", classTeacher, st::freetime, 8, st::toTennisClub, tennisClub},
        {"too late", student, st::freetime, 8.5f, st::freetime},
        {"after lunch", classTeacher, st::freetime, 13.2f, st::gotoClassRoom},
        {"lunch", student, st::freetime, 12.1f, st::freetime},
        {"the principal", principal, st::freetime, 9, st::freetime},
        {"somebody reads", student, st::library, 9, st::library},
        {"back to the health check", student, st::freetime, 9, st::physicalMeasure, noClub, st::physicalMeasure},
        {"the assembly is over", student, st::freetime, 9, st::gotoClassRoom, noClub, st::allSchoolMeetings}};
    Ref<Character> measured = add(7, {});
    frames(1);
    measured->state = st::physicalMeasure;
    for (const auto& c : cases) {
        CAPTURE(c.what);
        main->datetime = c.hour * 3600;
        Ref<Character> who = add(6, {.type = c.type});
        frames(1);
        who->state = c.state;
        who->taikuNo = c.club;
        who->event = c.event;
        who->stateCheckUpdate();
        CHECK(who->state == c.then);
        who->object().destroy();
        frames(1);
    }
}
