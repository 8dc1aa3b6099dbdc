#include "town/pastimes.h"

#include "character/bystanders.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "town/errands.h"
#include "town/purse.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {

const Pastime& choose(std::span<const Pastime> pastimes) {
    int all = 0;
    for (const Pastime& one : pastimes) all += one.share;
    int drawn = randomInt(0, all - 1);
    for (const Pastime& one : pastimes)
        if ((drawn -= one.share) < 0) return one;
    return pastimes.back();
}

Routine<> stroll(Character& who, vec3 middle, float reach) {
    who.showTalkText("");
    who.speed = randomFloat(1, 2.5f);
    const vec3 place = drawFreePlace(who, middle, [&] { return who.getEscapePos(middle, reach); });
    if (!co_await who.walkNear(place)) co_return;
    who.personalSpace();
    who.emotion += 5;
    co_await who.scaledWait(4, 30);
}

/// Eats the food in the hand, or buys some at a stand. False if the person isn't hungry enough.
Routine<bool> eatSomething(Character& who, const Outing& outing) {
    if (who.isFoods(who.holdItem)) {
        if (who.hungry <= 10 || !chance(outing.eats)) co_return false;
        Holding still(who, &Character::wait);
        co_await haveSnack(who);
        co_return true;
    }
    if (who.hungry <= outing.appetite || who.holdItem || who.money < snackPrice) co_return false;
    if (playerAwaitsGuests(*who.main, outing.stands))
        who.standNo = who.main->playerStandStoreNo;
    else if (!outing.stands.empty() && chance(outing.buys))
        who.standNo = outing.stands[size_t(randomInt(0, int(outing.stands.size()) - 1))];
    else
        co_return false;
    co_await buySweets(who);
    co_return true;
}
}  // namespace

bool isBedtime(const Character& who) { return isOfSchool(who.type) && who.main->isBetween(clockAt(21), clockAt(6)); }

bool hasRoom(const Character& who, vec3 place, Pose pose) {
    return !isAnybodyAt(place, pose == Pose::lie || pose == Pose::sleep ? 2 : 0.8f, who);
}

Routine<> spendTime(Character& who, const Outing& outing) {
    const ObjectRef place = landmark(who.main2, outing.middle);
    if (!place) co_return who.goOnWith(st::freetime);
    const vec3 middle = place->position();
    who.goalBias = vec3(0);
    for (;; co_await nextFrame()) {
        while (who.isCommunicate) co_await nextFrame();
        if (isBedtime(who)) {
            who.nextState = st::afterSchool;
            co_return who.goOnWith(who.inBeach ? st::busStop2 : st::afterSchool);
        }
        if (who.hasLesson()) co_return who.goOnWith(st::freetime);  // free time sends them to the lesson
        if (outing.dress) outing.dress(who);
        co_await who.stateKaguChair();
        // Strolls on first, so that somebody who has just said goodbye to a friend doesn't sit down among the others.
        if (outing.reach > 0) co_await stroll(who, middle, outing.reach);
        who.speed = randomFloat(1, 2.5f);
        const Pastime& next = choose(outing.pastimes);
        if (!co_await eatSomething(who, outing) && next.begin) co_await next.begin(who, next);
    }
}

Routine<bool> goThere(Character& who, const Outing& outing, std::string word) {
    constexpr float there = 25;
    const ObjectRef place = landmark(who.main2, outing.middle);
    if (!place) co_return false;
    if (glm::distance(place->position(), who.object().position()) <= there) co_return true;
    who.showTalkText(word);
    who.speed = randomFloat(2.6f, 3.2f);
    if (!co_await who.gotoPosBias(place->position())) co_return false;
    who.personalSpace();
    co_return true;
}

Routine<> visit(Character& who, const Outing& outing, std::string word) {
    if (!co_await goThere(who, outing, word)) co_return who.goOnWith(st::freetime);
    co_await spendTime(who, outing);
}

namespace {
/// True if others could get past somebody who sits there. On a veranda or its steps they couldn't.
bool leavesWay(vec3 place) {
    constexpr float wide = 1.1f, level = 0.2f;
    const auto isFree = [&](vec3 way) {
        const vec3 end = nav::walkStraight(place, place + way);
        return flatDistance(end, place) > 0.95f * wide && std::abs(end.y - place.y) < level;
    };
    for (float turn : {0.f, 45.f, 90.f, 135.f})
        if (const vec3 across = yaw(turn) * vec3(wide, 0, 0); !isFree(across) && !isFree(-across)) return false;
    return true;
}
}  // namespace

Routine<> rest(Character& who, const Pastime& pastime) {
    const vec3 here = who.object().position();
    if (!hasRoom(who, here, pastime.pose) || (pastime.pose != Pose::stand && !leavesWay(here))) co_return;
    who.showTalkText("");
    Holding still(who, &Character::wait);
    takePose(who, pastime.pose);
    co_await stay(who, pastime.shortest, pastime.longest);
    who.standUp();
}

Routine<> strikePose(Character& who, const Pastime& pastime) {
    if (!hasRoom(who, who.object().position(), pastime.pose)) co_return;
    who.showTalkText("");
    Holding still(who, &Character::wait);
    Main::poseOrDance(who.no);
    co_await stay(who, pastime.shortest, pastime.longest);
    who.standUp();
}

Routine<> restOn(Character& who, const std::vector<ObjectRef>& places, const Pastime& pastime) {
    const Seat seat = takeNearest(who, places);
    if (!seat || !co_await who.walkTo(seat.place) || !seat.place) co_return;
    who.showTalkText("");
    if (!co_await waitForSeat(who, seat.place)) co_return;
    Holding still(who, &Character::wait);
    settle(who, *seat.place);
    co_await stay(who, pastime.shortest, pastime.longest);
    who.standUp();
}

int shrineOrPark(const Character& who) { return who.main->isWeekend() && chance(0.5f) ? st::amusument : st::shrine; }
