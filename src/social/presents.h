// Presents, and what becomes of them: worn, eaten, cuddled, or ticking.
#pragma once
#include "engine/scene/object.h"

class Character;

/// Has a free hand or back?
bool canTake(const Character& who);
/// What one holds in the hand goes to the other, who says what it thinks of it.
void givePresent(Character& who, Character& other);
/// Stays where it is until the promised food comes, or the next bell.
void awaitFood(Character& who);
/// Has the player given it to whoever has it now? Nobody steals that.
bool isPresent(const ObjectRef& thing);
