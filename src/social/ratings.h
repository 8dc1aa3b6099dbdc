// Ratings: what people think of each other, from -100 to 700. Everybody rates each slot of a saved game. People in
// higher slots have no ratings. All code reads and changes ratings here.
#pragma once
#include "engine/scene/component.h"

class Character;

/// From this rating on a person may confess their love, and be accepted.
inline constexpr float fond = 50;

bool canRate(const Character& who, int of);
float rating(const Character& who, int of);
/// Changes what `who` thinks of `of`. False if that is impossible: for oneself, the dead, zombies, and people without
/// ratings.
bool changeRating(Character& who, const Character& of, float by);
/// Changes what the whole school thinks of a person, beyond the usual limits if necessary.
void setAllReputation(Character& of, float by);

/// Improves the mood, and shows it beside the head: "+30emotion".
void cheer(Character& who, int points);
