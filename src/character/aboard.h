// Standing and walking on the moving floor of a bus or tram. All places are relative to the car.
#pragma once
#include <optional>

#include "engine/scene/object.h"

class Character;

/// One frame of a walk on the floor of a bus or tram.
void walkAboard(Character& who, float step);
/// The place on the floor nearest to this one.
vec3 insideRide(const Character& who, vec3 at);
/// Where this person can stand in the car, as near as possible to `wish`. Nothing if the car is full.
std::optional<vec3> standingRoom(const Character& who, const Object& car, vec3 wish);
/// Where this person stands when riding with the other one.
vec3 placeAboard(Character& who, const Character& other);
/// True if other people stand in the way of this step.
bool isAisleBlocked(const Character& who, vec3 next);
/// Finds another place for a person who stands too close to somebody.
void standApartAboard(Character& who);
