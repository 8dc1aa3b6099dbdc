// Places on the moving floor of a bus or a tram, and steps from one to the other. All are the car's own.
#pragma once
#include <optional>

#include "engine/scene/object.h"

class Character;

/// One frame of a walk on the floor of a bus or a tram.
void walkAboard(Character& who, float step);
/// The nearest place on the floor.
vec3 insideRide(const Character& who, vec3 at);
/// Where somebody can stand in this car, as near as possible to a place in it. None when it is full.
std::optional<vec3> standingRoom(const Character& who, const Object& car, vec3 wish);
/// Where somebody stands who is there with the other one.
vec3 placeAboard(Character& who, const Character& other);
/// Do others stand in the way of whoever goes on to there?
bool isAisleBlocked(const Character& who, vec3 next);
/// Who stands too close to somebody finds another place.
void standApartAboard(Character& who);
