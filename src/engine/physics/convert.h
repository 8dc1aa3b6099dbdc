// Converts between our vectors and those of the physics library. The numbers are the same on both sides, whether space
// counts as left-handed or right-handed.
#pragma once
#include <LinearMath/btTransform.h>

#include "engine/base/maths.h"

inline btVector3 toBullet(vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion toBullet(const quat& q) { return {q.x, q.y, q.z, q.w}; }
inline btMatrix3x3 toBullet(const glm::mat3& m) {
    return {m[0].x, m[1].x, m[2].x, m[0].y, m[1].y, m[2].y, m[0].z, m[1].z, m[2].z};
}
inline vec3 fromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline quat fromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }
