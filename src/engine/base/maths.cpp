/*
 * Turns angles into rotations and back, and moves or blends values in limited steps. Vectors
 * without length and rounding errors are caught before they reach a division, `asin` or `acos`.
 */
#include "engine/base/maths.h"

quat euler(vec3 degrees) {
    vec3 r = glm::radians(degrees);
    return glm::angleAxis(r.y, vec3(0, 1, 0)) * glm::angleAxis(r.x, vec3(1, 0, 0)) * glm::angleAxis(r.z, vec3(0, 0, 1));
}

vec3 eulerOf(const quat& turn) {
    glm::mat3 m = glm::mat3_cast(glm::normalize(turn));  // m[column][row]
    // Column 2 is the turned forward axis. A positive x angle tips it down, so its negative height
    // is the sine.
    float sinX = std::clamp(-m[2][1], -1.f, 1.f);
    vec3 angles;
    if (std::abs(sinX) < 0.99999f)
        angles = {std::asin(sinX), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])};
    else  // looking straight up or down: all of the turn is yaw
        angles = {std::asin(sinX), std::atan2(-m[0][2], m[0][0]), 0};
    angles = glm::degrees(angles);
    for (int i = 0; i < 3; i++) {
        if (angles[i] < 0) angles[i] += 360;
        // Not an `else`: a tiny negative angle plus 360 can round to exactly 360, which must
        // become 0.
        if (angles[i] >= 360) angles[i] -= 360;
    }
    return angles;
}

float yawOf(vec3 direction) { return glm::degrees(std::atan2(direction.x, direction.z)); }

quat lookRotation(vec3 forward, const quat& keep, vec3 up) {
    float length = glm::length(forward);
    // Written as a negation so that NaN also returns `keep`.
    if (!(length > 1e-6f)) return keep;
    vec3 z = forward / length, x = glm::cross(up, z);
    // When `forward` is parallel to `up`, their cross product vanishes, and another axis has to
    // stand in for `up`.
    if (glm::length(x) < 1e-5f) x = glm::cross(std::abs(z.y) > 0.9f ? vec3(0, 0, z.y > 0 ? -1 : 1) : vec3(0, 1, 0), z);
    x = glm::normalize(x);
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

quat lookYaw(vec3 forward, const quat& keep) { return lookRotation({forward.x, 0, forward.z}, keep); }

float moveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

vec3 moveTowards(vec3 from, vec3 to, float step) {
    float distance = glm::length(to - from);
    return distance <= step || distance < 1e-9f ? to : from + (to - from) * (step / distance);
}

quat rotateTowards(const quat& from, const quat& to, float degrees) {
    // `abs`, because a quaternion and its negative are the same turn. With 90 degrees to go and a
    // step of 30, slerp gets 1/3.
    float angle = glm::degrees(2 * std::acos(std::clamp(std::abs(glm::dot(from, to)), 0.f, 1.f)));
    return angle <= degrees || angle < 1e-4f ? to : glm::slerp(from, to, degrees / angle);
}

float angleBetween(float from, float to) {
    // From 350 to 10, `fmod` gives -340, which becomes 20, the short way round.
    float d = std::fmod(to - from, 360.f);
    return d > 180 ? d - 360 : d < -180 ? d + 360 : d;
}

float angleBetween(vec3 a, vec3 b) {
    float lengths = glm::length(a) * glm::length(b);
    return lengths < 1e-9f ? 0 : glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.f, 1.f)));
}

quat blend(const quat& a, const quat& b, float t) { return glm::slerp(a, b, std::clamp(t, 0.f, 1.f)); }

vec3 nearestBetween(vec3 from, vec3 to, vec3 place) {
    const vec3 way = to - from;
    const float length = way.x * way.x + way.z * way.z;
    // The share comes from x and z only, but is applied to all of `way`, so the height follows the
    // line. Lines shorter than 1 cm on the ground give `from`.
    const float share = length > 1e-4f ? ((place.x - from.x) * way.x + (place.z - from.z) * way.z) / length : 0;
    return from + way * std::clamp(share, 0.f, 1.f);
}

vec3 normalized(vec3 v) {
    float length = glm::length(v);
    return length < 1e-9f ? vec3(0) : v / length;
}
