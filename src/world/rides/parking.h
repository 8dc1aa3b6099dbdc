// How far one gets by car: not into houses, nor through a door. And where it is in nobody's way.
#pragma once
#include <optional>

#include "engine/base/maths.h"

class Object;
struct RoadUser;

/// Nothing but the sky is above that place.
bool isBelowSky(vec3 at);
/// Between the kerbs: also where no cars drive, but the bus does.
bool isOnRoad(vec3 at);
/// On the way from the streets to a place: where a vehicle has to stop because it wouldn't get through, or back. That
/// is the place itself where nothing is in its way; for what flies, wherever the sky is open.
vec3 endOfDrive(const Object& vehicle, vec3 to);
/// Free ground near by, off the road, where nobody is and all of it has room as it is turned.
std::optional<vec3> placeBesideStreet(const RoadUser& vehicle);
