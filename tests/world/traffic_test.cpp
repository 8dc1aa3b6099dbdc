#include "world/rides/traffic.h"

#include <doctest/doctest.h>

#include "combat/blows.h"
#include "combat/shots.h"
#include "core/first_day.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "town/furniture.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"

namespace {
/// True if two cars overlap, seen from above.
bool touch(const RoadUser& a, const RoadUser& b) {
    const vec3 way = b.at - a.at, right(a.ahead.z, 0, -a.ahead.x);
    const float along = std::abs(glm::dot(a.ahead, b.ahead)), across = std::sqrt(std::max(0.f, 1 - along * along));
    return std::abs(glm::dot(way, a.ahead)) < a.size.length + b.size.length * along + b.size.width * across &&
           std::abs(glm::dot(way, right)) < a.size.width + b.size.width * along + b.size.length * across;
}
}  // namespace

TEST_CASE("cars, bus and tram keep moving without collisions") {
    for (float haste : {1.f, 8.f}) {
        FirstDay day;
        day.main->env1.cars = 15;
        day.play();
        Main::speed4 = haste;
        const Ref<CarAI> streets = find("/CarAI")->get<CarAI>();
        CHECK(streets->cars.size() == 15);
        for (int i = 0; i < 60; i++) Engine::frame();
        std::vector<float> driven(streets->users.size());
        std::vector<vec3> before;
        int collisions = 0;
        for (const RoadUser& one : streets->users) before.push_back(one.at);
        for (int i = 0; i < 60 * 180; i++) {
            Engine::frame();
            for (size_t a = 0; a < streets->users.size(); a++) {
                driven[a] += glm::distance(streets->users[a].at, before[a]);
                before[a] = streets->users[a].at;
                for (size_t b = 0; b < a; b++)
                    if (touch(streets->users[a], streets->users[b]) && collisions++ < 4)
                        MESSAGE(a << " meets " << b << " at " << before[a].x << " " << before[a].z);
            }
        }
        CHECK(collisions == 0);
        for (size_t a = 0; a < driven.size(); a++)
            CHECK_MESSAGE((driven[a] > 250 || streets->users[a].parked),
                          a << " at " << before[a].x << " " << before[a].z);
        Main::speed4 = 1;
    }
}

TEST_CASE("a car leaving a corner isn't blocked by the bus that waits for it") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    const Ref<CarAI> streets = find("/CarAI")->get<CarAI>();
    const Ref<Car> turning = streets->cars[0]->get<Car>();
    streets->users.clear();
    RoadUser &bus = roadUser(*streets, {5.5f, 1.25f}), &car = roadUser(*turning, {2, 0.85f});
    bus.at = {9.6f, 0, 37.8f}, bus.ahead = {1, 0, 0};
    car.at = {18.8f, 0, 42.5f}, car.ahead = normalized({-0.98f, 0, -0.2f});
    streets->crossing.fill(turning.get());
    CHECK(freeWay(car) > 10);
    CHECK(freeWay(bus) < 3);
    bus.at.z = 42;  // in its own lane the bus blocks the car
    CHECK(freeWay(car) < 3);
}

TEST_CASE("a parked car that blocks several vehicles is pushed in one direction only") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    const Ref<CarAI> streets = find("/CarAI")->get<CarAI>();
    streets->users.clear();
    RoadUser &left = roadUser(*streets, {2, 0.85f}), &car = roadUser(*streets->cars[0]->get<Car>(), {2, 0.85f});
    const RoadUser tram{nullptr, {84, 0, 52}, {0, 0, 1}, {6.5f, 1.2f, true}};
    left.at = {84, 0, 62}, left.ahead = {1, 0, 0};
    car.at = {81.5f, 0, 66}, car.ahead = {0, 0, -1};
    left.parked = true;
    freeWay(car);
    const vec3 aside = left.aside;
    for (int i = 0; i < 60 * 4; i++) {
        freeWay(tram);
        freeWay(car);
        pushedAside(left);
        CHECK(left.aside == aside);
    }
    CHECK(glm::dot(pushedAside(left), aside) > 0);
}

TEST_CASE("a car left on the rails is moved to the side where nobody stands") {
    FirstDay day;
    day.main->env1.cars = 0;
    day.play();
    day.pass(1);
    const RoadUser tram{nullptr, {84, 0, 52}, {0, 0, 1}, {6.5f, 1.2f, true}},
        car{nullptr, {86.45f, 0, 72}, {0, 0, -1}, {2, 0.85f}};
    const ObjectRef jeep = vehicleAt(vehicle::car);
    jeep->setPose({84.8f, 0, 62}, yaw(90));
    Character& walker = FirstDay::pupil();
    auto isFree = [&] { return std::min(freeWay(tram), freeWay(car)) > 3; };
    auto standsThere = [&] { walker.object().setPosition({87.6f, 0, 62}); };
    day.pass(0.5f);
    CHECK(!isFree());
    CHECK(day.within(20, [&] { return standsThere(), isFree(); }));
    CHECK(jeep->position().x < 82);

    jeep->setPose({84, 0, 62}, yaw(90));
    day.pass(0.5f);
    RoadUser& left = roadUser(*jeep->get<Mover>(), {});
    left.hinders = 61;
    CHECK(day.within(1, isFree));
    CHECK(!isOnStreet(jeep->position()));
}

