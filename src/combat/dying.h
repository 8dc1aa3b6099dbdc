// Death, lost heads, and the way back.
#pragma once
#include "combat/health.h"
#include "engine/base/maths.h"

class Character;

/// Somebody who lies is flung: `push` as in a blow, `up` the share of it that lifts.
void pushBody(Character& who, vec3 along, float push, float up = 0.5f);
/// The head of a zombie comes off, and lies beside the body.
void loseHead(Character& who);
/// The dead can, but for a zombie girl who has lost her head.
bool canComeBack(const Character& who);
/// Out of death, sleep, ice, cell and hands: alive, whole and upright where the body lay, with nothing on its mind and
/// no fire around it.
/// Where it goes, and what anybody says to it, is up to the caller.
void bringToLife(Character& who);
/// Nobody's deed. For the player the game is over.
void dieOf(Character& who, DeathBy cause, float push = 0);
/// The player is dead or arrested.
void endGame(Character& player);
