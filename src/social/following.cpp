// A walk behind somebody: how fast, and what one does because the other does.
#include <algorithm>

#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/reaching.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "npc/homes.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/side_by_side.h"
#include "town/errands.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/rides/rides.h"
#include "world/seats.h"

namespace {
/// At its own desk, in a lesson. Nobody stands round it then.
bool sitsInClass(const Character& who) {
    constexpr float near = 2;
    const ObjectRef desk = who.main->getMyDesk(who.no);
    return who.isSitdown && who.hasLesson() && desk && glm::distance(desk->position(), who.object().position()) < near;
}
}  // namespace

bool invitesToSit(const Character& who) { return who.isSitdown && !sitsInClass(who); }

bool isInCompany(vec3 place, const Character& leader) {
    constexpr float near = 4;
    constexpr vec3 overTable(0, 1, 0);
    const vec3 there = leader.object().position();
    return glm::distance(place, there) < near && !lineBlocked(place + overTable, there + overTable);
}

bool keepsSeatFor(const Character& who, const Character& leader) {
    constexpr float farthest = 6;
    const vec3 here = who.object().position();
    return glm::distance(here, leader.object().position()) < farthest &&
           (invitesToSit(leader) || (!leader.isSleep && !needsRoom(leader, who) && isInCompany(here, leader)));
}

namespace {
/// For the night, on the autopilot, too: guests say good night.
bool hasGoneToBed(const Character& host) {
    return isAsleep(host) && !host.sleep && host.main->isBetween(clockAt(18), clockAt(7));
}

constexpr float fastest = 5;

/// Faster the farther, and with a leader who runs as fast as that, a step or two behind.
float paceBehind(float distance, float leaders = 0) {
    constexpr float twoSteps = 1.4f;
    const float least = std::min((distance > twoSteps ? 1.1f : 0.9f) * leaders, fastest);
    for (auto [beyond, pace] : {std::pair(30.f, fastest), {20.f, 4.f}, {10.f, 3.f}, {5.f, 2.f}})
        if (distance > beyond) return std::max(pace, least);
    return std::max(1.5f, least);
}

/// The free place that is nearest to somebody who sits.
Seat seatBeside(const Character& who, const Character& leader) {
    constexpr float near = 4;
    if (!who.main2) return {};
    std::vector<ObjectRef> places;
    for (const auto* list : {&Main::freeSeat, &who.main->CafeChair, &who.main2->BuffetsChairs, &who.main2->libChairs,
                             &who.main2->CouncilChairs, &who.main2->SeaChairs})
        for (const ObjectRef& place : *list)
            if (place && maySitOn(*place, who) && glm::distance(place->position(), leader.object().position()) < near)
                places.push_back(place);
    for (const Ref<chair>& one : everyOf<chair>())  // round a table at home, or at the foot bath
        if (isOneOf(one->object().name(), {"chair01", "Bench"}) && !isTaken(one->object(), who) &&
            isInCompany(one->object().position(), leader))
            places.emplace_back(one->object());
    auto nearer = [&](const ObjectRef& a, const ObjectRef& b) {
        return glm::distance(a->position(), leader.object().position()) <
               glm::distance(b->position(), leader.object().position());
    };
    const auto best = std::min_element(places.begin(), places.end(), nearer);
    return best == places.end() ? Seat() : comeFirst(who, *best);
}

/// Sits down, too, as long as the leader sits.
Routine<> sitAlong(Character& who, int leader) {
    const int activity = activityOf(who);
    auto leaderRests = [&] { return person(leader) && invitesToSit(*person(leader)); };
    if (Seat seat = seatBeside(who, *person(leader))) {
        who.goalBias = vec3(0);  // right there, not beside it
        const bool arrived = co_await who.walkNear(seat.place->position());
        if (arrived && leaderRests() && !isTaken(*seat.place, who)) {
            who.sitDown(*seat.place);
            while (person(leader) && keepsSeatFor(who, *person(leader)) && activityOf(who) == activity)
                co_await seconds(0.3);
            who.standUp();
        }
        who.goal = nullptr;
        who.goalNo = leader;
    } else {
        co_await who.stateKaguChair2();
    }
}

/// There its way leads, not to the one beside whom it is.
bool isAskedToSeat(const Character& who) {
    const Ref<Character> other = who.leaderNo < 0 ? person(who.goalNo) : nullptr;
    return other && who.goal && who.goal != other->object();
}

/// Has time for that, and no more: a bell calls it away, and it stays when the other one walks off.
Routine<> sitBeside(Character& who) {
    who.state = st::freetime;
    co_await sitAlong(who, who.goalNo);
    who.goalNo = -1;
    who.goOnWith(st::freetime);
}

/// What comes before any walk together; empty if nothing does.
std::string urgentNeed(const Character& who) {
    if (who.hungry >= farTooHungry) return words("腹減ったあ", "I'm hungry.");
    return who.urine >= 80 && !cabinOfHost(who) ? words("トイレ行きたい", "I need\n the restroom.") : std::string();
}

}  // namespace

