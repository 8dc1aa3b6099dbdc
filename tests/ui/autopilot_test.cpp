#include "combat/afflictions.h"
#include "days/players_life.h"

TEST_CASE("whoever hands over to the autopilot lets go of whom it holds, and walks on the ground") {
    Life life;
    Character& player = life.player();
    for (int deed = 0; deed < 3; deed++) {
        CAPTURE(deed);
        life.go("/WayPoint/SpawnP");
        Character& other = life.meet();
        if (deed == 0) rideOn(player, other);
        if (deed == 1) fallAsleep(other), drag(player, other);
        if (deed == 2) life.main->env1.flyMode = 0, input::sendPad("right shoulder", true);
        life.pass(2);
        input::sendPad("right shoulder", false);
        switchAutopilot(player);
        life.pass(2);
        CHECK(!carriesSomebody(player));
        CHECK(!other.object().parent());
        CHECK(!bearerOf(other));
        CHECK(!player.isJump);
        vec3 ground;
        CHECK(nav::nearest(player.object().position(), 0.5f, ground));
        switchAutopilot(player);
        wake(other);
    }
}

TEST_CASE("whoever is carried stays in those arms, whoever steers it") {
    Life life;
    Character& player = life.player();
    life.go("/WayPoint/SpawnP");
    Character& other = life.meet();
    carry(other, player);
    for (int switches = 0; switches < 2; switches++) {
        switchAutopilot(player);
        life.pass(3);
        CHECK(player.freeze);
        CHECK(player.isDakkoed == other.no);
        CHECK(apart(player, other) < 1);
    }
    letGo(other);
    life.pass(1);
    CHECK(!player.freeze);
}
