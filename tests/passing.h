// Lets time pass in a running world.
#pragma once
#include <cmath>

#include "engine/engine.h"

struct Passing {
    static void frames(int count = 1) {
        while (count-- > 0) Engine::frame();
    }
    static void pass(float time) { frames(int(std::lround(time * 60))); }
    /// True if this happens within so many seconds.
    template <class Holds>
    static bool within(float time, Holds&& holds) {
        for (int left = int(std::lround(time * 60)); left > 0 && !holds(); left--) Engine::frame();
        return bool(holds());
    }
};
