// How far vehicles can drive towards a place, and where they can stand out of the way.
#pragma once
#include <optional>

#include "engine/base/maths.h"

class Object;
struct RoadUser;

/// True if nothing is above this place.
bool isBelowSky(vec3 at);
/// True between the kerbs, including roads that only the bus uses.
bool isOnRoad(vec3 at);
/// The point where a vehicle on its way from the street to a place has to stop, because it wouldn't get through or
/// back. The place itself if nothing is in its way; for a helicopter, wherever the sky is open.
vec3 endOfDrive(const Object& vehicle, vec3 to);
/// Free ground off the road nearby, with room for the vehicle as it is turned.
std::optional<vec3> placeBesideStreet(const RoadUser& vehicle);
