#include <doctest/doctest.h>

#include "../character/people.h"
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
    main.Draw({2, 250});  // half of it is beyond the edges
    main.prePos = {0, 12};
    main.Draw({30, 12});
    CHECK(drawn(0, 0, 256, 256) == 4);
}
