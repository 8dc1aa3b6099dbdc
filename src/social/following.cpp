// Following a leader: the speed, and copying what the leader does.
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
/// True for a student at their own desk during a lesson. Followers don't stand round them then.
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
/// True if the host went to bed for the night, also on autopilot. Guests leave then.
bool hasGoneToBed(const Character& host) {
    return isAsleep(host) && !host.sleep && host.main->isBetween(clockAt(18), clockAt(7));
}

constexpr float fastest = 5;

/// The follower's speed: faster the farther away the leader is. If the leader runs, the follower stays a step or two
/// behind.
float paceBehind(float distance, float leaders = 0) {
    constexpr float twoSteps = 1.4f;
    const float least = std::min((distance > twoSteps ? 1.1f : 0.9f) * leaders, fastest);
    for (auto [beyond, pace] : {std::pair(30.f, fastest), {20.f, 4.f}, {10.f, 3.f}, {5.f, 2.f}})
        if (distance > beyond) return std::max(pace, least);
    return std::max(1.5f, least);
}

/// The nearest free seat beside a sitting leader.
Seat seatBeside(const Character& who, const Character& leader) {
    constexpr float near = 4;
    if (!who.main2) return {};
    std::vector<ObjectRef> places;
    for (const auto* list : {&Main::freeSeat, &who.main->CafeChair, &who.main2->BuffetsChairs, &who.main2->libChairs,
                             &who.main2->CouncilChairs, &who.main2->SeaChairs})
        for (const ObjectRef& place : *list)
            if (place && mayComeFirst(*place, who) &&
                glm::distance(place->position(), leader.object().position()) < near)
                places.push_back(place);
    for (const Ref<chair>& one : everyOf<chair>())  // round a table at home, or at the foot bath
        if (isOneOf(one->object().name(), {"chair01", "Bench"}) && mayComeFirst(one->object(), who) &&
            isInCompany(one->object().position(), leader))
            places.emplace_back(one->object());
    auto nearer = [&](const ObjectRef& a, const ObjectRef& b) {
        return glm::distance(a->position(), leader.object().position()) <
               glm::distance(b->position(), leader.object().position());
    };
    const auto best = std::min_element(places.begin(), places.end(), nearer);
    return best == places.end() ? Seat() : comeFirst(who, *best);
}

