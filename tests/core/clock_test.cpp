/*
 * Checks what the clock does to the school: the bells, jumps to another hour or day, lessons,
 * nights and weekends. The tests call FirstDay::play() first, then either write the day, the clock
 * and the period into Main and run a frame, or jump with leapTo() and the buttons of the move
 * menu, and let some time pass before they look at people. The clock counts seconds of the day,
 * and days count from 0, a Monday, so 5 and 6 are a weekend. Main's timeSchedule tells which bell
 * comes next and its state what people are called to, so tests that set up a bell by hand set
 * both.
 */
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "combat/fire.h"
#include "core/first_day.h"
#include "core/lessons.h"
#include "core/steps.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "npc/requests.h"
#include "social/conversations.h"
#include "ui/buttons.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
// Counts with everybody(), which leaves out those who have gone home; tests further down rely on
// this to see who is present.
template <class F>
int countPeople(F&& fits) {
    int count = 0;
    for (const Character& who : everybody()) count += fits(who);
    return count;
}
}  // namespace

// Each row is a state of the school just before a frame, and what that frame makes of it. Rows set
// everything they need, so they don't build on each other. In the first, period 0 at seven o'clock
// becomes period 1, and pupils are called to school.
TEST_CASE("the school moves from one period to the next by the clock") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    struct {
        int day;
        float clock;
        int period, state, nextPeriod, nextState;
    } cases[] = {
        {0, clockAt(7), 0, -1, 1, st::gotoSchool},
        {0, clockAt(8), 1, st::gotoSchool, 2, st::gotoClassRoom},
        {0, clockAt(8, 30), 2, st::gotoClassRoom, 2, st::finStudy},
        {0, clockAt(11, 30), 5, st::finStudy, 5, st::gotoShop},
        {0, clockAt(14, 30), 7, st::finStudy, 8, st::cleanSchool},
        {0, clockAt(14, 45), 8, st::cleanSchool, 9, st::finStudyAll},
        {0, clockAt(18), 9, st::finStudyAll, 10, st::finStudyAll},
        {0, clockAt(19, 10), 9, st::finStudyAll, 11, st::afterSchool},  // skips 18:00
        {0, clockAt(8), 1, st::graduation, 2, st::graduation},          // no lesson during a ceremony
        {0, clockAt(1), 11, st::afterSchool, 0, st::afterSchool},       // a new day
        {5, clockAt(9), 1, st::afterSchool, 5, st::afterSchool},        // Saturday: an outing
        {5, clockAt(12), 5, st::afterSchool, 5, st::gotoShop},
        {5, clockAt(10), 4, st::finStudy, 5, st::finStudy},            // periods that weekends don't have
        {5, clockAt(14, 45), 9, st::finStudyAll, 9, st::finStudyAll},  // a club that was called together on a Saturday
        {5, clockAt(18), 9, st::finStudyAll, 11, st::afterSchool},
        {5, clockAt(20), 3, st::finStudy, 11, st::afterSchool},
        {5, clockAt(18), 8, st::finStudy, 11, st::afterSchool},  // the way home
    };
    for (auto& c : cases) {
        CAPTURE(c.clock / 3600);
        CAPTURE(c.period);
        main.day = c.day;
        main.datetime = c.clock;
        main.timeSchedule = float(c.period);
        main.state = c.state;
        // One frame has to be enough even if bells were missed: at 19:10 period 9 leads straight
        // to 11.
        Engine::frame();
        CHECK(main.timeSchedule == c.nextPeriod);
        CHECK(main.state == c.nextState);
    }
    // The last row began at 18:00, so reaching the final period must not have moved the clock.
    CHECK(main.datetime < clockAt(18, 1));  // free evenings aren't cut short

    main.day = 3;
    // One second past midnight, still counted on the old day. passHours() has to take off the 24
    // hours and raise the day from 3 to 4.
    main.datetime = clockAt(24) + 1;
    main.timeSchedule = 11;
    passHours(main);
    CHECK(main.getDatetime() == "00:00");
    CHECK(main.day == 4);
}

