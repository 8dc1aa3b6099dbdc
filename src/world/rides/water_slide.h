// Down a slide on an unseen float, for the player and for everybody.
#pragma once
#include "engine/base/maths.h"

class Character;

/// From the top of a slide. It ends in the pool, or after a minute, wherever somebody got stuck.
void slideDown(Character& who, vec3 top);
/// Has whoever went before left the top?
bool isSlideFree(vec3 top);
