// Buttons pressed while walking, and what follows: a chair, a kiss, a pit, the sea.
#include <map>
#include <set>

#include "combat/afflictions.h"
#include "combat/dying.h"
#include "engine/nav/navigation.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/figure.h"
#include "player/camera/tps_camera.h"
#include "players_life.h"
#include "social/affection.h"
#include "social/closeness.h"
#include "town/errands.h"
#include "town/furniture.h"
#include "world/doors.h"
#include "world/rides/vehicles.h"
#include "world/scenery/building.h"
#include "world/seats.h"
#include "world/swings.h"

namespace {
/// Turns the camera so that the stick leads there.
void headFor(Life& life, vec3 place) {
    const vec3 way = place - life.player().object().position();
    life.player().mainCamera->object().get<TPSCamera>()->horizontalAngle = yawOf(way);
}
bool offers(Life& life, const char* words) { return life.player().preAction1.find(words) != std::string::npos; }
}  // namespace

TEST_CASE("a player who sits down while walking stays seated until the stick is released and pushed again") {
    Life life;
    Character& player = life.player();
    const ObjectRef chair = player.myChair;
    vec3 start;
    REQUIRE(nav::nearest(chair->position() - chair->forward() * 2.f, 1.5f, start));
    life.go(start);
    input::sendAxis("left y", 1);
    REQUIRE(life.within(4, [&] {
        headFor(life, chair->position());
        return offers(life, "座る");
    }));
    life.press("a");
    life.pass(2);
    CHECK(player.isSitdown);
    input::sendAxis("left y", 0);
    life.pass(0.2f);
    life.push({0, 1}, 1);
    CHECK(!player.isSitdown);
}

TEST_CASE("the player lies on a sun lounger with their head at the headrest") {
    Life life;
    Character& player = life.player();
    const Object& lounger = *player.main2->SeaChairs[0];
    life.pass(0.1f);  // the first bell of a day makes everybody get up
    settle(player, lounger);
    life.pass(1);
    CHECK(lounger.toLocal(player.playerHead->position()).z < -0.4f);
}

TEST_CASE("after a kiss the player is in the same seat as before, not in an earlier one") {
    Life life;
    Character& player = life.player();
    const std::vector<ObjectRef>& seats = player.main2->SeaChairs;
    REQUIRE(seats.size() > 1);
    player.seat = takeSeat(player, seats.back());  // the player had taken this seat earlier that day
    player.seat.giveBack();
    life.go(seats[0]->position() + seats[0]->forward());
    Character& lover = life.meet();
    becomeLovers(player, lover);
    REQUIRE(may(Closeness::court, player, lover));
    player.seat = takeSeat(player, seats[0]);
    settle(player, *seats[0]);
    life.pass(0.5f);
    const vec3 here = player.object().position(), there = lover.object().position();
    player.start(kiss(&player, &lover));
    REQUIRE(player.freeze);
    CHECK(life.within(15, [&] { return !player.freeze && !lover.freeze; }));
    CHECK((player.isSitdown || player.isPoseDanceAnime));
    CHECK(glm::distance(player.object().position(), here) < 0.1f);
    CHECK(glm::distance(lover.object().position(), there) < 2);
}

TEST_CASE("the player digs a pit with five presses and buries the people in it with five more") {
    Life life;
    Character& player = life.player();
    const ObjectRef pit = find("gravel");
    REQUIRE(pit);
    player.takeInHand(create("Shovel"));
    life.go(pit->position() + vec3(0, 0.1f, 1.6f), 180);
    Character& body = life.meet();
    life.main->warp(body, pit->position());
    body.kill({0, 0, 1}, 0);
    Character& sleeper = life.meet();
    life.main->warp(sleeper, pit->position());
    fallAsleep(sleeper);
    for (const char* button : {"a", "b"})
        for (int times = 0; times < 5; times++) {
            life.press(button);
            life.press(button);  // does nothing
            life.pass(1);
        }
    CHECK(body.isExit);
    CHECK(sleeper.isExit);
    CHECK(!player.itemWindow);
    CHECK(player.holdItem);
}

