#include "player/camera/collision/cutaway.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/physics.h"
#include "world/glass.h"
#include "world/sea.h"

namespace {
constexpr vec3 up{0, 1, 0};

/// Moves a camera that stands behind a wall nearer to it, the more the view runs along the wall: else it would see past
/// the wall's end. Then cuts away what is left between, with the things that hang on the wall.
bool cutAlong(const Hit& wall, vec3 head, float floor, const EyeWish& wish, vec3& eye, vec4& cut) {
    constexpr float chest = 0.1f, touches = 0.33f, thickest = 0.3f, thin = 0.06f, least = 0.02f, close = 1.3f;
    const vec3 out = normalized({wall.normal.x, 0, wall.normal.z}), way = head - eye;
    const float inside = glm::dot(out, eye - wall.point) - touches;
    if (inside >= 0) return false;
    const float across = glm::dot(out, way) / std::max(std::hypot(way.x, way.z), 0.01f);
    const float share = wish.isAboard ? 1 : glm::smoothstep(0.42f, 0.5f, across);
    eye -= out * (inside * (1 - share));
    if (share == 0) return false;
    // A near camera needs a thinner cut. In a bus it is thinner still, as the seats stand at the wall.
    const float most = wish.isAboard ? least : glm::length(way) < close * wish.size ? thin : thickest;
    const float posts = isPane(*wall.object) ? 0.11f : 0;  // window posts stand before the glass and are cut as a whole
    const float before =
        std::clamp(glm::dot(out, head - wall.point) + chest - wish.tub, std::max(least, posts), std::max(most, posts));
    cut = vec4(out.x, floor, out.z, -glm::dot(out, wall.point) - before);
    return true;
}

bool isWall(const Hit& hit) { return std::abs(hit.normal.y) < 0.6f; }

/// Corrects a hit on the edge of a box, whose normal is between those of two sides: a cut along it would slant through
/// the room. The side that faces the player counts.
void straighten(Hit& hit, vec3 way) {
    constexpr float touched = 0.03f;
    if (hit.collider->shape != Collider::Shape::box || !isWall(hit)) return;
    const quat turned = hit.object->rotation() * hit.collider->turn;
    const vec3 own = glm::inverse(turned) * hit.normal;
    float most = 0;
    for (int axis = 0; axis < 3; axis++) {
        if (std::abs(own[axis]) < touched) continue;
        vec3 side(0);
        side[axis] = std::copysign(1.f, own[axis]);
        side = turned * side;
        if (const float faces = -glm::dot(side, way); faces > most) most = faces, hit.normal = side;
    }
}

/// The wall on the camera's way back. A door that swings or is shut counts as its wall, but not one that stands open
/// into the player's room.
Hit wallBehind(vec3 head, vec3 way, float reach, const ObjectRef& own) {
    constexpr float thin = 0.03f, gap = 0.2f, same = 0.95f;
    Hit wall = castSphere(head, way, thin, reach, seesStandard, false, own);
    if (wall) {
        straighten(wall, way);
    } else {  // a line may pass between two lockers, which are a wall
        const vec3 aside = normalized(glm::cross(up, way)) * gap;
        const Hit right = castSphere(head + aside, way, thin, reach, seesStandard, false, own),
                  left = right ? castSphere(head - aside, way, thin, reach, seesStandard, false, own) : Hit{};
        if (left && glm::dot(left.normal, right.normal) > same) wall = left;
    }
    Hit leaf = castSphere(head, way, thin, wall ? wall.distance : reach, seesEffects, false, own);
    const ObjectRef frame = leaf ? leaf.object->parent() : nullptr;
    if (!frame) return wall;
    const vec3 across = frame->forward();
    const float here = glm::dot(across, head - frame->position()), there = here + glm::dot(across, way) * reach;
    if (here * there >= 0) return wall;
    leaf.normal = std::copysign(1.f, here) * across;
    return leaf;
}

/// Metres from a cut to a point: negative if the point is cut away.
float beyond(const vec4& cut, vec3 point) { return cut.x * point.x + cut.z * point.z + cut.w; }

/// A height over shelves, counters and open doors: only walls reach up to it.
float underCeiling(vec3 head) {
    constexpr float over = 1.7f, air = 0.1f;
    const Hit ceiling = castRay(head, up, over + air);
    return head.y + (ceiling ? std::max(ceiling.distance - air, 0.f) : over);
}

/// True if no wall is between the player's head and another point. Walls reach up to the ceiling. The lintel over the
/// player's head doesn't count if everything below it is free.
bool isOneRoom(vec3 head, vec3 point, float under, float floor) {
    constexpr float lower = 0.5f, lintel = 0.3f, knee = 0.5f;
    const vec3 way(point.x - head.x, 0, point.z - head.z);
    auto isFree = [&](float height, float from = 0) {
        const vec3 at(head.x, height, head.z);
        return !lineBlocked(at + way * std::min(from / glm::length(way), 1.f), at + way);
    };
    if (isFree(under) && isFree(under - lower)) return true;
    return isFree(under, lintel) && isFree(under - lower, lintel) && isFree(head.y) && isFree(floor + knee);
}
}  // namespace

