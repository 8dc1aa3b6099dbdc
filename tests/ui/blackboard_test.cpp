/*
 * Tests drawing on the classroom boards at two levels. The first test calls Main::Draw directly on
 * a bare 256 by 256 texture and counts the pixels that aren't 0. The second sends finger strokes
 * through the input system during a played day and reads the pixels of main.drawings, before and
 * after leaps in the school's time.
 */
#include <doctest/doctest.h>

#include "../character/people.h"
#include "core/first_day.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/render/textures.h"

TEST_CASE("chalk leaves lines on the board, and the sponge takes them away") {
    People game;
    Main& main = *game.main;
    main.drawTexture = textures::create(256, 256);
    auto drawn = [&](int x0, int y0, int x1, int y1) {
        int count = 0;
        for (int y = y0; y < y1; y++)
            for (int x = x0; x < x1; x++) count += textures::pixel(main.drawTexture, x, y) != 0;
        return count;
    };
    // Draw makes a stroke from prePos to the given point, so prePos is set before each call. With
    // both equal, the stroke is a dab of four pixels, x and y 127 to 128.
    main.prePos = {128, 128};
    main.Draw({128, 128});
    CHECK(drawn(0, 0, 256, 256) == 4);
    CHECK(drawn(127, 127, 129, 129) == 4);

    main.prePos = {10, 10};
    main.Draw({20, 13});
    for (int x = 10; x <= 20; x++) CHECK(drawn(x, 8, x + 1, 16) >= 2);
    CHECK(drawn(0, 0, 100, 9) == 0);

    main.chokeColor = 0;
    main.prePos = {2, 250};
    main.Draw({2, 250});  // half of the stroke is outside the board
    main.prePos = {0, 12};
    main.Draw({30, 12});
    // The sponge took the whole slanted line, so the four pixels of the first dab are all that is
    // left.
    CHECK(drawn(0, 0, 256, 256) == 4);
}

TEST_CASE("what the player draws on a blackboard is still there after the next lesson") {
    FirstDay day;
    day.play();
    Main& main = *day.main;
    auto drawOn = [&](const ObjectRef& board) {
        startDrawing(main, board);
        using Phase = input::Finger::Phase;
        const vec2 middle = screen::size() / 2.f;
        input::sendFinger(1, Phase::began, middle);
        for (int i = 0; i < 20; i++) {
            Engine::frame();
            input::sendFinger(1, Phase::moved, middle + vec2(float(i) * 4, 0));
        }
        input::sendFinger(1, Phase::ended, middle);
        Engine::frame();
        stopDrawing(main);
    };
    auto chalkOn = [&](int board) {
        const std::vector<uint32_t> all = textures::pixels(main.drawings[board]);
        return std::count_if(all.begin(), all.end(), [](uint32_t pixel) { return pixel != 0; });
    };
    drawOn(main.blackBoard);
    const auto drawn = chalkOn(0);
    CHECK(drawn > 10);
    // The second board has no texture, just 0, until somebody draws on it.
    CHECK(main.drawings[1] == 0);
    drawOn(main.blackBoard2);
    CHECK(chalkOn(1) > 10);
    CHECK(chalkOn(0) == drawn);
    main.leapTo(9 * 3600);
    for (int i = 0; i < 60; i++) Engine::frame();
    main.leapTo(10.5f * 3600);
    for (int i = 0; i < 60; i++) Engine::frame();
    CHECK(chalkOn(0) == drawn);
}
