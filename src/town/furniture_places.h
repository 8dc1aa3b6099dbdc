// Where a piece of furniture can stand: on the floor or a table, with room for the piece and for people.
#pragma once
#include <optional>

#include "engine/scene/object.h"

class Collider;

/// The bounding box of a piece, in its own space.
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

/// Height of a piece's origin above the ground it stands on; 0 for a classroom chair.
float middleOf(const ObjectRef& piece);
/// True for the piece that people can walk into.
bool isRoom(const Object& piece);
vec3 sizeOf(const Collider& shape);

/// Distance from the carrier to the middle of a carried piece. `front` is the distance from that middle to the piece's
/// nearer side.
float carriedAhead(float front);
/// Where a carried piece will stand: in front of its carrier, flush with a wall nearby or on a table, and in nobody's
/// way. If there is no room, on the spot.
FurniturePlace placeFor(const ObjectRef& piece);
bool hasPlace(const ObjectRef& piece);
/// The height of the floor, or of a top that is broad enough, on which the piece would stand there.
std::optional<float> groundFor(const Object& piece, const FurnitureBox& shape, vec3 at, float feet,
                               float highest = 1.3f);