namespace {
/// A walk behind somebody.
struct Following {
    Character& who;
    const int leader;
    float patience;
    const vec3 usual = who.goalBias;  ///< its place among those who come along
    const ObjectRef pool = find("/WayPoint/pool");
    double answered = -100;  ///< when it said that it comes
    double looksAgain = 0;   ///< for a seat, after it has found none

    Character& ahead() const { return *person(leader); }
    float away() const { return glm::distance(ahead().object().position(), who.object().position()); }
    bool isAsked() const {
        return isOneOf(who.state, {st::FollowMe, st::talking}) && who.goalNo >= 0 && patience > 0 && person(leader);
    }
    bool mustLearn() const { return isOneOf(who.type, {student, classTeacher}) && sitsInClass(ahead()); }
    bool goesOn() const { return isAsked() && !mustLearn(); }
    bool mayComeIn() const { return mayFollow(who, ahead()); }
    bool needsRoom() const { return ::needsRoom(ahead(), who); }
    /// Came in from the street, and hasn't been at its locker.
    bool hasStreetShoes() const { return who.shoes == 0 && who.isIndoors && wearsOthersShoes(who); }
    bool looksForSeat() const { return invitesToSit(ahead()) && !needsRoom() && timeNow() >= looksAgain; }
    /// Also as long as both turn to each other.
    bool talks() const { return who.isCommunicate || who.state == st::talking; }
    /// Its usual place may be on the other side: it would walk through the player, who stands.
    bool reachesPlayer() const {
        const bool isOnTheWay = !who.wait && !who.isBus && !needsRoom();
        return isOnTheWay && isSteered(ahead()) && ahead().speed <= 0 && away() < 1.1f * space();
    }
    /// Near enough to be seen.
    bool runsWithPlayer() const {
        constexpr float near = 8;
        return isSteered(ahead()) && ahead().cameraTransform && !needsRoom() && !who.isMobile && !who.isBus &&
               away() < near;
    }
    /// So far off it stops.
    float room() const { return needsRoom() ? 5.f : sweetheartOf(who) == &ahead() ? 1.2f : 2.f * space(); }
    float space() const { return spaceBetween(who, ahead()); }
    void copyLeader();
};

void Following::copyLeader() {
    // Whoever is under arrest counts as low, but stands. Nobody dives for as long as the leader can, and a giant's
    // knees would be on either side of it.
    const bool isLow = ahead().anim && ahead().anim->value("Crouch") > 0;
    crouch(who, isLow && !who.isPoseDanceAnime && who.waterDepth() == 0 && areOfOneSize(who, ahead()));
    patience -= frameTime;
    constexpr float byThePool = 30;
    const bool swims =
        who.inBeach || who.inOnsen || (pool && flatDistance(pool->position(), who.object().position()) < byThePool);
    if (!swims && isDressedToSwim(who)) who.setSchoolUniform();
}

/// Until it has caught up, or sits where the leader sits.
Routine<> walkBehind(Following& now) {
    Character& who = now.who;
    who.goal = nullptr;
    who.goalBias = offsetFromLeader(who, now.ahead(), now.usual);
    who.calcPath();
    who.isGoal = who.isGoal2 = false;
    bool isInLane = false;
    const bool leavesRoom = now.needsRoom();  // until the leader gets on or off
    if (now.reachesPlayer()) who.isGoal = true;
    while (!who.isGoal && !who.isGoal2 && now.goesOn() && now.mayComeIn() && now.needsRoom() == leavesRoom &&
           !now.hasStreetShoes()) {
        now.copyLeader();
        constexpr float look = 0.2f;
        const vec3 from = now.ahead().object().position();
        co_await seconds(look);
        if (!now.goesOn()) co_return;
        if (now.reachesPlayer()) {
            who.isGoal = true;
            co_return;
        }
        const vec3 velocity = (now.ahead().object().position() - from) / look;
        const float leaders = flatLength(velocity);
        who.speed = paceBehind(now.away(), leaders) * (who.isMobile ? 2 : 1);
        const bool runs = leaders > 1 && now.runsWithPlayer();
        if (runs || isInLane) {
            who.goalBias = laneBeside(who, now.ahead(), runs ? velocity : vec3(0));
            who.calcPath();
        }
        isInLane = runs;
        if (now.away() >= 10 || !now.looksForSeat()) continue;
        co_await sitAlong(who, now.leader);
        now.looksAgain = timeNow() + 5;
        co_return;
    }
}

Routine<> stayBeside(Following& now) {
    constexpr double readable = 4;
    if (timeNow() - now.answered > readable) now.who.showTalkText("");
    if (now.who.anim) now.who.anim->set("speed", 0);
    now.who.LookAtNow(now.leader);
    while (now.goesOn() && now.away() < now.room() && !isTooNear(now.who, now.ahead()) && now.mayComeIn() &&
           !now.hasStreetShoes()) {
        if (now.looksForSeat()) {  // and stays where it is when there is none
            co_await sitAlong(now.who, now.leader);
            now.looksAgain = timeNow() + 5;
            continue;
        }
        now.copyLeader();
        standBeside(now.who, now.ahead());
        co_await seconds(0.3);
    }
}
}  // namespace

