#include "world/rides/rides.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "character/walking.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "combat/dying.h"
#include "engine/animation/animator.h"
#include "engine/input/queue.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "items/holding.h"
#include "npc/requests.h"
#include "player/camera/tps_camera.h"
#include "social/conversations.h"
#include "social/ratings.h"
#include "ui/autopilot.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/bus.h"
#include "world/rides/ropeway.h"
#include "world/rides/ski_board.h"
#include "world/rides/traffic.h"
#include "world/rides/vehicles.h"
#include "world/rides/water_slide.h"
#include "world/scenery/ground.h"
#include "world/trip.h"

TEST_CASE("driver and passenger are free again after a motorbike ride, however it ends") {
    const std::pair<const char*, void (*)(Character&)> endings[] = {
        {"gets off", [](Character& who) { getOff(who); }},
        {"falls", [](Character& who) { who.restoreRagDoll(false); }},
        {"plays by itself", [](Character& who) { switchAutopilot(who); }}};
    for (auto [how, end] : endings) {
        Trip trip;
        Character &player = *trip.player, &lover = *trip.friend_;
        player.lover = lover.no, lover.lover = player.no;
        player.object().setPosition(vehicleAt(vehicle::motorbike)->position() + vec3(1, 0, 0));
        lover.object().setPosition(player.object().position() + vec3(1, 0, 0));
        mountVehicle(player, vehicle::motorbike);
        trip.pass(0.5f);
        CHECK(carrierOf(lover) == carrierOf(player));
        CHECK(lover.isSitdown);
        CHECK(driverOf(vehicle::motorbike) == player.no);
        end(player);
        CHECK_MESSAGE(driverOf(vehicle::motorbike) == -1, how);
        CHECK_MESSAGE((!carrierOf(player) && !player.isMobile), how);
        CHECK_MESSAGE((!carrierOf(lover) && !lover.freeze && !lover.isSitdown), how);
        const vec3 left = lover.object().position();
        send(lover, st::Call, left + vec3(0, 0, 6));
        send(lover, st::freetime);
        trip.pass(20);
        CHECK_MESSAGE(glm::distance(lover.object().position(), left) > 1, how);  // the partner goes on with their day
        if (Main::Auto) switchAutopilot(player);
    }
}

TEST_CASE("a passing bus doesn't lift a person at the kerb onto its floor") {
    Trip trip;
    Character& who = *trip.friend_;
    const ObjectRef bus = find("/bus");
    for (int tries = 0; tries < 60 && !drivingBy(*bus); tries++) trip.pass(1);
    REQUIRE(drivingBy(*bus));
    const vec3 kerb = flat(bus->toWorld({0, 0, 2}));
    who.object().setPosition(kerb);
    standOnStep(who);
    CHECK(who.object().position().y < 0.1f);
}

TEST_CASE("the player is on their feet again after stepping off an animal's back") {
    Trip trip;
    Character& player = *trip.player;
    const ObjectRef orca = create("foods/Orca", vec3(-60, -1.1f, -290));
    trip.main->warp(player, orca->position() + vec3(0, 3, 0));
    trip.pass(4);
    REQUIRE(carrierOf(player) == orca);
    REQUIRE(isOffFeet(player));
    stepOff(player);
    CHECK(!isOffFeet(player));
}

TEST_CASE("a follower gets on and off the bus with the player") {
    Trip trip;
    Character &player = *trip.player, &follower = *trip.friend_;
    follower.state = st::FollowMe, follower.goalNo = player.no;
    boardBusWithCompany(player);
    trip.pass(3);
    const ObjectRef bus = find("/bus");
    CHECK(carrierOf(follower) == bus);
    CHECK(player.object().isBelow(*bus));
    getOff(player);
    CHECK((!follower.isBus && !player.isBus));
    for (const Character* who : {&player, &follower}) {
        const vec3 at = bus->toLocal(who->object().position());
        CHECK_MESSAGE((std::abs(at.x) > 1.3f || std::abs(at.z) > 5.6f),
                      who->no << " " << at.x << " " << at.y << " " << at.z);
    }
    CHECK(glm::distance(player.object().position(), follower.object().position()) > 0.5f);
}

TEST_CASE("a follower on the tram comes to rest without crowding the leader") {
    Trip trip;
    Character &player = *trip.player, &follower = *trip.friend_;
    const ObjectRef tram = find("/Tram");
    follower.state = st::FollowMe, follower.goalNo = follower.leaderNo = player.no;
    takeCompanyAboard(player, tram);
    board(player, tram);
    for (vec3 place : {vec3(1.1f, 0.4f, 6), vec3(-1.1f, 0.4f, 0)}) {
        player.object().setLocalPosition(place);
        trip.pass(12);
        REQUIRE(carrierOf(follower) == tram);
        const vec3 before = follower.object().localPosition();
        trip.pass(0.5f);
        CHECK(follower.isGoal);
        CHECK(glm::distance(before, follower.object().localPosition()) < 0.05f);
        CHECK(flatDistance(place, before) > 0.6f);
    }
}

