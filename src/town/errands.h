// What people do in town that others ask of them.
#pragma once
#include "character/character.h"

Routine<> haveSnack(Character& who);
Routine<> useCabin(Character& who, ObjectRef cabin);  ///< behind a closed door, and out again
void hurryToRestroom(Character& who);                 ///< what a full bladder comes to for the player
