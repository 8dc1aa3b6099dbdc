#pragma once
#include "engine/base/maths.h"

/// Thousands of ways between any two places that can be reached from there, and where they lead through the air.
void findAirWalks(vec3 start);
