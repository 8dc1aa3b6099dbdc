// Films kicks in rooms, in corridors and outside, with the camera on all sides, and prints in how many frames both
// people are visible: tools/look camera fights
#include <doctest/doctest.h>

#include <cstdio>

#include "engine/nav/navigation.h"
#include "player/fight.h"

// Tries six places from eight sides, with five kicks of 120 frames each. That makes 600 frames for
// each percentage in the table and 28800 for the last line.
TEST_CASE("fights") {
    Fight game;
    const struct {
        const char* name;
        vec3 at;
        float heading;
    } places[] = {{"class", {-88.5f, 4.4f, 24.5f}, 0}, {"aisle", {-91, 4.4f, 26}, 180},
                  {"corridor", {-110, 0, 19.2f}, 90},  {"yard", {-60, 0, 20}, 0},
                  {"shop", {-16, 0, 55}, 0},           {"park", {20, 0, 110}, 0}};
    constexpr int rounds = 5, frames = 120;
    int which = 0, all = 0, allBoth = 0;
    for (const auto& place : places) {
        vec3 at = place.at;
        nav::nearest(place.at, 3, at);
        std::printf("%-9s", place.name);
        for (float view = 0; view < 360; view += 45) {
            int seen = 0, count = 0;
            float turned = 0;
            for (int round = 0; round < rounds; round++) {
                // The counter runs on across views and places, so each view meets the next five of
                // twenty pupils, and the first five return in the fifth view.
                Character& other = Fight::pupil(which++ % 20);
                game.meet(other, at, place.heading, view);
                input::sendPad("x", true);
                for (int i = 0; i < frames; i++) {
                    const float before = game.heading();
                    Engine::frame();
                    // Let go after three frames, so that the next round's press is a new one.
                    if (i == 2) input::sendPad("x", false);
                    seen += game.sees(*game.player) && game.sees(other), count++;
                    // Turns to either side add up instead of cancelling out: a swing of 10 degrees
                    // and back counts as 20.
                    turned += std::abs(angleBetween(before, game.heading()));
                }
                game.endFight(other);
            }
            std::printf("  %3.0f: %3d %% %3.0f°", double(view), 100 * seen / count, double(turned / rounds));
            all += count, allBoth += seen;
        }
        std::printf("\n");
    }
    std::printf("both are seen in %d %% of the frames\n", 100 * allBoth / all);
}
