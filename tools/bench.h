// Shared by both parts of the bench.
#pragma once
#include <algorithm>
#include <chrono>
#include <vector>

inline double milliseconds() {
    using namespace std::chrono;
    return duration<double, std::milli>(steady_clock::now().time_since_epoch()).count();
}

template <class F>
double medianOf(int rounds, F&& work) {
    std::vector<double> all;
    for (int i = 0; i < rounds; i++) {
        double begin = milliseconds();
        work();
        all.push_back(milliseconds() - begin);
    }
    std::nth_element(all.begin(), all.begin() + rounds / 2, all.end());
    return all[size_t(rounds / 2)];
}

/// Measures rendering: a hall full of people and things, then views of the real game.
void measureDrawing();
