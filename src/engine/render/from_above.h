// What the game can ask of the map from above, without the graphics card.
#pragma once
#include "engine/base/maths.h"

/// 0 in the open to 1 well below a roof.
float roofOver(vec3 point);