/// Sits down for as long as the leader sits.
Routine<> sitAlong(Character& who, int leader) {
    const int activity = activityOf(who);
    auto leaderRests = [&] { return person(leader) && invitesToSit(*person(leader)); };
    if (Seat seat = seatBeside(who, *person(leader))) {
        who.goalBias = vec3(0);  // stops exactly at the seat
        const bool arrived = co_await who.walkTo(seat.place);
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

/// True if the follower was sent to a seat instead of to the person beside it.
bool isAskedToSeat(const Character& who) {
    const Ref<Character> other = who.leaderNo < 0 ? person(who.goalNo) : nullptr;
    return other && who.goal && who.goal != other->object();
}

/// Sits beside the other person without becoming a follower: leaves when a bell calls, and stays when the other person
/// leaves.
Routine<> sitBeside(Character& who) {
    who.state = st::freetime;
    co_await sitAlong(who, who.goalNo);
    who.goalNo = -1;
    who.goOnWith(st::freetime);
}

/// The need that has to be met before following; empty if there is none.
std::string urgentNeed(const Character& who) {
    if (who.hungry >= farTooHungry) return words("腹減ったあ", "I'm hungry.");
    return who.urine >= 80 && !cabinOfHost(who) ? words("トイレ行きたい", "I need\n the restroom.") : std::string();
}

}  // namespace

namespace {
/// The state of one walk behind a leader.
struct Following {
    Character& who;
    const int leader;
    float patience;
    const vec3 usual = who.goalBias;  ///< this follower's usual place beside the leader
    const ObjectRef pool = find("/WayPoint/pool");
    double looksAgain = 0;  ///< when to look for a seat again after finding none

    Character& ahead() const { return *person(leader); }
    float away() const { return glm::distance(ahead().object().position(), who.object().position()); }
    bool isAsked() const {
        return isOneOf(who.state, {st::FollowMe, st::talking}) && who.goalNo >= 0 && patience > 0 && person(leader);
    }
    bool mustLearn() const { return isOneOf(who.type, {student, classTeacher}) && sitsInClass(ahead()); }
    bool goesOn() const { return isAsked() && !mustLearn(); }
    bool mayComeIn() const { return mayFollow(who, ahead()); }
    bool needsRoom() const { return ::needsRoom(ahead(), who); }
    /// True if the follower came in from the street without passing their shoe locker.
    bool hasStreetShoes() const { return who.shoes == 0 && who.isIndoors && wearsOthersShoes(who); }
    bool looksForSeat() const { return invitesToSit(ahead()) && !needsRoom() && timeNow() >= looksAgain; }
    /// Also while both are turning to each other.
    bool talks() const { return who.isCommunicate || who.state == st::talking; }
    /// True if the follower is beside the standing player. Their usual place may be on the other side, and walking
    /// there would lead through the player.
    bool reachesPlayer() const {
        const bool isOnTheWay = !who.wait && !who.isBus && !needsRoom();
        return isOnTheWay && isSteered(ahead()) && ahead().speed <= 0 && away() < 1.1f * space();
    }
    /// True if the follower is near enough to be seen beside the running player.
    bool runsWithPlayer() const {
        constexpr float near = 8;
        return isSteered(ahead()) && ahead().cameraTransform && !needsRoom() && !who.isMobile && !who.isBus &&
               away() < near;
    }
    /// Metres to the leader at which the follower stops.
    float room() const { return needsRoom() ? 5.f : sweetheartOf(who) == &ahead() ? 1.2f : 2.f * space(); }
    float space() const { return spaceBetween(who, ahead()); }
    void copyLeader();
};

void Following::copyLeader() {
    // Followers crouch with their leader. Not if the leader is arrested, which also counts as crouching; not in water,
    // since followers can't dive as long; and not beside a giant, whose knees would be on both sides of them.
    const bool isLow = ahead().anim && ahead().anim->value("Crouch") > 0;
    crouch(who, isLow && !who.isPoseDanceAnime && who.waterDepth() == 0 && areOfOneSize(who, ahead()));
    patience -= frameTime;
    constexpr float byThePool = 30;
    const bool swims =
        who.inBeach || who.inOnsen || (pool && flatDistance(pool->position(), who.object().position()) < byThePool);
    if (!swims && isDressedToSwim(who)) who.setSchoolUniform();
}

/// Walks until the follower has caught up, or sits where the leader sits.
Routine<> walkBehind(Following& now) {
    Character& who = now.who;
    who.goal = nullptr;
    who.goalBias = offsetFromLeader(who, now.ahead(), now.usual);
    who.calcPath();
    who.isGoal = who.isGoal2 = false;
    bool isInLane = false;
    const bool leavesRoom = now.needsRoom();  // this walk ends when it changes, since the leader gets on or off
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
    if (now.who.anim) now.who.anim->set("speed", 0);
    now.who.LookAtNow(now.leader);
    while (now.goesOn() && now.away() < now.room() && !isTooNear(now.who, now.ahead()) && now.mayComeIn() &&
           !now.hasStreetShoes()) {
        if (now.looksForSeat()) {  // stays in place if there is none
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
    who.showTalkText("");  // the host is back
}

Routine<> Character::stateFollowMe() {
    const float patience = randomFloat(30, 60);
    if (isAskedToSeat(*this)) co_return co_await sitBeside(*this);
    if (goalNo < 0) goalNo = leaderNo;  // a talk came between the follower and the seat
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
    constexpr float tooFar = 8;
    while (!isDead) {
        while (wait) co_await nextFrame();
        if (!now.goesOn()) break;
        LookAtTarget(leader);
        if (!now.mayComeIn()) {
            co_await waitOutside(*this, now.ahead());
            goalNo = leader;
            // It is too late, or a home that this person doesn't enter.
            if (now.isAsked() && !now.mayComeIn()) now.patience = 0;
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
        exclaim(words("待ってよ", "please\nwait"));
        angrySakura();
    }
    crouch(*this, false);
    if (now.isAsked() && now.mustLearn()) {  // returns after the lesson
        showTalkText(words("授業だね\nまたあとで", "Time for class\nSee you later"));
        co_await seconds(2);
        co_return goOnWith(st::gotoClassRoom);
    }
    leaderNo = -1;
    if (now.patience <= 0 && person(leader)) takeLeave(*this, *person(leader));
    const bool staysHome = main->isNight() && isAtOwnHome(*this);
    goOnWith(staysHome ? stateAtHome(*this) : st::freetime);
}
