#include "player/camera/collision/eye_ways.h"

#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "town/goods.h"
#include "world/doors.h"
#include "world/rides/traffic.h"

namespace {
/// The first wall on the camera's way. Vehicles that drive by don't count: the camera would leap to the player and
/// back. Neither do the leaves of open doors, but those of doors that swing shut do.
Hit wallBefore(vec3 from, vec3 direction, float radius, float reach, const ObjectRef& own, uint32_t layers) {
    const Hit wall = castSphere(from, direction, radius, reach, layers, false, own);
    if (!wall || own) return wall;
    constexpr float open = 45;
    ObjectRef passed = drivingBy(*wall.object);
    if (!passed) passed = openDoorOf(*wall.object, open);
    return passed ? castSphere(from, direction, radius, reach, layers, false, passed) : wall;
}

/// True if a thing is solid where it is drawn, so that the camera can't be inside. A room isn't, and neither is a
/// parasol: people only run into its pole.
bool fillsItsPlace(const Collider& shape, vec3 drawn) {
    constexpr float narrow = 1;  // metres: too small for a room
    constexpr float most = 8;    // how many times larger the drawn ground may be than the solid one
    const bool isBox = shape.shape == Collider::Shape::box;
    const float solid = isBox ? shape.size.x * shape.size.z : 4 * shape.size.x * shape.size.x;
    if (drawn.x * drawn.z > most * solid) return false;
    return std::max(drawn.x, drawn.z) < narrow || shape.object().getAllBelow<Collider>(true).size() == 1;
}
}  // namespace

float takeTurn(float& left, float rate) {
    const float turn = std::clamp(left, -rate * frameTime, rate * frameTime);
    left -= turn;
    return turn;
}

float freeTo(vec3 from, vec3 direction, float reach, const ObjectRef& own, uint32_t layers) {
    const Hit wall = wallBefore(from, direction, eyeSize, reach, own, layers);
    return wall ? std::max(wall.distance - 0.02f, 0.f) : reach;
}

bool isWayFree(vec3 from, vec3 to, const ObjectRef& own) {
    const float length = glm::length(to - from);
    return !wallBefore(from, (to - from) / length, eyeSize / 2, length, own, seesStandard);
}

vec3 glideEye(vec3 from, vec3 by, const ObjectRef& own) {
    const float length = glm::length(by);
    return length < 0.01f ? from : from + by * (freeTo(from, by / length, length, own, seesStandard) / length);
}

float roomBehind(vec3 middle, float tilt, float heading, float away) {
    constexpr vec3 higher{0, 0.3f, 0};
    return glm::distance(glideEye(middle + higher, euler(tilt, heading, 0) * vec3(0, 0, -away)), middle);
}

vec3 glideWide(vec3 middle, vec3 eye) {
    constexpr vec3 up{0, 1, 0};
    constexpr float beside = 1;
    const vec3 back = eye - middle, side = normalized(glm::cross(up, back)) * beside;
    float share = 1;
    for (float aside : {-1.f, -0.5f, 0.5f, 1.f}) {
        const vec3 from = glideEye(middle, side * aside), way = eye - from;
        const float length = glm::length(way);
        if (const Hit post = length > 0 ? castRay(from, way / length, length) : Hit{})
            share = std::min(share, post.distance / length);
    }
    return middle + back * share;
}

bool seesFace(vec3 eye, vec3 face) {
    return isWayFree(eye, face, {}) && !lineBlocked(face, eye, seesItems | seesEffects);
}

