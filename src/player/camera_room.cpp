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
constexpr float turnRate = 300;     ///< how fast it goes round the player to see no street, degrees a second
constexpr float fromWithin = 2;     ///< instead of a share of the picture: all of it, and no wall left out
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
bool cutAlong(const Hit& wall, vec3 head, float floor, float tub, vec3& eye, vec4& cut) {
    constexpr float chest = 0.1f, touches = 0.12f;
    const vec3 out = normalized({wall.normal.x, 0, wall.normal.z}), way = head - eye;
    const float inside = glm::dot(out, eye - wall.point) - touches;
    if (inside >= 0) return false;
    const float across = glm::dot(out, way) / std::max(std::hypot(way.x, way.z), 0.01f);
    const float share = glm::smoothstep(0.1f, 0.3f, across);
    eye -= out * (inside * (1 - share));
    if (share == 0) return false;
    const float before = std::max(glm::dot(out, head - wall.point) + chest - tub, 0.02f);
    cut = vec4(out.x, floor, out.z, -glm::dot(out, wall.point) - before);
    return true;
}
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

/// Where it is if walls are no hindrance, but floors and ceilings are. In a corner it is behind two of them.
vec3 CameraRoom::standBehind(vec3 head, vec3 way, float reach, const Wish& wish) {
    constexpr float thin = 0.03f, step = 0.1f;  // up to that height the ground stays in the picture
    const float steep = std::abs(way.y), floor = (isSunk(wish.feet) ? 0 : wish.feet.y) + step;
    if (steep > 0) reach = std::min(reach, freeTo(head, {0, way.y / steep, 0}, steep * reach, wish.own) / steep);
    vec3 eye = head + way * reach;
    const Hit wall = wallBehind(head, way, reach + eyeSize, wish.own);
    if (!wall) return eye;
    if (!isUpright(wall)) return head + way * std::min(reach, std::max(wall.distance - eyeSize, 0.f));
    const bool cuts = cutAlong(wall, head, floor, wish.tub, eye, cuts_[0]);
    // The other wall of a corner, or what juts out of the wall that it went along.
    const vec3 out = normalized({wall.normal.x, 0, wall.normal.z}), by(eye.x - head.x, 0, eye.z - head.z),
               aside = cuts ? by - out * glm::dot(out, by) : eye - head;
    const float length = glm::length(aside);
    if (length < thin) return eye;
    if (Hit other = wallBehind(head, aside / length, length + eyeSize, wish.own); other && isUpright(other))
        cutAlong(other, head, floor, wish.tub, eye, cuts_[1]);
    return eye;
}