TEST_CASE("after a jump to another time, people are where they belong at that hour") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    auto play = [](int seconds) {
        for (int i = 0; i < 60 * seconds; i++) Engine::frame();
    };
    // Unlike everybody(), the list itself can have empty slots and people who have gone home, so
    // both are filtered out here.
    auto pupils = [](auto&& fits) {
        return std::count_if(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& who) {
            return who && who->type == student && who->no != Main::playerNo && !who->isExit && fits(*who);
        });
    };
    auto atSeat = [&](const Character& who) {
        return glm::distance(main.getMyDesk(who.no)->position(), who.object().position()) < 1.5f;
    };
    // Taken before the first jump, as the number that has to be back at lunch further down.
    const auto all = pupils([](const Character&) { return true; });

    main.leapTo(clockAt(8, 10));
    play(10);
    CHECK(pupils(atSeat) > all * 0.8);  // one class has its lesson outside
    CHECK(main.state == st::gotoClassRoom);
    const Ref<Character> clerk = person(Main::shopperNo);
    REQUIRE((clerk && clerk->shop));
    CHECK(flatDistance(clerk->object().position(), clerk->shop->position()) < 2);  // behind her counter
    main.leapTo(clockAt(7, 50));
    play(1);
    // This leads to about 7:20, before the first lesson. Nobody may still have the state for the
    // way home then.
    day.moveMenu(49);  // half an hour earlier: people are on their way
    play(40);
    CHECK(pupils([](const Character& who) { return who.state == st::afterSchool; }) == 0);
    main.leapTo(clockAt(21));
    play(90);
    // The value 1 stands for the shoes worn inside: nobody who is still here has them at night,
    // and everybody does at lunch.
    CHECK(pupils([](const Character& who) { return who.shoes == 1; }) == 0);
    CHECK(pupils([](const Character&) { return true; }) < 10);
    day.moveMenu(28);  // lunch
    play(1);
    // The jump has to bring back those who went home and change their shoes as well, within a
    // second.
    CHECK(pupils([](const Character& who) { return who.shoes == 1; }) == all);
    CHECK(main.state == st::gotoShop);

    main.leapTo(clockAt(18, 10));
    play(1);
    day.moveMenu(59);  // Saturday
    play(1);
    CHECK(main.state == st::afterSchool);
    // Choosing Saturday in the evening changes the day but must not turn the clock back.
    CHECK(main.datetime > clockAt(18, 9));
    main.day = 6;
    main.leapTo(clockAt(11, 20));
    // No jump this time: the lunch bell of a Sunday has to ring by itself while the clock runs on.
    play(70);
    CHECK(main.state == st::gotoShop);
}

TEST_CASE("turning the clock back at night gets everybody out of bed and back into the game") {
    FirstDay day;
    day.play();
    day.pass(1);
    auto asleep = [] { return countPeople([](const Character& who) { return !isPlayer(who) && isAsleep(who); }); };
    auto present = [] { return countPeople([](const Character&) { return true; }); };
    const int all = present();
    // The last two are buttons of the move menu, the others days.
    constexpr int monday = 0, sunday = 6, lunch = 28, afterSchool = 30;
    for (const auto [date, period] : {std::pair(monday, afterSchool), {sunday, lunch}}) {
        CAPTURE(date);
        day.main->day = date;
        day.main->leapTo(clockAt(22, 30));
        // People go to bed one after another, so this waits until three sleep, for 200 seconds at
        // most.
        for (int waited = 0; waited < 200 && asleep() < 3; waited++) day.pass(1);
        REQUIRE(asleep() >= 3);
        // Somebody must have gone home by now. Otherwise the last check would pass though nobody
        // had to be brought back.
        REQUIRE(present() < all);
        day.moveMenu(period);
        // Half a second is too short for people to get up and walk back, so the jump itself has to
        // do it.
        day.pass(0.5f);
        CHECK(asleep() == 0);
        CHECK(present() == all);
    }
}

TEST_CASE("turning the clock back from club time puts the pupils in class") {
    FirstDay day;
    day.play();
    day.pass(1);
    day.moveMenu(29);  // club time
    day.pass(5);
    auto inClub = [] {
        return std::count_if(Main::chcc.begin(), Main::chcc.end(), [](const Ref<Character>& who) {
            return who && who->type == student && who->state == st::toGameClub;
        });
    };
    // Without members in the club the last check would prove nothing.
    REQUIRE(inClub() > 0);
    // Five past two is during the last lesson, earlier than the club time they come from.
    day.main->leapTo(clockAt(14, 5));
    day.pass(3);
    CHECK(day.main->state == st::gotoClassRoom);
    CHECK(inClub() == 0);
}

