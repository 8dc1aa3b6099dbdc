#include "world/seats.h"

#include "character/everybody.h"
#include "engine/nav/navigation.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/trip.h"

TEST_CASE("in front of every seat or beside it there is floor from which people sit down") {
    Trip trip;
    int seats = 0;
    for (const Ref<chair>& seat : everyOf<chair>()) {
        const Object& place = seat->object();
        if (place.getAbove<Character>() || !place.isOn()) continue;
        CAPTURE(place.path());
        const vec3 floor = beforeSeat(*trip.friend_, place);
        vec3 ground;
        CHECK(nav::nearest(floor, 0.1f, ground));
        CHECK(flatDistance(floor, place.position()) > 0.35f);
        CHECK(flatDistance(floor, place.position()) < 1.3f);
        seats++;
    }
    CHECK(seats > 200);
}

TEST_CASE("people walk up to a bench, sit down, and leave it without standing in it") {
    Trip trip;
    Character& who = *trip.friend_;
    const ObjectRef bench = who.main2->SeaChairs.back();
    const auto isInIt = [&] { return flatDistance(who.object().position(), bench->position()) < 0.35f; };
    for (float turn : {0.f, 90.f, 180.f}) {  // from the front, the side and behind
        CAPTURE(turn);
        who.stopAll();
        const vec3 from = bench->position() + bench->rotation() * yaw(turn) * vec3(0, 0, 3);
        trip.main->warp(who, from);
        who.speed = 2;
        bool isThere = false, stoodInIt = false;
        who.start([](Character& one, ObjectRef place, bool& arrived) -> Routine<> {
            arrived = co_await one.walkTo(place) && one.sitDown(*place);
        }(who, bench, isThere));
        for (int i = 0; i < 60 * 10 && !isThere; i++) {
            Engine::frame();
            stoodInIt |= isInIt() && !who.isSitdown;
        }
        REQUIRE(isThere);
        CHECK(isInIt());
        CHECK_FALSE(stoodInIt);
        who.standUp();
        CHECK_FALSE(isInIt());
    }
}

TEST_CASE("a dancer at a wall stays there when the dance ends") {
    Trip trip;
    const vec3 atWall(-101.14f, 0, 16.77f);
    vec3 ground;
    REQUIRE_FALSE(nav::nearest(atWall, 0.1f, ground));
    trip.player->object().setPosition(atWall);
    takePose(*trip.player, "Dance2");
    trip.player->standUp();
    CHECK(trip.player->object().position() == atWall);
}

TEST_CASE("a person gets up from a wide bed onto the floor beside it") {
    Trip trip;
    Character& who = *trip.friend_;
    // Here the mesh ends farther from the bed than elsewhere.
    const vec3 floor = trip.player->object().position() + trip.player->object().forward() * 6.f + vec3(0.09f, 0, 0.09f);
    EnvData& saved = trip.main->env1;
    saved.kaguList[0] = "kaguBed2", saved.kaguX[0] = floor.x, saved.kaguY[0] = floor.y + 0.47f,
    saved.kaguZ[0] = floor.z;
    trip.main->loadKagu();
    trip.pass(2);  // until nobody walks through the bed any more
    lieDownOn(who, *trip.main->kagu[0]);
    takePose(who, Pose::sleep);
    who.standUp();
    CHECK(flatDistance(who.object().position(), floor) > 0.7f);
    CHECK(std::abs(who.object().position().y - floor.y) < 0.1f);
}
