// One generator for the game, seeded from the command line, so that runs repeat.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

void seedRandom(uint64_t seed);
int randomInt(int from, int to);  ///< both ends included
float randomFloat(float from, float to);
bool chance(float of);  ///< true with this probability
/// A random element of a list that isn't empty.
template <class T>
const T& anyOf(const std::vector<T>& list) {
    return list[size_t(randomInt(0, int(list.size()) - 1))];
}
/// A random generator apart from the game's own, which gives the same numbers on every start. So what is scattered
/// stays where it was, and a game goes the same way whether it is drawn or not.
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
/// An id from the system's own random source, for ids that others can see.
std::string randomId(int letters);

/// Writes a number with so many decimals. The point doesn't depend on the locale, and halves are rounded away from
/// zero.
std::string formatNumber(double value, int digits = 0);