TEST_CASE("friends who get off a bus or tram in the street stand together on the pavement") {
    Trip trip;
    Character &player = *trip.player, &follower = *trip.friend_;
    const ObjectRef tram = find("/Tram"), bus = find("/bus"), way = find("/Streets/bus way");
    std::vector<std::pair<ObjectRef, vec3>> places;
    for (float z = 85; z <= 175; z += 7.5f) places.push_back({tram, {84, 0, z}});  // including crossings
    for (Object& point : way->children()) places.push_back({bus, point.position()});
    vec3 before = places.back().second;
    for (const auto& [car, place] : places) {
        car->setPosition(place);
        if (car == bus) car->setRotation(yaw(yawOf(place - std::exchange(before, place))));
        board(player, car, {0.8f, 0.4f, 0});
        board(follower, car, {-0.9f, 0.4f, -2});
        rideWith(follower, player);
        getOff(player);
        const vec3 one = player.object().position(), other = follower.object().position();
        for (vec3 at : {one, other})
            CHECK_MESSAGE((!isOnStreet(at) && Ground::surfaceAt(at) != Surface::asphalt),
                          car->name() << " at " << place.x << " " << place.z << ": " << at.x << " " << at.z);
        CHECK(glm::distance(one, other) < 3);
    }
}

TEST_CASE("a person called away while on the ropeway leaves on arrival") {
    Trip trip;
    const Ref<lift> car = find("/ropeway car")->get<lift>();
    for (Character& who : everybody()) who.rideLiftNo = who.no >= 20 && who.no <= 22 ? -1 : who.rideLiftNo;
    const ObjectRef valley = landmark(trip.main->main2, mark::ropewayValley);
    for (int slot : {20, 21, 22}) {
        person(slot)->stopAll();
        person(slot)->state = st::liftStop1;
        person(slot)->object().setPosition(valley->position() - vec3(2, 2.5f, 0));
    }
    car->object().setPosition(valley->position());
    car->next = 0;
    trip.pass(1);
    CHECK((carrierOf(*person(20)) == car->object() && carrierOf(*person(21)) == car->object()));
    request(*person(20), st::afterSchool);
    trip.pass(3);
    CHECK(carrierOf(*person(20)) == car->object());  // nobody gets out in mid-air
    for (int i = 0; i < 200 && carrierOf(*person(22)) == car->object(); i++) trip.pass(0.1f);
    CHECK(flatDistance(person(21)->object().position(), person(22)->object().position()) > 0.5f);
    CHECK((!carrierOf(*person(20)) && person(20)->state == st::afterSchool));
    CHECK(person(21)->state == st::ski);
}

TEST_CASE("a person waiting for the ropeway comes back after being pushed away") {
    Trip trip;
    Character& who = *person(20);
    const vec3 valley = landmark(trip.main->main2, mark::ropewayValley)->position();
    const vec3 queue = landmark(trip.main->main2, mark::ropewayQueue)->position();
    for (const Ref<lift>& car : everyOf<lift>()) car->speed = 0;  // no car arrives in the meantime
    who.object().setPosition(queue - vec3(1, 0, 1));
    send(who, st::liftStop1);
    trip.pass(6);
    who.object().setPosition(queue - vec3(3, 0, 6));
    REQUIRE(flatDistance(who.object().position(), valley) > lift::reach);
    trip.pass(6);
    CHECK(flatDistance(who.object().position(), valley) < lift::reach);
}

TEST_CASE("a person waiting for the bus comes back after being pushed away") {
    Trip trip;
    Character& who = *person(20);
    const vec3 stop = landmark(trip.main->main2, mark::busStopBeach)->position();
    find("/bus")->get<bus>()->setEnabled(false);
    who.object().setPosition(stop);
    send(who, st::busStop2);
    trip.pass(6);
    who.object().setPosition(stop - vec3(25, 0, 0));
    CHECK(trip.within(30, [&] { return flatDistance(who.object().position(), stop) < 5; }));
}

TEST_CASE("the ropeway doesn't pick up people who are carried or asleep") {
    Trip trip;
    const Ref<lift> car = find("/ropeway car")->get<lift>();
    Character &player = *person(Character::playerNo), &friendOfIt = *person(20);
    const ObjectRef valley = landmark(trip.main->main2, mark::ropewayValley);
    friendOfIt.stopAll();
    friendOfIt.state = st::liftStop1;
    friendOfIt.rideLiftNo = -1;
    player.object().setPosition(valley->position() - vec3(2, 2.5f, 0));
    carry(player, friendOfIt);
    car->object().setPosition(valley->position());
    car->next = 0;
    trip.pass(1);
    CHECK(!carrierOf(friendOfIt));
    letGo(player);
    trip.pass(0.1f);
    CHECK(!friendOfIt.isSitdown);

    fallAsleep(friendOfIt);  // people who lie on the ground don't ride either
    friendOfIt.state = st::liftStop1;
    car->object().setPosition(valley->position());
    car->next = 0;
    trip.pass(1);
    CHECK(!friendOfIt.strapped);
}

