// Where others look when they look somebody in the face, and who is out of reach.
#pragma once
#include "engine/animation/animator.h"

class Character;

/// Of a person as it stands, sits or swims. The same everywhere, so nobody's bones are asked for.
vec3 facePoint(const Character& who);
/// Lays both hands on what they hold: handlebars, a steering wheel, a cart, a tray.
void holdGrips(const Character& who);
/// Somebody so many metres ahead, and so far away, isn't noticed: behind the back, but for a little beside it.
bool isBehind(float ahead, float distance);
/// One doesn't see from there to there: bars hide nobody.
bool isHidden(vec3 from, vec3 to);
/// Behind a wall neither a word, a hand nor a blow reaches the other one. A desk is none, and bars aren't either.
bool isWallBetween(const Character& one, const Character& other);