TEST_CASE("a jump to the end of the school day empties the pool") {
    FirstDay day;
    day.play();
    day.pass(1);
    const auto inWater = [] { return countPeople([](const Character& who) { return who.waterDepth() > 0; }); };
    // Adds up the swimmers of all the evenings, so that the test fails if the pool was empty all
    // along.
    auto swam = inWater();
    for (int evening = 0; evening < 4; evening++) {
        day.moveMenu(29);  // club time
        day.pass(30);
        swam += inWater();
        day.moveMenu(30);  // after school
        // Too short to swim to the edge and climb out: the jump has to take them out of the water.
        day.pass(0.2f);
        CHECK(inWater() == 0);
    }
    CHECK(swam > 3);
}

TEST_CASE("a jump from lunch to a lesson puts the pupils at their desks") {
    FirstDay day;
    day.play();
    day.moveMenu(28);  // lunch
    // Lets the pupils spread out over the school, so that the jump has something to do.
    day.pass(40);
    day.main->leapTo(clockAt(13, 1));
    day.pass(5);
    CHECK(countPeople([](const Character& who) {
              // Pupils whose class has its lesson elsewhere and those without a seat don't count.
              // Of the rest, at most three may be more than 8 from their desk.
              const ObjectRef desk = who.type == student && !lessonOfClass(who) ? who.getMySeat() : nullptr;
              return desk && flatDistance(desk->position(), who.object().position()) > 8;
          }) < 4);
}

// Day 10 is a Thursday in the second week and leads to 12, its Saturday. On a Sunday, 6 or 13, the
// button for Saturday must not skip a week, so the day stays.
TEST_CASE("choosing a free day leads to the next weekend, or stays in the current one") {
    FirstDay day;
    day.play();
    for (auto [today, chosen] : {std::pair{1, 5}, {6, 6}, {10, 12}, {13, 13}}) {
        day.main->day = today;
        day.moveMenu(59);  // Saturday
        CHECK(day.main->day == chosen);
    }
}

TEST_CASE("after a jump to a free day, everybody is there, dressed and fed") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    // Decimal hours: 7.2 is 7:12. They cover the periods of a school day and the night, as each
    // leaves people in different places and clothes.
    for (float hour : {7.2f, 8.2f, 11.6f, 14.6f, 16.f, 18.3f, 19.3f, 21.f, 2.f}) {
        CAPTURE(hour);
        // Set again for each hour, because the Saturday button below moves the day on.
        main.day = 2;
        main.leapTo(hour * 3600);
        day.pass(15);
        day.moveMenu(59);  // Saturday
        day.pass(1);
        main.leapTo(clockAt(10));
        day.pass(5);
        for (const Ref<Character>& who : Main::chcc) {
            // Types above lecturer aren't held to the rules for dress and meals, and the player
            // looks after themselves.
            if (!who || who->type > lecturer || who->no == Main::playerNo) continue;
            CAPTURE(who->no);
            CAPTURE(std::string(st::name(who->state)));
            CHECK(!who->isExit);
            CHECK(who->hungry < 45);  // since breakfast, not since the day before
            CHECK(who->isUniform(who->no));
        }
    }
}

TEST_CASE("people are hungry after a jump to lunch, and an event doesn't turn the clock back") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    auto count = [](auto&& fits) {
        return std::count_if(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& who) {
            return who && who->type <= lecturer && who->no != Main::playerNo && fits(*who);
        });
    };
    day.moveMenu(28);
    day.pass(2);
    // Nobody has lived through the morning, so the jump has to make up for the hunger of the hours
    // it skipped.
    CHECK(count([](const Character& who) { return who.hungry > 30; }) > 50);

    main.leapTo(clockAt(12, 10));
    day.pass(2);
    // The event starts in the middle of lunch, so its state has to replace that of the period
    // without a bell to start it.
    day.moveMenu(69);  // graduation
    day.pass(2);
    CHECK(main.datetime > clockAt(12, 10));  // no bell turns the clock back
    CHECK(main.state == st::graduation);

    main.leapTo(clockAt(16));
    day.pass(2);
    // No frame runs between this choice and the next, so the trip has to work on a clock that has
    // only just been moved.
    day.moveMenu(16);  // half an hour later ...
    day.moveMenu(64);  // ... to the sea
    day.pass(2);
    // Either state will do: some may still wait for the bus while others have arrived.
    CHECK(count([](const Character& who) { return who.state == st::busStop1 || who.state == st::sea; }) > 50);
}

