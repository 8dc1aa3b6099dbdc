// The space of the game: left-handed, x right, y up, z forward, metres and degrees.
#pragma once
#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

/// Turns about z first, then x, then y; positive yaw turns from +z toward +x.
quat euler(vec3 degrees);
inline quat euler(float x, float y, float z) { return euler(vec3(x, y, z)); }
/// The three angles of `euler` read back, each in 0..360.
vec3 eulerOf(const quat& turn);
inline quat yaw(float degrees) { return euler(vec3(0, degrees, 0)); }
/// Compass direction of a vector in degrees, 0 for +z, 90 for +x.
float yawOf(vec3 direction);

/// The rotation that looks along `forward`; `keep` when the vector has no length.
quat lookRotation(vec3 forward, const quat& keep, vec3 up = {0, 1, 0});
/// As `lookRotation`, but upright: height differences are ignored.
quat lookYaw(vec3 forward, const quat& keep);

/// Moves by at most `step` and never past the goal.
float moveTowards(float from, float to, float step);
vec3 moveTowards(vec3 from, vec3 to, float step);
quat rotateTowards(const quat& from, const quat& to, float degrees);

/// Blends whose factor is held to 0..1.
inline float blend(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.f, 1.f); }
inline vec3 blend(vec3 a, vec3 b, float t) { return a + (b - a) * std::clamp(t, 0.f, 1.f); }
quat blend(const quat& a, const quat& b, float t);

/// Difference of two angles in degrees, -180..180.
float angleBetween(float from, float to);
/// Angle between two directions in degrees; 0 when either has no length.
float angleBetween(vec3 a, vec3 b);

// On the ground: heights are ignored.
inline vec3 flat(vec3 v) { return {v.x, 0, v.z}; }
inline float flatLength(vec3 v) { return glm::length(vec2(v.x, v.z)); }
inline float flatDistance(vec3 a, vec3 b) { return glm::distance(vec2(a.x, a.z), vec2(b.x, b.z)); }
/// The direction to the right when one looks ahead.
inline vec3 rightOf(vec3 ahead) { return {ahead.z, 0, -ahead.x}; }
/// The point between `from` and `to` that is nearest to `place`, as seen from above.
vec3 nearestBetween(vec3 from, vec3 to, vec3 place);
/// A vector of length 1. Zero stays zero.
vec3 normalized(vec3 v);
