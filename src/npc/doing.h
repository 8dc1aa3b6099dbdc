// What several activities share, beside the methods of `Character`. Each stands with its subject.
#pragma once
#include <functional>

#include "character/character.h"

// gestures.cpp
void takeTool(Character& who, const char* kind);  ///< for as long as the activity lasts
/// Keeps its seat or pose so long, and as long as somebody talks with it.
Routine<> stay(Character& who, float from, float to);

// box.cpp
bool isInBox(const Character& who);  ///< a box that hides it

// changing.cpp
void putOn(Character& who, int outfit);  ///< at once, and whatever its body
Routine<> changeIntoUniform(Character& who);
bool isDressedToSwim(const Character& who);       ///< for the pool of the school, and nothing else
bool isInSportswear(const Character& who);        ///< of a club, or of a lesson out of the classroom
Routine<> changeAfterSports(Character& who);      ///< then it goes on to where it was going
Routine<> dressForMeal(Character& who);           ///< whoever comes from sports, or from the pool
Routine<bool> changeIntoGymSuit(Character& who);  ///< false when the locker can't be reached
void changeIntoPajamas(Character& who);           ///< until it is dressed again
// shoe_lockers.cpp
Routine<> changeShoes(Character& who, bool indoors, float dawdles = 10);  ///< so many seconds
bool wearsOthersShoes(const Character& who);  ///< than the hour asks for: those of the street in school, or the others
/// Who comes in with somebody does so in passing, or at once where the lockers are far.
Routine<> changeShoesOnTheWay(Character& who);
// lesson.cpp
/// What begins a lesson at the pool or the sports field, also for whoever was called away; `st::none` for one in the
/// classroom. A teacher needs no outfit.
int lessonElsewhere(const Character& who);
Routine<> goToMyDesk(Character& who);
void askForSeat(Character& who, const Object& seat);  ///< of somebody else who sits there
/// Waits beside a seat, for some time, as long as somebody else sits there. False when that one stays.
Routine<bool> waitForSeat(Character& who, ObjectRef seat);
// room_clubs.cpp
bool isOutside(vec3 place, vec3 room);                           ///< on the other side of a wall
bool isTakenUp(vec3 place, float within, const Character& but);  ///< somebody is there, or on the way
/// Draws places round a middle until one can be seen from there, and nobody else stands or goes there. Where it is
/// full, any will do.
vec3 drawFreePlace(const Character& who, vec3 middle, const std::function<vec3()>& draw);
/// Comes to the place of a club or of its lesson, and says which. True once there.
Routine<bool> gather(Character& who, ObjectRef place, std::string club, std::string lesson);
/// A blow in training, after so many seconds: with a jerk, and a bow.
Routine<> takeInGoodPart(Character& who, float after = 0);
// free_time_at_work.cpp
Routine<> sitInStaffRoom(Character& who);
Routine<> mindInfirmary(Character& who);
Routine<> patrol(Character& who);
Routine<> keepShop(Character& who);
Routine<> wander(Character& who);
