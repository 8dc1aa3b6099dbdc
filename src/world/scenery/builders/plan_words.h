// Readers for places on the ground plan in scene files.
#pragma once
#include "engine/base/random.h"
#include "engine/files/data.h"

/// Reads [x0, z0, x1, z1]: the lowest and highest x and z.
inline vec4 readRect(const Data& data) {
    std::vector<Data> edge = data.list();
    if (edge.size() >= 4) return {edge[0].asNumber(), edge[1].asNumber(), edge[2].asNumber(), edge[3].asNumber()};
    data.complain("a rectangle is [x0, z0, x1, z1]");
    return vec4(0);
}
/// Reads [a, b]: a point [x, z], or a step of a profile.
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
