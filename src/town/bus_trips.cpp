// Trips to the sea by bus. The bus itself takes waiting people aboard and sets them down (world/rides/bus.cpp).
#include "character/aboard.h"
#include "character/everybody.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

namespace {
/// Walks to a stop. False if the stop doesn't exist.
Routine<bool> standAt(Character& who, size_t stop) {
    const ObjectRef place = landmark(who.main2, stop);
    if (!place) co_return false;
    who.showTalkText(words("バス停に行きます", "I'll go to\nbus stop."));
    who.speed = randomFloat(2, 3);
    constexpr float room = 2.5f;  // metres round the stop for all who wait
    while (!co_await who.gotoPos(who.getEscapePos(place->position(), room))) co_await seconds(2);
    who.object().setRotation(place->rotation());
    who.personalSpace();
    co_return true;
}

/// Waits near the stop, where the bus calls people. Returns there after being pushed away.
Routine<> waitAt(Character& who, size_t stop, std::string arrived) {
    constexpr float near = 12;
    while (co_await standAt(who, stop)) {
        who.showTalkText(arrived);
        const ObjectRef place = landmark(who.main2, stop);
        while (!isFree(who) || flatDistance(who.object().position(), place->position()) < near) co_await seconds(2);
    }
}
}  // namespace

Routine<> waitForBusToSea(Character& who) {
    const ObjectRef sea = landmark(who.main2, mark::beach), stop = landmark(who.main2, mark::busStopTown);
    auto away = [&](const ObjectRef& place) { return glm::distance(place->position(), who.object().position()); };
    if (!stop || (sea && away(stop) > 0.5f * away(sea))) co_return who.goOnWith(st::sea);  // near enough to walk
    who.nextState = st::sea;  // also after a snack on the way
    co_await waitAt(who, mark::busStopTown, words("海に行きます", "I'll go to\nsea."));
}

Routine<> waitForBusHome(Character& who) { co_await waitAt(who, mark::busStopBeach, ""); }

namespace {
/// What a person does next who has left the bus before its stop.
int wayFromHere(const Character& who) {
    constexpr float coast = -160;
    const bool isSeaside = who.object().position().z < coast;
    if (who.nextState == st::sea) return isSeaside ? st::sea : st::busStop1;
    if (isSeaside) return st::busStop2;
    return who.nextState >= 0 ? who.nextState : int(st::freetime);
}

/// Turns a passenger who talks to nobody to the window on their side.
Routine<> turnToWindow(Character& who) {
    constexpr float takes = 0.8f;
    for (float left = takes; left > 0 && who.isBus && who.isGoal && !who.isCommunicate; left -= frameTime) {
        const quat window = yaw(who.object().localPosition().x < 0 ? -90 : 90);
        who.object().setLocalRotation(blend(who.object().localRotation(), window, 6 * frameTime));
        co_await nextFrame();
    }
}
}  // namespace

Routine<> strollAboard(Character& who) {
    const auto isAboard = [&] { return who.isBus || who.isMobile || who.strapped; };
    const auto floor = [&](vec3 at) {
        return vec3(std::clamp(at.x, -who.rideRangeX, who.rideRangeX), who.rideFloorY,
                    std::clamp(at.z, -who.rideRangeZ, who.rideRangeZ));
    };
    while (isAboard()) {
        who.speed = randomFloat(0.4f, 0.6f);
        const ObjectRef car = carrierOf(who);
        const vec3 here = floor(who.object().localPosition());
        const vec3 wish = floor(here + vec3(randomFloat(-2, 2), 0, randomFloat(-3, 3)));
        who.goalPos = car ? standingRoom(who, *car, wish).value_or(here) : wish;
        who.isGoal = who.isGoal2 = false;
        while (!who.isGoal && !who.isGoal2 && isAboard()) co_await nextFrame();
        if (who.isBus) co_await turnToWindow(who);
        co_await who.scaledWait(5, 10);
    }
    who.goOnWith(wayFromHere(who));
}