TEST_CASE("the player learns from a lesson if they are with their class when it ends") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    Character& player = *person(Main::playerNo);
    // The first number is the class, counted from 0.
    main.comingLesson = {0, swimmingClub, 1};
    main.leapTo(clockAt(8, 2));
    day.pass(2);
    while (main.datetime < clockAt(8, 29)) Engine::frame();
    // Read a minute before the bell, so that only the end of this lesson can make the difference.
    const float before = player.inteli;
    // Each match moves the player again, so they end up beside the last swimmer found.
    for (Character& one : everybody())
        if (one.type == student && one.taikuNo == swimmingClub && one.inPool)  // the player swims among the others
            main.warp(&player, one.object().position());
    while (main.datetime < clockAt(8, 31)) Engine::frame();
    CHECK(player.inteli == before + 5);

    // The same at the bells for lunch and for cleaning.
    for (auto [period, bell] : {std::pair(3, clockAt(9, 30)), {5, clockAt(11, 30)}, {7, clockAt(14, 30)}}) {
        CAPTURE(period);
        // For an ordinary lesson, being at one's own desk counts as being with the class.
        main.warp(&player, main.getMyDesk(player.no)->position());
        player.inteli = 0;
        // Sets the school to the very moment of a bell: with period 3 at 9:30 the next frame ends
        // a lesson.
        main.timeSchedule = float(period);
        main.datetime = bell;
        main.state = st::gotoClassRoom;
        day.pass(1);
        CHECK(player.inteli == 5);
    }

    // The same for a player who skips to the end of the lesson, to lunch, to the clubs or to the end of school.
    for (int button : {0, 28, 29, 30}) {
        CAPTURE(button);
        main.leapTo(clockAt(14, 5));
        day.pass(1);
        main.warp(&player, main.getMyDesk(player.no)->position());
        player.inteli = 0;
        // Button 0 stands for a plain leap over the bell at 14:30. The lesson counts in each case,
        // though nobody sits through it.
        button ? day.moveMenu(button) : main.leapTo(clockAt(14, 35));
        day.pass(1);
        CHECK(player.inteli == 5);
    }
}

// The player is put on both sides in turn. Those to be measured have no lesson, are told where to
// go and learn nothing; the others stay in class and gain 5.
TEST_CASE("a health check takes only girls or boys out of their lesson, and the player among the others learns") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    Character& player = *person(Main::playerNo);
    main.comingLesson = {0, musicClub, 0};
    main.leapTo(clockAt(10, 2));
    day.pass(2);
    REQUIRE(main.state == st::physicalMeasure);
    // The check must not empty the classes: some pupils still have a lesson meanwhile.
    CHECK(countPeople([](const Character& who) { return who.type == student && who.hasLesson(); }) > 10);
    main.warp(&player, main.getMyDesk(player.no)->position());
    for (bool isMeasured : {true, false}) {
        // Set by hand, so the result doesn't depend on which half the game has picked.
        player.isToBeMeasured = isMeasured;
        CHECK(player.hasLesson() != isMeasured);
        CHECK(whereLessonIs(player).empty() != isMeasured);
        const float before = player.inteli;
        learnInClass(main);
        CHECK(player.inteli == before + (isMeasured ? 0 : 5));
    }
    const float before = player.inteli;
    main.datetime = clockAt(10, 30);
    // The loop left the player among those who aren't measured, so the bell at 10:30 has to reward
    // them as after a usual lesson.
    day.pass(1);
    CHECK(player.inteli == before + 5);
}

