/*
 * Checks the base layer's random numbers, number formatting and device settings against fixed
 * results. Seeding makes the random part repeatable, and a clock given at the start advances with
 * the frames, so a date can be tested exactly.
 */
#include <doctest/doctest.h>

#include <set>
#include <tuple>

#include "engine/base/device.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "faults.h"

TEST_CASE("random numbers repeat with the same seed and include both ends of their range") {
    seedRandom(7);
    std::vector<int> first;
    for (int i = 0; i < 200; i++) first.push_back(randomInt(-2, 2));
    CHECK(std::set(first.begin(), first.end()) == std::set{-2, -1, 0, 1, 2});
    seedRandom(7);
    for (int number : first) CHECK(randomInt(-2, 2) == number);
    CHECK(randomInt(5, 5) == 5);
    // This range has 2^32 values, one more than 32 bits can count. The call only has to get
    // through it.
    randomInt(INT32_MIN, INT32_MAX);

    int hits = 0;
    for (int i = 0; i < 10000; i++) hits += chance(.3f);
    // About 3000 hits are expected with a standard deviation of about 46, so 200 either way leaves
    // ample room.
    CHECK(hits > 2800);
    CHECK(hits < 3200);
    CHECK(!chance(0));
    CHECK(chance(1));
    CHECK(randomId(12).size() == 12);
    CHECK(randomId(12) != randomId(12));
}

TEST_CASE("displayed numbers round halves away from zero") {
    // 1.005 and 0.35f are stored slightly below their written values and must still round up. A
    // negative number that rounds to zero loses its sign.
    struct {
        double value;
        int digits;
        const char* text;
    } const cases[]{{0, 0, "0"},         {2.5, 0, "3"},      {-2.5, 0, "-3"},
                    {0.5, 0, "1"},       {0.35f, 1, "0.4"},  {1.005, 2, "1.01"},
                    {9.995, 2, "10.00"}, {-0.04, 1, "0.0"},  {1234567.891, 1, "1234567.9"},
                    {3, 2, "3.00"},      {1e-7, 3, "0.000"}, {16777216, 0, "16777216"}};
    for (auto& c : cases) CHECK(formatNumber(c.value, c.digits) == c.text);
}

TEST_CASE("the game can run with a chosen device language, platform and clock") {
    Engine::start(
        {.mode = Settings::Mode::headless, .language = "es", .platform = "ios", .clock = "2027-12-31 23:59:59"});
    CHECK(device::language() == "es");
    CHECK(device::isPhone());
    // 90 frames are 1.5 s, which carries 23:59:59 over the end of the year to half a second past
    // midnight.
    for (int i = 0; i < 90; i++) Engine::frame();
    device::Date date = device::clock();
    CHECK(std::tuple(date.year, date.month, date.day, date.weekday) == std::tuple(2028, 1, 1, 6));
    CHECK(std::tuple(date.hour, date.minute, date.second, date.millisecond) == std::tuple(0, 0, 0, 500));
    Engine::stop();
    Engine::start({.mode = Settings::Mode::headless, .clock = "half past seven"});
    ExpectedFaults faults;
    CHECK(device::clock().year > 2024);
    CHECK(faults.count() == 1);
    Engine::stop();
}