Routine<> waitOutside(Character& who, Character& host) {
    const int leader = host.no;
    auto isShutOut = [&] { return person(leader) && !mayFollow(who, *person(leader)); };
    auto mustWait = [&] {
        return isShutOut() && mayVisit(who, *person(leader)) && !hasGoneToBed(*person(leader)) && !who.main->isNight();
    };
    if (mustWait())
        who.showTalkText(words("ここで待ってるね", "I'll wait here"));
    else if (hasGoneToBed(host))
        who.showTalkText(words("おやすみ", "Good night"));
    who.speed = paceBehind(apart(who, host));
    while (isShutOut()) {
        const bool isOut = isOutside(who, *person(leader));
        if (!isOut) {
            who.goalBias = vec3(0);
            co_await who.walkNear(placeOutside(who, *person(leader)));
        }
        if (!mustWait()) co_return;
        co_await seconds(isOut ? 0.3f : 2.f);
    }
}

Routine<> Character::stateFollowMe() {
    const float patience = randomFloat(30, 60);
    if (isAskedToSeat(*this)) co_return co_await sitBeside(*this);
    if (goalNo < 0) goalNo = leaderNo;  // a chat came between it and its seat
    const bool comesByItself = leaderNo == goalNo;
    const int leader = leaderNo = goalNo;
    if (const std::string need = urgentNeed(*this); !need.empty() && !comesByItself) {
        showTalkText(need);
        leaderNo = -1;
        co_return goOnWith(st::freetime);
    }
    if (!comesByItself) exclaim("OK");
    standUp();
    Following now{*this, leader, patience};
    if (!comesByItself) now.answered = timeNow();
    constexpr float tooFar = 8;
    while (!isDead) {
        while (wait) co_await nextFrame();
        if (!now.goesOn()) break;
        LookAtTarget(leader);
        if (!now.mayComeIn()) {
            co_await waitOutside(*this, now.ahead());
            goalNo = leader;
            if (now.isAsked() && !now.mayComeIn()) now.patience = 0;  // so late, or at a home that it doesn't enter
            continue;
        }
        if (now.hasStreetShoes()) {
            co_await changeShoesOnTheWay(*this);
            goalNo = leader;
            continue;
        }
        co_await walkBehind(now);
        while (now.talks()) co_await nextFrame();
        if (!now.goesOn()) break;
        co_await stayBeside(now);
        while (now.talks()) co_await nextFrame();
        if (!now.goesOn()) break;
        co_await nextFrame();
        if (now.away() <= tooFar * now.space()) continue;
        showTalkText(words("待ってよ", "please\nwait"));
        angrySakura();
    }
    crouch(*this, false);
    if (now.isAsked() && now.mustLearn()) {  // and comes back at the end of it
        showTalkText(words("授業だね\nまたあとで", "Time for class\nSee you later"));
        co_await seconds(2);
        co_return goOnWith(st::gotoClassRoom);
    }
    leaderNo = -1;
    if (now.patience <= 0 && person(leader)) takeLeave(*this, *person(leader));
    const bool staysHome = main->isNight() && isAtOwnHome(*this);
    goOnWith(staysHome ? stateAtHome(*this) : st::freetime);
}
