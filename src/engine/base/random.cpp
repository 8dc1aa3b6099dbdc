#include "engine/base/random.h"

#include <unistd.h>

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <system_error>

namespace {
/// xoshiro256**: the same numbers on every machine, which the standard library's distributions don't promise.
uint64_t state[4];

uint64_t next() {
    auto turned = [](uint64_t x, int by) { return x << by | x >> (64 - by); };
    uint64_t result = turned(state[1] * 5, 7) * 9, mixed = state[1] << 17;
    state[2] ^= state[0];
    state[3] ^= state[1];
    state[1] ^= state[2];
    state[0] ^= state[3];
    state[2] ^= mixed;
    state[3] = turned(state[3], 45);
    return result;
}

const bool seeded = (seedRandom(1), true);
}  // namespace

void seedRandom(uint64_t seed) {
    // SEED_SHIFT=1 ./test finds tests that only pass with their own seed.
    static const char* shift = std::getenv("SEED_SHIFT");
    if (shift) seed += std::strtoull(shift, nullptr, 10);
    for (uint64_t& part : state) {  // any seed, 0 too, fills the whole state
        uint64_t x = seed += 0x9E3779B97F4A7C15u;
        x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9u;
        x = (x ^ (x >> 27)) * 0x94D049BB133111EBu;
        part = x ^ (x >> 31);
    }
}

int randomInt(int from, int to) {
    if (to < from) std::swap(from, to);
    uint64_t count = uint64_t(int64_t(to) - from) + 1;
    return int(from + int64_t((next() >> 32) * count >> 32));
}

float randomFloat(float from, float to) { return from + (to - from) * float(next() >> 40) * 0x1p-24f; }

bool chance(float of) { return randomFloat(0, 1) < of; }

std::string randomId(int letters) {
    static constexpr std::string_view signs = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string id;
    while (int(id.size()) < letters) {
        uint8_t drawn;
        if (getentropy(&drawn, 1))
            throw std::system_error(errno, std::generic_category(), "the system gives no random numbers");
        if (drawn < 4 * signs.size()) id += signs[drawn % signs.size()];  // gives every letter the same chance
    }
    return id;
}

std::string formatNumber(double value, int digits) {
    if (!std::isfinite(value)) return std::isnan(value) ? "nan" : value < 0 ? "-inf" : "inf";
    // Rounded as a reader would: a game value of 0.35 is 0.4, although the float behind it lies a little below.
    char text[400];
    char* end = value == double(float(value))
                    ? std::to_chars(text, std::end(text), float(std::abs(value)), std::chars_format::fixed).ptr
                    : std::to_chars(text, std::end(text), std::abs(value), std::chars_format::fixed).ptr;
    std::string number(text, end);
    size_t point = number.find('.');
    if (point == std::string::npos) point = number.size(), number += '.';
    size_t length = point + 1 + size_t(std::max(digits, 0));
    bool up = length < number.size() && number[length] >= '5';
    number.resize(length, '0');
    for (size_t i = length; up && i-- > 0;) {
        if (number[i] == '.') continue;
        up = number[i] == '9';
        number[i] = up ? '0' : char(number[i] + 1);
    }
    if (up) number.insert(0, "1");
    if (number.back() == '.') number.pop_back();
    bool zero = number.find_first_not_of("0.") == std::string::npos;
    return value < 0 && !zero ? "-" + number : number;
}
