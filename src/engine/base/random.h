// One generator for the game, seeded from the command line, so that runs repeat.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

void seedRandom(uint64_t seed);
int randomInt(int from, int to);  ///< both ends included
float randomFloat(float from, float to);
bool chance(float of);  ///< true in so many cases out of 1
/// Of a list that isn't empty.
template <class T>
const T& anyOf(const std::vector<T>& list) {
    return list[size_t(randomInt(0, int(list.size()) - 1))];
}
/// Numbers apart from the game's own, the same on every start: what is scattered stays where it was, and a game that is
/// watched goes as one that isn't.
class Chance {
public:
    explicit Chance(uint32_t seed) : seed_(seed) {}
    float operator()(float low, float high) {
        seed_ = seed_ * 1664525u + 1013904223u;
        return low + (high - low) * float(seed_ >> 8) / 16777216.f;
    }

private:
    uint32_t seed_;
};
/// From the system's own source: for ids that others can see.
std::string randomId(int letters);

/// Numbers as texts: a point whatever the locale, half away from zero.
std::string formatNumber(double value, int digits = 0);