TEST_CASE("a skier's board disappears at the foot of the slope") {
    Trip trip;
    Character& skier = *person(20);
    skier.object().setPosition(landmark(trip.main->main2, mark::slopeTop)->position());
    send(skier, st::ski);
    auto isOut = [&] { return skier.skiBall && skier.skiBall->isOn(); };
    for (int i = 0; i < 20 && !isOut(); i++) trip.pass(1);
    REQUIRE(isOut());
    for (int i = 0; i < 90 && isOut(); i++) trip.pass(1);
    CHECK(!isOut());
}

TEST_CASE("a ski board slides downhill, stops while the game is paused, and rides the lift") {
    Trip trip;
    Character& player = *trip.player;
    const ObjectRef board = find("/Ski");
    REQUIRE(board);
    const Ref<Body> body = board->get<Body>();
    board->setPosition(trip.main->liftGoal->position() + vec3(0, 0.5f, -3));
    player.object().setRotation(yaw(180));
    rideBoard(player, board);
    body->setVelocity({0, 0, -3});
    trip.pass(2);
    const vec3 before = board->position();
    CHECK(before.y < trip.main->liftGoal->position().y - 0.5f);
    CHECK(board->forward().y < -0.15f);  // the board tilts with the slope, and its rider stays upright
    CHECK(player.object().up().y > 0.99f);
    trip.main->pause = true;
    trip.pass(1);
    CHECK(glm::distance(board->position(), before) < 0.3f);
    trip.main->pause = false;
    trip.pass(0.5f);
    CHECK(glm::distance(board->position(), before) > 0.5f);
    Running lift = player.start(rideSkiLift(player));
    trip.pass(2);
    CHECK((body->kinematic && player.freeze && player.isSki && player.isSitdown));
    lift.stop();  // as if the ride had been interrupted
    CHECK((!body->kinematic && !player.freeze));
    player.start(rideSkiLiftDown(player));
    trip.pass(16);
    CHECK(glm::distance(board->position(), trip.main->liftStart->position()) < 2);
    CHECK((!body->kinematic && !player.freeze && player.isSki && !player.isSitdown));
}

TEST_CASE("the ski lift takes the player's friend and board along, and releases both afterwards") {
    Trip trip;
    Character &player = *trip.player, &other = *trip.friend_;
    const ObjectRef board = find("/Ski");
    player.takeInHand(board);
    const ObjectRef back = board->parent();
    for (bool isStopped : {false, true}) {
        CAPTURE(isStopped);
        player.object().setPosition(trip.main->liftStart->position());
        other.object().setPosition(player.object().position() + vec3(-1, -0.9f, -1));
        send(other, st::FollowMe, player);
        Running lift = player.start(rideSkiLift(player));
        trip.pass(2);
        CHECK(other.isSitdown);
        CHECK(glm::distance(other.object().position(), player.object().position()) < 0.6f);
        CHECK(player.object().toLocal(board->position()).z < -0.3f);  // behind the seat
        if (isStopped)
            lift.stop();
        else
            trip.pass(16);
        CHECK((!other.object().parent() && !other.freeze && !other.isSitdown));
        CHECK(glm::distance(other.object().position(), player.object().position()) < 4);
        CHECK((player.holdItem == board && board->parent() == back));
    }
}

TEST_CASE("a board mounted at the top of the slope points downhill, whichever way its rider looks") {
    Trip trip;
    const ObjectRef board = find("/Ski");
    REQUIRE(board);
    for (vec3 at : {vec3(-92, 42, 268), {-108, 42, 262}, {-70, 42.2f, 266}})
        for (float looks : {0.f, 90.f}) {
            board->setPosition(at);
            trip.player->object().setRotation(yaw(looks));
            rideBoard(*trip.player, board);
            const vec3 there = at + board->forward() * 34.f;  // in the middle of the piste
            CHECK_MESSAGE((there.z < at.z - 8 && there.x > -100 && there.x < -80), there.x << " " << there.z);
            stepOff(*trip.player);
        }
}

TEST_CASE("a board that is put down on the slope stays there") {
    Trip trip;
    const vec3 liftsEnd(-103.5f, 42, 264);
    for (vec3 at : {vec3(-95, 39.4f, 255), {-99, 40.9f, 259}, {-95, 33.8f, 240}, liftsEnd}) {
        CAPTURE(at.z);
        trip.stand(*trip.player, at, at - vec3(0, 0, 5));
        const ObjectRef board = create("Ski", at + vec3(0, 1, 0));
        trip.player->takeInHand(board);
        trip.pass(0.5f);
        setDown(*trip.player);
        trip.pass(2);
        CHECK(glm::distance(board->position(), at) < 2);
    }
}

