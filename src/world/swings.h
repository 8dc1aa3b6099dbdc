// The two swings of the playground: people stand on the first and sit on the second.
#pragma once
#include "engine/scene/object.h"

class Character;

void getOnSwing(Character& player, const ObjectRef& seat);
/// Moves the swings each frame. They stop when nobody is on them.
void swingOn(Character& player);
void leaveSwings(Character& player);
/// Moves both hands of a person on a swing to the ropes.
void holdRopes(const Character& player);
