#include "engine/nav/ground.h"

namespace nav {
Solid Solid::make(Kind kind, const mat4& at, vec3 centre, vec3 half, Use use) {
    Solid solid;
    solid.kind = kind;
    solid.use = use;
    solid.top = kind != Kind::ball;
    vec3 middle = vec3(at * vec4(centre, 1)), reach(0), axes[3];
    for (int i = 0; i < 3; i++) {
        vec3 axis = vec3(at[i]) * half[i];
        float length = glm::length(axis);
        if (length < 1e-4f) axis = normalized(vec3(at[i])) * (length = 1e-4f);
        if (glm::length(axis) < 5e-5f) axis[i] = 1e-4f;
        // Widens walls and poles that are thinner than a cell, which could slip through between two samples.
        bool upright = std::abs(axis.y) > 0.7f * length;
        const float least = (kind == Kind::box ? 0.505f : 0.71f) * cellSize;
        if (!upright && length < least) axis *= least / length;
        axes[i] = axis;
        reach += glm::abs(axis);
    }
    glm::mat3 inverse = glm::inverse(glm::mat3(axes[0], axes[1], axes[2]));
    for (int i = 0; i < 3; i++) solid.rows[i] = {inverse[0][i], inverse[1][i], inverse[2][i]};
    solid.shift = -(inverse * middle);
    solid.low = middle - reach;
    solid.high = middle + reach;
    return solid;
}

bool Solid::column(float x, float z, float& from, float& to, float& flatness) const {
    from = low.y - 1, to = high.y + 1, flatness = 0;
    vec3 start, slope;  // the line in the unit shape: start + y * slope
    for (int i = 0; i < 3; i++) {
        start[i] = rows[i].x * x + rows[i].z * z + shift[i];
        slope[i] = rows[i].y;
    }
    auto slab = [&](int i) {
        if (std::abs(slope[i]) < 1e-6f) return std::abs(start[i]) <= 1;
        float a = (-1 - start[i]) / slope[i], b = (1 - start[i]) / slope[i];
        if (a > b) std::swap(a, b);
        from = std::max(from, a);
        if (b < to) {
            to = b;
            flatness = std::abs(rows[i].y) / glm::length(rows[i]);
        }
        return from < to;
    };
    auto round = [&](vec3 s, vec3 d) {  // |s + y d| <= 1
        float a = glm::dot(d, d), b = glm::dot(s, d), c = glm::dot(s, s) - 1;
        if (a < 1e-10f) return c <= 0;
        float root = b * b - a * c;
        if (root <= 0) return false;
        root = std::sqrt(root);
        from = std::max(from, (-b - root) / a);
        if ((-b + root) / a < to) {
            to = (-b + root) / a;
            flatness = 0;
        }
        return from < to;
    };
    switch (kind) {
        case Kind::box:
            return slab(0) && slab(1) && slab(2);
        case Kind::ball:
            return round(start, slope);
        case Kind::cylinder:
            return slab(1) && round({start.x, 0, start.z}, {slope.x, 0, slope.z});
    }
    return false;
}

void Ground::addBox(vec3 centre, vec3 size, float yawDegrees, Use use) {
    mat4 at = glm::mat4_cast(yaw(yawDegrees));
    at[3] = vec4(centre, 1);
    solids.push_back(Solid::make(Solid::Kind::box, at, vec3(0), size * 0.5f, use));
}

void Ground::addCapsule(const mat4& at, vec3 centre, float radius, float height, Use use) {
    float straight = std::max(0.f, height * 0.5f - radius);
    if (straight > 0) solids.push_back(Solid::make(Solid::Kind::cylinder, at, centre, {radius, straight, radius}, use));
    for (float end : {-straight, straight})
        solids.push_back(Solid::make(Solid::Kind::ball, at, centre + vec3(0, end, 0), vec3(radius), use));
}

void Ground::bounds(vec3& low, vec3& high) const {
    low = vec3(1e9f), high = vec3(-1e9f);
    for (const Solid& s : solids) low = glm::min(low, s.low), high = glm::max(high, s.high);
    for (vec3 p : points) low = glm::min(low, p), high = glm::max(high, p);
}
}  // namespace nav
