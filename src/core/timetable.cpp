// The timetable: when each period begins, and what people do when the time changes.
#include "character/everybody.h"
#include "core/steps.h"
#include "core/whole_cast.h"
#include "engine/base/one_of.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "npc/clubs.h"
#include "social/conversations.h"

namespace {
constexpr float day = clockAt(24);
using periods::evening;

/// In this period and from this time on, the period `next` begins; -1 stays in the same period.
struct Rule {
    float from;
    int period, next;
    void (Main::*begin)();
};
/// The first matching row counts, so a clock that jumps skips the periods in between.
constexpr Rule schoolDay[] = {
    {clockAt(19), 10, evening, &Main::AfterSchool2}, {clockAt(18), 9, 10, &Main::AfterSchool},
    {clockAt(14, 45), 8, 9, &Main::ClubTime},        {clockAt(14, 30), 7, 8, &Main::CleanSchool},
    {clockAt(14), 6, 7, &Main::GotoClassRoom},       {clockAt(13, 30), 6, -1, &Main::FreeTime},
    {clockAt(13), 5, 6, &Main::GotoClassRoom},       {clockAt(11, 30), 5, -1, &Main::lunchTime},
    {clockAt(11), 4, 5, &Main::GotoClassRoom},       {clockAt(10, 30), 4, -1, &Main::FreeTime},
    {clockAt(10), 3, 4, &Main::GotoClassRoom},       {clockAt(9, 30), 3, -1, &Main::FreeTime},
    {clockAt(9), 2, 3, &Main::GotoClassRoom},        {clockAt(8, 30), 2, -1, &Main::FreeTime},
    {clockAt(8), 1, 2, &Main::GotoClassRoom},        {clockAt(7), 0, 1, &Main::GotoSchool}};
constexpr Rule weekend[] = {{clockAt(18), 8, evening, &Main::AfterSchool2},
                            {clockAt(18), 10, evening, &Main::AfterSchool2},
                            {clockAt(18), periods::clubs, evening, &Main::AfterSchool2},
                            {clockAt(16), 7, 8, &Main::holiday},
                            {clockAt(15), 6, 7, &Main::holiday},
                            {clockAt(13), 5, 6, &Main::holiday},
                            {clockAt(11, 30), 5, -1, &Main::lunchTime},
                            {clockAt(9), 1, 5, &Main::holiday},
                            {clockAt(7), 0, 1, &Main::beginDayOff}};
using Rules = std::span<const Rule>;
Rules rulesOf(const Main& main) { return main.isWeekend() ? Rules(weekend) : Rules(schoolDay); }

/// The latest rule whose time has come. Nothing before seven.
const Rule* ruleAt(Rules rules, float clock) {
    for (const Rule& rule : rules)
        if (clock >= rule.from) return &rule;
    return nullptr;
}

/// The period to use on a weekend. Weekends lack some periods, in which a school day may have ended or a button may
/// have put the game. In these the previous period counts as finished.
int periodAtWeekend(int period, float clock) {
    for (const Rule& rule : weekend)
        if (period == rule.period) return period;
    if (period == evening) return period;
    for (const Rule& rule : weekend)
        if (clock >= rule.from && rule.next >= 0) return rule.period;
    return 0;
}

/// Where people are at a given time.
enum Place { home, onTheWay, school };
Place placeAt(const Main& main, float clock) {
    if (clock < clockAt(7, 30) || clock >= clockAt(20)) return home;
    return clock >= clockAt(19) || main.isWeekend() ? onTheWay : school;
}

/// Ends all clubs. Usually a bell does that, but a jump to a lesson or break skips it.
void endClubs() {
    wholeCast(schoolEvents, [](Character& who) {
        const int activity = activityOf(who);
        bool goesOn = isOneOf(activity, {st::cleanSchool, st::gotoLocker, st::sadouClub});
        for (int club = tennisClub; const ClubHour* hour = clubHourOf(club); club++)
            goesOn = goesOn || activity == hour->state;
        if (goesOn) request(who, st::freetime);
    });
}

/// Brings the school into the state of the chosen time.
void settle(Main& main, float before) {
    const float clock = std::fmod(main.datetime, day);
    const Rules rules = rulesOf(main);
    const Rule* now = ruleAt(rules, clock);
    const Place place = placeAt(main, clock), left = placeAt(main, before);
    constexpr float aWay = clockAt(0, 10), anEvent = clockAt(0, 30);
    const bool isSamePeriod = now == ruleAt(rules, before) && place == left;
    if (!isSamePeriod || clock - before >= anEvent) endEvents();
    openCells();
    // If the clock was turned back, people have eaten at breakfast only.
    if (main.isWeekend() && place == onTheWay)
        growHungryOnDayOff(clock - (before > clock ? clockAt(7) : std::max(before, clockAt(7))));
    if (isSamePeriod) {
        if (clock - before < aWay) return;
        if (main.isWeekend() && place == onTheWay) arriveOnDayOff(main);
        if (now && now->begin == &Main::AfterSchool) spreadAfterSchool(main);
        return;
    }
    if (clock > before) learnInClass(main);  // also if the player skips the rest of a lesson at their own desk
    // Nobody is at home during the day. On school days people are already at school, and on free days they get up now.
    if (place == school || (place == onTheWay && left == home && !main.isWeekend())) main.gatherAtSchool();
    if (now && now->begin == &Main::GotoClassRoom) meetClass(main);
    if (place == onTheWay && left == home && main.isWeekend()) getUpOnDayOff(main);
    if (place == onTheWay && clock < before)  // people who went home later than the new time return
        for (const Ref<Character>& who : Main::chcc)
            if (who) bringBack(*who);
    if (place == home) main.sendHome();
    passHours(main);
    main.updateStatusText();
    if (now && now == ruleAt(rules, before) && now->next == evening) return;  // prevents a second goodbye
    main.state = st::none;
    if (!now) {
        main.state = st::afterSchool;
        main.timeSchedule = evening;  // until tomorrow
        return;
    }
    main.timeSchedule = float(now->next >= 0 ? now->next : now->period);
    if (isOneOf(now->begin, {&Main::GotoClassRoom, &Main::FreeTime})) endClubs();
    if (now->begin == &Main::GotoSchool && place == school)
        main.state = st::gotoSchool;  // everybody has already arrived
    else
        (main.*now->begin)();
    main.datetime = clock;
    // Otherwise everybody would only just set out for the beach.
    if (now->begin == &Main::holiday) arriveOnDayOff(main);
    if (clock - now->from < aWay) return;
    if (now->begin == &Main::ClubTime) meetClubs(main);
    if (now->begin == &Main::AfterSchool) spreadAfterSchool(main);
    if (now->begin == &Main::beginDayOff) arriveOnDayOff(main);
}
}  // namespace

