/*
 * Finds the point on a mesh's faces closest to a given point by trying each triangle in its parts
 * and keeping the least distance. A mesh without parts, or with only leaves and halos, gives its
 * `middle`.
 */
#include "engine/render/nearest.h"

#include "engine/base/lines.h"

namespace {
vec3 nearestOnTriangle(vec3 point, vec3 a, vec3 b, vec3 c) {
    const vec3 normal = glm::cross(b - a, c - a);
    const float size = glm::dot(normal, normal);
    // The foot of the perpendicular on the triangle's plane; dividing by the squared length spares
    // normalising. A triangle without area has no plane, so only its edges are tried.
    const vec3 below = size > 0 ? point - normal * (glm::dot(point - a, normal) / size) : point;
    auto isInside = [&](vec3 from, vec3 to) { return glm::dot(glm::cross(to - from, below - from), normal) >= 0; };
    if (size > 0 && isInside(a, b) && isInside(b, c) && isInside(c, a)) return below;
    vec3 best = nearestOnLine(point, a, b);
    for (const vec3 other : {nearestOnLine(point, b, c), nearestOnLine(point, c, a)})
        if (glm::distance(point, other) < glm::distance(point, best)) best = other;
    return best;
}
}  // namespace

vec3 nearestOn(const Mesh& mesh, vec3 point) {
    vec3 best = mesh.middle;
    float least = 1e9f;
    for (const Mesh::Part& part : mesh.parts) {
        if (part.surface == Surface::cards || part.surface == Surface::halo) continue;
        for (uint32_t i = part.first; i + 2 < part.first + part.count; i += 3) {
            auto corner = [&](uint32_t one) { return mesh.vertices[mesh.indices[i + one]].position; };
            const vec3 found = nearestOnTriangle(point, corner(0), corner(1), corner(2));
            if (const float away = glm::distance(point, found); away < least) best = found, least = away;
        }
    }
    return best;
}