bool isSunk(vec3 feet) {
    constexpr float deepest = -1.6f;
    return feet.y > deepest && feet.y < waterSurface;
}

vec3 Cutaway::standBehind(vec3 head, vec3 way, float reach, const EyeWish& wish) {
    constexpr float thin = 0.03f, step = 0.1f;  // metres up to which the ground is never cut
    const float steep = std::abs(way.y), floor = (isSunk(wish.feet) ? 0 : wish.feet.y) + step;
    if (steep > 0)
        reach = std::min(reach, freeTo(head, {0, way.y / steep, 0}, steep * reach, wish.own, seesStandard) / steep);
    vec3 eye = head + way * reach;
    const Hit wall = wallBehind(head, way, reach + eyeSize, wish.own);
    if (!wall) return eye;
    if (!isWall(wall)) return head + way * std::min(reach, std::max(wall.distance - eyeSize, 0.f));
    const bool cuts = cutAlong(wall, head, floor, wish, eye, cuts_[0]);
    // The other wall of a corner, or something that juts out of the first one.
    const vec3 out = normalized({wall.normal.x, 0, wall.normal.z}), by(eye.x - head.x, 0, eye.z - head.z),
               aside = cuts ? by - out * glm::dot(out, by) : eye - head;
    const float length = glm::length(aside);
    if (length < thin) return eye;
    if (Hit other = wallBehind(head, aside / length, length + eyeSize, wish.own); other && isWall(other))
        cutAlong(other, head, floor, wish, eye, cuts_[1]);
    return eye;
}

/// Where an edge of the picture enters the room through the cut walls. No answer if the edge runs along a wall, leaves
/// through the other one, or shows the ground outside before.
std::optional<vec3> Cutaway::entryOf(vec3 eye, vec3 side, float height) const {
    constexpr float along = 0.05f, steepness = 4;
    constexpr float frames = 0.12f;  // metres that window frames and sills stand out of a wall
    float enters = 0;
    for (const vec4& cut : cuts_) {
        if (cut.x == 0 && cut.z == 0) continue;
        const float nears = cut.x * side.x + cut.z * side.z;
        if (nears < along) return {};
        enters = std::max(enters, -beyond(cut, eye) / nears);
    }
    if (enters > steepness * height) return {};
    vec3 entry = eye + side * enters;
    for (const vec4& cut : cuts_) entry += vec3(cut.x, 0, cut.z) * std::max(0.f, frames - beyond(cut, entry));
    return entry;
}

/// True if both edges of the picture show the room, and not the street past the end of a cut wall.
bool Cutaway::endsInRoom(vec3 head, vec3 eye, float heading, float halfWidth, const EyeWish& wish) const {
    constexpr float tilted = 1;  // degrees more, as the view may be pitched a little
    constexpr float lowest = 0.5f;
    const float under = underCeiling(head), height = std::max(eye.y - wish.feet.y, lowest);
    for (float side : {-halfWidth - tilted, halfWidth + tilted}) {
        const std::optional<vec3> entry = entryOf(eye, yaw(heading + side) * vec3(0, 0, 1), height);
        if (!entry || !isOneRoom(head, *entry, under, wish.feet.y)) return false;
    }
    return true;
}

/// True if the picture from there shows the player's room and nothing outside it.
bool Cutaway::showsRoom(vec3 head, vec3 eye, float heading, float halfWidth, const EyeWish& wish) const {
    if (!isWhole()) return wish.isAboard || endsInRoom(head, eye, heading, halfWidth, wish);
    constexpr float air = 0.4f;  // nearer to a wall, that would fill half of the picture
    return touchingSphere(eye, air, seesStandard | seesEffects, false).empty() &&
           isOneRoom(head, eye, underCeiling(head), wish.feet.y);
}

/// True if something before the cut walls hides the player.
bool Cutaway::isHidden(vec3 head, vec3 eye) const {
    float share = 0;
    for (const vec4& cut : cuts_) {
        const float here = beyond(cut, eye), there = beyond(cut, head);
        if (here < 0) share = std::max(share, there > 0 ? here / (here - there) : 1);
    }
    return share < 1 && lineBlocked(glm::mix(eye, head, share), head);
}

bool Cutaway::Aside::isBetterThan(const std::optional<Aside>& other) const {
    constexpr float less = 3;  // degrees
    return !other || std::abs(along) < std::abs(other->along) - less;
}

