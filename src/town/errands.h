// What people do in town that others ask of them. Each stands with its subject.
#pragma once
#include <span>

#include "character/character.h"

class Main;

// eating.cpp
Routine<> haveSnack(Character& who);
Routine<> haveMeal(Character& who);   ///< the dish in the hand, at a table
void leaveMeal(Character& who);       ///< where it is; it is cleared away later
Routine<> eatUp(Character& who);      ///< what is in the hand; of a tray, one dish after the other
bool isMeal(const ObjectRef& thing);  ///< something to eat or to drink, or a tray with some
int chooseMeal(Character& who);       ///< goes to the buffet, or wherever a table is free: the activity

// stores.cpp
/// Who minds a counter, and is there, alive and human; none when nobody serves.
Ref<Character> clerkAt(const ObjectRef& counter, int slot);
bool wantsSnack(const Character& who);             ///< and can pay for it
int worthOf(const ObjectRef& thing);               ///< what a clerk pays for it; 0 for what nobody buys
void sellTo(Character& player, Character& clerk);  ///< what the hand holds

// restrooms.cpp
/// Nobody else is in it, dead or alive.
bool isCabinFree(const ObjectRef& cabin, const Character& who);
ObjectRef cabinOfHost(const Character& who);          ///< guests use the one in the house
Routine<> useCabin(Character& who, ObjectRef cabin);  ///< behind a closed door, and out again
std::string whereRestroomIs(const Character& who);    ///< for who needs one, else nothing
void feelBladder(Character& player);                  ///< says so in time, and runs to a restroom that is near

// cafe.cpp
bool isTableFree(const Character& who);  ///< in the canteen, where somebody serves
/// For the player, who has just sat down there: a dish of the house, if it can pay for it and has a hand free. Whoever
/// follows comes to eat, too.
void orderAtTable(Character& player, const Object& table);
/// What was ordered before somebody else began to steer still comes.
void keepOrder(Character& player, const Order& order);

// stands.cpp
Routine<> buySweets(Character& who);  ///< at the stand that `standNo` says
bool chooseStand(Character& who);     ///< one where it is, at the beach or the shrine; false when none is open
/// Does the player mind one of these stands, with nobody to serve?
bool playerAwaitsGuests(const Main& main, std::span<const int> stands);
/// The clerk of the stands is wherever a customer is.
void standBehind(Character& clerk, const Object& stand);
/// The clerk comes on foot: whoever wants to buy waits for it.
bool isOnItsWay(const Character& clerk, const Object& stand);
void thankForBuying(Character& clerk);

// cheers.cpp
/// Clerks of the cafe wish a guest a good meal.
Routine<> cheerForDish(Character& who, Ref<Character> guest);
/// Clerks of the cafe make somebody well who is hurt.
Routine<> cheerUp(Character& who, Ref<Character> other);
/// Clerks of the cafe make somebody human again who was bitten.
Routine<> cheerBack(Character& who, Ref<Character> other);

/// Who takes the ticket in somebody's hand: `st::barber` or `st::clothes`; `st::none` without one.
int whereToTakeTicket(const Character& who);
// salon.cpp and clothes_shop.cpp
bool isHairdresserThere(const Main& main);
/// Takes a chair until it gets up, or has another hairstyle.
Routine<> sitForHairCut(Character& player, ObjectRef chair);
Ref<Character> clothesClerk(const Main& main);  ///< none when nobody is at the counter
void useClothTicket(Character& who);            ///< changes for what the ticket in the hand is good for