std::vector<ObjectRef> thingsAtEye(vec3 eye, vec3 face) {
    constexpr float leaves = 1.3f, nearest = 0.5f;  // a plant is broader than its stem
    constexpr float walls = 0.1f;                   // things other than furniture, such as restroom cabins
    constexpr float step = 0.2f, fills = 1.3f;      // metres on the way to the face: things so near fill the picture
    const vec3 way = normalized(face - eye);
    std::vector<ObjectRef> found;
    for (const Ref<Collider>& shape : touchingSphere(eye, leaves, seesItems, false)) {
        Object& piece = shape->object();
        const Ref<Renderer> seen = piece.get<Renderer>();
        if (!seen || !seen->mesh()) continue;
        const vec3 low = seen->mesh()->low, high = seen->mesh()->high;
        const vec3 at = piece.toLocal(eye), ahead = piece.toLocal(eye + way) - at;
        auto holds = [&](vec3 point, float around) { return point == glm::clamp(point, low - around, high + around); };
        bool hides = holds(at, piece.get<Kagu>() ? nearest : walls);
        for (float far = step; far < fills && !hides; far += step) hides = holds(at + far * ahead, walls);
        if (hides && fillsItsPlace(*shape, high - low)) found.push_back(ObjectRef(piece));
    }
    for (const Ref<Collider>& shape : touchingSphere(eye, walls, seesStandard, false))  // fridges and wardrobes
        if (const Ref<Renderer> seen = shape->object().get<Renderer>(); seen && seen->mesh()) {
            constexpr vec3 largest{1.6f, 2.2f, 1.6f};
            const vec3 size = seen->mesh()->high - seen->mesh()->low;
            if (size == glm::min(size, largest) && fillsItsPlace(*shape, size)) found.push_back(shape->object());
        }
    return found;
}

/// True if the player, the view or something near them has moved.
bool FreeWays::hasChanged(vec3 head, vec3 back) {
    constexpr float around = 1;
    constexpr long often = 3;  // frames
    return glm::distance(head, seenFrom_) + glm::distance(back, seenTo_) > 0.005f ||
           (frameNumber() % often == 0 &&
            hasStirred(head, glm::length(back) + around, seesStandard | seesEffects, stirred_));
}

bool FreeWays::look(vec3 head, vec3 back, const EyeWish& wish, bool fresh) {
    goesAside_ = !wish.staysInside();
    const bool isNews = fresh || hasChanged(head, back);
    if (isNews) seenFrom_ = head, seenTo_ = back, unfelt_ = thatMatter;
    const float length = glm::length(back), heading = yawOf(back);
    const bool moves = glm::distance(head, felt_) > 0.01f || std::abs(angleBetween(heading, feltTo_)) > 0.5f;
    const int atOnce = std::min(unfelt_, fresh ? thatMatter : moves ? 10 : 3);
    unfelt_ -= atOnce;
    felt_ = head, feltTo_ = heading;
    const int middle = int(std::lround(heading / 360 * ways));
    // Directions that a turn brings near the view were measured long ago or never. They count as free until then.
    const int came =
        int(std::lround(angleBetween(float(middle_) * 360 / ways, float(middle) * 360 / ways) * ways / 360));
    for (int i = 0; i < std::min(std::abs(came), thatMatter); i++)
        free_[wayNo(middle + (came > 0 ? aside - i : i - aside))] = length;
    middle_ = middle;
    for (int i = 0; i < atOnce; i++) {
        next_ = (next_ + 1) % thatMatter;
        const int way = middle + next_ - aside;
        const vec3 direction = yaw(float(way) * 360 / ways - heading) * back / length;
        free_[size_t((way % ways + ways) % ways)] =
            freeTo(head, direction, length, wish.own, seesStandard | seesEffects);
    }
    return isNews;
}

float FreeWays::at(float heading) const {
    // How many metres the camera may come nearer while the view turns by one radian: between two walls, and beside one.
    constexpr float gentle = 2.5f, quick = 6;
    constexpr float between = 360.f / ways;
    const int first = int(std::lround(heading / between)) - aside;
    size_t way = wayNo(first);
    float least = 99;
    std::array<float, 2> sides{99, 99};
    for (int i = first; i < first + thatMatter; i++) {
        const float away = float(i) * between - heading, turn = glm::radians(std::abs(away));
        least = std::min(least, free_[way] + quick * turn);
        float& side = sides[away > 0];
        side = std::min(side, free_[way] + gentle * turn);
        if (++way == ways) way = 0;
    }
    return goesAside_ ? std::min(least, std::max(sides[0], sides[1])) : std::min(sides[0], sides[1]);
}
