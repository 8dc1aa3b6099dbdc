#include "social/company.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

bool isBeyondCall(const Character& who) {
    return isOneOf(who.state, {st::escape, st::escape2, st::gotoAccident, st::gotoCapture, st::gotoPrison});
}

namespace {
bool isAwake(const Character& who) {
    return !who.isSleep && !who.sleep && !who.isRocked && !who.isIced && !who.zomFlag && who.isDakkoed < 0;
}

template <class F>
void askThoseNear(Character& who, F&& each) {
    constexpr float earshot = 6;
    for (Character& one : everybody())
        if (&one != &who && isAwake(one) && !one.freeze && !isBeyondCall(one) && one.state != st::FollowMe &&
            one.state != st::Call && glm::distance(one.object().position(), who.object().position()) <= earshot)
            each(one);
}
}  // namespace

void sendFollowMe(Character& who) {
    who.showTalkText(words("ついてきて", "跟我来"));
    askThoseNear(who, [&](Character& one) { send(one, st::FollowMe, who); });
}

void sendCall(Character& who) {
    who.showTalkText(words("こっちにきて", "Call"));
    askThoseNear(who, [&](Character& one) {
        one.reportNo = who.no;
        send(one, st::Call, who.object().position());
    });
}

void sendByeBye(Character& who) {
    who.showTalkText(words("Bye Bye", "Bye Bye"));
    for (Character& one : everybody())
        if (&one != &who && isAwake(one) &&
            (one.state == st::Call || (one.state == st::FollowMe && one.goalNo == who.no)))
            send(one, st::freetime);
}

namespace {
float paceBehind(float distance) {
    for (auto [beyond, pace] : {std::pair(30.f, 5.f), {20.f, 4.f}, {10.f, 3.f}, {5.f, 2.f}})
        if (distance > beyond) return pace;
    return 1.5f;
}

bool rests(const Character& who) { return who.isSitdown || (who.isCrouch && who.isPoseDanceAnime); }

/// The free place that is nearest to somebody who sits.
Seat seatBeside(const Character& who, const Character& leader) {
    constexpr float near = 4;
    if (!who.main2) return {};
    std::vector<ObjectRef> places;
    for (const auto* list : {&Main::freeSeat, &who.main2->libChairs, &who.main2->CouncilChairs, &who.main2->SeaChairs})
        for (const ObjectRef& place : *list)
            if (place && !isTaken(*place, who) && glm::distance(place->position(), leader.object().position()) < near)
                places.push_back(place);
    auto nearer = [&](const ObjectRef& a, const ObjectRef& b) {
        return glm::distance(a->position(), leader.object().position()) <
               glm::distance(b->position(), leader.object().position());
    };
    const auto best = std::min_element(places.begin(), places.end(), nearer);
    return best == places.end() ? Seat() : takeSeat(who, *best);
}

/// Sits down, too, as long as the leader sits.
Routine<> sitAlong(Character& who, int leader) {
    auto leaderRests = [&] { return person(leader) && rests(*person(leader)); };
    if (Seat seat = seatBeside(who, *person(leader))) {
        who.goal = seat.place;
        who.goalNo = -1;
        const bool arrived = co_await who.walkNear(seat.place->position());
        if (arrived && leaderRests()) {
            who.sitDown(*seat.place);
            while (leaderRests() && who.state == st::FollowMe) co_await seconds(0.3);
            who.standUp();
        }
        who.goal = nullptr;
        who.goalNo = leader;
    } else {
        co_await who.stateKaguChair2();
    }
}
}  // namespace

Routine<> Character::stateFollowMe() {
    float patience = randomFloat(30, 60);
    const int leader = goalNo;
    showTalkText("OK");
    standUp();
    auto follows = [&] { return state == st::FollowMe && goalNo >= 0 && patience > 0 && person(leader); };
    auto copy = [&] {
        isCrouch = person(leader)->isCrouch;
        pose("Crouch", isCrouch && !isPoseDanceAnime);
        patience -= frameTime;
    };
    auto away = [&] { return glm::distance(person(leader)->object().position(), object().position()); };
    constexpr float beside = 2, tooFar = 8;
    while (!isDead) {
        while (wait) co_await nextFrame();
        if (!follows()) break;
        LookAtTarget(leader);
        goal = nullptr;
        calcPath();
        isGoal = isGoal2 = false;
        while (!isGoal && !isGoal2 && follows()) {
            copy();
            co_await seconds(0.2);
            if (!follows()) break;
            speed = paceBehind(away()) * (isMobile ? 2 : 1);
            if (away() < 10 && rests(*person(leader))) {
                co_await sitAlong(*this, leader);
                break;
            }
        }
        while (isCommunicate) co_await nextFrame();
        if (!follows()) break;
        showTalkText("");
        if (anim) anim->set("speed", 0);
        LookAtNow(leader);
        while (follows() && away() < beside && !rests(*person(leader))) {
            copy();
            co_await seconds(0.3);
        }
        while (isCommunicate) co_await nextFrame();
        if (!follows()) break;
        co_await nextFrame();
        if (away() <= tooFar) continue;
        showTalkText(words("待ってよ", "please\nwait"));
        angrySakura();
    }
    isCrouch = false;
    goOnWith(st::freetime);
}

Routine<> Character::stateCall() {
    const int caller = reportNo;
    float patience = randomFloat(10, 30);
    LookAtNow(caller);
    standUp();
    isGoal = isGoal2 = false;
    while (!isGoal && !isGoal2) co_await seconds(0.2);
    for (; patience > 0 || Main::isGameOver; patience -= frameTime) {
        if (!isCommunicate) LookAtNow(caller);
        co_await nextFrame();
    }
    goOnWith(st::freetime);
}