TEST_CASE("a limp person who falls into the water swims ashore") {
    Life life;
    std::vector<Ref<Character>> fallen;
    for (const vec3 place : {vec3(-134, 1, -68), vec3(0, 1, -230)}) {
        Character& one = life.meet();
        life.main->warp(one, place);
        one.freeze = true;
        one.restoreRagDoll(false);
        fallen.push_back(&one);
        life.pass(0.5f);
    }
    for (const Ref<Character>& one : fallen)
        CHECK(life.within(60, [&] { return !one->freeze && one->isNoRagDoll && one->waterDepth() == 0; }));
}

TEST_CASE("a player who jumps off a swing or is arrested on it stands beside the swing") {
    Life life;
    Character& player = life.player();
    life.main->env1.flyMode = 1;
    for (bool arrested : {false, true})
        for (const std::string name : {"swing", "swing2"}) {
            CAPTURE(name);
            CAPTURE(arrested);
            Main::isGameOver = false;
            const ObjectRef seat = find(name);
            life.go(seat->position() + vec3(0, 0, 1.5f));
            getOnSwing(player, seat);
            life.pass(1);
            arrested ? endGame(player) : life.press("right shoulder");
            life.pass(1.5f);
            CHECK((!player.isSitdown && !carrierOf(player)));
            CHECK(player.object().position().y < 0.2f);
            CHECK(flatDistance(player.object().position(), seat->position()) > 0.4f);
        }
    Main::isGameOver = false;
}

TEST_CASE("a player on a friend's back can cross water and passes round people") {
    Life life;
    Character& player = life.player();
    life.go(vec3(8, 0, -205), 180);
    Character& bearer = life.meet();
    rideOn(player, bearer);
    life.push({0, 1}, 10);
    life.pass(30);
    CHECK(player.inSeaWater(player.no));
    CHECK((player.o2 == 100 && bearer.o2 == 100));
    life.go(vec3(-60, 0, 10));
    rideOn(player, bearer);
    Character& other = *person(bearer.no == 9 ? 10 : 9);
    const Holding stays(other, &Character::wait);
    other.stopAll();
    other.object().setPosition({-60, 0, 14});
    float nearest = 10;
    input::sendAxis("left y", 1);
    life.within(4, [&] {
        headFor(life, player.object().position() + vec3(0, 0, 1));
        nearest = std::min(nearest, apart(player, other));
        return player.object().position().z > 16;
    });
    input::sendAxis("left y", 0);
    CHECK(player.object().position().z > 15);
    CHECK(nearest > 0.3f);
}

TEST_CASE("a player who dives in the sea is visible through the water") {
    Life life;
    // Just deep enough to dive, and far out.
    for (const vec3 place : {vec3(-60, -1.6f, -211), vec3(-60, -1.4f, -225)}) {
        CAPTURE(place.z);
        life.go(place);
        life.pass(2);
        life.press("b");
        life.pass(2);
        CHECK(life.player().modelObject->get<Figure>()->sunk == 1);
    }
    CHECK(isSeen(life));
}

TEST_CASE("a player who becomes a giant indoors isn't shut in") {
    Life life;
    for (const vec3 room : {vec3(-12, 0.2f, 52), vec3(5, 0.1f, 7), life.player().myChair->position()}) {
        life.go(room);
        life.main->setTitan(Character::playerNo, 4);
        life.pass(0.5f);
        const vec3 from = life.player().object().position();
        CHECK(glm::distance(from, room) < 50);
        float farthest = 0;
        for (vec2 way : {vec2(0, 1), vec2(1, 0), vec2(0, -1), vec2(-1, 0)}) {
            life.push(way, 1.5f);
            farthest = std::max(farthest, glm::distance(life.player().object().position(), from));
        }
        CHECK(farthest > 10);
        life.main->setTitan(Character::playerNo, 1);
    }
}

