// In the sea and the pools: how deep, and where the feet are.
#pragma once
#include "character/character.h"

/// Metres to the north: the sea begins at the one, and paths end a little way out at the other.
inline constexpr float seaBegins = -200, pathsEnd = -203;

/// The height of the feet of whoever swims in the sea.
inline float swimmersFeet(const Character& who) { return -1.6f * who.titan; }
/// Out there, and so deep that whoever is this big swims.
bool isOpenSea(vec3 at, const Character& who);
/// Deep enough to be under water when one crouches.
inline bool isInDeepWater(const Character& who) { return who.waterDepth() > 0.7f * who.titan; }
/// On the ground there, or as deep as one swims.
vec3 footing(const Character& who, vec3 at);
