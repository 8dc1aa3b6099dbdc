// Places on the ground plan, as scene files write them.
#pragma once
#include "engine/files/data.h"

/// [x0, z0, x1, z1]: low x, low z, high x, high z.
inline vec4 readRect(const Data& data) {
    std::vector<Data> edge = data.list();
    if (edge.size() >= 4) return {edge[0].asNumber(), edge[1].asNumber(), edge[2].asNumber(), edge[3].asNumber()};
    data.complain("a rectangle is [x0, z0, x1, z1]");
    return vec4(0);
}
/// [a, b]: a point [x, z], or a step of a profile.
inline vec2 readPair(const Data& data) {
    std::vector<Data> two = data.list();
    if (two.size() == 2) return {two[0].asNumber(), two[1].asNumber()};
    data.complain("two numbers are needed here: [x, z]");
    return vec2(0);
}
inline vec3 readPoint(const Data& data) {
    vec2 p = readPair(data);
    return {p.x, 0, p.y};
}
inline std::vector<vec2> readPairs(const Data& list) {
    std::vector<vec2> all;
    for (const Data& one : list.list()) all.push_back(readPair(one));
    return all;
}
/// The same numbers on every start: what is scattered stays where it was.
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
