// Obstacles in the way, and how people get round them.
#include "world/in_the_way.h"

#include "days/players_life.h"
#include "world/rides/vehicles.h"

namespace {
constexpr vec3 square(-60, 0, 12);

Routine<> walkTo(Character& who, vec3 to) { co_await who.gotoPos(to); }

/// The smallest distance between a thing and a person who walks past it from one side to the other.
float passes(Life& life, const Object& thing, vec3 across) {
    Character& who = life.meet(6);
    const vec3 from = thing.position() - across, to = thing.position() + across;
    life.main->warp(who, from);
    who.start(walkTo(who, to));
    float nearest = 10;
    CHECK(life.within(12, [&] {
        nearest = std::min(nearest, thing.get<InTheWay>()->awayFrom(who.object().position()));
        return flatDistance(who.object().position(), to) < 1;
    }));
    return nearest;
}

const Object& parkWithDriver(Life& life, int code) {
    const ObjectRef vehicle = vehicleAt(code);
    life.go(square);
    if (const Ref<Character> rider = person(driverOf(code))) getOff(*rider);
    vehicle->setPose(square, yaw(0));
    mountVehicle(life.player(), code);
    life.pass(2);
    return *vehicle;
}
}  // namespace

TEST_CASE("people walk around occupied vehicles and around things the player has put down") {
    Life life;
    for (int code : {vehicle::car, vehicle::bicycle, vehicle::scooter}) {
        CAPTURE(code);
        const Object& vehicle = parkWithDriver(life, code);
        for (const vec3 across : {vec3(4, 0, 0), vec3(0, 0, 5)}) CHECK(passes(life, vehicle, across) > 0.15f);
        getOff(life.player());
        vehicleAt(code)->setPosition({-60, 0, 60});
    }
    for (const char* thing : {"cart", "Barricade", "Chair"}) {
        CAPTURE(thing);
        life.go(square);
        life.player().takeInHand(life.make(thing));
        life.pass(0.5f);
        const ObjectRef held = life.player().holdItem;
        life.player().ItemDrop();
        life.go(square + vec3(20, 0, 0));
        life.pass(1.5f);
        CHECK(passes(life, *held, held->forward() * 3.f) > 0.1f);
        destroy(held);
    }
}

TEST_CASE("people can still walk through a gate full of barricades") {
    Life life;
    const vec3 gate(-22, 0, 28.5f), outside(-18.5f, 0, 28.5f), inside(-25.5f, 0, 28.5f);
    for (float aside : {-1.3f, 0.f, 1.3f}) {
        const ObjectRef thing = life.make("Barricade");
        life.player().takeInHand(thing);
        life.player().ItemDrop();
        thing->setPose(gate + vec3(0, 0.05f, aside), yaw(90));
    }
    life.pass(4);
    Character& who = life.meet(6);
    life.main->warp(who, outside);
    who.start(walkTo(who, inside));
    CHECK(life.within(10, [&] { return flatDistance(who.object().position(), inside) < 1; }));
}

TEST_CASE("a masked killer attacks a player in a car from beside the car") {
    Life life;
    const Object& car = parkWithDriver(life, vehicle::car);
    Character& killer = life.meet(6);
    life.main->warp(killer, square + vec3(5, 0, 2));
    killer.killerFlag = true;
    killer.targetNo = life.player().no;
    send(killer, st::jason);
    life.player().hp = 500;
    CHECK(life.within(20, [&] { return life.player().hp < 500 || life.player().isDakkoed == killer.no; }));
    CHECK(car.get<InTheWay>()->awayFrom(killer.object().position()) > 0.1f);
}