TEST_CASE("lunch calls nobody away from the sea, not even those who are talking") {
    FirstDay day;
    day.play();
    day.main->day = 5;
    day.main->leapTo(clockAt(11));
    day.pass(1);
    Character &who = *person(9), &other = *person(10);
    for (Character* one : {&who, &other}) {
        // Slot 9 stands on the mark and slot 10 one step beside it, near enough to talk.
        one->object().setPosition(landmark(one->main2, mark::beach)->position() + vec3(one->no - 9, 0, 0));
        send(*one, st::sea);
    }
    day.pass(2);
    REQUIRE(who.state == st::sea);
    REQUIRE(startTalk(who, other, "", ""));
    // Called directly, as the bell would do it, with no frame in between that could end the talk.
    day.main->lunchTime();
    CHECK(who.state == st::talking);
    // activityOf() looks past the talk to what the person goes back to afterwards. Lunch must not
    // have changed that either.
    CHECK(activityOf(other) == st::sea);
}

TEST_CASE("the lesson announced before the bell is the one that takes place") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    const Character& player = *person(Main::playerNo);
    // Class numbers start at 1, the numbers in comingLesson at 0.
    const int room = Main::getMyClassNo(player.no) - 1;
    // The next class, where the last one wraps round to 0, so the announcement is about somebody
    // else's lesson.
    main.comingLesson = {(room + 1) % Main::classMax, musicClub, 1};
    CHECK(whereLessonIs(player).empty());  // the player's own lesson is in the classroom
    const std::string way = adviceOnLessons(player);
    CHECK(!way.empty());
    main.warp(person(Main::playerNo), main.getMyDesk(player.no)->position() + vec3(0, 0, 0.7f));
    day.pass(0.2f);
    // Advice is given once per announcement, so the flag is cleared before each further call.
    main.comingLesson.isTold = false;
    const std::string here = adviceOnLessons(player);
    CHECK(here.starts_with("08:00"));
    CHECK(here != way);  // a player who is in class isn't sent there
    person(Main::playerNo)->seat = takeSeat(player, player.myChair);
    main.comingLesson.isTold = false;
    const std::string seated = adviceOnLessons(player);
    CHECK(seated.starts_with("08:00"));
    CHECK(seated != here);  // a player who sits already isn't sent to the seat
    person(Main::playerNo)->seat.giveBack();
    main.comingLesson = {room, soccerClub, 1};
    const std::string told = whereLessonIs(player);
    CHECK(told.starts_with("08:00"));
    main.datetime = clockAt(8);
    day.pass(0.5f);
    CHECK(lessonOfClass(player) == soccerClub);
    // The first line holds the time, which changes once the bell has rung. Only the rest, from the
    // line break on, names the place and can be compared.
    const std::string place = told.substr(told.find('\n'));
    CHECK(whereLessonIs(player).ends_with(place));
    main.warp(person(Main::playerNo), landmark(main.main2, mark::soccerField)->position());
    day.pass(0.2f);
    const std::string alone = whereLessonIs(player);
    CHECK(!alone.ends_with(place));  // the player is there, and the others aren't yet
    // The player stays where they are and the class comes to them, so only the company differs
    // between the two texts.
    for (Character& one : everybody())
        if (one.taikuNo == soccerClub && &one != &player) main.warp(&one, player.object().position());
    const std::string among = whereLessonIs(player);
    CHECK(!among.ends_with(place));
    CHECK(among != alone);

    Character& member = *person(Main::playerNo);  // the player's club meets where the class was
    member.clubNo = soccerClub;
    // Empty because the player still stands on the field among the others; only after the move
    // below is there a way to describe.
    CHECK(whereClubMeets(member).empty());
    main.warp(&member, landmark(main.main2, mark::flowerBeds)->position());
    CHECK(whereClubMeets(member).ends_with(place));
}

TEST_CASE("a jump past an event ends the event") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    auto atEvent = [] {
        // Goes by activityOf(), not by the state, so that people who are talking during an event
        // count as well.
        return countPeople([](const Character& who) {
            return isOneOf(activityOf(who), {st::allSchoolMeetings, st::graduation, st::live});
        });
    };
    main.leapTo(clockAt(9, 2));
    day.pass(1);
    main.AllSchoolMeetings();
    day.pass(2);
    REQUIRE(atEvent() > 40);
    CHECK(!whereLessonIs(*person(Main::playerNo)).empty());  // not in the classroom
    // The meeting began at 9:02, and this is later than the bell at 9:30, so both the event and
    // the lesson around it have to be over.
    main.leapTo(clockAt(9, 40));
    day.pass(1);
    CHECK(atEvent() == 0);
    CHECK(main.state == st::finStudy);

    day.moveMenu(63);  // a dance show
    day.pass(1);
    REQUIRE(atEvent() > 20);
    // Now the event is left through the menu instead of leapTo(); both ways have to clean up after
    // it.
    day.moveMenu(28);  // lunch
    day.pass(1);
    CHECK(atEvent() == 0);
    CHECK(main.state == st::gotoShop);
}

