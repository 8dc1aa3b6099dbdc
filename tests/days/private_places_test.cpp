// Where one is left alone: baths, changing rooms, restrooms.
#include "character/privacy.h"
#include "combat/afflictions.h"
#include "days/players_life.h"
#include "player/turn_view.h"
#include "world/rides/vehicles.h"

TEST_CASE("one gets off before baths, changing rooms and restrooms, and whoever may go in walks on") {
    struct Door {
        vec3 before;
        float turn;
    };
    constexpr Door womensBath{{-145, 0, 135.6f}, 0}, girlsRestroom{{-136.2f, 0, 19.8f}, 270};
    Life life;
    Character& player = life.player();
    const ObjectRef bicycle = vehicleAt(vehicle::bicycle);
    for (int sex : {0, 1})
        for (const Door& door : {womensBath, girlsRestroom}) {
            CAPTURE(sex);
            CAPTURE(door.turn);
            player.sex = sex;
            life.go(door.before);
            bicycle->setPosition(door.before);
            bicycle->setRotation(yaw(door.turn));
            mountVehicle(player, vehicle::bicycle);
            REQUIRE(player.isMobile);
            turnView(player, door.turn);
            life.pass(1);
            life.push({0, 1}, 2);
            CHECK(!player.isMobile);
            CHECK(!isUndisturbed(player));
            bicycle->setPosition(vec3(0));
            life.go(door.before, door.turn);
            turnView(player, door.turn);
            life.pass(1);
            life.push({0, 1}, 2);
            CHECK(isUndisturbed(player) == !sex);
        }
}

TEST_CASE("whoever hunts a bather waits outside, and goes on when that one comes out; staff and officers go in") {
    Life life;
    Character& player = life.player();
    const ObjectRef pool = landmark(player.main2, mark::girlsPools);
    life.main->start(life.main->spawnJason());
    life.pass(1);
    Character& masked = *Main::chcc.back();
    const auto anyOf = [&](int type) -> Character& {
        for (Character& one : everybody())
            if (one.type == type && isFree(one) && one.no > 3) return one;
        return player;
    };
    struct {
        const char* what;
        Character& who;
        int state;
        bool comesIn;
    } cases[] = {{"a masked killer", masked, st::jason, false},
                 {"an angry delinquent", anyOf(badBoy), st::gotoCapture, false},
                 {"an officer", anyOf(sakura), st::gotoCapture, true}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        REQUIRE(&c.who != &player);
        player.hp = player.hpMax = 100000;
        life.main->warp(player, pool->position());
        life.pass(0.5f);
        REQUIRE(isPrivate(player));
        c.who.stopAll();
        c.who.object().setPosition({-145, 0, 135});
        c.who.targetNo = c.who.murderNo = player.no;
        send(c.who, c.state);
        CHECK(life.within(25, [&] { return isUndisturbed(c.who); }) == c.comesIn);
        if (!c.comesIn) {
            life.main->warp(player, {-135, 0, 134});
            CHECK(life.within(15, [&] { return player.hp < player.hpMax || player.isDakkoed >= 0; }));
        }
        setFree(player);
        c.who.stopAll();
        c.who.object().setPosition({0, 0, 60});
        c.who.forgetDeed();
        c.who.setEnabled(false);
    }
}

TEST_CASE("nobody is taken up in a bath, in bed or in a box, nor brought to bed asleep") {
    Life life;
    Character& player = life.player();
    const vec3 corridor(-137, 0, 0), bath(-142.5f, 0, 148), street(40, 0, 40), room(10, 0, 6.5f);
    const ObjectRef bed = life.main->pointAt(point::bed);
    const vec3 bedside = bed->position() - vec3(0.95f, 0.45f, 0.3f);
    enum Way { stands, hides, sleeps, lies };
    struct {
        const char* what;
        vec3 where;
        Way way;
        bool isTaken;
    } cases[] = {{"in a corridor", corridor, stands, true},   {"in the bath", bath, stands, false},
                 {"in a box", corridor, hides, false},        {"asleep in the street", street, sleeps, true},
                 {"asleep in the bath", bath, sleeps, false}, {"asleep in somebody's home", room, sleeps, false},
                 {"dead in the bath", bath, lies, true}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        tidy(life);
        life.go(c.where);
        Character& other = life.meet();
        if (c.way == hides) send(other, st::inBox);
        if (c.way == sleeps) fallAsleep(other);
        if (c.way == lies) other.kill({0, 0, 1}, 0);
        life.pass(c.way == stands ? 0.2f : 3);
        player.object().setPosition(other.object().position() + vec3(0.7f, 0, 0));
        player.LookAtNow(other.no);
        life.pass(0.3f);
        life.press(c.way == lies ? "a" : "right shoulder");
        CHECK((bearerOf(other) == &player) == c.isTaken);
        if (c.where == street) {
            player.object().setPosition(room);
            life.pass(0.3f);
            CHECK(!bearerOf(other));
            other.object().setPosition(bedside + vec3(0, 0, -1.5f));
            life.go(bedside, 90);
            CHECK(player.preAction1.find("寝る") == std::string::npos);
        }
        wake(other);
    }
    tidy(life);
    life.go(bedside, 90);
    CHECK(player.preAction1.find("寝る") != std::string::npos);
}
