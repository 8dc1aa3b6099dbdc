// The water slides. People ride down on an invisible ring.
#pragma once
#include "engine/base/maths.h"

class Character;

/// Rides down from the top of a slide. The ride ends in the pool, or after a minute if the rider is stuck.
void slideDown(Character& who, vec3 top);
/// True if the last rider has left the top.
bool isSlideFree(vec3 top);
