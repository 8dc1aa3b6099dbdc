#include "town/furniture_places.h"

#include "character/bystanders.h"
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "town/furniture.h"
#include "world/doors.h"

namespace {
constexpr float middle = 0.47f;
constexpr float arm = 0.3f;  ///< distance between a piece and its carrier, or a wall
}  // namespace

float middleOf(const ObjectRef& piece) { return isFurniture(piece) ? middle : 0; }
bool isRoom(const Object& piece) { return piece.name() == "kagu9"; }

vec3 sizeOf(const Collider& shape) {
    return shape.shape == Collider::Shape::box ? shape.size : vec3(2 * shape.size.x, shape.size.y, 2 * shape.size.x);
}

FurnitureBox::FurnitureBox(const Object& piece) {
    for (const Ref<Collider>& shape : piece.getAllBelow<Collider>(true)) {
        const vec3 at = piece.toLocal(shape->object().toWorld(shape->centre)), half = sizeOf(*shape) / 2.f;
        low = glm::min(low, at - half), high = glm::max(high, at + half);
    }
    if (low.x > high.x) low = high = vec3(0);
}

namespace {
/// True for things that stand by themselves, not for those that fall, lie about or are held.
bool stands(const Collider& shape, const Object& piece) {
    const Object& thing = shape.object();
    const Ref<Body> body = thing.getAbove<Body>();
    return !thing.isBelow(piece) && !thing.getAbove<Character>() && !(body && !body->kinematic);
}

/// True for lamp, plant, aquarium and cup, which also stand on tables and chests.
bool isSmall(const Object& piece) { return isOneOf(piece.name(), {"kagu3", "kagu4", "kagu7", goldPiece}); }

}  // namespace

std::optional<float> groundFor(const Object& piece, const FurnitureBox& shape, vec3 at, float feet, float highest) {
    constexpr float step = 0.2f, share = 0.9f;
    for (const Hit& top : castRayThrough({at.x, feet + highest, at.z}, {0, -1, 0}, 50, seesStandard | seesItems)) {
        if (!stands(*top.collider, piece)) continue;
        const bool isBuilt = top.object->layer() == Layer::standard;
        if (top.point.y < feet + step && isBuilt) return top.point.y;
        if (!isSmall(piece) || top.collider->shape == Collider::Shape::mesh) {
            if (isBuilt) return {};  // the piece doesn't go through stairs to the floor below them
            continue;
        }
        const vec3 size = sizeOf(*top.collider), need = shape.size() * share;
        if (std::min(size.x, size.z) >= std::min(need.x, need.z) &&
            std::max(size.x, size.z) >= std::max(need.x, need.z))
            return top.point.y;
    }
    return {};
}

namespace {
/// True if the ground supports the piece at four points. On the edge of stairs one side would hang in the air. Long
/// pieces may bridge more of a slope.
bool isLevel(const Object& piece, const FurnitureBox& shape, const FurniturePlace& place, float ground) {
    constexpr float share = 0.35f, above = 0.3f;  // share: where its feet are; above: start of the rays
    const vec3 middle = shape.centre(), size = shape.size();
    for (vec2 corner : {vec2(-share, -share), vec2(-share, share), vec2(share, -share), vec2(share, share)}) {
        const vec3 foot(corner.x * size.x, 0, corner.y * size.z);
        vec3 from = place.at + yaw(place.turn) * (middle + foot);
        from.y = ground + above;
        const float gap = 0.06f + 0.2f * glm::length(foot);
        const std::vector<Hit> below = castRayThrough(from, {0, -1, 0}, above + gap, seesStandard | seesItems);
        if (std::none_of(below.begin(), below.end(), [&](const Hit& one) { return stands(*one.collider, piece); }))
            return false;
    }
    return true;
}

bool hasRoom(const Object& piece, const FurnitureBox& shape, const FurniturePlace& place) {
    constexpr float slack = 0.01f, unevenness = 0.12f;
    vec3 low = shape.low + vec3(slack), high = shape.high - vec3(slack);
    low.y = std::min(low.y + unevenness, high.y - slack);
    const quat turn = yaw(place.turn);
    const vec3 centre = place.at + turn * ((low + high) / 2.f);
    for (const Ref<Collider>& other : touchingBox(centre, high - low, turn, seesStandard | seesItems, false))
        if (stands(*other, piece)) return false;
    return true;
}

/// True if a part of the piece would stand in a person. Inside a walk-in piece there is space for people.
bool isInSomebody(const Object& piece, const FurniturePlace& place, const Object& carrier) {
    constexpr float near = 4, body = 0.2f, height = 1.6f;
    const std::vector<Ref<Collider>> parts = piece.getAllBelow<Collider>(true);
    const auto isPartAt = [&](vec3 point) {
        const vec3 feet = place.toLocal(point);
        return std::any_of(parts.begin(), parts.end(), [&](const Ref<Collider>& part) {
            const vec3 at = piece.toLocal(part->object().toWorld(part->centre)) - feet, half = sizeOf(*part) / 2.f;
            return at.y - half.y < height && at.y + half.y > 0 && std::abs(at.x) < half.x + body &&
                   std::abs(at.z) < half.z + body;
        });
    };
    return std::any_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& who) {
        if (!who || who->isExit || &who->object() == &carrier || who->object().parent() ||
            flatDistance(who->object().position(), place.at) > near)
            return false;
        return isPartAt(belowHips(*who)) || (who->playerHead && isPartAt(belowHead(*who)));
    });
}

