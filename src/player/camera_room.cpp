#include "player/camera_room.h"

#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
constexpr vec3 up{0, 1, 0};
constexpr float eyeSize = 0.17f;  ///< it keeps this far from walls: less than the player, whom it follows along them
// Shares of the way back, in a second.
constexpr float returnRate = 1.5f;  ///< how fast it goes back once a wall is gone
constexpr float doorRate = 3;       ///< how fast a door that falls shut draws it after the player
constexpr float glideRate = 2;      ///< how fast it makes way for a wall that it sees coming

/// Lamp posts and wires don't push the camera about.
bool isSlim(const Hit& hit) {
    if (hit.collider->shape == Collider::Shape::mesh) return false;
    vec3 size = glm::abs(hit.collider->size * hit.object->size());
    if (hit.collider->shape != Collider::Shape::box) return size.x < 0.2f;
    return size.x + size.y + size.z - std::max({size.x, size.y, size.z}) < 0.7f;
}

/// As far as the eye can go on a straight way.
vec3 glide(vec3 from, vec3 by) {
    const float length = glm::length(by);
    if (length < 0.01f) return from + by;
    const Hit wall = castSphere(from, by / length, eyeSize, length, seesStandard);
    return from + (wall ? by * (std::max(wall.distance - 0.02f, 0.f) / length) : by);
}

/// How much of the way from the head to the eye is free of walls, and of doors that close.
struct Way {
    float toWall = 1, toDoor = 1;
};
Way wayBack(vec3 from, vec3 back, float size = eyeSize) {
    Way way;
    const float length = glm::length(back);
    if (length < 0.01f) return way;
    const vec3 direction = back / length;
    float gone = 0;
    for (int i = 0; i < 4 && gone < length; i++) {
        Hit hit = castSphere(from + direction * gone, direction, size, length - gone, seesStandard | seesEffects);
        if (!hit) break;
        gone += hit.distance;
        const bool leaf = hit.object->layer() == Layer::effect, slim = isSlim(hit);
        if (!slim) (leaf ? way.toDoor : way.toWall) = gone / length;
        if (!leaf && !slim) break;
        gone += 0.4f;
    }
    way.toDoor = std::min(way.toDoor, way.toWall);
    // A rail right before the eye would hide the rest.
    constexpr float near = 0.8f, wide = 0.45f;
    const float end = way.toDoor * length - near;
    if (end < near) return way;
    if (Hit rail = castSphere(from + direction * end, direction, wide, near, seesStandard); rail && isSlim(rail))
        way.toDoor = (end + rail.distance) / length;
    return way;
}
/// It may graze a wall that it touches already.
bool isFree(vec3 from, vec3 to) { return wayBack(from, to - from, eyeSize / 2).toWall == 1; }
}  // namespace

/// The share of the way back that may be used now so that the eye can still glide to where a wall will want it: the
/// player's steps and the turning view are thought on for a moment. One of these moments is looked at in each frame.
float CameraRoom::foresee(vec3 head, vec3 back, float turning) {
    constexpr float moments[] = {0.15f, 0.3f, 0.45f, 0.6f};
    const size_t now = size_t(frameNumber()) % std::size(moments);
    foreseen_[now] = wayBack(glide(head, pace_ * moments[now]), yaw(turning * moments[now]) * back).toDoor;
    float least = 1;
    for (size_t i = 0; i < std::size(moments); i++) least = std::min(least, foreseen_[i] + glideRate * moments[i]);
    return least;
}

/// A corner that comes between eye and player would make the eye leap: it hurries round it instead, the way that the
/// player took.
vec3 CameraRoom::hurry(vec3 eye, float leap) {
    constexpr float speed = 16, leaps = 0.5f;
    if (!hurries_ && leap > leaps) hurries_ = true, corner_ = head_;
    if (!hurries_) return eye;
    const bool straight = isFree(eye_, eye);
    if (!straight && !isFree(eye_, corner_)) return hurries_ = false, eye;
    const vec3 goal = straight ? eye : corner_,
               next = moveTowards(eye_, goal, (speed + glm::length(pace_)) * frameTime);
    if (next == goal) hurries_ = false;
    return next;
}

vec3 CameraRoom::eyeFor(const Wish& wish) {
    const bool fresh = used_ + 1 != frameNumber();  // there was another view, or the player was taken elsewhere
    if (fresh) *this = {};
    used_ = frameNumber();
    const vec3 step = fresh || wish.carried ? vec3(0) : wish.feet - feet_;
    pace_ = blend(pace_, step / frameTime, frameTime * 15);
    feet_ = wish.feet;
    // The head may lean over to a wall; the middle of the body never does.
    const vec3 middle(wish.feet.x, wish.look.y, wish.feet.z);
    vec3 head = glide(middle, wish.look - middle);
    const vec3 back = wish.orbit - head;
    const float length = glm::length(back);
    Way way = wayBack(head, back);

    // With little room it looks past the shoulder that has more, until there is room behind the player again.
    auto shoulder = [&](float side) { return glide(head, wish.view * vec3(0.4f * side * wish.size, 0, 0)); };
    auto behind = [&](float side) { return wayBack(shoulder(side), back).toDoor; };
    const float left = length * way.toDoor / wish.size;
    float wanted = std::clamp(1.3f - left / 1.6f, 0.f, 1.f);
    if (wanted > 0) {
        if (std::abs(aside_) < 0.05f) left_ = behind(-1) > behind(1);
        if (behind(left_ ? -1.f : 1.f) < 0.8f * way.toDoor) wanted = 0;  // a corner: the other one
        wanted *= std::clamp(left * 1.6f, 0.25f, 1.f);                   // from close by, the whole figure is past
    }
    aside_ = moveTowards(aside_, left_ ? -wanted : wanted, 4 * frameTime);
    if (std::abs(aside_) > 0.01f) {
        head = shoulder(aside_);
        way = wayBack(head, back);
    }

    if (fresh) room_ = way.toWall;
    const float leap = (room_ - way.toWall) * length, free = std::min(way.toDoor, foresee(head, back, wish.turning));
    room_ = std::min(moveTowards(room_, free, (free > room_ ? returnRate : doorRate) * frameTime), way.toWall);
    vec3 eye = hurry(head + back * room_, leap);
    head_ = head, eye_ = eye;

    const float near = flatDistance(eye, wish.feet) / wish.size;
    close_ = 1 - glm::smoothstep(0.4f, 2.f, near);
    // With the player's back to a wall there is only room above.
    const float rise = wish.aims ? 0 : 1 - glm::smoothstep(0.4f, 0.9f, near);
    rise_ = fresh ? rise : moveTowards(rise_, rise, 3.5f * frameTime);
    constexpr float overShoulder = 0.3f, overHead = 0.85f, crown = 0.3f;
    const float wantedLift = (overShoulder * close_ + overHead * rise_) * wish.size;
    const float lift = glide(eye, up * wantedLift).y - eye.y;
    above_ = rise_ * (wantedLift > 0 ? lift / wantedLift : 0);
    eye.y += lift;
    const vec3 body(wish.feet.x, std::min(eye.y, wish.look.y + crown * wish.size), wish.feet.z);
    solid_ = glm::smoothstep(0.3f, 0.65f, glm::distance(eye, body) / wish.size);
    return eye;
}
