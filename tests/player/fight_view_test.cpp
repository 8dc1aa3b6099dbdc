// The camera shows both people in a fight.
#include <doctest/doctest.h>

#include "engine/render/screen.h"
#include "engine/ui/widget.h"
#include "player/fight.h"

TEST_CASE("the camera shows both people when the player kicks somebody" * doctest::skip(slow)) {
    Fight game;
    Character& other = Fight::pupil();
    // The camera starts behind the player at 0, at their side at 90, and behind the other person
    // at 180.
    for (float view : {0.f, 90.f, 180.f}) {
        CAPTURE(view);
        game.meet(other, {-60, 0, 20}, 0, view);
        Fight::press("x");
        Fight::pass(0.8f);
        CHECK(game.sees(*game.player));
        CHECK(game.sees(other));
        game.endFight(other);
    }
    // After an arrest the camera looks ahead again.
    endGame(*game.player);
    Fight::pass(1);
    bringToLife(*game.player);
    Fight::pass(0.1f);
    CHECK(std::abs(angleBetween(game.heading(), game.player->object().angles().y)) < 10);
}

TEST_CASE("the player's body doesn't hide the crosshair when they aim at a nearby wall" * doctest::skip(slow)) {
    Fight game;
    Character& player = *game.player;
    game.main->warp(player, {36.8f, 0, 60.4f});  // at the table of the police station
    player.takeInHand(create("Pistol"));
    player.AimWeaponOn();
    for (float heading : {0.f, 25.f}) {
        CAPTURE(heading);
        game.eye->face(heading);
        player.object().setRotation(yaw(heading));
        Fight::pass(1.5f);
        // Without these two conditions the check below could pass for nothing, with no crosshair
        // shown or a target that isn't nearby.
        REQUIRE(player.crosshair2->enabled());
        REQUIRE(glm::distance(player.gunTarget->position(), player.object().position()) < 3);
        // The pupil is named as the owner of the point, which leaves the player's own body among
        // the things that may cover it. A faded player would not count as cover.
        CHECK(!game.isCovered(player.gunTarget->position(), Fight::pupil()));
    }
}

TEST_CASE("the status line doesn't cover the player's head while they aim" * doctest::skip(slow)) {
    Fight game;
    game.main->warp(*game.player, vec3(-60, 0, 20));
    game.player->takeInHand(create("Pistol"));
    game.player->AimWeaponOn();
    Fight::pass(1.5f);
    REQUIRE(Main::isGunUse);
    constexpr vec3 face(0, 0.15f, 0);  // above the neck
    // The widget's y is subtracted from the height of the screen to match toScreen, where a larger
    // y is higher up. On a screen 720 high, a status line at y = 600 gives 120, and the face must
    // lie above that.
    const float line = screen::size().y - game.player->StatusText2->object().get<Widget>()->rectangle().y;
    CHECK(game.camera->toScreen(game.player->playerHead->position() + face).y > line);
}

TEST_CASE("an aiming player doesn't fade out when they hide a person from the camera" * doctest::skip(slow)) {
    Fight game;
    Character& other = Fight::pupil();
    game.meet(other, {-60, 0, 20}, 0, 0);
    game.player->takeInHand(create("Pistol"));
    game.player->AimWeaponOn();
    Fight::pass(1);
    const vec3 at = game.player->object().position();
    for (float left : {0.2f, 0.4f, 0.6f}) {
        CAPTURE(left);
        for (int i = 0; i < 30; i++) {
            // Placed anew in each frame, since the person is enabled and could walk away. Checking
            // each frame also catches a fade that lasts only a moment.
            other.object().setPosition(at + vec3(-left, 0, 2));
            Engine::frame();
            REQUIRE(!Fight::isThin(*game.player));
        }
    }
}
