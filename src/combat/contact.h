// Checks whether a blade, a foot or a shot hits a person, and where.
#pragma once
#include <string>

#include "engine/base/maths.h"

class Character;

/// A line in the world with a thickness.
struct Edge {
    vec3 from, to;
    float thick;
};
struct Contact {
    std::string part;  ///< the body part that was hit; empty if none was
    vec3 at{0};        ///< the point that was hit, in the middle of the body
    float along = 0;   ///< position on the edge, 0..1
    explicit operator bool() const { return !part.empty(); }
};
Contact meets(const Edge& edge, const Character& who);
