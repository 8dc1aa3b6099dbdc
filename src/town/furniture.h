// Furniture that the player has bought: carried home, put down, and there again at the next start.
#pragma once
#include <vector>

#include "engine/scene/object.h"

class Character;
class Main;

constexpr int furnitureLimit = 50;
constexpr const char* goldPiece = "kagu8";

bool isFurniture(const ObjectRef& thing);
/// Wears the helmet in which one moves chairs and furniture.
bool isMover(const Character& who);
/// Are the arms full of furniture, or of a classroom chair?
bool carriesFurniture(const Character& who);
/// The piece that can be turned into money again.
bool isGold(const Object& piece);
/// Before the body. A classroom chair is carried like that, too.
void carryFurniture(Character& who, const ObjectRef& piece);
/// Both hands lie on the piece that they carry.
void holdFurniture(const Character& who);
/// Is there room for it where it is carried, and beside it for its carrier? Doorways stay free.
bool canPutFurnitureDown(const ObjectRef& piece);
/// Before its carrier, against a wall that is near, or on a table; where there is no room, on the spot.
void putFurnitureDown(const ObjectRef& piece);
/// Records what is carried as if it were put down now.
void noteCarriedFurniture(Main& main);
