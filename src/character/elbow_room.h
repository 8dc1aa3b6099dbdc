// Who makes room for whom. Whoever is behind keeps behind or overtakes, who meets somebody steps aside, everybody has a
// side of the way, and who stand too close step back.
#pragma once
#include "engine/nav/navigation.h"

class Character;

// On the way
void mindOthers(Character& who);
void keepLane(Character& who, vec3 here);
void cutCorner(Character& who);

// Where one stays
void standApart(Character& who);
void stepPastOthers(Character& who);  ///< on its way to another place to stand
void stepOutOfSeat(Character& who);   ///< for whoever has got up, and stays there for a moment

// Where there is room. Whoever steps aside, is set down, gets off or comes to somebody's side asks here. On a moving
// floor, where no paths lead, see aboard.h; for whoever kneels down to somebody who lies there, combat/beside.h.

/// How many metres are missing there: nearer to others, or to whoever lies there, than people stand.
float lacksRoomAt(const Character& who, vec3 place);
/// Onto a sofa, to which the mesh leads as to a stair, into a basin or onto a stage: nobody goes there only to stand.
bool isOtherGround(vec3 here, vec3 place);
/// Where somebody comes to stand beside `from`: that way from there, or as little aside of it as there is room, up to
/// so many degrees. Where there is none it is the place that lacks least.
vec3 placeToStand(const Character& who, vec3 from, vec3 way, float widest = 180);

/// Straight on, then to either side, and back at last: in degrees, and in the order in which one tries.
constexpr float waysRound[] = {0, 45, -45, 90, -90, 135, -135, 180};

struct Rings {
    float first, last, apart;  ///< in metres
};
/// Tries places round `middle`, the nearest ring first, and in each ring that way first, until one suits.
template <class Suits>
bool tryAround(vec3 middle, vec3 way, Rings rings, const Suits& suits) {
    for (float away = rings.first; away <= rings.last; away += rings.apart)
        for (float turn : waysRound)
            if (suits(middle + yaw(turn) * way * away)) return true;
    return false;
}

/// The next step to a place, aside of whatever isn't free. Who can't get past waits.
template <class IsFree>
vec3 nextStep(vec3 here, vec3 to, float step, const IsFree& isFree) {
    const vec3 way = moveTowards(here, to, step) - here;
    for (float turn : waysRound) {
        if (std::abs(turn) > 90) break;
        if (const vec3 next = nav::walkStraight(here, here + yaw(turn) * way); isFree(next)) return next;
    }
    return here;
}