TEST_CASE("a jump across the morning of a free day leaves people hungry, and some at the beach") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    const auto isAt = [](const ObjectRef& place, float near) {
        // Copies the place and the distance into the predicate, as it is used after this call has
        // returned.
        return [=](const Character& who) { return flatDistance(who.object().position(), place->position()) < near; };
    };
    const ObjectRef beach = landmark(main.main2, mark::beach);
    day.moveMenu(30);
    day.pass(1);
    CHECK(countPeople(isAt(find("/WayPoint/SpawnP"), 20)) >= 5);
    day.moveMenu(59);  // Saturday
    day.pass(1);
    for (const float clock : {clockAt(11), clockAt(13, 2)}) {  // at one all have set out for elsewhere
        CAPTURE(clock);
        main.leapTo(clock);
        day.pass(2);
        CHECK(countPeople([](const Character& who) { return who.hungry >= 20; }) > 40);  // for stands and the cafe
        // Both parts are needed: the state alone would also count those who are still on their way
        // to the beach.
        CHECK(countPeople([&](const Character& who) { return activityOf(who) == st::sea && isAt(beach, 30)(who); }) >=
              4);
    }
}

TEST_CASE("skipping to the next day after midnight leads to the morning of the same date") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    main.day = 3;
    // The day isn't set again between the passes: the first has to leave it at 3 for the second to
    // lead to 4. At 1:20 the new date has already begun, so only the clock moves on to seven.
    for (const auto& [clock, next] : {std::pair(clockAt(1, 20), 3), std::pair(clockAt(21), 4)}) {
        main.datetime = clock;
        main.NextDay();
        CHECK(main.day == next);
        CHECK(main.datetime == clockAt(7));
    }
}

TEST_CASE("the next day wakes sleepers, heals zombies and puts out fires") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    Character& player = *person(Main::playerNo);
    const Ref<Character> asleep = person(5), bitten = person(6), teacher = person(48);
    main.leapTo(clockAt(21));
    day.pass(5);
    const ObjectRef bed = main.pointAt(point::bed);
    // The player takes the seat before lying down and falling asleep, so the morning finds them in
    // a bed that is theirs.
    player.seat = takeSeat(player, bed);
    lieDownOn(player, *bed);
    takePose(player, Pose::sleep);
    // A sleeper is limp as well as flagged, and the player drags this one, so the morning has to
    // undo all three.
    asleep->restoreRagDoll(false);
    asleep->sleep = true;
    drag(player, *asleep);
    // At nine in the evening this pupil may have gone home, and the test needs a zombie who is
    // around.
    bitten->isExit = false;
    bitten->makeZombie(bitten->no);
    teacher->isDead = true;
    REQUIRE(lightFire(player.object().position() + vec3(3, 0, 0)));
    // Goes through the real button for the next day. The pause is ended at once so that the game
    // runs on.
    main.onButtonClick(int(UiPanel::Move), 19), main.pause = false;
    day.pass(2);
    CHECK(everyOf<fire>().empty());
    CHECK(!player.isSleep);
    // The player wakes up where they lay, while the others are sent to the gate.
    CHECK(flatDistance(player.object().position(), bed->position()) < 1.5f);
    CHECK(player.isDrag2 < 0);
    CHECK(!asleep->sleep);
    CHECK(!bitten->zomFlag);
    CHECK(!teacher->isDead);
    for (const Ref<Character>& who : {asleep, bitten, teacher}) CHECK(who->state == st::gotoGate);
}

