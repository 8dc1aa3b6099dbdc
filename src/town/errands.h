// What people do in town that others ask of them.
#pragma once
#include "character/character.h"

Routine<> haveSnack(Character& who);
void hurryToRestroom(Character& who);  ///< what a full bladder comes to for the player
