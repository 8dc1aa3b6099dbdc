#pragma once
#include <algorithm>

#include "engine/base/maths.h"

/// The point between a and b that is nearest to `point`.
inline vec3 nearestOnLine(vec3 point, vec3 a, vec3 b) {
    const vec3 way = b - a;
    const float length = glm::dot(way, way);
    return length < 1e-12f ? a : a + way * std::clamp(glm::dot(point - a, way) / length, 0.f, 1.f);
}
