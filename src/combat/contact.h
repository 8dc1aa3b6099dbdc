// Whether an edge, a foot or a shot meets somebody, and where.
#pragma once
#include <string>

#include "engine/base/maths.h"

class Character;

/// A line in the world, so thick.
struct Edge {
    vec3 from, to;
    float thick;
};
struct Contact {
    std::string part;  ///< of the body; empty when they don't meet
    vec3 at{0};        ///< in the middle of the body
    float along = 0;   ///< of the edge, 0..1
    explicit operator bool() const { return !part.empty(); }
};
Contact meets(const Edge& edge, const Character& who);
