// Furniture that the player has bought: carried, put down, and restored at the next start.
#pragma once
#include <vector>

#include "engine/scene/object.h"

class Character;
class Main;

constexpr int furnitureLimit = 50;
constexpr const char* goldPiece = "kagu8";

bool isFurniture(const ObjectRef& thing);
/// True if the person wears the helmet with which chairs and furniture can be moved.
bool isMover(const Character& who);
/// True if the person carries furniture or a classroom chair.
bool carriesFurniture(const Character& who);
/// True for the piece that can be sold again.
bool isGold(const Object& piece);
/// Takes a piece into both arms, in front of the body. Classroom chairs are carried in the same way.
void carryFurniture(Character& who, const ObjectRef& piece);
/// Moves both hands onto the carried piece.
void holdFurniture(const Character& who);
/// True if the piece has room where it would stand, and its carrier has room beside it. Doorways stay free.
bool canPutFurnitureDown(const ObjectRef& piece);
/// Puts a piece in front of its carrier: flush with a wall nearby, or on a table. If there is no room, it stands on the
/// spot.
void putFurnitureDown(const ObjectRef& piece);
/// Records carried pieces as if they were put down now, so that a saved game has them.
void noteCarriedFurniture(Main& main);
