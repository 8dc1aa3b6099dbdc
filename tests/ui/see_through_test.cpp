/*
 * Moves the status board over the player's head on the screen, expects it to fade within two
 * seconds, then puts it back and expects full opacity again.
 */
#include <doctest/doctest.h>

#include "core/first_day.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/widget.h"

TEST_CASE("a panel of the screen fades while it covers the player's head") {
    FirstDay day;
    day.play();
    const Ref<Character> player = person(Main::playerNo);
    const Ref<Widget> board = find("/Canvas/Game/Status")->get<Widget>();
    day.pass(1);
    REQUIRE(board->opacity == 1);
    const vec3 usual = board->object().localPosition();
    const vec3 head =
        player->cameraTransform->get<Camera>()->toScreen(player->playerHead->position() + vec3(0, 0.1f, 0));
    // toScreen and toLocal count y from opposite edges, so it is flipped here; without that the
    // board would land at the mirrored height.
    board->object().setLocalPosition(usual + vec3(board->toLocal({head.x, screen::size().y - head.y}), 0));
    CHECK(day.within(2, [&] { return board->opacity < 0.5f; }));
    board->object().setLocalPosition(usual);
    CHECK(day.within(2, [&] { return board->opacity == 1; }));
}
