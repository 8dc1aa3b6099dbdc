// A day in the amusement park. The Ferris wheel itself takes waiting people aboard and sets them down again
// (core/amusements.cpp).
#include "character/claims.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "town/pastimes.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
Routine<> waitForWheel(Character& who, const Pastime& pastime) {
    const ObjectRef platform = landmark(who.main2, mark::wheelBoarding);
    if (!platform) co_return;
    who.showTalkText(words("観覧車に乗ります", "I'll ride\nferris wheel."));
    if (!co_await who.gotoPosBias(platform->position())) co_return;
    who.personalSpace();
    Holding still(who, &Character::wait);
    co_await seconds(pastime.longest);
    who.showTalkText(words("もういいです", "Maybe later"));
    co_await seconds(2);
}

/// Sits on a bench of the park. If none is free, the person strolls on.
Routine<> sitOnBench(Character& who, const Pastime& pastime) {
    constexpr float near = 25;
    const ObjectRef middle = landmark(who.main2, mark::amusementPark);
    if (!middle) co_return;
    std::vector<ObjectRef> benches;
    for (const ObjectRef& bench : who.main2->SeaChairs)
        if (bench && flatDistance(bench->position(), middle->position()) < near) benches.push_back(bench);
    co_await restOn(who, benches, pastime);
}

constexpr Pastime pastimes[] = {
    {1, sitOnBench, 30, 60}, {1, strikePose, 10, 20}, {1, rest, 10, 20}, {1, waitForWheel, 20, 20}};
constexpr Outing park{mark::amusementPark, 7, pastimes, {}, 0.5f};
}  // namespace

Routine<> visitAmusementPark(Character& who) {
    return visit(who, park, words("遊園地に行きます", "I'll go to\namusument park."));
}
