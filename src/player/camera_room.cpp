#include "player/camera_room.h"

#include "character/looking.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"

namespace {
constexpr vec3 up{0, 1, 0};
constexpr float eyeSize = 0.17f;    ///< it keeps this far from walls: less than the player, whom it follows along them
constexpr float gentleness = 2.5f;  ///< metres that it comes nearer, at most, while the view turns by one radian
constexpr float returnRate = 1.6f;  ///< how fast it goes back once there is room, a second
constexpr float nearest = 2.4f;     ///< rather than come nearer, it stands behind a wall and leaves that out
constexpr float nearRate = 9;       ///< how fast it comes nearer when something moves between, metres a second

/// Metres that are free on a straight way.
float freeTo(vec3 from, vec3 direction, float reach, const ObjectRef& own, uint32_t layers = seesStandard) {
    const Hit wall = castSphere(from, direction, eyeSize, reach, layers, false, own);
    return wall ? std::max(wall.distance - 0.02f, 0.f) : reach;
}
/// It may graze a wall that it touches already.
bool isFree(vec3 from, vec3 to, const ObjectRef& own) {
    const float length = glm::length(to - from);
    return !castSphere(from, (to - from) / length, eyeSize / 2, length, seesStandard, false, own);
}
/// Brings an eye behind a wall nearer to the wall's plane, the more the view runs along it, for there one would see
/// past its end; and cuts off what is left between, with whatever hangs on the wall and reaches into the player.
bool cutAlong(const Hit& wall, vec3 head, float floor, const CameraRoom::Wish& wish, vec3& eye, vec4& cut) {
    constexpr float chest = 0.1f, touches = 0.33f, thickest = 0.3f;
    const vec3 out = normalized({wall.normal.x, 0, wall.normal.z}), way = head - eye;
    const float inside = glm::dot(out, eye - wall.point) - touches;
    if (inside >= 0) return false;
    const float across = glm::dot(out, way) / std::max(std::hypot(way.x, way.z), 0.01f);
    const float share = wish.isAboard ? 1 : glm::smoothstep(0.42f, 0.5f, across);
    eye -= out * (inside * (1 - share));
    if (share == 0) return false;
    const float before = std::clamp(glm::dot(out, head - wall.point) + chest - wish.tub, 0.02f, thickest);
    cut = vec4(out.x, floor, out.z, -glm::dot(out, wall.point) - before);
    return true;
}
/// 1 right behind the player's head.
float nearness(float away) { return 1 - glm::smoothstep(0.1f, 1.7f, away); }
bool isUpright(const Hit& wall) { return std::abs(wall.normal.y) < 0.6f; }
/// What is in the eye's way back. A door's leaf that swings or is shut stands for the wall that it belongs to; one that
/// is open into the player's own room is no wall.
Hit wallBehind(vec3 head, vec3 way, float reach, const ObjectRef& own) {
    constexpr float thin = 0.03f;
    const Hit wall = castSphere(head, way, thin, reach, seesStandard, false, own);
    Hit leaf = castSphere(head, way, thin, wall ? wall.distance : reach, seesEffects, false, own);
    const ObjectRef frame = leaf ? leaf.object->parent() : nullptr;
    if (!frame) return wall;
    const vec3 across = frame->forward();
    const float here = glm::dot(across, head - frame->position()), there = here + glm::dot(across, way) * reach;
    if (here * there >= 0) return wall;
    leaf.normal = std::copysign(1.f, here) * across;
    return leaf;
}
}  // namespace

bool isSunk(vec3 feet) {
    constexpr float deepest = -1.6f;
    return feet.y > deepest && feet.y < waterSurface;
}

vec3 glideEye(vec3 from, vec3 by, const ObjectRef& own) {
    const float length = glm::length(by);
    return length < 0.01f ? from : from + by * (freeTo(from, by / length, length, own) / length);
}

/// Looks at some of the ways around the view, until all of them are known as they are now.
void CameraRoom::feel(vec3 head, vec3 back, const ObjectRef& own, bool all) {
    const bool changed = glm::distance(head, felt_) > 0.01f || std::abs(angleBetween(yawOf(back), feltTo_)) > 0.5f;
    const int atOnce = std::min(unfelt_, all ? 2 * aside + 1 : changed ? 10 : 3);
    unfelt_ -= atOnce;
    felt_ = head, feltTo_ = yawOf(back);
    const float length = glm::length(back), heading = yawOf(back);
    const int middle = int(std::lround(heading / 360 * ways));
    for (int i = 0; i < atOnce; i++) {
        next_ = (next_ + 1) % (2 * aside + 1);
        const int way = middle + next_ - aside;
        const vec3 direction = yaw(float(way) * 360 / ways - heading) * back / length;
        free_[size_t((way % ways + ways) % ways)] = freeTo(head, direction, length, own, seesStandard | seesEffects);
    }
}

