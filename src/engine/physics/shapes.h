// Distances, rays and flights between the few shapes that colliders have. Exact where people and bullets are concerned:
// the physics library's own answers tremble by a millimetre on floors as large as a town.
#pragma once
#include <memory>

#include "engine/physics/physics.h"

struct Bounds {
    vec3 low{0}, high{0};
    Bounds grown(float by) const { return {low - by, high + by}; }
    Bounds joined(const Bounds& b) const { return {glm::min(low, b.low), glm::max(high, b.high)}; }
    bool meets(const Bounds& b) const {
        return low.x <= b.high.x && b.low.x <= high.x && low.y <= b.high.y && b.low.y <= high.y && low.z <= b.high.z &&
               b.low.z <= high.z;
    }
};

/// Everything within a distance of a line: a capsule, or a sphere when both ends are one.
struct Round {
    vec3 a{0}, b{0};
    float radius = 0;
    Bounds bounds() const { return Bounds{glm::min(a, b), glm::max(a, b)}.grown(radius); }
    Round moved(vec3 by) const { return {a + by, b + by, radius}; }
};

/// How far apart two things are (below 0: how deep they overlap).
struct Gap {
    float distance = 1e9f;
    vec3 normal{0, 1, 0};  ///< from the other thing toward us
    vec3 point{0};         ///< on the other thing
};

class btBvhTriangleMeshShape;
class btTriangleIndexVertexArray;

/// Triangles in the space of their object, sizes included, with a tree over them.
struct Triangles {
    Triangles(const std::vector<vec3>& points, const std::vector<uint32_t>& corners, vec3 size);
    ~Triangles();
    std::vector<vec3> points;
    std::vector<int> corners;
    Bounds bounds;
    std::unique_ptr<btTriangleIndexVertexArray> arrays;
    std::unique_ptr<btBvhTriangleMeshShape> tree;
};

/// The shape of a collider where it stands.
struct Form {
    Collider::Shape shape = Collider::Shape::box;
    vec3 centre{0};
    glm::mat3 axes{1};
    /// Of a box half its size; else x is the radius and y half the height (of a capsule: of its straight part).
    vec3 half{0.5f};
    const Triangles* triangles = nullptr;

    Bounds bounds() const;
    bool isRound() const { return shape == Collider::Shape::sphere || shape == Collider::Shape::capsule; }
    Round round() const { return {centre - axes[1] * half.y, centre + axes[1] * half.y, half.x}; }
    vec3 toLocal(vec3 p) const { return (p - centre) * axes; }
    vec3 toWorld(vec3 p) const { return centre + axes * p; }
    /// Of a ball that fits inside.
    float innerRadius() const;
};

/// Distance to a form; of triangles only those within `care` count.
Gap gapBetween(const Round& round, const Form& form, float care = 0.1f);
/// Do two forms come within `skin` of each other?
bool formsMeet(const Form& a, const Form& b, float skin, Gap* gap = nullptr);

struct Strike {
    float distance = 0;
    vec3 point{0}, normal{0};
};
/// Where a ray enters a form. Nothing for one that starts inside; triangles are hit from both sides.
bool rayMeets(const Form& form, vec3 from, vec3 direction, float reach, Strike& strike);
/// Where a round thing that flies meets a form. What it touches already counts only when it flies into it.
bool flightMeets(const Form& form, const Round& round, vec3 direction, float reach, Strike& strike);
/// 0..1 across the face that was hit, from its lower left corner as seen by whoever looks at it.
vec2 placeOnFace(const Form& form, vec3 point, vec3 normal);
