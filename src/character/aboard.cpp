// Places on a moving floor: in a bus or a tram one strolls between the benches, and nobody stands in others.
#include "character/everybody.h"
#include "character/steps.h"
#include "combat/beside.h"

namespace {
constexpr float elbows = 0.42f;

/// Friends stand one behind the other between the benches, before and behind the one they ride with where there is
/// room, the closer the more they are, and a little aside: the eye that looks along the car would see their backs for
/// the whole ride.
vec3 placeInRow(const Character& who, vec3 leader) {
    int before = 0, all = 0;
    for (const Character& one : everybody()) {
        if (one.ridesWith != who.ridesWith) continue;
        all++;
        before += one.no < who.no;
    }
    const float apart = std::min(0.75f, 2 * who.rideRangeZ / float(all + 2));
    const float aside = leader.x > 0.2f ? -0.55f : 0.55f, middle = leader.z < 0 ? 1 : -1;
    for (float step = apart; step <= 2 * who.rideRangeZ; step += apart)
        for (float side : {middle, -middle})
            if (std::abs(leader.z + side * step) <= who.rideRangeZ && before-- == 0) return {aside, 0, side * step};
    return {aside, 0, middle * apart};
}
}  // namespace

vec3 placeAboard(const Character& who, const Character& other) {
    const ObjectRef floor = who.object().parent();
    const vec3 there = floor ? floor->toLocal(other.object().position()) : other.object().position();
    return insideRide(who, who.ridesWith >= 0 ? there + placeInRow(who, there) : there);
}

vec3 insideRide(const Character& who, vec3 at) {
    if (std::abs(at.x) <= who.rideRangeX && std::abs(at.z) <= who.rideRangeZ) return at;
    return {std::clamp(at.x, -who.rideRangeX, who.rideRangeX), who.rideFloorY,
            std::clamp(at.z, -who.rideRangeZ, who.rideRangeZ)};
}

namespace {
/// From this place on a moving floor to the nearest of all others, `elbows` at most.
float roomAboard(const Character& who, vec3 place) {
    constexpr float farther = 0.23f;  // from a head on the floor
    const vec3 there = who.object().parent()->toWorld(place);
    float room = std::min(elbows, awayFromLying(who, there) - farther);
    for (const Ref<Character>& other : Main::chcc)
        if (other && other != &who && isAlive(*other) && std::abs(other->object().position().y - there.y) <= 1)
            room = std::min(room, flatDistance(other->object().position(), there));
    return room;
}
}  // namespace

void standApartAboard(Character& who) {
    const vec3 here = who.object().localPosition();
    float most = roomAboard(who, here);
    if (most > elbows - 0.05f) return;
    for (vec3 step : {vec3(0, 0, 1), vec3(0, 0, -1), vec3(1, 0, 0), vec3(-1, 0, 0)}) {
        const vec3 place = insideRide(who, here + step * elbows);
        const float room = roomAboard(who, place);
        if (room <= most + 0.05f) continue;
        most = room;
        who.goalPos = place;
        who.isGoal = false;
    }
}

bool isAisleBlocked(const Character& who, vec3 next) {
    if (!who.object().parent()) return false;
    const float room = roomAboard(who, next);
    return room < elbows && room < roomAboard(who, who.object().localPosition());
}