void Main::leapTo(float clock) {
    if (leaptFrom < 0) leaptFrom = datetime;
    if (datetime < clockAt(7) && clock >= clockAt(7)) passMorning(*this);
    datetime = clock;
}

void followLeap(Main& main) {
    if (main.leaptFrom >= 0) settle(main, std::exchange(main.leaptFrom, -1.f));
}

float nextBell(const Main& main) {
    const Rules rules = rulesOf(main);
    float next = clockAt(7);  // the morning bell counts, too
    for (const Rule& rule : rules)
        if (rule.from > main.datetime && !isOneOf(rule.begin, {&Main::FreeTime, &Main::holiday, &Main::AfterSchool2}))
            next = rule.from;  // the latest rule stands first
    return next;
}

LessonBell nextLesson(const Main& main) {
    LessonBell next;
    for (const Rule& rule : rulesOf(main))
        if (rule.begin == &Main::GotoClassRoom && rule.from > main.datetime) next = {rule.from, rule.next};
    return next;  // the latest rule stands first
}

namespace {
/// Gives everybody free time after a ceremony that ends during a break. Nobody makes up for a lesson that it replaced.
void endCeremony(Main& main) {
    if (main.state != st::graduation || main.isLessonHour() || goesOn(st::graduation)) return;
    const int period = int(main.timeSchedule);
    main.state = period <= 1                                                    ? st::gotoSchool
                 : period == periods::lunch && main.lastBell >= clockAt(11, 30) ? st::gotoShop
                 : period == periods::cleaning                                  ? st::cleanSchool
                 : period == periods::clubs || period == periods::wayHome       ? st::finStudyAll
                 : period == evening                                            ? st::afterSchool
                                                                                : st::finStudy;
}

/// Shortens people's waiting times by the time that was skipped.
void passLeap(const Main& main) {
    constexpr float minute = 60, perSecond = 10;  // in seconds of the clock; an ordinary second counts for ten
    const float passed = main.datetime - main.lastClock;
    if (main.lastClock > 0 && passed > minute) passPauses(passed / perSecond);
}

void enter(Main& main, int period) {
    passHours(main);
    main.updateStatusText();
    main.timeSchedule = float(period);
}

/// Starts the period that is due. A bell within a period rings only once.
void follow(Main& main, Rules rules) {
    const int period = int(main.timeSchedule);
    if (main.datetime < clockAt(7) && period == evening) return enter(main, 0);
    for (const Rule& rule : rules) {
        if (main.datetime < rule.from || period != rule.period) continue;
        if (rule.next >= 0)
            enter(main, rule.next);
        else if (std::exchange(main.lastBell, rule.from) == rule.from)
            return;
        const float clock = main.datetime;
        (main.*rule.begin)();
        main.datetime = std::max(main.datetime, clock);  // a bell doesn't turn the clock back
        return;
    }
}
}  // namespace

