// Where a piece of furniture can stand: on the floor or a table, with room for it and for people.
#pragma once
#include <optional>

#include "engine/scene/object.h"

class Collider;

/// The upright box round a piece, in its own space.
struct FurnitureBox {
    vec3 low{1e9f}, high{-1e9f};
    explicit FurnitureBox(const Object& piece);
    vec3 size() const { return high - low; }
    vec3 centre() const { return (low + high) / 2.f; }
};

struct FurniturePlace {
    vec3 at;
    float turn;
    vec3 toLocal(vec3 point) const { return glm::inverse(yaw(turn)) * (point - at); }
};

/// So far above the ground is the point from which furniture is measured; 0 for a classroom chair.
float middleOf(const ObjectRef& piece);
/// A piece that people walk into.
bool isRoom(const Object& piece);
vec3 sizeOf(const Collider& shape);

/// How far before its carrier a piece is whose nearer side is so far from its middle.
float carriedAhead(float front);
/// Where a piece comes to stand that is carried: before its carrier, flush with a wall that is near, on a table, and in
/// nobody's way; where it has no room, on the spot.
FurniturePlace placeFor(const ObjectRef& piece);
bool hasPlace(const ObjectRef& piece);
/// What it stands on there, or would fall to: the floor, or a top that is broad enough for it.
std::optional<float> groundFor(const Object& piece, const FurnitureBox& shape, vec3 at, float feet,
                               float highest = 1.3f);