/// How far back it may be at a heading, so that it can still come nearer in time on either side.
float CameraRoom::freeWay(float heading) const {
    float least = 99;
    const int middle = int(std::lround(heading / 360 * ways));
    for (int way = middle - aside; way <= middle + aside; way++) {
        const float away = std::abs(heading - float(way) * 360 / ways);
        least = std::min(least, free_[size_t((way % ways + ways) % ways)] + gentleness * glm::radians(away));
    }
    return least;
}

/// Round a corner there is a wall behind the player for a moment, and room beside it: rather than come into the hair
/// the eye comes round later than the view, and has the player at the picture's side.
void CameraRoom::swing(float heading, float length, const Wish& wish, bool fresh) {
    constexpr float enough = 1.9f, step = 8, seen = 0.8f, price = 0.012f, across = 0.3f, rate = 130;
    const float edge = seen * wish.halfWidth;
    float goal = 0;
    if (!wish.staysInside() && !wish.rests() && !looksIn_) {
        const float most = std::min(enough * wish.size, length);
        float best = std::min(freeWay(heading), most);
        for (float turn = step; turn < edge; turn += step)
            for (float side : {turn, -turn}) {
                const float costs = price * turn + (side * swung_ < 0 ? across : 0);
                const float gain = std::min(freeWay(heading + side), most) - costs * wish.size;
                if (gain > best) best = gain, goal = side;
            }
    }
    swung_ = fresh ? 0 : std::clamp(moveTowards(swung_, goal, rate * frameTime), -edge, edge);
}

/// Where it is if walls are no hindrance, but floors and ceilings are. In a corner it is behind two of them.
vec3 CameraRoom::standBehind(vec3 head, vec3 way, float reach, const Wish& wish) {
    constexpr float thin = 0.03f, step = 0.1f;  // up to that height the ground stays in the picture
    const float steep = std::abs(way.y), floor = (isSunk(wish.feet) ? 0 : wish.feet.y) + step;
    if (steep > 0) reach = std::min(reach, freeTo(head, {0, way.y / steep, 0}, steep * reach, wish.own) / steep);
    vec3 eye = head + way * reach;
    const Hit wall = wallBehind(head, way, reach + eyeSize, wish.own);
    if (!wall) return eye;
    if (!isUpright(wall)) return head + way * std::min(reach, std::max(wall.distance - eyeSize, 0.f));
    const bool cuts = cutAlong(wall, head, floor, wish, eye, cuts_[0]);
    // The other wall of a corner, or what juts out of the wall that it went along.
    const vec3 out = normalized({wall.normal.x, 0, wall.normal.z}), by(eye.x - head.x, 0, eye.z - head.z),
               aside = cuts ? by - out * glm::dot(out, by) : eye - head;
    const float length = glm::length(aside);
    if (length < thin) return eye;
    if (Hit other = wallBehind(head, aside / length, length + eyeSize, wish.own); other && isUpright(other))
        cutAlong(other, head, floor, wish, eye, cuts_[1]);
    return eye;
}

/// Does the picture end in the room, on both sides, where the eye stands behind a wall? Past the end of a wall that is
/// left out one would see the street. Only that share of the picture is asked about.
bool CameraRoom::endsInRoom(vec3 head, vec3 eye, float heading, float share, const Wish& wish) const {
    constexpr float inwards = 0.05f, along = 0.05f, tilted = 1;  // who looks down a little sees a degree more
    // Under the ceiling: over shelves and counters, which are in the room themselves, and over open doors.
    constexpr float over = 1.7f, air = 0.1f, lower = 0.6f;
    // Farther away one would see the ground outside, before the wall.
    const float ground = 4 * std::max(eye.y - wish.feet.y, 0.5f);
    const Hit ceiling = castRay(head, up, over + air);
    const vec3 under = head + up * (ceiling ? std::max(ceiling.distance - air, 0.f) : over);
    for (float side : {-share, share}) {
        const vec3 edge = yaw(heading + side * (wish.halfWidth + tilted)) * vec3(0, 0, 1);
        float enters = 0;
        for (const vec4& cut : cuts_) {
            const float behind = inwards - (cut.x * eye.x + cut.z * eye.z + cut.w),
                        nears = cut.x * edge.x + cut.z * edge.z;
            if (behind <= 0) continue;
            if (nears < along) return false;
            enters = std::max(enters, behind / nears);
        }
        if (enters * share > ground) return false;
        const vec3 entry(eye.x + edge.x * enters, under.y, eye.z + edge.z * enters);
        if (lineBlocked(under, entry) || lineBlocked(under - lower * up, entry - lower * up)) return false;  // a window
    }
    return true;
}

