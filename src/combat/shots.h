// What flies: a row for each kind, and one thing that goes on until it meets somebody, a wall, or its end.
#pragma once
#include "engine/base/maths.h"

class Character;

enum class Shot : unsigned char { peoples, officers, rocket };

/// Leaves the barrel along `way`. `by`: a slot, or the soldier's number.
void shoot(Shot kind, int by, vec3 from, vec3 way);
/// Everybody within reach is hurt and flung.
void explode(vec3 at, int by, float reach, float damage, float push);
