// Activities in town that other files start. Each is written in the file named above it.
#pragma once
#include <span>

#include "character/character.h"

class Main;

// eating.cpp
Routine<> haveSnack(Character& who);
Routine<> haveMeal(Character& who);   ///< eats the dish in the hand, at a table
void leaveMeal(Character& who);       ///< leaves the meal where it is; it is cleared away later
Routine<> eatUp(Character& who);      ///< eats what is in the hand; from a tray, one dish after the other
bool isMeal(const ObjectRef& thing);  ///< true for food, drinks, and trays with some of them
int chooseMeal(Character& who);       ///< the activity: the buffet, or wherever a table is free

// stores.cpp
/// The clerk at a counter; none if they are away, dead or a zombie.
Ref<Character> clerkAt(const ObjectRef& counter, int slot);
bool wantsSnack(const Character& who);             ///< true if they are hungry and can pay
int worthOf(const ObjectRef& thing);               ///< what a clerk pays for it; 0 if nobody buys it
void sellTo(Character& player, Character& clerk);  ///< sells what is in the player's hand

// restrooms.cpp
/// True if nobody else is in the cabin, dead or alive.
bool isCabinFree(const ObjectRef& cabin, const Character& who);
ObjectRef cabinOfHost(const Character& who);          ///< for guests: the cabin in the house where they are
Routine<> useCabin(Character& who, ObjectRef cabin);  ///< goes in, closes the door, and comes out again
std::string whereRestroomIs(const Character& who);  ///< tells where a restroom is, if this person needs one; else empty
void feelBladder(Character& player);                ///< warns the player in time, and runs to a restroom nearby

// cafe.cpp
bool isTableFree(const Character& who);  ///< in the canteen, where somebody serves
/// Orders a dish of the house for the player, who has just sat down, if they can pay and have a free hand. Friends who
/// follow come to eat, too.
void orderAtTable(Character& player, const Object& table);
/// Keeps an order when control passes between player and autopilot.
void keepOrder(Character& player, const Order& order);

// stands.cpp
Routine<> buySweets(Character& who);  ///< at the stand with the number `standNo`
bool chooseStand(Character& who);     ///< one nearby, at the beach or the shrine; false if none is open
/// True if the player minds one of these stands and has no customer.
bool playerAwaitsGuests(const Main& main, std::span<const int> stands);
/// Moves the clerk behind the stand that has a customer.
void standBehind(Character& clerk, const Object& stand);
/// True while the clerk is walking to the stand. Customers wait meanwhile.
bool isOnItsWay(const Character& clerk, const Object& stand);
void thankForBuying(Character& clerk);

// cheers.cpp
/// A clerk of the cafe wishes a guest a good meal.
Routine<> cheerForDish(Character& who, Ref<Character> guest);
/// A clerk of the cafe heals an injured person.
Routine<> cheerUp(Character& who, Ref<Character> other);
/// A clerk of the cafe turns a zombie back into a human.
Routine<> cheerBack(Character& who, Ref<Character> other);

/// The activity that uses the ticket in the hand: `st::barber`, `st::clothes`, or `st::none` without one.
int whereToTakeTicket(const Character& who);
// salon.cpp and clothes_shop.cpp
bool isHairdresserThere(const Main& main);
/// Sits in a chair of the salon until the player gets up or has a new hairstyle.
Routine<> sitForHairCut(Character& player, ObjectRef chair);
Ref<Character> clothesClerk(const Main& main);  ///< none if nobody is at the counter
void useClothTicket(Character& who);            ///< changes into what the ticket in the hand buys
