// Finds bodies that overlap or come too close in a way that the game must not show.
#pragma once
#include "character/character.h"

struct Overlap {
    const char* what = "";  ///< the kind of overlap
    float deep = -1;        ///< overlap in metres; negative: the distance
    Ref<Character> one, other;
    explicit operator bool() const { return deep > 0; }
};

/// The worst overlap of two people in this frame. Hugs, held hands, hands on shoulders, and people who sit side by side
/// don't count.
Overlap overlapOf(Character& one, Character& other);
