// Evenings of those who have a home of their own.
#include <doctest/doctest.h>

#include "character/poses.h"
#include "core/first_day.h"
#include "engine/render/renderer.h"
#include "npc/requests.h"
#include "world/landmarks.h"

TEST_CASE("pupils put on pajamas at home, not in the street") {
    FirstDay day;
    day.play();
    Character& girl = *person(0);
    const MeshRef dressed = girl.skinRender->mesh();
    day.main->leapTo(clockAt(22, 30));
    day.pass(3);
    REQUIRE(girl.state == st::home);
    CHECK(girl.skinRender->mesh() == dressed);
    girl.object().setPosition(day.main->pointAt(point::bed0)->position());
    send(girl, st::home);
    for (int i = 0; i < 30 && !isAsleep(girl); i++) day.pass(1);
    REQUIRE(isAsleep(girl));
    CHECK(girl.skinRender->mesh() != dressed);
    send(girl, st::gotoGate);
    day.pass(1);
    CHECK(girl.skinRender->mesh() == dressed);
}
