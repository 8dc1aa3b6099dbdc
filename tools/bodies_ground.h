#pragma once
#include "engine/base/maths.h"

/// Plans thousands of random paths from places that can be reached from `start`, and reports where they lead through
/// the air.
void findAirWalks(vec3 start);