TEST_CASE("a board glides on snow, and hardly moves on paving") {
    Trip trip;
    const ObjectRef board = find("/Ski");
    REQUIRE(board);
    const Ref<Body> body = board->get<Body>();
    auto paceAfter = [&](vec3 at) {
        board->setPosition(at);
        rideBoard(*trip.player, board);
        body->setVelocity({0, 0, -10});
        trip.pass(1.5f);
        const float pace = glm::length(body->velocity());
        stepOff(*trip.player);
        return pace;
    };
    CHECK(paceAfter({-92, 30.5f, 230}) > 5);
    CHECK(paceAfter({-92, 0.3f, 135}) < 2);
}

TEST_CASE("the player can't ride a board into the wood behind the slope") {
    Trip trip;
    const ObjectRef board = find("/Ski");
    REQUIRE(board);
    trip.stand(*trip.player, {-92, 42.1f, 276}, {-92, 42.1f, 290});
    trip.pass(0.5f);
    board->setPosition({-92, 42.5f, 276});
    rideBoard(*trip.player, board);
    input::sendAxis("left y", 1);
    float farthest = 0;
    for (int i = 0; i < 12; i++) {
        trip.pass(0.5f);
        farthest = std::max(farthest, board->position().z);
    }
    input::sendAxis("left y", 0);
    CHECK(farthest > 284);  // the edge of the snow
    CHECK(farthest < 294);
}

TEST_CASE("the turning platform carries people on foot, but not a motorbike rider") {
    Trip trip;
    const ObjectRef platform = trip.main->krutil;
    mountVehicle(*trip.player, vehicle::motorbike);
    vehicleAt(vehicle::motorbike)->setPosition(platform->position() + vec3(1, 0.3f, 0));
    trip.pass(1);
    CHECK((trip.player->isMobile && !trip.main->inKrutil));
    getOff(*trip.player);
    vehicleAt(vehicle::motorbike)->setPosition(platform->position() + vec3(6, 0, 0));
    trip.player->object().setPosition(platform->position() + vec3(0.85f, 0.1f, 0.85f));
    trip.pass(1);
    CHECK((carrierOf(*trip.player) == platform && trip.main->inKrutil));
    CHECK(trip.player->footing[0] == 0);  // feet stand on the platform, not on the lawn below

    // A friend who comes later gets on, too, and both turn as fast as the platform.
    Character& late = *trip.friend_;
    send(late, st::FollowMe, *trip.player);
    late.object().setPosition(platform->position() + vec3(3, 0, 0));
    trip.pass(1);
    CHECK(carrierOf(late) == platform);
    const float apart = glm::distance(late.object().position(), trip.player->object().position());
    trip.pass(1.5f);
    CHECK(std::abs(glm::distance(late.object().position(), trip.player->object().position()) - apart) < 0.1f);
    mountVehicle(*trip.player, vehicle::motorbike);
    vehicleAt(vehicle::motorbike)->setPosition(platform->position() + vec3(6, 0, 0));
    trip.pass(1);
    CHECK((trip.player->isMobile && !trip.main->inKrutil));
}

TEST_CASE("a motorbike rider stops when a conversation starts") {
    Trip trip;
    mountVehicle(*trip.player, vehicle::motorbike);
    trip.player->speed = 5;
    REQUIRE(startTalk(*trip.player, *trip.friend_));
    trip.pass(0.1f);
    CHECK(trip.player->speed == 0);
}

TEST_CASE("a helicopter can't leave the map, however high it flies") {
    Trip trip;
    const ObjectRef heli = vehicleAt(vehicle::helicopter);
    heli->setPosition({600, 900, 40});
    const Ref<Mover> mover = heli->get<Mover>();
    for (int i = 0; i < 600; i++) mover->move({0.5f, 0, 0});
    CHECK(heli->position().x < 640);
}

TEST_CASE("a vehicle left in the air comes down to the ground") {
    Trip trip;
    for (int code : {int(vehicle::helicopter), int(vehicle::car)}) {
        mountVehicle(*trip.player, code);
        const ObjectRef craft = vehicleAt(code);
        craft->setPosition(vec3(60 - 6 * code, 9, 120));
        getOff(*trip.player);
        trip.pass(5);
        CHECK(craft->position().y < 0.3f);
        CHECK(trip.player->object().position().y < 0.3f);
    }
    Character& pilot = trip.pupil();  // as if the helicopter had been shot down
    mountVehicle(pilot, vehicle::helicopter);
    pilot.object().setPosition({60, 9, 120});
    const Ref<Collider> cabin = vehicleAt(vehicle::helicopter)->get<Collider>();
    CHECK(!cabin->enabled());
    pilot.kill({0, 0, 1}, 5);
    trip.pass(5);
    CHECK(cabin->enabled());
    CHECK(cabin->object().position().y < 0.3f);
}