TEST_CASE("the morning wakes everybody except a person the player carries") {
    FirstDay day;
    day.play();
    Ref<Character> sleeper = person(5), carried = person(6), teacher = person(48), pupil = person(7);
    for (Ref<Character> who : {sleeper, carried}) {
        who->restoreRagDoll(false);
        who->sleep = true;
        who->sleepTimer = 1000;
    }
    // Carrying is stored on both sides: isDakko names the carried person and isDakkoed the
    // carrier. The two have to agree.
    person(2)->isDakko = 6;
    carried->isDakkoed = 2;
    person(2)->isSitdown = true;
    person(2)->pose("SitDown", true);
    // Both are dead in the same way, so only their roles can explain why the teacher comes back
    // and the pupil doesn't.
    teacher->isDead = pupil->isDead = true;
    person(9)->isExit = true;
    const Ref<Character> townsman = person(57);  // as if they had died in a loaded game
    townsman->isDead = townsman->isExit = true;
    // The morning has to follow an evening, so the state is set to the one after school.
    day.main->state = st::afterSchool;
    day.main->GotoSchool();
    CHECK(townsman->isExit);
    CHECK(person(2)->anim->value("SitDown") > 0);  // the player keeps their seat
    CHECK(sleeper->isNoRagDoll);
    CHECK(sleeper->sleepTimer == 0);
    CHECK(sleeper->state == st::gotoGate);
    CHECK(carried->sleep);
    CHECK(!teacher->isDead);
    CHECK(pupil->isDead);
    CHECK(!person(9)->isExit);
}

TEST_CASE("on the morning of a free day a pupil returns dressed, and has no lessons") {
    FirstDay day;
    day.play();
    Ref<Character> pupil = person(9);
    constexpr int pajamas = 6;
    pupil->isExit = true;
    pupil->cosNo = pajamas;
    pupil->hungry = 90;
    day.main->day = 5;
    // With period 0 at seven o'clock, the next frame rings the first bell of the day.
    day.main->timeSchedule = 0;
    day.main->datetime = clockAt(7);
    Engine::frame();
    CHECK(!pupil->isExit);
    CHECK(pupil->isUniform(9));
    CHECK(pupil->hungry < 1);
    // On a school day this would be lesson time, and the pupil would have to leave for it.
    day.main->datetime = clockAt(9, 10);
    pupil->state = st::freetime;
    pupil->stateCheckUpdate();
    CHECK(pupil->state == st::freetime);
}

TEST_CASE("pupils carry school bags after a jump to a school day, but not to a free day") {
    FirstDay day;
    day.play();
    const auto withBag = [](const Character& who) { return who.no != Main::playerNo && Main::isBag(who.holdItem2); };
    constexpr int friday = 4, nextDay = 19, wayHome = 30;
    day.main->day = friday;
    // From Friday the first jump leads to Saturday, and the second stays on that free day.
    for (int leap : {nextDay, wayHome}) {
        day.moveMenu(leap);
        day.pass(2);
        CHECK(countPeople(withBag) == 0);
    }
    // Two steps, over Sunday to Monday, when the pupils need their bags again.
    day.moveMenu(nextDay);
    day.moveMenu(nextDay);
    day.pass(2);
    CHECK(countPeople(withBag) > 30);
}

TEST_CASE("pupils who were arriving at school have put down their bags after a jump in time") {
    constexpr int lunch = 28, later = 16;
    for (const int leap : {lunch, later}) {
        CAPTURE(leap);
        // Each button needs a new day, because the pupils arrive with their bags only once.
        FirstDay day;
        day.play();
        const auto withBag = [](const Character& who) {
            // Those who already wear the shoes for inside but still hold the bag are caught
            // between the entrance and their desk, which is where the jump has to interrupt them.
            return who.type == student && who.no != Main::playerNo && who.shoes == 1 && Main::isBag(who.holdItem2);
        };
        while (countPeople(withBag) < 5 && day.main->datetime < clockAt(7, 40)) day.pass(1);
        REQUIRE(countPeople(withBag) >= 5);
        day.moveMenu(leap);
        // Pressed twice, as one step of half an hour may end before eight; two lead from 7:21 or
        // later past the first bell. For lunch the second press changes nothing.
        day.moveMenu(leap);
        day.pass(1);
        CHECK(countPeople(withBag) == 0);
    }
}

