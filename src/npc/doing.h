// Parts that several activities are made of.
#pragma once
#include "character/character.h"

Routine<> goToMyDesk(Character& who);
Routine<> changeIntoUniform(Character& who);
Routine<bool> changeIntoGymSuit(Character& who);  ///< false when the locker can't be reached
Routine<bool> gather(Character& who, ObjectRef place, std::string club, std::string lesson);
Routine<> sitInStaffRoom(Character& who);
Routine<> mindInfirmary(Character& who);
Routine<> patrol(Character& who);
Routine<> keepShop(Character& who);
Routine<> wander(Character& who);
