// Death, lost heads, and coming back to life.
#pragma once
#include "combat/health.h"
#include "engine/base/maths.h"

class Character;

/// Throws a body that lies on the ground. `push` is the force as in a blow, and `up` the part of it that lifts.
void pushBody(Character& who, vec3 along, float push, float up = 0.5f);
/// Takes off a zombie's head, which then lies beside the body.
void loseHead(Character& who);
/// True for dead people who can live again: everybody except a zombie girl without her head.
bool canComeBack(const Character& who);
/// Frees a person from death, sleep, ice, the cell and other people's hands. They stand where the body lay, healthy,
/// without memories of crimes, and with no fire around them.
void bringToLife(Character& who);
/// Lets a person die without a culprit. If it is the player, the game is over.
void dieOf(Character& who, DeathBy cause, float push = 0);
/// Ends the game after the player's death or arrest.
void endGame(Character& player);