TEST_CASE("a pilot lands the helicopter before going to the shop") {
    Trip trip;
    Character& pilot = *person(trip.main->captainSakura);
    mountVehicle(pilot, vehicle::helicopter);
    pilot.object().setPosition({20, 15, 60});
    const ObjectRef shop = trip.main->pointAt(point::townStore), pad = landmark(trip.main->main2, mark::heliport);
    pilot.hungry = 90;
    pilot.headFor(shop);
    pilot.state = st::gotoShop2;
    pilot.newGoal();
    for (int i = 0; i < 40 && pilot.isMobile; i++) trip.pass(1);
    CHECK(!pilot.isMobile);
    CHECK(flatDistance(vehicleAt(vehicle::helicopter)->position(), pad->position()) < 0.5f);
    trip.pass(1);
    CHECK(pilot.state == st::gotoShop2);
    CHECK(flatDistance(pilot.goalPos, shop->position()) < 4);
}

TEST_CASE("the delinquent demands his motorbike back, and walks if he doesn't get it") {
    Trip trip;
    mountVehicle(*trip.player, vehicle::motorbike);
    const Character& owner = *person(61);
    const auto shouts = [&] { return owner.fukidasi && owner.fukidasi->text() == words("降りろ！", "Get Off!"); };
    for (int i = 0; i < 90 && !shouts(); i++) trip.pass(1);
    CHECK(shouts());
    CHECK(glm::distance(owner.object().position(), trip.player->object().position()) < 4);
    const auto hangsAbout = [&] { return owner.isSitdown || owner.state == st::inBox; };
    for (int i = 0; i < 60 && !hangsAbout(); i++) trip.pass(1);
    CHECK((hangsAbout() && !owner.isMobile));
    CHECK((trip.player->isMobile && driverOf(vehicle::motorbike) == trip.player->no));
}

TEST_CASE("the delinquent doesn't ride his motorbike through shops") {
    Trip trip;
    Character& rider = *person(61);
    rider.object().setPosition({-12, 0, 46});  // in front of the shops
    mountVehicle(rider, vehicle::motorbike);
    request(rider, st::bad);
    int rode = 0, indoors = 0;
    for (int i = 0; i < 80; i++) {
        trip.pass(0.5f);
        rode += rider.isMobile;
        indoors += rider.isMobile && castRay(rider.object().position() + vec3(0, 1.7f, 0), vec3(0, 1, 0), 7);
    }
    CHECK(rode > 20);
    CHECK(indoors == 0);
}

TEST_CASE("the player near a bus stop can get on only while the bus stands there") {
    Trip trip;
    Character& player = *trip.player;
    const Ref<bus> line = find("/bus")->get<bus>();
    int offers = 0, others = 0;
    for (int i = 0; i < 200; i++) {
        player.object().setPosition({17.8f, 0, 23.5f});
        trip.pass(0.1f);
        if (player.preAction1.find("(A)バスに乗る") == std::string::npos) continue;
        line->standsAtStop() ? offers++ : others++;
    }
    CHECK(offers > 20);
    CHECK(others <= 2);  // a button stays on the screen for a moment
}

TEST_CASE("a full bus leaves people waiting, and its passengers keep apart") {
    Trip trip;
    const ObjectRef vehicle = find("/bus");
    const Ref<bus> line = vehicle->get<bus>();
    line->setEnabled(false);
    int waiting = 0;
    for (Character& who : everybody())
        if (&who != &*trip.player && !isBornZombie(who.type)) {
            who.stopAll();
            who.object().setPosition(vehicle->position() + vec3(2, 0, 0));
            who.state = st::busStop1;
            waiting++;
        }
    line->rideNPC();
    float least = 10;
    for (int looks = 0; looks < 24; looks++) {  // also while they move about, past people who wait outside
        trip.pass(0.5f);
        std::vector<vec3> aboard;
        for (const Character& who : everybody())
            if (who.isBus) aboard.push_back(who.object().position());
        REQUIRE(aboard.size() > 12);
        REQUIRE(int(aboard.size()) < waiting);
        for (size_t i = 0; i < aboard.size(); i++)
            for (size_t k = 0; k < i; k++) least = std::min(least, flatDistance(aboard[i], aboard[k]));
    }
    CHECK(least > 0.45f);
}

