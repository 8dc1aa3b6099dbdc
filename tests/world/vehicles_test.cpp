// Vehicles on wheels, on water and in the air: how they drive, what stops them, and how people get in and out.
#include "world/rides/vehicles.h"

#include "character/everybody.h"
#include "days/players_life.h"
#include "engine/animation/animator.h"
#include "engine/input/queue.h"
#include "engine/nav/navigation.h"
#include "npc/requests.h"
#include "player/camera/tps_camera.h"
#include "world/rides/rides.h"
#include "world/rides/traffic.h"
#include "world/trip.h"

TEST_CASE("a motorbike tilts with the slope it stands on, but isn't tilted by a hedge") {
    Trip trip;
    mountVehicle(*trip.player, vehicle::motorbike);
    const ObjectRef bike = vehicleAt(vehicle::motorbike);
    bike->setPose({-88, 12, 180}, euler(0, 0, -25));  // on the ski slope, which rises to the north
    trip.pass(2);
    CHECK(bike->forward().y > 0.25f);
    CHECK(std::abs(bike->right().y) < 0.05f);
    getOff(*trip.player);
    CHECK(bike->forward().y > 0.25f);

    trip.block({60, 0.4f, 111.2f}, {3, 0.8f, 1});  // a hedge
    mountVehicle(*trip.player, vehicle::motorbike);
    bike->setPose({60, 0, 110}, quat(1, 0, 0, 0));
    getOff(*trip.player);
    CHECK(std::abs(bike->forward().y) < 0.05f);
}

TEST_CASE("vehicles stop at walls and benches, and a bicycle climbs stairs") {
    struct Way {
        int code;
        float height, front;  ///< height of the obstacle, and distance from the vehicle's middle to its front
        bool stops;
    };
    for (const Way& way :
         {Way{vehicle::car, 3, 2, true}, {vehicle::bicycle, 0.45f, 0.85f, true}, {vehicle::bicycle, 0.2f, 0, false}}) {
        CAPTURE(way.code);
        CAPTURE(way.height);
        Trip trip;
        for (int stair = 0; stair < (way.stops ? 1 : 3); stair++)
            trip.block({60, way.height * (0.5f + float(stair)), way.stops ? 118 : 121 + 0.3f * float(stair)},
                       {10, way.height, way.stops ? 0.3f : 6});
        mountVehicle(*trip.player, way.code);
        const ObjectRef vehicle = vehicleAt(way.code);
        vehicle->setPose({60, 0, 110}, quat(1, 0, 0, 0));
        trip.drive(4, way.stops ? 3 : 1.4f);
        if (!way.stops) {
            CHECK(vehicle->position().y > 0.55f);
            continue;
        }
        CHECK(vehicle->position().z == doctest::Approx(118 - 0.15f - way.front).epsilon(0.003));
        vehicle->setRotation(yaw(100));
        trip.drive(4, 1);
        CHECK(vehicle->position().x > 63);
    }
}

TEST_CASE("a car that hits a lamp off-centre or a wall at an angle gets past it") {
    for (const auto& [size, turn] : {std::pair{vec3(0.3f, 4, 0.3f), 0.f}, {vec3(10, 3, 0.3f), 45.f}}) {
        CAPTURE(turn);
        Trip trip;
        trip.block({60.35f, size.y / 2, 118}, size, turn);
        mountVehicle(*trip.player, vehicle::car);
        vehicleAt(vehicle::car)->setPose({60, 0, 112}, quat(1, 0, 0, 0));
        trip.drive(2, 6);
        CHECK(vehicleAt(vehicle::car)->position().z > 119);
    }
}

TEST_CASE("a car fits through a gate, but not through the door of a house") {
    for (float width : {1.4f, 2.2f})
        for (float aside : {0.f, 0.4f}) {
            CAPTURE(width);
            CAPTURE(aside);
            Trip trip;
            for (float side : {-1.f, 1.f}) trip.block({60 + side * (2 + width / 2), 1.5f, 118}, {4, 3, 0.3f});
            mountVehicle(*trip.player, vehicle::car);
            const ObjectRef car = vehicleAt(vehicle::car);
            car->setPose({60 + aside, 0, 112}, quat(1, 0, 0, 0));
            trip.drive(2, 6);
            if (width > 2)
                CHECK(car->position().z > 121);
            else
                CHECK(car->position().z < 116);
        }
}

