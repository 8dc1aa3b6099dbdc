// Makes people leave room for each other: they stay behind or overtake, step aside, keep to their side of the way, and
// step back if they stand too close.
#pragma once
#include "engine/nav/navigation.h"

class Character;

// While walking
void mindOthers(Character& who);
void keepLane(Character& who, vec3 here);
void cutCorner(Character& who);

// While standing
void standApart(Character& who);
void stepPastOthers(Character& who);  ///< keeps a person clear of others on a step aside

// Finding a free place. Used by everybody who steps aside, is set down, gets off or joins somebody. For places on a bus
// or tram see aboard.h, and for kneeling beside a person on the ground combat/beside.h.

/// How much closer this place is to other people than they usually stand, in metres. 0 means there is room.
float lacksRoomAt(const Character& who, vec3 place);
/// True if the place is on a sofa, in a basin or on a stage. The mesh leads there, but nobody goes there just to stand.
bool isOtherGround(vec3 here, vec3 place);
/// A place to stand beside `from`, in the direction of `way`. If there is no room, turns to either side by up to
/// `widest` degrees; if there is none at all, takes the place with the most room.
vec3 placeToStand(const Character& who, vec3 from, vec3 way, float widest = 180);

/// Directions to try, in degrees: straight on, then more and more to either side, and back at last.
constexpr float waysRound[] = {0, 45, -45, 90, -90, 135, -135, 180};

struct Rings {
    float first, last, apart;  ///< radius of the first and last ring, and distance between rings, in metres
};
/// Calls `suits` for places round `middle` until one suits: the nearest ring first, and in each ring the direction of
/// `way` first.
template <class Suits>
bool tryAround(vec3 middle, vec3 way, Rings rings, const Suits& suits) {
    for (float away = rings.first; away <= rings.last; away += rings.apart)
        for (float turn : waysRound)
            if (suits(middle + yaw(turn) * way * away)) return true;
    return false;
}

/// The next step towards a place, round everything that isn't free. Returns `here` if there is no way past.
template <class IsFree>
vec3 nextStep(vec3 here, vec3 to, float step, const IsFree& isFree) {
    const vec3 way = moveTowards(here, to, step) - here;
    for (float turn : waysRound) {
        if (std::abs(turn) > 90) break;
        if (const vec3 next = nav::walkStraight(here, here + yaw(turn) * way); isFree(next)) return next;
    }
    return here;
}
