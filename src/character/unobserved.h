// Not everything has to happen in every frame. What costs much is done by turns, and who or what moves by itself where
// nobody sees it gets by with fewer, longer steps: see engine/scene/rhythm.h.
#pragma once
#include "character/character.h"
#include "engine/scene/scene.h"

/// One frame in so many, and everybody in another.
inline bool takesTurn(const Character& who, long often) { return (frameNumber() + who.no) % often == 0; }

/// Far from the eye and from the player, and out of sight.
bool isUnobserved(const Character& who);

/// Shown, and before the eye, if perhaps behind a wall.
bool isInSight(const Character& who);

/// Near the eye or the player, or where a picture may show it.
bool isSeen(const Object& one);

/// From within `onFrame`, for things and animals: one of three frames is enough as long as nobody can see them.
void stepAsSeen(const Object& one);
