// In the sea and the pools: how deep, and where the feet are.
#pragma once
#include "character/character.h"
#include "costume/size.h"
#include "world/sea.h"

/// The height of the feet of whoever swims.
inline float swimmersFeet(const Character& who) {
    constexpr float feet = -1.6f, neck = 1.3f;  // somebody small has the water up to the neck, too
    return std::min(feet * sizeOf(who), waterSurface - neck * sizeOf(who));
}
/// Out there, and so deep that whoever is this big swims.
bool isOpenSea(vec3 at, const Character& who);
/// In the sea, and where a pool is deeper than somebody small could stand.
bool isAfloat(const Character& who);
/// Deep enough to be under water when one crouches.
inline bool isInDeepWater(const Character& who) { return who.waterDepth() > 0.7f * sizeOf(who); }
/// On the ground there, or as deep as one swims.
vec3 footing(const Character& who, vec3 at);
