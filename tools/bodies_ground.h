#pragma once
#include "engine/base/maths.h"

/// Where people who set out from there would walk through the air: the walking mesh is higher than the ground. Asked
/// every half a metre.
void findAirWalks(vec3 start);