TEST_CASE("a car that is shot at smokes, then burns, and never drives again") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    for (int i = 0; i < 60; i++) Engine::frame();
    const Ref<CarAI> streets = find("/CarAI")->get<CarAI>();
    const Ref<Car> car = streets->cars[0]->get<Car>();
    auto burns = [&] { return bool(car->object().findNamed("Eff_Fire_Fix")); };
    for (int shot = 1; shot <= 4; shot++) {
        car->fire({1, 0, 0}, 5);
        CHECK(car->flagSmoke == (shot >= 3));
        CHECK(burns() == (shot == 4));
    }
    for (int i = 0; i < 120; i++) Engine::frame();
    const vec3 wreck = car->object().position();
    for (int i = 0; i < 120; i++) Engine::frame();
    CHECK(glm::distance(car->object().position(), wreck) < 0.2f);
    CHECK(std::abs(wreck.y) < 1);
}

TEST_CASE("traffic waits behind a wreck and pushes it to the side of the street") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    day.pass(1);
    const Ref<Car> car = find("/CarAI")->get<CarAI>()->cars[0]->get<Car>();
    car->fire({0, 0, 0}, 30);
    day.pass(1);
    const vec3 from = car->object().position(), ahead = car->object().forward(), right(ahead.z, 0, -ahead.x);
    const RoadUser behind{nullptr, car->object().toWorld(car->offset) - ahead * 7.f, ahead, {2, 0.85f}};
    CHECK(freeWay(behind) < 3);
    for (int i = 0; i < 60 * 8; i++) {
        freeWay(behind);
        Engine::frame();
    }
    const vec3 moved = car->object().position() - from;
    CHECK(glm::dot(moved, right) > 1.5f);
    CHECK(std::abs(glm::dot(moved, ahead)) < 0.5f);
    CHECK(freeWay(behind) > 3);
}

TEST_CASE("kicks and shots damage a parked car") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    day.pass(1);  // the first bell
    Character& player = *person(Character::playerNo);
    const Ref<Car> car = find("/CarAI")->get<CarAI>()->cars[0]->get<Car>();
    car->setEnabled(false);  // a parked car
    const vec3 side = car->object().right();
    const vec3 beside = car->object().toWorld(vec3(car->offset.x, 0, car->offset.z)) + side * 1.25f;
    player.object().setPose(beside, lookYaw(-side, quat(1, 0, 0, 0)));
    day.pass(0.2f);
    kickAt(player);
    day.pass(1.5f);
    CHECK(car->hp == 15);
    shoot(shot::officers, {.by = player.no, .from = beside + vec3(0, 0.9f, 0), .way = -side});
    day.pass(2);
    CHECK(car->hp == 10);
    kickAt(player, true);
    day.pass(2);
    CHECK(car->hp == -10);
}

TEST_CASE("cars brake for a car with the player in it") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    for (int i = 0; i < 120; i++) Engine::frame();
    const Ref<CarAI> streets = find("/CarAI")->get<CarAI>();
    const Ref<Car> car = streets->cars[0]->get<Car>();
    const RoadUser& other = roadUser(*car, {2, 0.85f});
    mountVehicle(*person(2), vehicle::car);
    const ObjectRef jeep = vehicleAt(vehicle::car);
    jeep->setPose(other.at + other.ahead * 12.f, yaw(yawOf(other.ahead)));
    for (int i = 0; i < 300; i++) Engine::frame();
    const float away = glm::distance(other.at, jeep->position());
    CHECK(away > 4);
    CHECK(away < 8);  // the car brakes three metres before the jeep's bumper
}

TEST_CASE("traffic pushes a car left in the street aside instead of driving through it") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    day.pass(2);
    const RoadUser& car = roadUser(*find("/CarAI")->get<CarAI>()->cars[0]->get<Car>(), {2, 0.85f});
    const ObjectRef jeep = vehicleAt(vehicle::car);
    jeep->setPose(car.at + car.ahead * 22.f, yaw(yawOf(car.ahead)));
    day.pass(1);
    const RoadUser& left = roadUser(*jeep->get<Mover>(), {2, 0.85f});
    float driven = 0;
    for (int i = 0; i < 60 * 20; i++) {
        const vec3 before = car.at;
        Engine::frame();
        driven += glm::distance(car.at, before);
        CHECK(!touch(car, left));
    }
    CHECK(driven > 40);
}