/// Does a side of the picture show a wall from behind, with the player before it? Nobody goes round the player to look
/// in through a doorway.
static bool facesBack(vec3 head, vec3 eye, float heading, float aside) {
    const float reach = glm::distance(head, eye);
    for (float side : {-aside, aside}) {
        const Hit wall = castRay(eye, yaw(heading + side) * vec3(0, 0, 1), reach);
        if (wall && glm::dot(wall.normal, head - wall.point) < 0) return true;
    }
    return false;
}

/// Is the picture good from there: nothing but the room, or with a wall left out that share of it?
bool CameraRoom::seesRoom(vec3 head, vec3 eye, float heading, float share, const Wish& wish) const {
    if (cuts_ != Camera::uncut) return wish.isAboard || endsInRoom(head, eye, heading, share, wish);
    constexpr float air = 0.3f;  // or half of the picture is the wall beside it
    return touchingSphere(eye, air, seesStandard | seesEffects, false).empty() &&
           !facesBack(head, eye, heading, 0.6f * wish.halfWidth);
}

/// By what stands before the wall that is left out?
bool CameraRoom::isHidden(vec3 head, vec3 eye) const {
    float share = 0;
    for (const vec4& cut : cuts_) {
        const float here = cut.x * eye.x + cut.z * eye.z + cut.w, there = cut.x * head.x + cut.z * head.z + cut.w;
        if (here < 0) share = std::max(share, there > 0 ? here / (here - there) : 1);
    }
    return share < 1 && lineBlocked(glm::mix(eye, head, share), head);
}

/// Where the picture would end past a wall at the player's side, it helps to step aside: then that wall ends it.
bool CameraRoom::findSide(vec3 head, vec3 eye, float heading, const Wish& wish) {
    constexpr float seen = 0.75f;  // farther aside the player would be cut off by the picture's edge
    const float share = looksIn_ ? 0.95f : 1;
    const vec3 right = yaw(heading) * vec3(wish.size, 0, 0);
    for (float side : {wish.isAboard ? 0.f : aside_, 0.f, 0.35f, -0.35f, 0.7f, -0.7f}) {
        const vec3 beside = eye + right * side;
        if (std::abs(angleBetween(heading, yawOf(head - beside))) > seen * wish.halfWidth) continue;
        if (cuts_ == Camera::uncut ? !isFree(beside, head, wish.own) : isHidden(head, beside)) continue;
        if (!seesRoom(head, beside, heading, share, wish)) continue;
        aside_ = side;
        return true;
    }
    return false;
}

/// Who lies down sees the room, and rather from within: degrees by which the eye goes round for that, as few as it
/// takes.
float CameraRoom::restingTurn(vec3 head, vec3 back, float reach, const Wish& wish) {
    constexpr float step = 12, far = 0.8f, air = 0.8f, lies = 0.2f, fromHead = 0.5f;
    const vec3 length(wish.look.x - wish.feet.x, 0, wish.look.z - wish.feet.z);  // from there one sees no face
    const vec3 headwards = glm::length(length) > lies ? glm::normalize(length) : vec3(0);
    for (bool within : {true, false})
        for (float turn = 0; turn < 180; turn += step)
            for (float side : {turn, -turn}) {
                const vec3 way = yaw(side) * back;
                if (glm::dot(headwards, way) > fromHead) continue;
                cuts_ = Camera::uncut;
                const vec3 eye = standBehind(head, way, reach, wish);
                const float heading = yawOf(-way);
                if (within != (cuts_ == Camera::uncut)) continue;
                if (within &&
                    (glm::distance(eye, head) < far * reach || facesBack(head, eye, heading, wish.halfWidth) ||
                     !touchingSphere(eye, air, seesStandard | seesEffects, false).empty()))
                    continue;
                if (within || endsInRoom(head, eye, heading, 1, wish)) return side;
            }
    return 0;
}

/// Degrees for this frame. A hand that turns the view has the last word.
void CameraRoom::goRound(vec3 head, vec3 back, float reach, const Wish& wish) {
    constexpr float settled = 0.7f;  // seconds: then the head lies on its pillow
    const float before = std::exchange(rested_, wish.rests() ? rested_ + frameTime : 0);
    if (before < settled && rested_ >= settled) goes_ = restingTurn(head, back, reach, wish);
    if (wish.isTurned || !wish.rests()) goes_ = 0, rested_ = wish.rests() ? settled : 0;
    constexpr float rate = 200;  // a second
    turn_ = std::clamp(goes_, -rate * frameTime, rate * frameTime);
    goes_ -= turn_;
}