TEST_CASE("the camera turns to look ahead when the player drives towards it") {
    Trip trip;
    mountVehicle(*trip.player, vehicle::car);
    const ObjectRef car = vehicleAt(vehicle::car);
    car->setPose({60, 0, 118}, quat(1, 0, 0, 0));
    const Ref<TPSCamera> eye = trip.player->cameraTransform->get<TPSCamera>();
    eye->horizontalAngle = 0;
    trip.pass(0.5f);
    input::sendAxis("left y", -1);
    trip.pass(1);
    const float way = yawOf(car->forward());
    CHECK(std::abs(angleBetween(way, 180)) < 20);
    trip.pass(1.2f);
    CHECK(std::abs(angleBetween(yawOf(car->forward()), way)) < 15);
    CHECK(std::abs(angleBetween(eye->horizontalAngle, way)) < 20);
    // The camera has turned round: this is now left on the screen.
    input::sendAxis("left x", -1), input::sendAxis("left y", 0);
    trip.pass(0.4f);
    CHECK(angleBetween(way, yawOf(car->forward())) < -50);
    input::sendAxis("left x", 0);
}

TEST_CASE("hands and feet of small riders reach grips and pedals") {
    for (float height : {0.7f, 1.f}) {
        CAPTURE(height);
        Trip trip;
        Character& rider = *trip.player;
        rider.height = height;
        rider.main->setSincho(rider.no);
        mountVehicle(rider, vehicle::bicycle);
        trip.pass(0.5f);
        auto away = [&](Bone limb, const ObjectRef& mark) {
            return glm::distance(rider.anim->bone(limb)->position(), mark->position());
        };
        constexpr float hand = 0.08f, foot = 0.14f;  // the ankle is over the sole
        CHECK(away(Bone::leftHand, rider.BikeLeftGrip) < hand);
        CHECK(away(Bone::rightHand, rider.BikeRightGrip) < hand);
        CHECK(away(Bone::leftFoot, rider.BikeLeftFoot) < foot);
        CHECK(away(Bone::rightFoot, rider.BikeRightFoot) < foot);
    }
}

TEST_CASE("a friend who lags behind gets into the player's car on reaching it") {
    Trip trip;
    Character &player = *trip.player, &late = *trip.friend_;
    send(late, st::FollowMe, player);
    const ObjectRef car = vehicleAt(vehicle::car);
    player.object().setPosition(car->position());
    late.object().setPosition(car->position() - car->forward() * 12.f);
    mountVehicle(player, vehicle::car);
    CHECK(!late.object().parent());
    trip.pass(12);
    CHECK(late.object().parent() == car);
    getOff(player);
    CHECK(!late.object().parent());
}

TEST_CASE("a friend stays in the boat until the player is back on land") {
    Trip trip;
    Character &player = *trip.player, &follower = *trip.friend_;
    follower.state = st::FollowMe, follower.leaderNo = follower.goalNo = player.no;
    const ObjectRef boat = vehicleAt(vehicle::boat);
    player.object().setPosition(boat->position());
    follower.object().setPosition(boat->position() + vec3(0, 0, 1));
    mountVehicle(player, vehicle::boat);
    REQUIRE(carrierOf(follower) == boat);
    boat->setPosition(boat->position() - vec3(0, 0, 60));
    getOff(player);
    trip.pass(1);
    CHECK(carrierOf(follower) == boat);
    player.object().setPosition(boat->position() + vec3(8, -1, 0));
    trip.pass(1);
    CHECK(carrierOf(follower) == boat);

    // A friend who swims to the boat climbs in and stands on its floor.
    getOff(follower);
    follower.object().setPosition(boat->position() + vec3(8, -1, 0));
    player.object().setPosition(boat->toWorld({0, 0.4f, 0}));
    trip.pass(8);
    CHECK(carrierOf(follower) == boat);
    CHECK(follower.anim->value("Swim") == 0);
    trip.main->warp(&player, find("/WayPoint/SpawnP")->position());
    trip.pass(1);
    CHECK(!carrierOf(follower));
}

TEST_CASE("a rider who gets off doesn't end up on a planter or behind a thin wall") {
    struct Obstacle {
        vec3 middle, size;
    };
    for (const auto& [middle, size] :
         {Obstacle{{60.9f, 0.45f, 112}, {1, 0.9f, 4}}, Obstacle{{60.5f, 1.5f, 112}, {0.1f, 3, 12}}}) {
        CAPTURE(middle.x);
        Trip trip;
        trip.block(middle, size);
        mountVehicle(*trip.player, vehicle::bicycle);
        vehicleAt(vehicle::bicycle)->setPose({60, 0, 112}, quat(1, 0, 0, 0));
        Engine::frame();
        getOff(*trip.player);
        const vec3 at = trip.player->object().position();
        CHECK(at.y < 0.3f);
        CHECK(at.x < 60.4f);
    }
}

