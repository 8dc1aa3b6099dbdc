// Death, lost heads, and the way back.
#pragma once
#include "engine/base/maths.h"

class Character;

/// Somebody who lies is flung: `push` as in a blow, `up` the share of it that lifts.
void pushBody(Character& who, vec3 along, float push, float up = 0.5f);
/// The head of a zombie comes off, and lies beside the body.
void loseHead(Character& who);
/// The player is dead or arrested.
void endGame(Character& player);