/// A corner that comes between eye and player would make the eye leap: where it can, it flies.
vec3 CameraRoom::hurry(vec3 goal, float step, const ObjectRef& own) const {
    constexpr float speed = 16;
    const float most = speed * frameTime + step;
    const vec3 by = goal - eye_;
    if (glm::length(by) <= most || (cuts_ == Camera::uncut && !isFree(eye_, goal, own))) return goal;
    return eye_ + by * (most / glm::length(by));
}

bool CameraRoom::lookAgain(vec3 head, vec3 back, bool fresh) {
    // While neither the player nor the view nor anything near them moves, all ways stay as free as they are.
    constexpr float around = 1;
    const bool moves = glm::distance(head, seenFrom_) + glm::distance(back, seenTo_) > 0.005f;
    if (!fresh && !moves && !hasStirred(head, glm::length(back) + around, seesStandard | seesEffects, stirred_))
        return false;
    seenFrom_ = head, seenTo_ = back;
    unfelt_ = 2 * aside + 1;
    return true;
}

/// Is the wall that would be left out still behind the player some steps later?
bool CameraRoom::isWallLasting(vec3 head, vec3 way, const Wish& wish) const {
    constexpr float frames = 24, same = 0.95f;
    if (cuts_ == Camera::uncut) return false;
    const Hit wall = wallBehind(head + frames * (wish.feet - feet_), way, nearest * wish.size, wish.own);
    return wall && glm::dot(vec2(wall.normal.x, wall.normal.z), vec2(cuts_[0].x, cuts_[0].z)) > same;
}

/// Whether it looks in from behind a wall: only where that shows the room, and no sooner than it has been so for a
/// while. It glides there and back.
void CameraRoom::lookIn(bool wants, bool stays, bool fresh) {
    constexpr float lasts = 0.35f;  // seconds
    const float patience = wants && !stays ? 0.5f : 0.2f;
    waited_ = wants == looksIn_ ? 0 : waited_ + frameTime;
    if (fresh || waited_ > patience) looksIn_ = wants;
    behind_ = fresh ? float(looksIn_) : moveTowards(behind_, looksIn_, frameTime / lasts);
}

std::array<vec4, 8> CameraRoom::cutPieces(vec3 feet, bool rests) const {
    constexpr float wide = 9, high = 0.8f, thin = 0.02f, knee = 0.5f, tallest = 2.2f, broadest = 2.6f;
    constexpr float rim = 0.05f;  // with signs and handles
    std::array<vec4, 8> found = Camera::noPieces;
    size_t count = 1;  // after what bears the player
    for (const vec4& cut : cuts_) {
        const vec3 out(cut.x, 0, cut.z);
        if (out == vec3(0)) continue;
        const vec3 middle = feet - out * (glm::dot(out, feet) + cut.w) + up * knee;
        for (const Ref<Collider>& shape :
             touchingBox(middle, {wide, high, thin}, lookYaw(out, quat(1, 0, 0, 0)), seesStandard | seesItems)) {
            const Object& piece = shape->object();
            const Ref<Renderer> seen = piece.get<Renderer>();
            if (!seen || !seen->mesh()) continue;
            const vec3 low = seen->mesh()->low, high = seen->mesh()->high;
            vec3 least(1e9f), most(-1e9f);
            for (int corner = 0; corner < 8; corner++) {
                const vec3 at = piece.toWorld(
                    {corner & 1 ? low.x : high.x, corner & 2 ? low.y : high.y, corner & 4 ? low.z : high.z});
                least = glm::min(least, at), most = glm::max(most, at);
            }
            const vec3 size = most - least;
            if (size.y > tallest || std::max(size.x, size.z) > broadest) continue;  // a wall
            const bool bears = rests && feet.x > least.x && feet.x < most.x && feet.z > least.z && feet.z < most.z;
            if (bears || count < found.size())
                found[bears ? 0 : count++] = {least.x - rim, least.z - rim, most.x + rim, most.z + rim};
        }
    }
    return found;
}

void CameraRoom::fade(const Wish& wish, bool fresh) {
    constexpr float crown = 0.3f;
    const vec3 body(wish.feet.x, std::min(eye_.y, wish.look.y + crown * wish.size), wish.feet.z);
    const float far = glm::distance(eye_, body) / wish.size;
    const float solid = glm::smoothstep(0.2f, 0.75f, far);
    solid_ = fresh ? solid : moveTowards(solid_, solid, 12 * frameTime);
}