std::optional<Cutaway::Aside> Cutaway::findTurn(vec3 head, vec3 way, float reach, float least, float kept, bool looksIn,
                                                bool goesAlong, const EyeWish& wish) {
    constexpr float step = 7, widest = 22, widestAlong = 36;
    constexpr float shoulder = 0.25f;  // metres that the picture's edge leaves beside the player's middle
    constexpr float status = 0.12f;    // of half the picture: farther left, the status board covers the head ...
    constexpr float menu = 0.3f;       // ... and farther right, the buttons of the menu
    constexpr float lenient = 0.97f;   // share of the picture that counts if the camera is there already, or near
    constexpr float steady = 0.95f;    // share of that for a kept place, or the view would turn to and fro
    const bool isLenient = looksIn || reach < 2 * wish.size;
    const float heading = yawOf(-way), halfWidth = (isLenient ? lenient : 1) * wish.halfWidth;
    std::optional<Aside> best;
    auto isGood = [&](float turn) {
        leaveNothingOut();
        const vec3 eye = standBehind(head, yaw(turn) * way, reach, wish);
        const float away = glm::distance(eye, head), right = angleBetween(heading, yawOf(head - eye)) / wish.halfWidth,
                    whole = 1 - glm::degrees(std::atan(shoulder * wish.size / away)) / wish.halfWidth;
        if (away <= least) return false;
        if (!goesAlong && (right < -whole || right > std::min(whole, wish.toTheRight))) return false;
        if (isWhole() ? !isWayFree(eye, head, wish.own) : isHidden(head, eye)) return false;
        const float most = wish.isLed && !goesAlong ? 1 : menu,
                    stray = wish.isTurned ? 0 : right - std::clamp(right, -status, most),
                    counts = goesAlong && looksIn && turn == kept ? steady * halfWidth : halfWidth;
        auto take = [&](float share) {
            const Aside found{turn, share * wish.halfWidth};
            if (std::abs(found.along) > widestAlong || !found.isBetterThan(best)) return false;
            if (!showsRoom(head, eye, goesAlong ? heading + found.along : heading, counts, wish)) return false;
            best = found;
            return true;
        };
        // The view turns as little as it has to, or else until the player is in the middle.
        return (take(stray) || (goesAlong && take(right))) && best->along == 0;
    };
    if (isGood(kept)) return best;
    for (float turn = 0; turn < (goesAlong ? widestAlong : widest); turn += step)
        for (float side : {turn, -turn})
            if (isGood(side)) return best;
    return best;
}

float Cutaway::restingTurn(vec3 head, vec3 back, float reach, float most, const EyeWish& wish) {
    constexpr float step = 12, far = 0.8f, air = 0.8f, lies = 0.2f, fromHead = 0.5f;
    const vec3 length(wish.look.x - wish.feet.x, 0,
                      wish.look.z - wish.feet.z);  // from the headboard the face isn't seen
    const vec3 headwards = glm::length(length) > lies ? glm::normalize(length) : vec3(0);
    for (bool within : {wish.rests(), false})
        for (float turn = 0; turn < most; turn += step)
            for (float side : {turn, -turn}) {
                const vec3 way = yaw(side) * back;
                if (glm::dot(headwards, way) > fromHead) continue;
                leaveNothingOut();
                const vec3 eye = standBehind(head, way, reach, wish);
                if (within && !isWhole()) continue;
                const bool showsRoom =
                    isWhole() ? glm::distance(eye, head) >= far * reach &&
                                    isOneRoom(head, eye, underCeiling(head), wish.feet.y) &&
                                    touchingSphere(eye, air, seesStandard | seesEffects, false).empty()
                              : !isHidden(head, eye) && endsInRoom(head, eye, yawOf(-way), wish.halfWidth, wish);
                if (showsRoom) return side;
            }
    return 0;
}

bool Cutaway::isLasting(vec3 head, vec3 way, float reach, const ObjectRef& own) const {
    constexpr float same = 0.88f;  // also round a merry-go-round
    if (isWhole()) return false;
    const Hit wall = wallBehind(head, way, reach, own);
    return wall && glm::dot(vec2(wall.normal.x, wall.normal.z), vec2(cuts_[0].x, cuts_[0].z)) > same;
}

void Cutaway::settle(vec3 player, vec3 eye, bool atOnce) {
    constexpr float same = 0.95f, moment = 0.25f, chest = 0.1f, along = 0.2f, roof = 12;
    changed_ += frameTime;
    auto isOne = [](const vec4& a, const vec4& b) { return glm::dot(vec2(a.x, a.z), vec2(b.x, b.z)) > same; };
    if (isOne(cuts_[0], shown_[1]) || isOne(cuts_[1], shown_[0])) std::swap(cuts_[0], cuts_[1]);
    const vec3 way = normalized({player.x - eye.x, 0, player.z - eye.z});
    for (size_t i = 0; i < cuts_.size(); i++) {
        vec4& shown = shown_[i];
        const bool isSame = isOne(shown, cuts_[i]), isNone = shown == Camera::uncut[i],
                   looksPast = !isSame && !isNone && shown.x * way.x + shown.z * way.z < along &&
                               (beyond(shown, eye) > 0 ||
                                !castRay(eye, up, roof));  // the camera is in the room, or in the open
        stale_[i] = isSame ? 0 : stale_[i] + frameTime;
        if (atOnce || isSame || isNone || looksPast || std::min(stale_[i], changed_) > moment) {
            if (!isSame && shown != cuts_[i]) changed_ = 0;
            shown = cuts_[i], stale_[i] = 0;
        } else {  // moves the old cut, so that it doesn't hide a player who walks past it
            shown.w = std::max(shown.w, chest - shown.x * player.x - shown.z * player.z);
        }
    }
}