TEST_CASE("the player can sleep in the bed ahead again, not in one behind, and it is free once they get up") {
    Life life;
    Character& player = life.player();
    const ObjectRef bed = life.main->pointAt(point::bed);
    for (int nights = 0; nights < 2; nights++) {
        life.go(bed->position() - vec3(0.95f, 0.45f, 0.3f), 90);
        REQUIRE(offers(life, "寝る"));
        life.press("a");
        CHECK(player.isSleep);
        CHECK(flatDistance(player.object().position(), bed->position()) < 0.1f);
        life.press("b");
        life.pass(0.5f);
        CHECK(!isTaken(*bed, FirstDay::pupil()));
    }
}

TEST_CASE("people in the street never choose a place in or on a home to walk to") {
    Life life;
    Character& clerk = *person(slot::clothesClerk);
    int many = 0;
    for (const vec3 street : {vec3(9, 0, 79), vec3(9, 0, 64), vec3(-1.5f, 0, -5), vec3(10.5f, 0, -19)}) {
        clerk.object().setPosition(street);
        for (int tries = 0; tries < 100; tries++) {
            const vec3 place = clerk.getEscapePos(10);
            many += isHomeAt(place) || isOnHome(place);
        }
    }
    CHECK(many == 0);
}

TEST_CASE("other people in the room keep the player from using a bed, but companions don't") {
    Life life;
    Character &player = life.player(), &other = *person(0);
    const vec3 ownRoom(5.5f, 0, 7), othersRoom(-13.5f, 0, -9), infirmary(-113, 0, 23), street(40, 0, 40);
    const vec3 own(5.6f, 0, 9.3f), neighbours(-9.6f, 0, -14.8f), patients(-114.5f, 0, 26.3f);
    enum How { stands, comesAlong, lies };
    const struct {
        vec3 bed, others;
        How how;
        const char* says;
    } cases[] = {{own, street, stands, "(A)寝る"},
                 {own, ownRoom, comesAlong, "(A)寝る"},
                 {own, ownRoom, stands, "そばにいる"},
                 {neighbours, street, stands, "(A)寝る"},
                 {neighbours, othersRoom, stands, "家にいる"},
                 {patients, street, stands, "(A)寝る"},
                 {patients, infirmary, comesAlong, "(A)寝る"},
                 {patients, infirmary, lies, "死んでいる"}};
    for (const auto& c : cases) {
        CAPTURE(c.says);
        CAPTURE(c.bed.x);
        tidy(life);
        life.go(c.bed, c.bed == neighbours ? 180 : 0);
        other.stopAll();
        other.leaderNo = -1;
        life.main->warp(other, c.others);
        other.state = st::idle, other.isGoal = true;  // stops their walk
        if (c.how == comesAlong) send(other, st::FollowMe, player);
        if (c.how == lies) other.kill({0, 0, 1}, 0);
        const bool isRefused = !std::string_view(c.says).starts_with("(A)");
        if (isRefused) player.takeInHand(create("foods/Onigiri"));
        life.pass(0.5f);
        CHECK_MESSAGE(life.within(3, [&] { return offers(life, c.says); }), player.preAction1);
        CHECK(
            (!isRefused || player.preAction2.find("(A)食べる") != std::string::npos));  // the hand is free all the same
    }
}

TEST_CASE("a player asleep beside the basement hatch stays in bed on (A) and gets up on (B)") {
    Life life;
    Character& player = life.player();
    const ObjectRef bed = life.make("kagu/kaguBed1", find("/Homes/basement")->position() + vec3(0, 0.47f, 0.5f));
    player.seat = takeSeat(player, bed);
    lieDownOn(player, *bed);
    takePose(player, Pose::sleep);
    life.pass(0.5f);
    CHECK(!offers(life, "地下室"));
    life.press("a");
    CHECK(player.isSleep);
    life.press("b");
    CHECK(!player.isSleep);
}

