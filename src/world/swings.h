// The playground's two swings: one stands on the first, and sits on the second.
#pragma once
#include "engine/scene/object.h"

class Character;

void getOnSwing(Character& player, const ObjectRef& seat);
/// A step of it, each frame. It comes to rest when nobody is on it.
void swingOn(Character& player);
void leaveSwings(Character& player);
/// Lays both hands of whoever swings on the ropes.
void holdRopes(const Character& player);
