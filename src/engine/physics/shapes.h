// Distances, rays and sweeps for the shapes that colliders have. They are exact for people and bullets: on floors as
// large as a town, the physics library's own results vary by a millimetre.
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

/// All points within `radius` of the segment from a to b: a capsule, or a sphere if both ends are the same.
struct Round {
    vec3 a{0}, b{0};
    float radius = 0;
    Bounds bounds() const { return Bounds{glm::min(a, b), glm::max(a, b)}.grown(radius); }
    Round moved(vec3 by) const { return {a + by, b + by, radius}; }
};

/// How far apart two shapes are. Below 0, they overlap by that much.
struct Gap {
    float distance = 1e9f;
    vec3 normal{0, 1, 0};  ///< from the other shape towards ours
    vec3 point{0};         ///< on the other shape
};

class btBvhTriangleMeshShape;
class btTriangleIndexVertexArray;

/// Triangles in the space of their object, scaled by its size, with a search tree.
struct Triangles {
    Triangles(const std::vector<vec3>& points, const std::vector<uint32_t>& corners, vec3 size);
    ~Triangles();
    std::vector<vec3> points;
    std::vector<int> corners;
    Bounds bounds;
    std::unique_ptr<btTriangleIndexVertexArray> arrays;
    std::unique_ptr<btBvhTriangleMeshShape> tree;
};

/// The shape of a collider at its place in the world.
struct Form {
    Collider::Shape shape = Collider::Shape::box;
    vec3 centre{0};
    glm::mat3 axes{1};
    /// Box: half its size. Other shapes: x is the radius and y half the height; for a capsule, half of its straight
    /// part.
    vec3 half{0.5f};
    const Triangles* triangles = nullptr;

    Bounds bounds() const;
    bool isRound() const { return shape == Collider::Shape::sphere || shape == Collider::Shape::capsule; }
    Round round() const { return {centre - axes[1] * half.y, centre + axes[1] * half.y, half.x}; }
    vec3 toLocal(vec3 p) const { return (p - centre) * axes; }
    vec3 toWorld(vec3 p) const { return centre + axes * p; }
    /// Radius of a ball that fits inside.
    float innerRadius() const;
};

/// Distance to a form. Triangles of a mesh count only if they are within `care`.
Gap gapBetween(const Round& round, const Form& form, float care = 0.1f);
/// True if two forms come within `skin` of each other.
bool formsMeet(const Form& a, const Form& b, float skin, Gap* gap = nullptr);

struct Strike {
    float distance = 0;
    vec3 point{0}, normal{0};
};
/// Where a ray enters a form. A ray that starts inside doesn't hit. Triangles are hit from both sides.
bool rayMeets(const Form& form, vec3 from, vec3 direction, float reach, Strike& strike);
/// Where a moving sphere or capsule meets a form. If they touch already, that counts only when it moves further in.
bool flightMeets(const Form& form, const Round& round, vec3 direction, float reach, Strike& strike);
/// Position on the face that was hit, 0..1 from its lower left corner as seen from outside.
vec2 placeOnFace(const Form& form, vec3 point, vec3 normal);