TEST_CASE("pupils put down their school bags at lessons outside the classroom") {
    FirstDay day;
    day.play();
    while (day.main->datetime < clockAt(7, 21)) day.pass(1);
    day.main->TaikuClass(0, musicClub);
    day.main->TaikuClass(1, sadohClub);
    // Counts the pupils with bags by activity, so that each of the two lessons is checked on its
    // own.
    const auto withBag = [](int activity) {
        return countPeople([&](const Character& who) { return who.state == activity && Main::isBag(who.holdItem2); });
    };
    // First some must be seen on their way with a bag, or the next check would pass with nobody
    // there.
    CHECK(day.within(60, [&] { return withBag(st::toMusicClub) > 2 && withBag(st::sadouClub) > 2; }));
    CHECK(day.within(200, [&] { return !withBag(st::toMusicClub) && !withBag(st::sadouClub); }));
}

TEST_CASE("people who wait for the bus to the sea stay there when the next period of a free day begins") {
    FirstDay day;
    day.play();
    day.main->day = 5;
    day.main->leapTo(clockAt(12, 50));
    day.pass(1);
    day.moveMenu(64);  // the trip
    auto waiting = [] {
        int count = 0;
        for (Character& who : everybody()) count += who.state == st::busStop1;
        return count;
    };
    const int before = waiting();
    REQUIRE(before > 40);
    // Starts the next period by a direct call. No time passes, so the number of people who wait
    // has to be exactly the same.
    day.main->holiday();
    CHECK(waiting() == before);
}

// The pupil in slot 9 is sent home only if idle. The townsman in slot 57 leaves the shrine, but
// keeps going to the shop or to prison and isn't interrupted in a talk.
TEST_CASE("at night idle pupils are sent home, and townsfolk keep on working and shopping") {
    FirstDay day;
    day.play();
    day.main->datetime = clockAt(21);
    struct {
        int slot, state, next;
    } cases[] = {{9, st::freetime, st::afterSchool},  {9, st::home, st::home},
                 {57, st::shrine, st::freetime},      {67, st::barber, st::barber},
                 {57, st::gotoShop2, st::gotoShop2},  {57, st::talking, st::talking},
                 {57, st::gotoPrison, st::gotoPrison}};
    for (auto& c : cases) {
        CAPTURE(st::name(c.state));
        person(c.slot)->state = c.state;
        day.main->checkAfterSchool();
        CHECK(person(c.slot)->state == c.next);
    }
}

TEST_CASE("zombies come every hour, up to a limit") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    main.noZombie = false;
    // High enough to reach the limit within the three hours.
    Main::ZombieSpawn = 4;
    size_t before = Main::chcc.size();
    for (int hour = 10; hour < 13; hour++) {
        main.datetime = clockAt(hour);
        passHours(main);
    }
    CHECK(Main::chcc.size() == before + 5);  // the most on the first day
    // Newcomers are in the list at once, but are looked at only after their first frame.
    Engine::frame();
    CHECK(person(int(before))->zomFlag);
    // Static, so the value would carry over into later tests.
    Main::ZombieSpawn = 1;
}

TEST_CASE("ratings and moods fade every hour, and ratings of the player fade faster") {
    FirstDay day;
    day.play();
    Ref<Character> rater = person(5);
    // Slot 2 is the player and slot 6 somebody else, to compare how fast the two ratings fade.
    rater->reputation[2] = rater->reputation[6] = 100;
    rater->emotion = -80;
    passHours(*day.main);
    CHECK(rater->reputation[2] == 100);  // a new game costs no ratings
    day.main->datetime = clockAt(10);
    passHours(*day.main);
    // In one hour the player's rating loses 5.5 and the other only 1, while the mood halves from
    // -80 to -40.
    CHECK(rater->reputation[2] == doctest::Approx(94.5));
    CHECK(rater->reputation[6] == doctest::Approx(99));
    CHECK(rater->emotion == doctest::Approx(-40));
    rater->lover = 2;
    rater->reputation[2] = 100;
    day.main->datetime = clockAt(11);
    passHours(*day.main);
    // A rating of one's lover fades by 4.5, which is 1 less than before.
    CHECK(rater->reputation[2] == doctest::Approx(95.5));
    // Only a later hour may cost ratings; otherwise each jump back in time would make people
    // forget the player faster.
    day.main->datetime = clockAt(8);
    passHours(*day.main);
    CHECK(rater->reputation[2] == doctest::Approx(95.5));  // the clock was turned back
}