TEST_CASE("furniture put down at the basement hatch doesn't cover the hatch") {
    Life life;
    const vec3 hatch = find("/Homes/basement")->position();
    life.go(hatch - vec3(0, 0, 0.8f));
    const ObjectRef piece = life.make("kagu/kaguChair2");
    carryFurniture(life.player(), piece);
    life.pass(0.1f);
    REQUIRE(canPutFurnitureDown(piece));
    putFurnitureDown(piece);
    CHECK(flatDistance(piece->position(), hatch) > 0.6f);
}

TEST_CASE("the camera shows a player who sits at a table from a distance, not from overhead") {
    Life life;
    life.go({10.9f, 0, 8.6f}, 150);
    REQUIRE(offers(life, "座る"));
    life.press("a");
    REQUIRE(life.player().isSitdown);
    const Ref<Camera> eye = Camera::main();
    for (float view : {0.f, 30.f, -30.f}) {
        eye->object().get<TPSCamera>()->horizontalAngle = view;
        life.pass(3);
        CHECK(flatDistance(eye->object().position(), life.player().object().position()) > 2);
        CHECK(isSeen(life));
    }
}

TEST_CASE("a restroom cabin shuts behind the player and is free once they come out") {
    Life life;
    const ObjectRef cabin = landmark(life.player().main2, mark::girlsRoom2Cabin);
    life.go(cabin->position() - vec3(0.7f, 0, 0), 90);
    REQUIRE(offers(life, "入る"));
    life.press("a");
    CHECK(!isCabinFree(cabin, FirstDay::pupil()));
    const Ref<FoldingDoor> door = FoldingDoor::at(cabin->position());
    REQUIRE(door);
    auto isShut = [&] { return door->object().childNamed("near leaf")->localRotation() == quat(1, 0, 0, 0); };
    CHECK(life.within(1, [&] { return !isShut(); }));
    CHECK(life.within(3, [&] { return life.player().object().isHidden(); }));
    CHECK(isShut());
    CHECK(life.within(8, [&] { return !life.player().freeze; }));
    CHECK(!life.player().object().isHidden());
    CHECK(isCabinFree(cabin, FirstDay::pupil()));
}

TEST_CASE("even a very small student sits on the chair and not in front of it") {
    Life life;
    Character& pupil = FirstDay::pupil();
    life.main->setTitan(pupil.no, 0.3f);
    life.pass(0.1f);                                 // the first bell of a day makes everybody get up
    const Holding there(pupil, &Character::freeze);  // the student was walking to school
    REQUIRE(pupil.sitDown(*life.main->getMyDesk(pupil.no)));
    CHECK(flatDistance(pupil.object().position(), pupil.myChair->position()) < 0.01f);
    life.pass(1);
    const float seat = pupil.myChair->position().y + 0.43f;
    CHECK(pupil.isSitdown);
    CHECK(pupil.playerHipmaster->position().y > seat);
    CHECK(pupil.playerHipmaster->position().y < seat + 0.15f);
}

TEST_CASE("a person knocked off their chair no longer counts as seated after standing up") {
    Life life;
    Character& pupil = FirstDay::pupil();
    pupil.stopAll();
    REQUIRE(pupil.sitDown(*life.main->getMyDesk(pupil.no)));
    life.pass(1);
    pupil.restoreRagDoll(false);
    life.pass(1);
    pupil.restoreRagDoll(true);
    CHECK_FALSE(pupil.isSitdown);
}

