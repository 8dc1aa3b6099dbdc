// Where two bodies meet as nobody means it: heads and hands at hips or breast, hips on hips, one lying on another.
#pragma once
#include "character/character.h"

struct Overlap {
    const char* what = "";  ///< "head at hips", "hand at breast", "under the hips" ...: of `one` at `other`
    float deep = -1;        ///< metres that the two parts are in each other; below 0: so far apart
    Ref<Character> one, other;
    explicit operator bool() const { return deep > 0; }
};

/// The worst that there is between these two in this frame, whoever does it. Hugs, shoulders and hands in hands are
/// none, nor are two who sit side by side.
Overlap overlapOf(Character& one, Character& other);