TEST_CASE("a friend who finds no room on the bus waits beside it until the player gets off") {
    for (float side : {4.f, -4.f}) {
        Trip trip;
        Character &player = *trip.player, &follower = *trip.friend_;
        const ObjectRef vehicle = find("/bus"), seat = find("/bus/seat");
        vehicle->get<bus>()->setEnabled(false);
        vehicle->setPose({-66, 0.1f, -62}, yaw(0));
        board(player, seat, vec3(0));
        player.isBus = true;
        player.busName = "bus";
        follower.object().setPosition(vehicle->toWorld({side, 0, 7}));
        send(follower, st::FollowMe, player);
        float nearest = 10;
        for (int i = 0; i < 100; i++) {
            trip.pass(0.1f);
            const vec3 at = vehicle->toLocal(follower.object().position());
            if (std::abs(at.z) < 5.5f) nearest = std::min(nearest, std::abs(at.x));
        }
        CHECK(nearest > 1.5f);
        CHECK(flatDistance(follower.object().position(), player.object().position()) < 5);
        getOff(player);
        trip.pass(6);
        CHECK(flatDistance(follower.object().position(), player.object().position()) < 2.1f);
    }
}

TEST_CASE("a conversation on the bus ends when either person gets off") {
    Trip trip;
    Character &goes = *trip.friend_, &stays = *person(21);
    stays.stopAll();
    boardBus(goes, st::mobile, st::afterSchool);
    boardBus(stays, st::mobile, st::sea);
    goes.hungry = goes.urine = stays.hungry = stays.urine = 0;
    const ObjectRef vehicle = find("/bus");
    vehicle->setPosition({0, 0, 40});
    REQUIRE(startTalk(goes, stays, "", ""));
    vehicle->get<bus>()->rideNPC();
    CHECK((!goes.isBus && !goes.isCommunicate && goes.state == st::afterSchool));
    CHECK((stays.isBus && !stays.isCommunicate && stays.state == st::mobile));
}

TEST_CASE("a person called while on the bus gets off at the caller's stop") {
    Trip trip;
    Character& called = *trip.friend_;
    const ObjectRef vehicle = find("/bus");
    vehicle->get<bus>()->setEnabled(false);
    for (float away : {40.f, -200.f}) {
        boardBus(called, st::mobile, st::sea);
        called.hungry = called.urine = 0;
        called.reportNo = trip.player->no;
        send(called, st::Call, {0, 0, away});
        trip.pass(1);
        CHECK(called.isBus);
        for (float stop : {-away, away}) {
            vehicle->setPosition({0, 0, stop > 0 ? 40.f : -200.f});
            vehicle->get<bus>()->rideNPC();
            CHECK(called.isBus == (stop != away));
            CHECK(called.state == st::Call);
        }
    }
}

TEST_CASE("the school bell calls people returning by bus, but not people on their way to the sea") {
    const struct {
        void (Main::*bell)();
        int sendsTo;
    } cases[] = {{&Main::GotoSchool, st::gotoGate},
                 {&Main::CleanSchool, st::cleanSchool},
                 {&Main::AfterSchool, st::gotoGate2},
                 {&Main::AfterSchool2, st::afterSchool}};
    Trip trip;
    Main& main = *trip.main;
    const ObjectRef vehicle = find("/bus");
    vehicle->get<bus>()->setEnabled(false);  // stays where the test puts it
    for (auto [bell, sendsTo] : cases) {
        Character &comes = *trip.friend_, &leaves = *person(21);
        boardBus(comes, st::mobile, st::cafe);
        boardBus(leaves, st::mobile, st::sea);
        main.state = st::none;
        (main.*bell)();
        for (Character* who : {&comes, &leaves}) who->hungry = who->urine = 0;
        trip.pass(1);
        CHECK((comes.isBus && leaves.isBus));
        vehicle->setPosition({0, 0, 40});
        vehicle->get<bus>()->rideNPC();
        CHECK((!comes.isBus && comes.state == sendsTo));
        CHECK((leaves.isBus && leaves.state == st::mobile));
        vehicle->setPosition({0, 0, -200});
        vehicle->get<bus>()->rideNPC();
        CHECK((!leaves.isBus && leaves.state == st::sea));
    }
}

TEST_CASE("a teacher who died on the bus is alive and off the bus the next day") {
    Trip trip;
    Character& who = *trip.friend_;
    who.type = classTeacher;
    boardBus(who, st::mobile, st::sea);
    trip.pass(1);
    who.kill({0, 0, 1}, 0);
    trip.pass(2);
    REQUIRE(isInCar(who));
    trip.main->state = st::none;
    trip.main->GotoSchool();
    CHECK(!who.isDead);
    CHECK((!carrierOf(who) && !who.isBus));
}

TEST_CASE("a person dragged by the player comes along on the bus") {
    Trip trip;
    Character &player = *trip.player, &other = *trip.friend_;
    drag(player, other);
    trip.pass(0.5f);
    boardBusWithCompany(player);
    trip.pass(2);
    CHECK(glm::distance(other.playerHipmaster->position(), player.object().position()) < 2.5f);
}

