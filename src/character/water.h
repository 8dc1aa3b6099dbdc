// Places in the sea and the pools: depth, and the height of the feet.
#pragma once
#include "character/character.h"
#include "costume/size.h"
#include "world/sea.h"

/// The height of a swimmer's feet.
inline float swimmersFeet(const Character& who) {
    constexpr float feet = -1.6f, neck = 1.3f;  // small people have the water up to the neck, too
    return std::min(feet * sizeOf(who), waterSurface - neck * sizeOf(who));
}
/// Out at sea, and deep enough for a person of this size to swim.
bool isOpenSea(vec3 at, const Character& who);
/// In the sea, or in a pool too deep for this person to stand.
bool isAfloat(const Character& who);
/// Deep enough to be under water when crouching.
inline bool isInDeepWater(const Character& who) { return who.waterDepth() > 0.7f * sizeOf(who); }
/// The place on the ground there, or at swimming depth.
vec3 footing(const Character& who, vec3 at);