/// True if the piece would block a doorway.
bool isInDoorway(const Object& piece, const FurnitureBox& shape, const FurniturePlace& place) {
    constexpr float before = 0.6f, leaf = 1.2f, storey = 2;
    auto blocks = [&](auto&& inDoorway) {
        for (float x : {-0.45f, -0.2f, 0.f, 0.2f, 0.45f})
            for (float z : {-before, -before / 2, 0.f, before / 2, before}) {
                const vec3 way = place.toLocal(inDoorway(vec3(x, 0, z)));
                if (way.x > shape.low.x && way.x < shape.high.x && way.z > shape.low.z && way.z < shape.high.z)
                    return true;
            }
        return false;
    };
    const quat turn = yaw(place.turn);
    const vec3 centre = place.at + turn * shape.centre();
    for (const Ref<Collider>& zone : touchingBox(centre, shape.size(), turn, seesZones)) {
        const Object& door = zone->object();
        if ((door.get<DoorOpen>() || door.get<DoorOpen2>() || door.get<DoorOpen3>()) &&
            blocks([&](vec3 at) { return door.toWorld(at); }))
            return true;
    }
    // It may not cover the hatch to the basement, either.
    for (const Ref<Collider>& thing : touchingBox(centre, shape.size(), turn, seesItems))
        if (thing->object().name() == "basement") return true;
    // A hut's door stays as it was left, so its open leaf may stand beside the doorway.
    for (const Ref<Collider>& thing : touchingSphere(centre, glm::length(shape.size()) / 2 + leaf, seesItems)) {
        const Ref<HutDoor> door = thing->object().get<HutDoor>();
        if (door && !door->object().isBelow(piece) && std::abs(door->object().position().y - place.at.y) < storey &&
            blocks([&](vec3 at) { return door->inDoorway(at); }))
            return true;
    }
    return false;
}

/// True if the carrier can stand somewhere beside the piece, on the same side of the walls. They may step back from a
/// bed, but not through the wall of a walk-in piece.
bool leavesRoom(const Object& piece, const FurnitureBox& shape, const FurniturePlace& place, const Object& carrier) {
    constexpr float body = 0.26f, knee = 0.55f;
    const float reach = isRoom(piece) ? 0 : 1.2f;
    const vec3 feet = carrier.position();
    for (float far = 0; far <= reach; far += 0.15f)
        for (float turn : {180, 150, -150, 120, -120, 90, -90, 60, -60, 30, -30, 0}) {
            const vec3 to = feet + carrier.rotation() * yaw(turn) * vec3(0, 0, far), local = place.toLocal(to);
            const vec3 nearest = glm::clamp(local, shape.low, shape.high);
            if (flatDistance(local, nearest) < body) continue;
            if (far > 0 && lineBlocked(feet + vec3(0, 1, 0), to + vec3(0, 1, 0), seesStandard | seesItems)) continue;
            if (touchingSphere(to + vec3(0, knee, 0), 0.2f, seesStandard | seesItems, false).empty()) return true;
        }
    return false;
}

/// Where the piece would stand, or none if it has no room.
std::optional<FurniturePlace> whereToPutDown(const ObjectRef& piece) {
    const ObjectRef carrier = piece->parent();
    if (!carrier || !carrier->get<Character>()) return {};
    const FurnitureBox shape(*piece);
    const float turned = angleBetween(carrier->angles().y, piece->angles().y), up = middleOf(piece);
    const bool faces = std::abs(turned) > 90;
    const float front = faces ? shape.high.z : -shape.low.z, back = faces ? -shape.low.z : shape.high.z;
    const vec3 feet = carrier->position(), forward = carrier->forward();
    constexpr float gap = 0.02f, probe = 0.1f;
    const vec3 wanted = forward * carriedAhead(front);

    vec3 ahead = forward, aside(0);
    float far = glm::length(wanted);
    const Hit wall = castSphere(feet + vec3(0, 0.6f, 0), forward, probe, far + back + arm, seesStandard);
    if (const vec3 into = -normalized(flat(wall.normal)); wall && glm::dot(into, forward) > 0.85f) {
        ahead = into;
        aside = wanted - into * glm::dot(wanted, into);
        far = glm::dot(wall.point - feet, into) - gap - back;
    }
    const vec3 right = rightOf(ahead);
    for (float nearer = 0; nearer <= 0.6f; nearer += 0.04f)
        for (float shift : {0.f, 0.1f, -0.1f, 0.2f, -0.2f, 0.3f, -0.3f, 0.45f, -0.45f, 0.6f, -0.6f}) {
            FurniturePlace place{feet + aside + ahead * (far - nearer) + right * shift, yawOf(ahead) + turned};
            const std::optional<float> ground = groundFor(*piece, shape, place.at, feet.y);
            if (!ground) continue;
            place.at.y = *ground + up;
            if (hasRoom(*piece, shape, place) && isLevel(*piece, shape, place, *ground) &&
                !isInDoorway(*piece, shape, place) && leavesRoom(*piece, shape, place, *carrier) &&
                !isInSomebody(*piece, place, *carrier))
                return place;
        }
    return {};
}

/// The place under the carrier, where there is no wall.
FurniturePlace onTheSpot(const ObjectRef& piece) {
    const ObjectRef carrier = piece->parent();
    vec3 at = carrier ? carrier->position() : piece->position();
    if (const Hit floor = castRay(at + vec3(0, 0.5f, 0), {0, -1, 0}, 50)) at = floor.point;
    return {at + vec3(0, middleOf(piece), 0), piece->angles().y};
}
}  // namespace

float carriedAhead(float front) { return std::max(0.604f, front + arm); }

bool hasPlace(const ObjectRef& piece) { return bool(whereToPutDown(piece)); }

FurniturePlace placeFor(const ObjectRef& piece) { return whereToPutDown(piece).value_or(onTheSpot(piece)); }