TEST_CASE("a water slide ends in the pool, or after a minute if the person is stuck") {
    Trip trip;
    Character& who = *trip.friend_;
    who.state = st::sea;
    for (size_t number : {mark::slideTop1, mark::slideTop2}) {
        const ObjectRef top = landmark(who.main2, number), beach = landmark(who.main2, mark::beach);
        CHECK(nav::canReach(beach->position(), top->position()));
        slideDown(who, top->position());
        CHECK(!isSlideFree(top->position()));
        trip.pass(8);
        CHECK(!carrierOf(who));
        CHECK(glm::distance(who.object().position(), find("splash pool")->position()) < 9);
    }
    slideDown(who, landmark(who.main2, mark::slideTop1)->position());
    carrierOf(who)->get<Body>()->setKinematic(true);
    trip.pass(58);
    CHECK(carrierOf(who));
    trip.pass(3);
    CHECK(!carrierOf(who));
    CHECK(!who.freeze);
    CHECK(who.object().position().y < 0.5f);
}

namespace {
/// Boards at the lower station, where the car comes for waiting people.
void takeRopeway(Trip& trip) {
    trip.main->warp(trip.player, {-69, 0.35f, 144});
    for (int i = 0; i < 60 * 60 && !carrierOf(*trip.player); i++) Engine::frame();
    REQUIRE(carrierOf(*trip.player));
}
}  // namespace

TEST_CASE("the player stays seated during a ropeway ride and can walk off at the top") {
    Trip trip;
    Character& player = *trip.player;
    takeRopeway(trip);
    sitInCar(*trip.friend_, carrierOf(player)->getAbove<lift>()->object());
    trip.pass(3);
    CHECK(player.isSitdown);
    trip.press("x");
    CHECK(player.timer4 <= 0);  // (X) doesn't kick
    input::sendAxis("left y", 1);
    trip.pass(1);
    CHECK(player.isSitdown);
    input::sendAxis("left y", 0);
    for (int i = 0; i < 60 * 60 && player.object().position().y < 42; i++) Engine::frame();
    const float toPlatform = glm::radians(-yawOf(trip.main->mainCamera->object().forward()));
    input::sendAxis("left x", std::sin(toPlatform)), input::sendAxis("left y", std::cos(toPlatform));
    trip.pass(1);
    for (const char* axis : {"left x", "left y"}) input::sendAxis(axis, 0);
    CHECK(!carrierOf(player));
    CHECK(player.object().position().y > 42);
}

TEST_CASE("the ropeway picks the player up at both stations, and can't be left in mid-air") {
    Trip trip;
    Character& player = *trip.player;
    takeRopeway(trip);
    trip.pass(3);
    for (float turn = 0; turn < 360; turn += 45) {
        input::sendAxis("left x", std::sin(glm::radians(turn)));
        input::sendAxis("left y", std::cos(glm::radians(turn)));
        trip.pass(0.8f);
        CHECK(carrierOf(player));
    }
    CHECK(player.object().position().y > 10);
    for (const char* axis : {"left x", "left y"}) input::sendAxis(axis, 0);
    for (int i = 0; i < 60 * 60 && player.object().position().y < 42; i++) Engine::frame();
    getOff(player);
    trip.pass(4);
    CHECK(player.object().position().y > 42);
    CHECK(!carrierOf(player));
    // Nobody falls off the platform either, whether a car is there or not.
    for (float x : {-76, -74, -72, -68, -64, -62, -60}) {
        trip.main->warp(&player, {x, 42.2f, 262.6f});
        for (int i = 0; i < 90; i++) {
            player.cc->move({0, -0.05f, -0.05f});
            Engine::frame();
        }
        CHECK(player.object().position().y > 41.5f);
    }
    trip.main->warp(&player, {-68, 42.2f, 260.6f});  // takes the ropeway down again
    for (int i = 0; i < 60 * 60 && !carrierOf(player); i++) Engine::frame();
    trip.pass(20);
    CHECK(carrierOf(player));
    CHECK(player.object().position().y < 10);
}

TEST_CASE("a player frozen or arrested on the ropeway comes down to solid ground") {
    for (bool freezes : {true, false}) {
        Trip trip;
        Character& player = *trip.player;
        takeRopeway(trip);
        trip.pass(12);
        const float high = player.object().position().y;
        freezes ? void(cover(player, Cover::ice)) : endGame(player);
        trip.pass(4);
        const vec3 feet = player.object().position();
        CHECK(feet.y < high - 1);
        CHECK(castRay(feet + vec3(0, 0.5f, 0), {0, -1, 0}, 0.7f, seesStandard));
    }
}

