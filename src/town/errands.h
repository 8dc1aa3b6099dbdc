// What people do in town that others ask of them.
#pragma once
#include "character/character.h"

Routine<> haveSnack(Character& who);
Routine<> haveMeal(Character& who);                   ///< the dish in the hand, at a table
bool isMeal(const ObjectRef& thing);                  ///< something to eat or to drink, or a tray with some
Routine<> useCabin(Character& who, ObjectRef cabin);  ///< behind a closed door, and out again
void hurryToRestroom(Character& who);                 ///< what a full bladder comes to for the player
bool isTableFree(const Character& who);               ///< in the canteen, where somebody serves
Routine<> buySweets(Character& who);                  ///< at the stand that `standNo` says

/// The clerk of the stands is wherever a customer is.
void standBehind(Character& clerk, const Object& stand);
void thankForBuying(Character& clerk);

/// Clerks of the cafe wish a guest a good meal.
Routine<> cheerForDish(Character& who, Ref<Character> guest);
