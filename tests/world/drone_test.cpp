// How a drone accompanies its owner, and how an order to attack ends.
#include "world/animals/drone.h"

#include "npc/room.h"
#include "social/company.h"

namespace {
// A room with the player, a student 3 away and a drone near both. The student is frozen and has
// 1000 points, so they stay in place and outlast many hits.
struct Flight : Room {
    Ref<Character> player, other;
    Ref<drone> one;
    Flight() {
        player = add(2, boy);
        other = add(5, {.type = student}, {3, 0, 0});
        one = create("drone", vec3(1, 0, 1))->add<drone>();
        frames(2);
        player->main = other->main = main;
        other->hp = other->hpMax = 1000;
        other->freeze = true;
    }
    float away() const { return glm::distance(one->object().position(), player->object().position()); }
};
}  // namespace

TEST_CASE_FIXTURE(Flight, "a flying drone catches up with a player who has moved on") {
    player->object().setPosition({-15, 0, 0});
    // Waits for the drone's pause to run out, for at most 600 frames, before the real move of 30
    // is made.
    for (int i = 0; i < 600 && one->pause > 0; i++) frames(1);
    frames(30);
    player->object().setPosition({15, 0, 0});
    for (int i = 0; i < 900 && away() > 8; i++) frames(1);
    CHECK(away() <= 8);
}

TEST_CASE_FIXTURE(Flight, "a drone attacks until its target is gone, and drops an order that finds no target") {
    // The order holds until this time, ten seconds from now.
    main->droneAttack = timeNow() + 10;
    for (int i = 0; i < 600 && other->hp == 1000; i++) frames(1);
    CHECK(other->hp < 1000);
    Main::isGameOver = true;
    frames(2);
    CHECK(one->goalNo == -1);
    Main::isGameOver = false;

    main->droneAttack = timeNow() + 10;
    frames(2);
    CHECK(one->goalNo == other->no);
    // The order is still running, so the target must be dropped because it has left, not because
    // time is up.
    other->isExit = true;
    frames(2);
    CHECK(one->goalNo == -1);

    main->droneAttack = timeNow() + 10;
    // Eleven seconds outlast the order. When the student then returns right beside the drone,
    // nothing may happen.
    frames(11 * 60);
    other->isExit = false;
    other->object().setPosition(one->object().position());
    const float before = other->hp;
    frames(240);
    CHECK(one->goalNo == -1);
    CHECK(other->hp == before);
}

TEST_CASE_FIXTURE(Flight, "a drone doesn't target the dead or the player's friends") {
    // The dead student and the friend are both 0.5 from the drone and the right target about 2.2,
    // so choosing merely the nearest would fail.
    add(6, {.type = student}, {1.5f, 0, 1})->isDead = true;
    const Ref<Character> friendly = add(7, {.type = student}, {1, 0, 1.5f});
    friendly->state = st::FollowMe;
    friendly->goalNo = player->no;
    REQUIRE(comesAlong(*friendly, *player));
    main->droneAttack = timeNow() + 10;
    frames(2);
    CHECK(one->goalNo == other->no);
}