TEST_CASE("the player sits in the ropeway with as many friends as fit in") {
    Trip trip;
    Character& player = *trip.player;
    for (float x : {-72.9f, -72.f, -71.2f}) {
        trip.main->warp(&player, {x, 0.35f, 143.5f});
        for (int no = 20; no < 28; no++) {  // three more than the car holds
            Character& who = *person(no);
            who.hungry = who.urine = 0;                    // nobody has to leave the queue
            const float liking = 20 + 5 * float(no - 20);  // a chat changes a rating by less than 5
            changeRating(who, player, liking - rating(who, player.no));
            who.object().setPosition(player.object().position() + vec3(0.3f * float(no - 24), 0, -1));
            send(who, st::FollowMe, player);
        }
        for (int i = 0; i < 60 * 60 && !carrierOf(player); i++) Engine::frame();
        trip.pass(2);
        REQUIRE(carrierOf(player));
        CHECK(player.isSitdown);
        // The camera shows the other passengers.
        CHECK(glm::dot(player.cameraTransform->forward(), player.object().forward()) > 0.7f);
        for (int no = 20; no < 28; no++) {
            const Character& who = *person(no);
            CHECK((carrierOf(who) == carrierOf(player)) == (no >= 23));
            CHECK(apart(who, player) > 0.3f);
        }
        getOff(player);
        CHECK(!player.isSitdown);
        trip.pass(2);  // until the others have got out, too
    }
}

TEST_CASE("a person carrying the player on their back obeys the school bell") {
    Trip trip;
    Character &player = *trip.player, &carrier = *trip.friend_;
    rideOn(player, carrier);
    input::sendAxis("left y", 1);
    trip.pass(1);
    CHECK(carrier.anim->value("speed") > 1);
    request(carrier, st::gotoClassRoom);
    input::sendAxis("left y", 0);
    trip.pass(1);
    CHECK(player.isStraddle == -1);
    CHECK(!player.isPoseDanceAnime);
    CHECK(carrier.state == st::gotoClassRoom);
    CHECK(flatDistance(player.object().position(), carrier.object().position()) > 0.5f);
}

TEST_CASE("a passenger who falls asleep or dies stays aboard, lying on the floor or a bench") {
    struct Fall {
        const char* how;
        void (*down)(Character&);
        void (*up)(Character&);
    };
    const Fall falls[] = {{"sleeps", fallAsleep, wake},
                          {"dies", [](Character& who) { who.kill(who.object().forward(), 10); },
                           [](Character& who) { who.Heal(who.no); }}};
    const std::pair<const char*, float> floors[] = {
        {"/bus", 0.28f}, {"/Tram", 0.4f}, {"/ropeway car/liftFloor", -2.1f}, {"gondola", -2.1f}};
    for (const auto& [path, height] : floors)
        for (const auto& [how, down, up] : falls) {
            Trip trip;
            Character &player = *trip.player, &other = *trip.friend_;
            const ObjectRef car = height < 0 && path[0] != '/' ? trip.main->kanranGondra[3] : find(path);
            trip.main->kanranRotate = true;
            if (height < 0) {
                REQUIRE(sitInCar(other, car));
            } else {
                board(other, car, {0.2f, height, 1});
                standOnFloor(other, *car);
                other.state = st::mobile, other.nextState = st::sea;
            }
            board(player, car, {0, height, height < 0 ? 0 : -1.f});
            player.isBus = true, player.busName = car->name().text();
            trip.pass(1);
            const vec3 start = car->position();
            std::vector<Character*> fallen{&player, &other};
            // Two people don't fall asleep that close together.
            if (height < 0 && down == fallAsleep) fallen = {path[0] == '/' ? &player : &other};
            const std::string what = path + std::string(" ") + how;
            for (Character* who : fallen) down(*who);
            Main::speed4 = path[0] == '/' ? 3 : 1;  // a fast floor carries them, too; the wheel has one speed
            trip.pass(8);
            Main::speed4 = 1;
            CHECK(glm::distance(car->position(), start) > 2);
            for (Character* who : fallen) {
                const float lies = car->toLocal(who->playerHipmaster->position()).y - height;
                CHECK_MESSAGE((isInCar(*who) && lies > 0 && lies < 0.6f), what << " " << who->no);
                up(*who);
            }
            trip.pass(1);
            for (Character* who : fallen) {
                const float stands = car->toLocal(who->object().position()).y - height;
                CHECK_MESSAGE((isInCar(*who) && std::abs(stands) < 0.1f), what << " " << who->no);
            }
        }
}

TEST_CASE("the player can drag a sleeping person out of the bus") {
    Trip trip;
    Character &player = *trip.player, &other = *trip.friend_;
    const ObjectRef bus = find("/bus");
    board(other, bus, {0.6f, 0.28f, 0.4f});
    fallAsleep(other);
    trip.pass(2);
    boardBusWithCompany(player);
    drag(player, other);
    trip.pass(1);
    CHECK(isInCar(other));
    getOff(player);
    trip.pass(1);
    CHECK(!isInCar(other));
    CHECK(glm::distance(other.playerHipmaster->position(), player.object().position()) < 2.5f);
    letGo(player);
    const vec3 left = other.object().position();
    trip.pass(8);
    CHECK(glm::distance(other.object().position(), left) < 1.5f);
}