void passTime(Main& main) {
    passLeap(main);
    followLeap(main);
    if (main.datetime < main.lastClock) main.lastBell = -1;
    main.lastClock = main.datetime;
    const float speed = frameTime * Main::speed3 * Main::speed4;
    if (main.isWeekend()) {
        main.timeSchedule = float(periodAtWeekend(int(main.timeSchedule), main.datetime));
        follow(main, weekend);
        endCeremony(main);
        main.datetime += speed * 10;
        return;
    }
    if (main.state == st::gotoClassRoom) main.datetime += speed * 0.6f;
    main.datetime += speed * (main.timeSchedule == 0 || main.timeSchedule == periods::clubs ? 25 : 10);
    if (main.datetime >= clockAt(19) && main.timeSchedule >= 1 && main.timeSchedule < evening) {
        enter(main, evening);
        return main.AfterSchool2();
    }
    follow(main, schoolDay);
    endCeremony(main);
}

namespace {
/// Work, meals, other needs, and the way back from the beach: townspeople end these by themselves.
bool isBusyAtNight(int state) {
    return isOneOf(state, {st::talking, st::barber, st::clothes, st::cafeMaid, st::buffetsMaid, st::StandStoreClerk,
                           st::bad, st::reimu, st::jason, st::onsen, st::gotoShop, st::gotoShop2, st::cafe, st::buffets,
                           st::StandStore, st::actToilet, st::mensToilet, st::busStop2});
}
}  // namespace

void Main::checkAfterSchool() {
    if (isBetween(clockAt(7), clockAt(20))) return;
    for (size_t s = 0; s < chcc.size(); s++) {
        Ref<Character> who = chcc[s];
        if (!isHere(who) || who->killerFlag || hasTrait(who->state, isEmergency)) continue;
        switch (who->state) {
            case st::live:  // the show is over
                who->event = st::none;
                request(*who, isTownsfolk(*who) ? st::freetime : st::afterSchool);
                break;
            case st::mobile:
            case st::afterSchool:
                break;
            case st::sea:
                leaveBeach(*who, isTownsfolk(*who) ? st::freetime : st::afterSchool);
                break;
            case st::busStop1:
            case st::liftStop1:
            case st::ski:
                request(*who, isTownsfolk(*who) ? st::freetime : st::afterSchool);
                break;
            case st::cafeMaid:  // students don't work all night
            case st::freetime:
                if (!isTownsfolk(*who)) request(*who, st::afterSchool);
                break;
            default:
                if (isTownsfolk(*who) && !who->isCommunicate && !isBusyAtNight(who->state)) request(*who, st::freetime);
        }
    }
}
