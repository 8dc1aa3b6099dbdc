// Faces to look at, and what blocks sight and reach.
#pragma once
#include "engine/animation/animator.h"

class Character;

/// Where others look to see this person's face, standing, sitting or swimming. A fixed point, so that no bones have to
/// be placed.
vec3 facePoint(const Character& who);
/// Puts both hands on handlebars, a steering wheel, a cart or a tray.
void holdGrips(const Character& who);
/// True if a person `ahead` metres in front (negative: behind) at this distance is behind the back and goes unnoticed.
/// People a little to the side are noticed.
bool isBehind(float ahead, float distance);
/// True if something blocks the view between two points. Bars don't.
bool isHidden(vec3 from, vec3 to);
/// True if a wall keeps words, hands and blows from the other person. Desks and bars don't count.
bool isWallBetween(const Character& one, const Character& other);