TEST_CASE("bodies and vehicles under the ground come back up, and a person held by nobody gets free") {
    Life life;
    Character& dead = FirstDay::pupil(0);
    Character& held = FirstDay::pupil(1);
    dead.kill(vec3(0, 0, 1), 0);
    life.pass(3);
    held.stopAll();
    held.freeze = true;
    const Ref<Ragdoll> limbs = dead.modelObject->get<Ragdoll>();
    limbs->moveBy({0, -30, 0});
    const ObjectRef motorbike = vehicleAt(1);
    motorbike->setPosition(motorbike->position() - vec3(0, 3, 0));
    life.pass(4);
    CHECK(dead.object().position().y > -1);
    CHECK(motorbike->position().y > -0.5f);
    CHECK(life.within(620, [&] { return !held.freeze; }));
}

TEST_CASE("a player walled in on four sides gets out, a player walled in on three sides doesn't") {
    Life life;
    Character& player = life.player();
    life.go({-60, 0, 20});
    const vec3 place = player.object().position();
    const auto wallOff = [&](int sides) {
        for (int side = 0; side < sides; side++) {
            const ObjectRef crate = life.things.emplace_back(createObject("crate"));
            crate->add<Collider>()->setShape(Collider::Shape::box, {1.4f, 2, 0.3f});
            crate->setPose(place + yaw(90.f * float(side)) * vec3(0, 1, 0.45f), yaw(90.f * float(side)));
        }
    };
    for (int sides : {3, 4}) {
        CAPTURE(sides);
        life.main->warp(player, place);
        wallOff(sides);
        const ObjectRef& closed = life.things.front();  // the stick points at this wall
        const float heading = yawOf(closed->position() - place) - yawOf(player.cameraTransform->forward());
        life.push({std::sin(glm::radians(heading)), std::cos(glm::radians(heading))}, 6);
        CHECK((flatDistance(player.object().position(), place) > 0.5f) == (sides == 4));
    }
}

TEST_CASE("a person shut in a hut opens the door, a zombie doesn't") {
    Life life;
    constexpr vec3 yard(-60, 0, 20), inCabin(-143, 0, 112);
    const ObjectRef cabin = find("/Shrine/old cabin"), own = life.make("kagu/kagu9", yard + vec3(0, 0.47f, 0));
    putFurnitureDown(own);
    Character& who = life.meet();
    who.stopAll();
    const std::tuple<ObjectRef, vec3, bool> cases[] = {
        {cabin, inCabin, false}, {own, yard, false}, {cabin, inCabin, true}, {own, yard, true}};
    for (const auto& [hut, middle, bitten] : cases) {
        CAPTURE(hut->name().text());
        CAPTURE(bitten);
        const Ref<HutDoor> door = hut->getBelow<HutDoor>();
        if (!door->isShut()) door->turn();
        life.pass(1);
        who.zomFlag = bitten;
        life.main->warp(who, middle);
        who.goal = nullptr, who.goalNo = -1;
        who.goalPos = yard + vec3(0, 0, 8);
        who.speed = 2;
        who.isGoal = who.isGoal2 = false;
        who.calcPath();
        CHECK(life.within(10, [&] { return !door->isShut(); }) != bitten);
        if (bitten) CHECK(flatDistance(who.object().position(), middle) < 4);
    }
}

TEST_CASE("a person who comes out of the gym stands on the ground, not in the air") {
    Life life;
    life.go({-100, 0, -8});
    Character& pupil = life.meet();
    vec3 inAir;  // the path ends half a metre above the ground here
    REQUIRE(nav::nearest({-121, 0.5f, -18}, 0.3f, inAir));
    for (int times = 0; times < 3; times++) {
        life.main->warp(pupil, {-121, 0.85f, -23});
        send(pupil, st::Call, inAir);
        life.pass(0.1f);
        REQUIRE(life.within(6, [&] { return pupil.isGoal; }));  // at the goal, or on a step beside it
        constexpr float knee = 0.35f;
        const Hit ground = castRay(pupil.object().position() + vec3(0, knee, 0), {0, -1, 0}, 2);
        CHECK(ground.distance == doctest::Approx(knee).epsilon(0.2));
    }
}

