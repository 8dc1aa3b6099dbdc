// Jumps of the clock: puts people where they would be at the new time, so that the player needn't wait for them.
#include "character/everybody.h"
#include "combat/bodies.h"
#include "core/lessons.h"
#include "core/steps.h"
#include "core/whole_cast.h"
#include "costume/outfits.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "npc/activities.h"
#include "npc/clubs.h"
#include "npc/doing.h"
#include "npc/homes.h"
#include "social/company.h"
#include "town/errands.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

namespace {
/// Calls `move` for all students and staff who can be moved. People who are out with a friend, carried or locked up
/// stay where they are.
template <class F>
void forSchool(F&& move) {
    wholeCast({}, [&](Character& who) {
        const bool isOut = comesBack(who) || bearerOf(who) || who.mayuFlag || who.isJailed;
        if (!isTownsfolk(who) && !who.isDead && !who.isLeftOut && !isSteered(who) && !isOut) move(who);
    });
}

/// Hunger after this time without a meal, on an ordinary day.
float hungerAfter(float time) { return std::max(0.f, time) / clockAt(1) * 13; }

/// Hunger at this time of day, since breakfast or lunch.
float hungerAt(float clock) {
    constexpr float breakfast = clockAt(7), lunch = clockAt(12);
    return hungerAfter(clock - (clock < lunch ? breakfast : lunch));
}

/// Removes food from the hand, as if it had been eaten.
void finishMeal(Character& who) {
    if (!isMeal(who.holdItem)) return;
    who.itemDelete();
    who.hungry = std::min(who.hungry, hungerAt(who.main->datetime));
}

/// Puts a person there at once and ends their ride, their walk and their words. Otherwise they would go on through
/// walls.
void appear(Character& who, vec3 place, const quat& facing) {
    stepOff(who);
    who.showTalkText("");
    who.object().setPose(place, facing);
    who.path.corners.clear();
    who.index = who.length = 0;
    who.isGoal = true;
}

/// Puts a person within a few steps of `middle`, on the same floor.
void appearNear(Character& who, vec3 middle, float spread, const quat& facing) {
    vec3 place = middle + vec3(randomFloat(-spread, spread), 0, randomFloat(-spread, spread));
    if (!nav::nearest(place, 1, place) || !nav::canReach(place, middle)) place = middle;
    appear(who, place, facing);
}
quat anyway() { return yaw(randomFloat(0, 360)); }

bool hasComeIn(const Character& who) {
    constexpr float counter = 2;  // metres; the clerk doesn't change shoes, but has to be at the counter
    if (who.isExit) return false;
    return who.type == clerk ? who.shop && flatDistance(who.object().position(), who.shop->position()) < counter
                             : who.shoes == 1;
}

void comeIn(Main& main, Character& who) {
    bringBack(who);
    stepOff(who);
    refreshForMorning(main, who);
    who.shoes = 1;
    who.setSchoolUniform();
    if (ObjectRef seat = who.getMySeat()) {
        vec3 behind = seat->position() - seat->forward();
        nav::nearest(behind, 1, behind);
        appear(who, behind, seat->rotation());
    }
    if (who.type == student && who.myDesk) who.takeBag();
    request(who, st::freetime);
}

/// Hangs the school bag beside the desk.
void hangUp(Character& who) {
    if (who.type == student) who.hangUpBag(who.holdItem2, who.isItemHave2);
}
}  // namespace

void Main::gatherAtSchool() {
    forSchool([&](Character& who) {
        finishMeal(who);
        if (!hasComeIn(who)) comeIn(*this, who);
        hangUp(who);
        who.hungry = std::max(who.hungry, hungerAt(datetime) * randomFloat(0.8f, 1.2f));
    });
}

void meetClass(Main& main) {
    constexpr float room = 8;  // metres; people who are nearer walk to their seats
    forSchool([&](Character& who) {
        const ObjectRef seat = who.getMySeat();
        if (!seat || glm::distance(seat->position(), who.object().position()) <= room) return;
        comeIn(main, who);
        hangUp(who);
    });
}

void meetClubs(Main& main) {
    forSchool([&](Character& who) {
        const ClubHour* hour = clubHourOf(who.clubNo);
        const ObjectRef room = clubRoom(main, who.clubNo);
        if (who.type != student || who.state != st::finStudyAll || !hour || !room) return;
        if (const int outfit = hour->outfit(who.sex); outfit >= 0 && !hour->isDressed(who)) putOn(who, outfit);
        appearNear(who, room->position(), 2, room->rotation());
    });
}

