// Standing room on a bus or tram: people stand at the sides between the benches, an arm's length apart, and move along
// the middle.
#include "character/aboard.h"

#include "character/everybody.h"
#include "character/walking.h"
#include "combat/beside.h"
#include "core/main_manager.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "world/rides/public_cars.h"
#include "world/rides/rides.h"

namespace {
constexpr float elbows = 0.6f;  ///< metres between two people who stand there
constexpr float past = 0.48f;   ///< metres to a person who walks past

/// Distance from a place in the world to the nearest other person standing aboard, `elbows` at most. People who wait
/// outside don't count: they may stand right at the wall.
float roomAmong(const Character& who, vec3 there) {
    float room = elbows;
    for (const Ref<Character>& other : Main::chcc)
        if (other && other != &who && isAlive(*other) && carrierOf(*other) &&
            std::abs(other->object().position().y - there.y) <= 1)
            room = std::min(room, flatDistance(other->object().position(), there));
    return room;
}

/// The same, also counting people who lie there and have the floor to themselves.
float roomAt(const Character& who, vec3 there) {
    constexpr float farther = 0.5f;
    return std::min(awayFromLying(who, there) - farther, roomAmong(who, there));
}

/// Friends stand in a row between the benches, before and behind the person they ride with. The more friends, the
/// closer they stand. They also stand a little aside, or the camera, which looks along the car, would see their backs
/// for the whole ride.
vec3 placeInRow(const Character& who, vec3 leader) {
    int before = 0, all = 0;
    for (const Character& one : everybody()) {
        if (one.ridesWith != who.ridesWith) continue;
        all++;
        before += one.no < who.no;
    }
    const float apart = std::min(0.75f, 2 * who.rideRangeZ / float(all + 2));
    const float aside = leader.x > 0.2f ? -who.rideRangeX : who.rideRangeX, middle = leader.z < 0 ? 1 : -1;
    for (float step = apart; step <= 2 * who.rideRangeZ; step += apart)
        for (float side : {middle, -middle})
            if (std::abs(leader.z + side * step) <= who.rideRangeZ && before-- == 0)
                return {aside, 0, leader.z + side * step};
    return {aside, 0, leader.z + middle * apart};
}

/// The free place nearest to `wish`, or `wish` itself if the car is full.
vec3 freePlace(const Character& who, vec3 wish) {
    const ObjectRef floor = who.object().parent();
    return insideRide(who, floor ? standingRoom(who, *floor, wish).value_or(wish) : wish);
}
}  // namespace

std::optional<vec3> standingRoom(const Character& who, const Object& car, vec3 wish) {
    const PublicCar* row = publicCar(car.name().text());
    if (!row || row->aisle.z <= 0) return wish;
    const vec3 aisle = row->aisle;
    constexpr float beside = 0.5f;
    const ObjectRef seat = car.findNamed("seat");  // where the player gets on
    const float near = wish.x < 0 ? -aisle.x : aisle.x, from = std::clamp(wish.z, -aisle.z, aisle.z);
    const auto isFree = [&](vec3 place) {
        const vec3 there = car.toWorld(place);
        return std::abs(place.z) <= aisle.z && (!seat || flatDistance(seat->position(), there) >= beside) &&
               roomAt(who, there) >= elbows;
    };
    // Sideways counts more: people rather go along the car than through others.
    constexpr float step = 0.3f, across = 1.2f;
    for (float along = 0; along <= 2 * aisle.z + across; along += step)
        for (float side : {near, -near})
            for (float way : {1.f, -1.f}) {
                const float far = side == near ? along : along - across;
                const vec3 place(side, aisle.y, from + way * far);
                if (far >= 0 && isFree(place)) return place;
            }
    return {};
}

vec3 placeAboard(Character& who, const Character& other) {
    const ObjectRef floor = who.object().parent();
    const vec3 there = floor ? floor->toLocal(other.object().position()) : other.object().position();
    constexpr float same = 0.5f;
    if (flatDistance(there, who.goalSeen) < same && insideRide(who, who.goalPos) == who.goalPos)
        return who.goalPos;  // has already found a place
    who.goalSeen = there;
    return freePlace(who, who.ridesWith >= 0 ? placeInRow(who, there) : there);
}

vec3 insideRide(const Character& who, vec3 at) {
    if (std::abs(at.x) <= who.rideRangeX && std::abs(at.z) <= who.rideRangeZ) return at;
    return {std::clamp(at.x, -who.rideRangeX, who.rideRangeX), who.rideFloorY,
            std::clamp(at.z, -who.rideRangeZ, who.rideRangeZ)};
}

void standApartAboard(Character& who) {
    constexpr float enough = 0.05f;
    const vec3 here = who.object().localPosition();
    if (roomAt(who, who.object().position()) > elbows - enough) return;
    const vec3 place = freePlace(who, here);
    if (flatDistance(place, here) < enough) return;
    who.goalPos = place;
    who.isGoal = false;
    who.speed = std::max(who.speed, 0.5f);
}

bool isAisleBlocked(const Character& who, vec3 place) {
    const ObjectRef floor = who.object().parent();
    if (!floor) return false;
    // The player is kept away from people on the floor, and others have made room by then.
    constexpr float enough = 0.53f;
    const bool isLed = isSteered(who);
    const auto room = isLed ? roomAmong : roomAt;
    const float next = room(who, floor->toWorld(place));
    return next < (isLed ? enough : past) && next < room(who, who.object().position());
}

namespace {
vec3 stepAlongAisle(vec3 at, vec3 goal, float step) {
    constexpr float turnsIn = 0.25f;
    const float way = goal.z - at.z;
    if (std::abs(way) > turnsIn) goal = {0, at.y, at.z + std::copysign(turnsIn, way)};
    return moveTowards(at, {goal.x, at.y, goal.z}, step);
}
}  // namespace

void walkAboard(Character& who, float step) {
    if (Ref<Character> other = followed(who)) who.goalPos = placeAboard(who, *other);
    vec3 at = who.object().localPosition(), way = who.goalPos - at;
    way.y = 0;
    quat turn = who.object().localRotation();
    constexpr float there = 0.1f;  // on such a narrow floor nobody stands closer to a place
    who.isGoal = glm::length(way) < there;
    if (!who.isGoal) {
        turn = blend(turn, lookYaw(way, turn), stepTime() * 10 * Main::speed4);
        vec3 next = insideRide(who, stepAlongAisle(at, who.goalPos, step));
        if (isAisleBlocked(who, next))
            next = insideRide(who, moveTowards(at, {who.goalPos.x, at.y, who.goalPos.z}, step));
        who.isGoal = isAisleBlocked(who, next);  // nobody walks through others
        if (!who.isGoal) at = next;
    }
    setPace(who, who.isGoal ? 0 : who.speed * Main::speed2 * Main::speed4);
    at.y = who.rideFloorY;
    who.object().setLocalPose(at, turn);
}