vec3 CameraRoom::eyeFor(const Wish& wish) {
    const bool fresh = used_ + 1 != frameNumber();  // there was another view, or the player was taken elsewhere
    if (fresh) *this = {};
    used_ = frameNumber();
    // The head may lean over to a wall; the middle of the body never does.
    const vec3 middle(wish.feet.x, wish.look.y, wish.feet.z), face = glideEye(middle, wish.look - middle, wish.own);
    // Whoever drives passes fences and hedges too fast to make way for them: the eye goes back above them.
    constexpr float fence = 2.15f;
    const float wantedLift = wish.own ? std::max(0.f, wish.feet.y + fence - face.y) : 0;
    const vec3 head = glideEye(face, up * wantedLift, wish.own);
    const float lift = head.y - face.y;
    vec3 back = wish.orbit - head;
    const float length = glm::length(back);
    if (length < 0.01f) return head;
    const float reach = std::min(nearest * wish.size, length);
    goRound(head, back / length, reach, wish);
    back = yaw(turn_) * back;
    const bool isNews = lookAgain(head, back, fresh);
    feel(head, back, wish.own, fresh);
    swing(yawOf(back), length, wish, fresh);
    const vec3 beside = yaw(swung_) * back;
    const float free = std::min(freeWay(yawOf(beside)), length);
    if (fresh) away_ = free;
    // From over the head, where one doesn't see the player, it hurries. Posts come as fast as one drives.
    const float rate = returnRate * (1 + 4 * nearness(away_ / wish.size)),
                step = fresh ? 0 : glm::distance(wish.feet, feet_);
    away_ = free > away_ ? blend(away_, free, rate * frameTime) : moveTowards(away_, free, nearRate * frameTime + step);

    // Rather than into the hair it looks from behind the wall. Who aims needs the view as it is, and who drives passes
    // walls too fast for that.
    cuts_ = Camera::uncut;
    const bool hasRoom = wish.staysInside() || away_ >= reach;
    vec3 outside = hasRoom ? head : standBehind(head, back / length, reach, wish);
    const float behind = std::max(glm::distance(outside, head), away_);
    // On the way through doors and round corners one wall follows the other: there it rather stays with the player.
    constexpr float still = 0.01f, enough = 1.1f, stillFar = 0.75f;
    const bool stays = step < still || isWallLasting(head, back / length, wish), isFar = away_ > stillFar * reach;
    const bool wants = behind > away_ && (stays || away_ < enough * wish.size);
    if (!wants || isNews || !wanted_) sees_ = wants && findSide(head, outside, yawOf(-back), wish);
    wanted_ = wants;
    lookIn(sees_, stays, fresh || hasRoom || (isFar && stays && !looksIn_));
    if (behind_ == 0) cuts_ = Camera::uncut;
    constexpr float sideways = 2.5f;  // metres a second
    stepped_ = fresh || behind_ == 0 ? aside_ : moveTowards(stepped_, aside_, sideways * frameTime);
    outside += yaw(yawOf(-back)) * vec3(stepped_ * wish.size, 0, 0);
    const float share = glm::smoothstep(0.f, 1.f, behind_);

    // From close by it looks over the player's head, or past it into the sky.
    const float near = glm::mix(away_, behind, share) / wish.size;
    constexpr float slow = 1.2f, quick = 5;  // a second: round a corner it is back before it has risen
    const float close = 1 - glm::smoothstep(0.3f, 2.4f, near), high = wish.aims ? 0 : nearness(near);
    close_ = fresh ? close : moveTowards(close_, close, (close > close_ ? slow : quick) * frameTime);
    risen_ = fresh ? high : moveTowards(risen_, high, (high > risen_ ? slow : quick) * frameTime);
    above_ = risen_;
    const float rise = glm::mix(0.35f, 0.9f, glm::clamp((wish.tilt + 20) / 25, 0.f, 1.f));
    const float wantedRise = std::max(0.f, rise * above_ * wish.size - lift);
    const vec3 over = glideEye(head, up * wantedRise, wish.own),
               inside = glideEye(over, beside * (away_ / length), wish.own);
    if (wantedRise > 0) above_ *= (over.y - head.y) / wantedRise;
    away_ = std::min(away_, glm::distance(over, inside) + 0.02f);
    const vec3 goal = glm::mix(inside, outside + over - head, share);
    eye_ = fresh ? goal : hurry(goal, step, wish.own);
    feet_ = wish.feet;
    fade(wish, fresh);
    return eye_;
}
