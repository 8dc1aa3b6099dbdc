// Whatever carries somebody: vehicles, bus, tram, ropeway, Ferris wheel, turning floors, animals of the sea. The player
// and everybody else get on and off in the same way, and a ride ends cleanly, whatever ends it.
//     boardSeat(who, gondola, {0.46f, -2.1f, 0}, yaw(90));
//     ...
//     getOff(who);
#pragma once
#include "engine/scene/object.h"

class Character;

/// The carrier takes somebody along from now on. Place and facing are the carrier's own; without them it stays where it
/// stands. Whatever carried it before lets go first.
void board(Character& who, const ObjectRef& carrier);
void board(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing = {1, 0, 0, 0});
/// Takes a place aboard, and stays there: what somebody is asked meanwhile, it does after it got off.
void boardSeat(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing = {1, 0, 0, 0},
               bool sits = true);
/// Takes a place aboard as part of what somebody does, which goes on afterwards.
void strapIn(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing, bool sits);
/// On a bench of a car that hangs, of the ropeway or the Ferris wheel; false when of its six places no more than
/// `others` are free, who are still to come.
bool sitInCar(Character& who, const ObjectRef& car, int others = 0);
/// From now on somebody gets off when its leader does.
void rideWith(Character& who, const Character& leader);

/// Bus, tram, ropeway or Ferris wheel: whoever steps onto its floor comes along, below a roof.
bool isPublicCar(std::string_view name);
/// None for whoever is on its own feet.
ObjectRef carrierOf(const Character& who);
/// Off whatever carries it, onto free ground beside, and everybody who rides with it. Does nothing on foot.
void getOff(Character& who);
/// Off whatever carries it, but it stays where it is: for whoever walks off, falls, or is taken elsewhere.
void stepOff(Character& who);

/// Does anything but the carrier itself stand between two places at it? Whoever gets off beside a house doesn't get off
/// in it.
bool isBehindWall(const Object& carrier, vec3 from, vec3 place);

/// Is somebody in a bus, a tram, the ropeway or the Ferris wheel?
bool isInCar(const Character& who);
/// Whoever falls there lies on the floor and rides along; off everything else.
void fallAboard(Character& who);
/// Each frame of whoever is limp: also those who are thrown or dragged in, and out again.
void lieAboard(Character& who);
/// Back on its feet, it goes on with the ride.
void standUpAboard(Character& who);

/// Sits in a car that hangs in the air, between the knees of others: whoever stood up there had their faces before the
/// hips. Beside a platform one gets up and walks off.
bool isHemmedIn(const Character& who);
/// A small step along the aisle, for whoever stands there, out of such a circle.
void stepAwayAboard(Character& who, vec3 from, float room);
/// Whoever walks about in a car that hangs in the air stays on its floor.
void stayAboard(Character& who);
