// Presents, and what people do with them: wear, eat or hug them, or find out that they tick.
#pragma once
#include "engine/scene/object.h"

class Character;

/// True if a hand or the back is free.
bool canTake(const Character& who);
/// Gives the thing in the hand to another person, who comments on it.
void givePresent(Character& who, Character& other);
/// Waits in place for the promised food until the next bell.
void awaitFood(Character& who);
/// True if the player gave this thing to its present owner. Nobody steals presents.
bool isPresent(const ObjectRef& thing);