TEST_CASE("traffic pushes furniture in the street aside, with everything that stands on it") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    day.pass(0.5f);
    const Ref<CarAI> streets = find("/CarAI")->get<CarAI>();
    const RoadUser& car = roadUser(*streets->cars[0]->get<Car>(), {2, 0.85f});
    const vec3 right(car.ahead.z, 0, -car.ahead.x), at = car.at + car.ahead * 9.f;
    const ObjectRef bed = create("kagu/kaguBed1", {at.x, 0.47f, at.z}, yaw(yawOf(right)));
    putFurnitureDown(bed);
    const RoadUser& left = streets->users.back();
    const float top = bed->position().y + 0.03f;
    const ObjectRef lamp = day.main->kagu[0] = create("kagu/kagu3", {at.x, top + 0.47f, at.z});
    const vec3 before = lamp->position() - bed->position();
    float driven = 0;
    for (int i = 0; i < 60 * 20; i++) {
        const vec3 last = car.at;
        Engine::frame();
        driven += glm::distance(car.at, last);
        CHECK(!touch(car, left));
    }
    CHECK(driven > 40);
    CHECK(glm::dot(bed->position() - at, right) > 0.5f);
    CHECK(glm::distance(lamp->position() - bed->position(), before) < 0.1f);

    day.main->kagu[1] = bed;
    day.main->env1.kaguList[1] = "kaguBed1";
    day.main->arrangeKagu();
    CHECK(glm::distance(left.at, bed->position()) < 2);  // no car waits at the bed's old place
}

TEST_CASE("a player hit by a car is thrown aside, not carried along") {
    FirstDay day;
    day.main->env1.cars = 1;
    day.play();
    day.pass(2);
    const RoadUser& car = roadUser(*find("/CarAI")->get<CarAI>()->cars[0]->get<Car>(), {2, 0.85f});
    Character& player = *person(Character::playerNo);
    const float unhurt = player.hp;
    player.timer3 = 0;  // nothing hurts just after the start
    for (float off : {0.f, -0.4f, 0.4f}) {
        const vec3 ahead = car.ahead, before = car.at + ahead * 8.f + vec3(ahead.z, 0, -ahead.x) * off;
        day.main->warp(&player, {before.x, 0.05f, before.z});
        input::sendAxis("left y", 1);
        float carried = 0;
        for (int i = 0; i < 60 * 3; i++) {
            player.cameraTransform->setRotation(lookRotation(-car.ahead, player.cameraTransform->rotation()));
            Engine::frame();
            carried = std::max(carried, glm::dot(player.object().position() - before, ahead));
        }
        input::sendAxis("left y", 0);
        CAPTURE(off);
        CHECK(carried < 4);
        day.pass(3);
    }
    CHECK(player.hp < unhurt);
}

TEST_CASE("bus and tram brake for the player") {
    FirstDay day;
    day.play();
    day.pass(5);
    Character& player = *person(Character::playerNo);
    for (const char* name : {"/bus", "/Tram"}) {
        const ObjectRef carrier = find(name);
        const vec3 from = carrier->position();
        for (int i = 0; i < 600 && glm::distance(carrier->position(), from) < 1; i++) Engine::frame();
        const vec3 ahead = normalized(carrier->position() - from);
        const vec3 before = carrier->position() + ahead * 9.f;
        day.main->warp(&player, {before.x, 0.05f, before.z});
        day.pass(6);
        CHECK(flatDistance(player.object().position(), before) < 0.1f);
        day.main->warp(&player, find("/WayPoint/SpawnP")->position());
        day.pass(3);
        CHECK(glm::distance(carrier->position(), before) < 40);
        for (int i = 0; i < 300 && glm::distance(carrier->position(), from) <= 9; i++) Engine::frame();
        CHECK(glm::distance(carrier->position(), from) > 9);  // drives on
    }
}

TEST_CASE("a bus that passes through the camera is hidden and doesn't move the camera") {
    FirstDay day;
    day.play();
    Character& player = *person(Character::playerNo);
    const ObjectRef home = find("/WayPoint/home"), bus = find("/bus");
    player.object().setPose(home->position(), home->rotation());  // the player's back is to the street
    day.pass(1);
    const Object& eye = *player.cameraTransform;
    const float usual = glm::distance(eye.position(), home->position());
    int through = 0;
    for (int i = 0; i < 60 * 60 && (through == 0 || bus->isHidden()); i++) {
        Engine::frame();
        through += bus->isHidden();
        REQUIRE(glm::distance(eye.position(), home->position()) == doctest::Approx(usual).epsilon(0.03));
    }
    CHECK(through > 0);
    CHECK(!bus->isHidden());

    boardBusWithCompany(player);
    const vec3 from = bus->position();
    for (int i = 0; i < 60 * 60 && flatDistance(bus->position(), from) < 20; i++) {
        Engine::frame();
        REQUIRE(!bus->isHidden());  // the player is riding it
    }
    CHECK(carrierOf(player));
}
