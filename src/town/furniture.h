// Furniture that the player has bought: carried home, put down, and there again at the next start.
#pragma once
#include "engine/scene/object.h"

class Character;

constexpr int furnitureLimit = 50;

bool isFurniture(const ObjectRef& thing);
/// The piece that can be turned into money again.
bool isGold(const Object& piece);
/// Before the body. A classroom chair is carried like that, too.
void carryFurniture(Character& who, const ObjectRef& piece);
/// It stays where it is now.
void putFurnitureDown(const ObjectRef& piece);
