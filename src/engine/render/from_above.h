// What is known of the world from above without asking the graphics card.
#pragma once
#include "engine/base/maths.h"

/// 0 in the open to 1 well below a roof.
float roofOver(vec3 point);
