// Ceremonies and shows in the gym, also when somebody important is missing.
#include <doctest/doctest.h>

#include <map>

#include "character/everybody.h"
#include "core/first_day.h"
#include "npc/requests.h"
#include "ui/buttons.h"
#include "world/landmarks.h"

namespace {
struct InGym : FirstDay {
    InGym() {
        play();
        pass(5);  // the first bell of the day
    }
    void gather() {
        const vec3 door = landmark(find("/Main2")->get<Main2>(), mark::gym)->position() + vec3(-12, 0, 4);
        for (Character& who : everybody())
            if (who.type < crowd) who.object().setPosition(door), who.urine = 0;
    }
    static long busy(int event) {
        long count = 0;
        for (Character& who : everybody()) count += who.state == event && !who.sleep;
        return count;
    }
    static Character& one(int type) {
        for (Character& who : everybody())
            if (who.type == type) return who;
        throw std::runtime_error("nobody");
    }
};

void callAway(Character& who) { send(who, st::Call, who.object().position() + vec3(3, 0, 0)); }
void putToSleep(Character& who) {
    who.sleep = true;
    who.sleepTimer = 300;
    who.stopAll();
}
void kill(Character& who) { who.kill(who.object().forward(), 0); }
}  // namespace

TEST_CASE("an assembly ends for everybody when the principal is called away, falls asleep or dies") {
    InGym day;
    Character& principal = InGym::one(CharaType::principal);
    for (auto disturb : {callAway, putToSleep, kill}) {
        principal.sleep = false;
        send(principal, st::freetime);
        day.main->state = st::none;
        day.gather();
        day.main->AllSchoolMeetings();
        day.pass(40);  // everybody crowds at the door
        REQUIRE(InGym::busy(st::allSchoolMeetings) > 40);
        disturb(principal);
        day.pass(3);
        CHECK(InGym::busy(st::allSchoolMeetings) == 0);
        principal.sleepTimer = 0;  // the principal wakes up, and doesn't speak to an empty gym
        day.pass(2);
        CHECK(InGym::busy(st::allSchoolMeetings) == 0);
    }
    day.main->state = st::none;
    day.main->AllSchoolMeetings();  // there is no principal to speak
    day.pass(2);
    CHECK(InGym::busy(st::allSchoolMeetings) == 0);
    CHECK(day.main->state == st::none);
}

TEST_CASE("an assembly goes on over lunch, and people who had to leave come back to it") {
    InGym day;
    day.gather();
    day.main->AllSchoolMeetings();
    day.pass(25);
    person(InGym::one(principal).no - 2)->isExit = true;
    Character& pupil = InGym::one(student);
    Character& sleeper = InGym::one(lecturer);
    callAway(pupil);
    putToSleep(sleeper);
    for (Character& who : everybody()) who.hungry = 60;
    day.main->lunchTime();
    day.pass(2);
    CHECK(pupil.state != st::allSchoolMeetings);
    send(pupil, st::freetime);
    sleeper.sleepTimer = 0;
    day.pass(10);
    CHECK(pupil.state == st::allSchoolMeetings);
    CHECK(sleeper.state == st::allSchoolMeetings);
    CHECK(InGym::busy(st::allSchoolMeetings) > 40);
    day.pass(70);
    CHECK(InGym::busy(st::allSchoolMeetings) == 0);
}

TEST_CASE("every student at a graduation gets one diploma, even if the pianist is called away" * doctest::skip(slow)) {
    constexpr int pianist = 43;
    InGym day;
    day.gather();
    day.main->Graduation();
    std::map<int, int> diplomas;
    std::map<int, bool> has;
    auto watch = [&](int seconds) {
        for (int i = 0; i < seconds * 60 && InGym::busy(st::graduation); i++) {
            Engine::frame();
            for (Character& who : everybody()) {
                const bool holds = who.tempItem && who.tempItem->name() == "diploma";
                if (who.type == student && holds && !std::exchange(has[who.no], holds)) diplomas[who.no]++;
            }
        }
    };
    watch(50);
    CHECK(day.main->graduation);  // music plays
    const vec3 keys = landmark(find("/Main2")->get<Main2>(), mark::piano)->forward();
    CHECK(glm::dot(person(pianist)->object().forward(), keys) > 0.99f);
    std::vector<int> graduates;
    for (Character& who : everybody())
        if (who.state == st::graduation && who.type == student) graduates.push_back(who.no);
    REQUIRE(graduates.size() > 40);
    callAway(*person(pianist));
    watch(2);
    CHECK(!day.main->graduation);
    send(*person(pianist), st::freetime);
    day.main->CleanSchool();
    day.main->holiday();
    watch(500);
    CHECK(InGym::busy(st::graduation) == 0);
    for (int no : graduates) CHECK_MESSAGE(diplomas[no] == 1, "#" << no);
}

TEST_CASE("a show begins without missing dancers, and ends when nobody dances") {
    InGym day;
    for (Character& who : everybody())
        if (who.type >= crowd) who.isExit = true;
    constexpr int sells = 30;
    person(sells)->type = standClerk;
    day.gather();
    day.main->onButtonClick(int(UiPanel::Move), 63);
    CHECK(person(sells)->state != st::live);
    auto dancers = [] {
        std::vector<Character*> found;
        for (Character& who : everybody())
            if (who.state == st::live && who.livePos >= 0) found.push_back(&who);
        return found;
    };
    REQUIRE(dancers().size() >= 2);
    callAway(*dancers().front());
    day.main->CleanSchool();  // doesn't end a show that hasn't begun
    day.pass(60);
    for (Character* who : dancers()) CHECK(who->isAnime("Dance6"));
    CHECK(InGym::busy(st::live) > 30);
    for (Character* who : dancers()) kill(*who);
    day.pass(25);  // some guests finish a talk first
    CHECK(InGym::busy(st::live) == 0);
}