TEST_CASE("a slow person gets down the stairs even with somebody close behind") {
    Life life;
    life.go({-95, 0, 19});
    Character &slow = life.meet(), &behind = life.meet();
    life.main->warp(slow, {-99.7f, 2.2f, 27.9f});
    send(slow, st::Call, {-95, 0, 19});
    life.pass(0.1f);
    REQUIRE(slow.path.corners.size() > 3);
    const vec3 edge = slow.path.corners[2];  // of the landing
    behind.freeze = true;
    for (int frame = 0; frame < 6; frame++) {  // people look for others in one of six frames, each in turn
        while (frameNumber() % 6 != frame) Engine::frame();
        slow.index = 2;
        slow.NextPos = edge;
        slow.object().setPosition(edge - vec3(0, 0, 0.005f));  // pushed past the corner of the path
        behind.object().setPosition(edge + vec3(-0.002f, 0.01f, 0.07f));
        CAPTURE(frame);
        CHECK(life.within(3, [&] {
            slow.speed = 0.6f;
            return slow.object().position().z < edge.z - 0.5f;
        }));
    }
}

TEST_CASE("two people who meet at a corner of their path don't get stuck") {
    Life life;
    life.go(mark::soccerField);
    Character &first = *person(71), &second = *person(33);
    for (Character* one : {&first, &second}) {
        one->stopAll();
        life.main->warp(one, {-45, 0, 76});
        send(*one, st::Call, find("/WayPoint/Spawn")->position());
        one->timer2 = 60;  // prevents a chat
    }
    life.pass(0.1f);
    while (frameNumber() % 6 != 4) Engine::frame();  // people look for others in one of six frames, each in turn
    const vec3 corner = first.path.corners[1];
    for (Character* one : {&first, &second}) one->index = 1, one->NextPos = corner;
    first.object().setPose(corner + vec3(0.011f, 0, 0.001f), yaw(200));
    second.object().setPose(corner - vec3(0.07f, 0, 0.04f), yaw(50));
    first.speed = 0.94f, second.speed = 1;
    first.makesRoom = {0.166f, 0, 0.016f};  // pushed past the corner of the path
    second.crowding = 0;
    CHECK(life.within(
        5, [&] { return std::min(first.object().position().x, second.object().position().x) > corner.x + 0.5f; }));
}

TEST_CASE("a crowd gets down the stairs without people standing inside each other") {
    Life life;
    life.go({-95, 0, 12});
    std::vector<Character*> crowd;
    for (int i = 0; i < 18; i++) {
        Character& one = FirstDay::pupil(i);
        crowd.push_back(&one);
        one.stopAll();
        one.giveBackClaims();
        const vec3 aside(0.6f * float(i / 2 % 3), 0, 0.6f * float(i / 6));
        life.main->warp(one, (i % 2 ? vec3(-99.8f, 6.3f, 27.9f) : vec3(-97.5f, 4.4f, 20)) + aside);
    }
    life.pass(2);
    for (Character* one : crowd) send(*one, st::Call, {-95, 0, 17});
    std::map<std::pair<int, int>, float> inside;
    float longest = 0;
    std::set<int> down;  // some have to go up again
    CHECK(life.within(90, [&] {
        for (Character* one : crowd) {
            if (one->object().position().y < 0.05f) down.insert(one->no);
            one->speed = one->no % 3 ? 3.6f : 0.8f;
            for (Character* other : crowd) {
                if (other->no <= one->no) continue;
                const vec3 here = one->object().position(), there = other->object().position();
                float& time = inside[{one->no, other->no}];
                time = flatDistance(here, there) < 0.25f && std::abs(here.y - there.y) < 0.8f ? time + frameTime : 0;
                longest = std::max(longest, time);
            }
        }
        return down.size() == crowd.size();
    }));
    CHECK(longest < 0.5f);
}

