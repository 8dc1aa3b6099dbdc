// What people think of each other, from -100 to 700. Everybody keeps a row with a place for each slot that a saved game
// holds; whoever has no place there is neither liked nor disliked. Everybody reads and changes ratings here.
#pragma once
#include "engine/scene/component.h"

class Character;

/// From here on somebody may confess, and be heard.
inline constexpr float fond = 50;

bool canRate(const Character& who, int of);
float rating(const Character& who, int of);
/// False when nothing can change: of oneself, of the dead and the undead, and of those without a place.
bool changeRating(Character& who, const Character& of, float by);
/// The whole school changes its mind about somebody, if need be beyond all bounds.
void setAllReputation(Character& of, float by);

/// Mood, with a word beside the head: "+30emotion".
void cheer(Character& who, int points);
