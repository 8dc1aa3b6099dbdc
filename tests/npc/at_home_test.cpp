// Evenings at home, and the school bag that is taken there.
#include <doctest/doctest.h>

#include "character/poses.h"
#include "core/first_day.h"
#include "engine/render/renderer.h"
#include "items/holding.h"
#include "npc/requests.h"
#include "world/landmarks.h"

TEST_CASE("students wear pajamas in bed, but not in the street") {
    FirstDay day;
    day.play();
    Character& girl = *person(0);
    // The mesh worn by day is the measure for all later checks: the same at home, another one
    // asleep in bed, and the same again on the way out.
    const MeshRef dressed = girl.skinRender->mesh();
    day.main->leapTo(clockAt(22, 30));
    day.pass(3);
    REQUIRE(girl.state == st::home);
    CHECK(girl.skinRender->mesh() == dressed);
    girl.object().setPosition(day.main->pointAt(point::bed0)->position());
    send(girl, st::home);
    // Falling asleep takes a varying time, so it is awaited for up to 30 rounds.
    for (int i = 0; i < 30 && !isAsleep(girl); i++) day.pass(1);
    REQUIRE(isAsleep(girl));
    CHECK(girl.skinRender->mesh() != dressed);
    send(girl, st::gotoGate);
    day.pass(1);
    CHECK(girl.skinRender->mesh() == dressed);
}

TEST_CASE("a student fetches their stolen school bag from the thief's desk") {
    FirstDay day;
    day.play();
    day.main->leapTo(clockAt(11, 50));
    day.pass(1);
    Character &girl = *person(0), &thief = *person(Character::playerNo);
    // Sets up the theft by hand: nothing on her back, and the bag lying on the other's desk.
    girl.holdItem2 = nullptr;
    girl.myBag->setParent(thief.myDesk);
    girl.myBag->setLocalPose({0.39f, 0.055f, 0}, yaw(90));
    day.stand(girl, girl.myDesk->position() - girl.myDesk->forward(), girl.myDesk->position());
    send(girl, st::gotoGate2);
    for (int i = 0; i < 60 && !holderOf(girl.myBag); i++) day.pass(1);
    REQUIRE(holderOf(girl.myBag) == Ref<Character>(girl));
    // She has to be near the thief's desk when she gets the bag, which shows that she walked there
    // and it didn't come to her.
    CHECK(flatDistance(girl.object().position(), thief.myDesk->position()) < 2);
}