TEST_CASE("a pursuer reaches a player who stands at the rail of the stairs") {
    Life life;
    life.go({-95, 4.4f, 20.5f});
    int boy = 0;  // a girl would fetch an adult
    while (!FirstDay::pupil(boy).sex) boy++;
    Character& hunter = FirstDay::pupil(boy);
    hunter.stopAll();
    life.main->warp(life.player(), {-99.4f, 4.8f, 23.1f});
    life.main->warp(hunter, {-93, 4.4f, 20.5f});
    hunter.murderNo = life.player().no;
    hunter.captureReason = reason::weapon;
    send(hunter, st::gotoCapture, life.player());
    life.pass(1);
    hunter.goalBias = {0.57f, 0, -1.21f};  // puts the goal on the other side of the rail
    hunter.calcPath();
    CHECK(life.within(10, [&] { return apart(hunter, life.player()) < 1; }));
}

TEST_CASE("friends who can't reach a jailed player keep apart, and a friend left in the cell gets out") {
    Life life;
    Character& player = life.player();
    const vec3 door = landmark(player.main2, mark::prisonDoor)->position(),
               cell = landmark(player.main2, mark::prisonCell)->position();
    life.go(door);
    std::vector<Ref<Character>> friends;
    for (Character& one : everybody())
        if (friends.size() < 3 && one.type == student && one.no > 3 && isFree(one)) {
            one.stopAll();
            one.power = 100, one.urine = one.hungry = 0;
            life.main->warp(one, door);
            send(one, st::FollowMe, player);
            friends.emplace_back(&one);
        }
    life.pass(2);
    player.object().setPosition(cell);
    player.isJailed = true;
    player.cellOpens = player.main->day * double(clockAt(24)) + double(player.main->datetime) + 3500;
    const auto nearest = [&] {
        float least = 9;
        for (const Ref<Character>& one : friends)
            for (const Ref<Character>& other : friends)
                if (one != other)
                    least = std::min(least, flatDistance(one->object().position(), other->object().position()));
        return least;
    };
    life.pass(15);  // until they stand
    float least = 9;
    for (int seconds = 0; seconds < 10; seconds++) {
        life.pass(1);
        least = std::min(least, nearest());
    }
    CHECK(least > 0.4f);
    player.isJailed = false;
    life.main->warp(player, door + vec3(-10, 0, 0));
    Character& inside = *friends[0];
    life.main->warp(inside, cell);
    CHECK(life.within(10, [&] { return flatDistance(inside.object().position(), door) < 1; }));
}

TEST_CASE("two pursuers at the rail of the stairs don't block each other") {
    Life life;
    Character& player = life.player();
    life.go({-95, 4.4f, 20.5f});
    life.main->warp(player, {-99.4f, 4.8f, 23.1f});
    std::vector<Ref<Character>> hunters;
    for (Character& one : everybody())
        if (hunters.size() < 2 && one.type == student && one.no > 3 && !one.sex && isFree(one)) {
            one.stopAll();
            one.murderNo = player.no;
            one.captureReason = reason::weapon;
            send(one, st::gotoCapture, player);
            hunters.emplace_back(&one);
        }
    life.pass(3.5f);  // hunters give the player a head start
    const vec3 corner(-99.1f, 4.4f, 21.71f);
    for (const Ref<Character>& one : hunters) {
        one->object().setPosition(corner);
        one->goalBias = {0.57f, 0, -1.21f};  // puts the goal on the other side of the rail
        one->calcPath();
    }
    CHECK(life.within(4, [&] { return apart(*hunters[0], player) < 1 || apart(*hunters[1], player) < 1; }));
}

TEST_CASE("the player is visible while standing below the stairs") {
    Life life;
    life.go({-101, 0, 26.5f});
    life.pass(1);
    CHECK(life.player().modelObject->get<Figure>()->solid == 1);
}