/// Does the picture end in the room, on both sides, where the eye stands behind a wall? Past the end of a wall that is
/// left out one would see the street. Only that share of the picture is asked about.
bool CameraRoom::endsInRoom(vec3 head, vec3 eye, float heading, float share, const Wish& wish) const {
    constexpr float inwards = 0.05f, along = 0.05f, tilted = 1;  // who looks down a little sees a degree more
    // Under the ceiling: over shelves and counters, which are in the room themselves, and over open doors.
    constexpr float over = 1.1f, air = 0.1f;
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
        const vec3 entry(eye.x + edge.x * enters, under.y, eye.z + edge.z * enters);
        if (lineBlocked(under, entry, seesStandard)) return false;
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

/// Does that share of the picture show nothing but the room, with the eye so many degrees round the player?
bool CameraRoom::seesRoom(float turn, float share, const Wish& wish) {
    for (const Look& look : question_.known)
        if (look.turn == turn && look.share == share) return look.isGood;
    if (question_.looks-- <= 0) return false;  // the next frame goes on
    const vec3 head = question_.head, back = yaw(turn) * question_.back;
    cuts_ = Camera::uncut;
    const vec3 eye = standBehind(head, back, question_.reach, wish);
    bool isGood = false;
    if (cuts_ == Camera::uncut) {  // beside a wall it needs some air, or half of the picture is that wall
        const float air = wish.rests() ? 0.8f : 0.4f;
        isGood = glm::distance(eye, head) > 0.8f * question_.reach &&
                 touchingSphere(eye, air, seesStandard | seesEffects, false).empty() &&
                 (turn == 0 || !facesBack(head, eye, yawOf(-back), std::min(share, 1.f) * wish.halfWidth));
    } else {
        isGood = share != fromWithin && endsInRoom(head, eye, yawOf(-back), share, wish);
    }
    question_.known.push_back({turn, share, isGood});
    return isGood;
}

/// Degrees by which the eye goes round the player, with the view: as few as it takes to see nothing but the room, or in
/// a narrow corner as much of it as there can be.
float CameraRoom::bestTurn(const Wish& wish) {
    constexpr float step = 8, loyalty = 8;
    const Hit behind = wallBehind(question_.head, question_.back, question_.reach + eyeSize, nullptr);
    if (!wish.rests() && (!behind || !isUpright(behind))) return 0;
    for (float share : {fromWithin, 1.f, 0.9f, 0.75f, 0.5f}) {
        if (share == fromWithin && !wish.rests()) continue;
        const float most = share == fromWithin ? 176 : 72;
        auto isGood = [&](float turn) { return seesRoom(turn, share, wish); };
        if (isGood(0)) return 0;
        float best = 0, least = 999;
        for (float side : {-1.f, 1.f}) {
            const float handicap = turn_ * side < 0 ? loyalty : 0;  // it doesn't waver between two sides
            for (float turn = step; turn <= most && turn + handicap < least; turn += step) {
                if (!isGood(side * turn)) continue;
                float bad = turn - step, good = turn;
                for (int i = 0; i < 3; i++) (isGood(side * (bad + good) / 2) ? good : bad) = (bad + good) / 2;
                best = side * good, least = good + handicap;
            }
        }
        if (best != 0) return best;
    }
    return 0;
}

/// The best turn is a long question: a frame looks at a few of them only, and some frames later there is an answer.
void CameraRoom::askForTurn(const Wish& wish, bool atOnce) {
    constexpr int aFrame = 12, atFirst = 40;
    question_.looks = atOnce ? atFirst : aFrame;
    const float turn = bestTurn(wish);
    if (question_.looks < 0) return;
    wanted_ = turn;
    question_.open = false;
}

/// A corner that comes between eye and player would make the eye leap: where it can, it flies.
vec3 CameraRoom::hurry(vec3 goal, float step, const ObjectRef& own) const {
    constexpr float speed = 16;
    const float most = speed * frameTime + step;
    const vec3 by = goal - eye_;
    if (glm::length(by) <= most || (cuts_ == Camera::uncut && !isFree(eye_, goal, own))) return goal;
    return eye_ + by * (most / glm::length(by));
}

void CameraRoom::wonder(const Wish& wish, vec3 head, vec3 back, float reach, bool fresh) {
    // While neither the player nor the view nor anything near them moves, all answers stay as they are.
    constexpr float around = 1;
    const float length = glm::length(back);
    const bool moves = glm::distance(head, seenFrom_) + glm::distance(back, seenTo_) > 0.005f;
    if (fresh || moves || hasStirred(head, length + around, seesStandard | seesEffects, stirred_)) {
        seenFrom_ = head, seenTo_ = back;
        unfelt_ = 2 * aside + 1;
        isNews_ = true;
    }
    if (wish.staysInside()) wanted_ = 0, question_.open = false;
    constexpr long often = 3;  // frames
    if (isNews_ && !wish.staysInside() && !question_.open && (fresh || frameNumber() >= askedOn_ + often)) {
        isNews_ = false;
        askedOn_ = frameNumber();
        question_ = {.head = head, .back = back / length, .reach = reach, .open = true};
    }
    if (question_.open) askForTurn(wish, fresh);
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
    fills_ = far < (fills_ ? 0.6f : 0.5f);
    constexpr float least = 0.35f;
    const float solid = fills_ ? least : 1;
    solid_ = fresh ? solid : moveTowards(solid_, solid, 7 * frameTime);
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
    wonder(wish, head, back, reach, fresh);
    turn_ = fresh ? wanted_ : moveTowards(turn_, wanted_, turnRate * frameTime);
    back = yaw(turn_) * back;
    feel(head, back, wish.own, fresh);
    const float free = std::min(freeWay(yawOf(back)), length);
    if (fresh) away_ = free;
    // From over the head, where one doesn't see the player, it hurries. Posts come as fast as one drives.
    const float rate = returnRate * (1 + 4 * above_), step = fresh ? 0 : glm::distance(wish.feet, feet_);
    away_ = free > away_ ? blend(away_, free, rate * frameTime) : moveTowards(away_, free, nearRate * frameTime + step);

    // Rather than into the hair it looks from behind the wall. Who aims needs the view as it is, and who drives passes
    // walls too fast for that.
    cuts_ = Camera::uncut;
    const vec3 outside = wish.staysInside() || away_ >= reach ? head : standBehind(head, back / length, reach, wish);
    const float behind = glm::distance(outside, head);
    const bool passes = behind > away_;
    if (!passes) cuts_ = Camera::uncut;

    // From close by it looks over the player's head.
    const float near = std::max(away_, behind) / wish.size;
    close_ = 1 - glm::smoothstep(0.3f, 2.4f, near);
    above_ = wish.aims ? 0 : 1 - glm::smoothstep(0.1f, 1.7f, near);
    constexpr float rise = 1.0f;
    const float wantedRise = std::max(0.f, rise * above_ * wish.size - lift);
    const vec3 over = glideEye(head, up * wantedRise, wish.own),
               goal = passes ? outside + over - head : glideEye(over, back * (away_ / length), wish.own);
    if (wantedRise > 0) above_ *= (over.y - head.y) / wantedRise;
    if (!passes) away_ = std::min(away_, glm::distance(over, goal) + 0.02f);
    eye_ = fresh ? goal : hurry(goal, step, wish.own);
    feet_ = wish.feet;
    fade(wish, fresh);
    return eye_;
}
