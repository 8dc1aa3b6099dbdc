// Where others look when they look somebody in the face.
#pragma once
#include "engine/animation/animator.h"

class Character;

/// Of a person as it stands, sits or swims. The same everywhere, so nobody's bones are asked for.
vec3 facePoint(const Character& who);