TEST_CASE("a pilot who gets out beside a wall isn't put behind it, and can get back in") {
    Trip trip;
    trip.block({61.2f, 10, 112}, {0.2f, 20, 9});
    mountVehicle(*trip.player, vehicle::helicopter);
    vehicleAt(vehicle::helicopter)->setPose({60, 9, 112}, quat(1, 0, 0, 0));
    Engine::frame();
    getOff(*trip.player);
    CHECK(trip.player->object().position().x < 60);
    trip.pass(0.6f);
    FirstDay::press("a");
    trip.pass(0.1f);
    CHECK(trip.player->isMobile);
}

TEST_CASE("the player can get on a wheeled vehicle from any side") {
    Life life;
    for (int code = 0; code < int(std::size(vehicles)); code++) {
        if (!hasWheels(vehicles[code])) continue;
        CAPTURE(vehicles[code].name);
        const ObjectRef vehicle = vehicleAt(code);
        const Ref<Collider> body = vehicle->get<Collider>();
        for (vec3 side : {vec3(1, 0, 0), vec3(-1, 0, 0), vec3(0, 0, 1), vec3(0, 0, -1)}) {
            CAPTURE(side.x);
            CAPTURE(side.z);
            vehicle->setPose({60, 0, 112}, quat(1, 0, 0, 0));
            const vec3 place = body->centre + (body->size / 2.f + vec3(0.4f)) * side;
            life.go({60 + place.x, 0, 112 + place.z});
            life.press("a");
            CHECK_MESSAGE(life.player().isMobile, life.player().preAction1);
            getOff(life.player());
        }
        vehicle->setPosition({60, 0, 160});
    }
}

TEST_CASE("the boat doesn't block a swimmer's view, and can be boarded at the bow") {
    Trip trip;
    const ObjectRef boat = vehicleAt(vehicle::boat);
    boat->setPose({-17, -0.5f, -300}, yaw(180));
    trip.player->object().setRotation(yaw(180));
    trip.main->warp(*trip.player, {-17, -1.6f, -302.7f});
    trip.pass(0.5f);
    CHECK(boat->isHidden());
    FirstDay::press("a");
    trip.pass(0.1f);
    CHECK(trip.player->isMobile);
    CHECK(!boat->isHidden());
}

TEST_CASE("the camera stays above the rim while the player stands in the pool") {
    Trip trip;
    trip.main->warp(*trip.player, {-5.7f, -1.3f, -189.2f});
    trip.pass(1);
    CHECK(trip.player->cameraTransform->position().y > 0.2f);
}

TEST_CASE("people walk around a car where it is parked now, not where it stood before") {
    Trip trip;
    const ObjectRef jeep = vehicleAt(vehicle::car);
    const vec3 before = jeep->position(), now(64, 0, 38);
    auto isFree = [](vec3 place) {
        return flatDistance(nav::walkStraight(place - vec3(0, 0, 3), place), place) < 0.1f;
    };
    trip.pass(1.5f);
    CHECK((!isFree(before) && isFree(now)));
    mountVehicle(*trip.player, vehicle::car);
    getOff(*trip.player);
    CHECK(!isOnStreet(trip.player->object().position()));  // on the pavement, to the left
    mountVehicle(*trip.player, vehicle::car);
    jeep->setPosition(now);
    trip.pass(1);
    CHECK((isFree(before) && isFree(now)));
    getOff(*trip.player);
    trip.pass(1);
    CHECK((isFree(before) && !isFree(now)));
    const vec3 gate(-22, 0, 28.5f), outside(-19, 0, 28.5f), inside(-25, 0, 28.5f);
    REQUIRE(flatDistance(nav::walkStraight(outside, inside), inside) < 0.1f);
    jeep->setPose(gate, yaw(0));  // fills the gate, but doesn't lock anybody out
    trip.pass(1);
    CHECK(flatDistance(nav::walkStraight(outside, inside), inside) < 0.1f);
}

TEST_CASE("a friend in the water goes around the player's motorbike, not through it") {
    Trip trip;
    Character &player = *trip.player, &other = *trip.friend_;
    other.hungry = other.urine = 0;
    send(other, st::FollowMe, player);
    trip.pass(0.5f);
    mountVehicle(player, vehicle::motorbike);
    const ObjectRef bike = vehicleAt(vehicle::motorbike);
    bike->setPose({-90, -0.2f, -210}, quat(1, 0, 0, 0));
    other.object().setPosition(bike->toWorld({-2, 0, 0}));
    trip.pass(3);
    getOff(player);
    CHECK(player.waterDepth() > 1);
    for (int looks = 0; looks < 60; looks++) {
        trip.pass(0.1f);
        const vec3 at = bike->toLocal(other.object().position());
        CHECK((std::abs(at.x) > 0.25f || std::abs(at.z) > 0.7f));
    }
    CHECK(apart(other, player) < 1.6f);
}
