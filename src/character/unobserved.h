// Saves time on things that needn't happen in every frame. Costly work is done by different people in different frames,
// and people and things that nobody sees take fewer, longer steps: see engine/scene/rhythm.h.
#pragma once
#include "character/character.h"
#include "engine/scene/scene.h"

/// True in one of `often` frames, and in a different one for each person.
inline bool takesTurn(const Character& who, long often) { return (frameNumber() + who.no) % often == 0; }

/// Far from the camera and the player, and out of sight.
bool isUnobserved(const Character& who);

/// Drawn and in front of the camera, even if a wall hides the person.
bool isInSight(const Character& who);

/// Near the camera or the player, or where a camera could show it.
bool isSeen(const Object& one);

/// Called in `onFrame` of things and animals: they take one of three frames while nobody can see them.
void stepAsSeen(const Object& one);
