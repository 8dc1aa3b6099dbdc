// Getting on and off everything that carries people: vehicles, bus, tram, ropeway, Ferris wheel, turning floors, sea
// animals. It is the same for the player and others, and a ride ends cleanly whatever ends it.
//     boardSeat(who, gondola, {0.46f, -2.1f, 0}, yaw(90));
//     ...
//     getOff(who);
#pragma once
#include "engine/scene/object.h"

class Character;

/// Attaches a person to a carrier, after taking them off any other. `place` and `facing` are local to the carrier;
/// without them the person stays where they stand.
void board(Character& who, const ObjectRef& carrier);
void board(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing = {1, 0, 0, 0});
/// Takes a fixed place aboard. New activities wait until the person has got off.
void boardSeat(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing = {1, 0, 0, 0},
               bool sits = true);
/// Takes a fixed place aboard as a part of the current activity, which goes on afterwards.
void strapIn(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing, bool sits);
/// Sits down on a bench of a ropeway or Ferris wheel cabin. False if no more than `others` of its six places are free:
/// those are kept for people still to come.
bool sitInCar(Character& who, const ObjectRef& car, int others = 0);
/// Makes a person get off when their leader does.
void rideWith(Character& who, const Character& leader);

/// True for bus, tram, ropeway and Ferris wheel. People who step onto their floor ride along.
bool isPublicCar(std::string_view name);
/// What carries this person; none for somebody on foot.
ObjectRef carrierOf(const Character& who);
/// Gets off onto free ground beside the carrier, together with everybody who rides along. Does nothing on foot.
void getOff(Character& who);
/// Detaches a person from the carrier without moving them: they walk off, fall, or are taken elsewhere.
void stepOff(Character& who);

/// True if anything but the carrier is between two places beside it, so that nobody gets off inside a house.
bool isBehindWall(const Object& carrier, vec3 from, vec3 place);

/// True in a bus, a tram, the ropeway or the Ferris wheel.
bool isInCar(const Character& who);
/// For a person who falls: in a bus, a tram or a cabin they lie on the floor and ride along; off everything else they
/// fall.
void fallAboard(Character& who);
/// Updates a limp person each frame, so that those who are thrown or dragged into a cabin ride along, and those dragged
/// out don't.
void lieAboard(Character& who);
/// Lets a person who got up inside a cabin go on with the ride.
void standUpAboard(Character& who);

/// True if the player sits among others in a hanging cabin with no platform beside it. They have to stay seated there,
/// since standing up would put the others' faces at hip height.
bool isHemmedIn(const Character& who);
/// Moves a standing person a small step along the aisle, out of this circle.
void stepAwayAboard(Character& who, vec3 from, float room);
/// Keeps a person who walks about in a hanging cabin on its floor.
void stayAboard(Character& who);