void Main::sendHome() {
    forSchool([&](Character& who) {
        if (who.isExit || isOneOf(who.state, {st::home, st::home2})) return;
        finishMeal(who);
        stepOff(who);
        refreshForMorning(*this, who);
        leaveBagAtHome(who);
        setStartPos(who.type, who.no);
        if (who.no < homes::townHouses)  // the others leave the game for the night
            request(who, stateAtHome(who));
        else
            who.isExit = true;
    });
}

namespace {
/// Ends a ride for people who wait for a bus or the ropeway, or sit in it, as if they had arrived.
void endRide(Character& who) {
    const bool isAboard = who.state == st::mobile && who.isBus;
    const int next = who.state == st::busStop1               ? int(st::sea)
                     : who.state == st::liftStop1            ? int(st::ski)
                     : who.state == st::busStop2 || isAboard ? who.nextState
                                                             : int(st::none);
    if (!isAboard && !isOneOf(who.state, {st::busStop1, st::busStop2, st::liftStop1})) return;
    constexpr float overTheBeach = 12, atTheSlope = 3, atTheStop = 5;
    const bool toSea = next == st::sea, toSlope = next == st::ski;
    const ObjectRef place = landmark(who.main2, toSea ? mark::beach : toSlope ? mark::slopeTop : mark::busStopTown);
    if (!place) return;
    if (isInSportswear(who)) who.setSchoolUniform();
    appearNear(who, place->position(), toSea ? overTheBeach : toSlope ? atTheSlope : atTheStop, anyway());
    who.state = next >= 0 ? next : int(st::freetime);
    who.newGoal();
}

/// Puts people at the end of their path as soon as it is planned.
Routine<> endWays(Ref<Main> main) {
    constexpr float untilKnown = 1.5f, far = 8;
    std::vector<bool> isThere(Main::chcc.size());
    for (float left = untilKnown; left > 0 && main; left -= frameTime) {
        forSchool([&](Character& who) {
            const size_t no = size_t(who.no);
            const bool goesOut = isOneOf(who.state, {st::shrine, st::amusument, st::cafe, st::buffets, st::library,
                                                     st::onsen, st::gotoLocker, st::StandStore});
            if (no >= isThere.size() || isThere[no] || !goesOut || who.isGoal || who.path.corners.empty()) return;
            const vec3 there = who.path.corners.back();
            isThere[no] = true;
            if (glm::distance(there, who.object().position()) > far) appear(who, there, who.object().rotation());
        });
        co_await nextFrame();
    }
}
}  // namespace

void growHungryOnDayOff(float time) {
    forSchool([&](Character& who) {
        const float bearable = randomFloat(15, 60);  // people who were hungrier have eaten
        who.hungry = std::max(who.hungry, std::min(who.hungry + hungerAfter(time), bearable));
    });
}

void arriveOnDayOff(Main& main) {
    forSchool(endRide);
    main.start(endWays(&main));
}

void spreadAfterSchool(Main& main) {
    constexpr float last = clockAt(18, 30);  // by then the building is empty
    const float gone = std::clamp((main.datetime - clockAt(18)) / (last - clockAt(18)), 0.3f, 1.f);
    const ObjectRef ways[] = {
        find("/WayPoint/TopMenu"),  // in front of the entrance, and from there into town
        find("/WayPoint/SpawnP"),  find("/WayPoint/Cafe"),      landmark(main.main2, mark::busStopTown),
        find("/WayPoint/shop2"),   find("/WayPoint/Playground")};
    const int reached = 1 + int(gone * float(std::size(ways) - 1));
    forSchool([&](Character& who) {
        if (who.state != st::gotoGate2 || who.type == clerk) return;
        if (who.type == student && !isBagAtHome(who)) who.takeBag();
        if (who.type == student && !who.isUniform(who.no)) who.setSchoolUniform();
        const bool swims = who.waterDepth() > 0;  // swimmers stay there, and wear no uniform
        if (!chance(gone)) {                      // still at the shoe lockers
            const int row = Main::getMyClassNo(who.no) - 1;
            const ObjectRef shoes = find("/SCHOOL_ALL/SCHOOL_EQUIP/shoesLocker (" + std::to_string(row) + ")");
            const bool isThere = who.type == student && shoes && (swims || chance(0.5f));
            if (isThere) appearNear(who, shoes->toWorld({0, 0, 2}), 1.5f, anyway());
            if (isThere || !swims) return;
        }
        const ObjectRef& place = ways[randomInt(0, reached - 1)];
        if (!place) return;
        who.shoes = 0;
        wearDayClothes(who);
        constexpr float crowd = 7;
        appearNear(who, place->position(), crowd, anyway());
        request(who, st::freetime);
    });
}
