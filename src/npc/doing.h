// Functions that several activities share. Each is defined with its subject.
#pragma once
#include <functional>

#include "character/character.h"

// gestures.cpp
void takeTool(Character& who, const char* kind);  ///< takes a tool in the hand for the activity
/// Keeps the seat or pose for this time, and as long as somebody is talking to the person.
Routine<> stay(Character& who, float from, float to);

// box.cpp
bool isInBox(const Character& who);  ///< true if the person hides in a cardboard box

// changing.cpp
void putOn(Character& who, int outfit);  ///< changes at once, with any body
Routine<> changeIntoUniform(Character& who);
bool isDressedToSwim(const Character& who);       ///< wears swimwear for the school's pool
bool isInSportswear(const Character& who);        ///< wears the outfit of a sports club or lesson
Routine<> changeAfterSports(Character& who);      ///< changes into uniform, and keeps the goal
Routine<> dressForMeal(Character& who);           ///< changes people who come from sports or the pool
Routine<bool> changeIntoGymSuit(Character& who);  ///< false if the locker can't be reached
void changeIntoPajamas(Character& who);           ///< wears pajamas until the next change
// shoe_lockers.cpp
Routine<> changeShoes(Character& who, bool indoors, float dawdles = 10);  ///< `dawdles`: seconds at the locker
bool wearsOthersShoes(const Character& who);  ///< wears outdoor shoes in school hours, or indoor shoes later
/// Changes shoes while following somebody: at the lockers if they are near, otherwise at once.
Routine<> changeShoesOnTheWay(Character& who);
// lesson.cpp
/// The activity of a lesson at the pool or on the sports field, also for people who come back to it; `st::none` if the
/// lesson is in the classroom. Teachers need no outfit.
int lessonElsewhere(const Character& who);
Routine<> goToMyDesk(Character& who);
void askForSeat(Character& who, const Object& seat);  ///< asks another person to leave this seat
/// Waits beside a seat for a while until the other person leaves. False if they stay.
Routine<bool> waitForSeat(Character& who, ObjectRef seat);
// room_clubs.cpp
bool isOutside(vec3 place, vec3 room);                           ///< true if a wall hides the place from the room
bool isTakenUp(vec3 place, float within, const Character& but);  ///< somebody else is there or on the way there
/// Calls `draw` until the place is visible from `middle`, and nobody else stands there or walks there. If everything is
/// full, returns any place.
vec3 drawFreePlace(const Character& who, vec3 middle, const std::function<vec3()>& draw);
/// Goes to where a club or lesson meets, and announces it. True when the person has arrived.
Routine<bool> gather(Character& who, ObjectRef place, std::string club, std::string lesson);
/// Takes a blow in training after some seconds, and bows.
Routine<> takeInGoodPart(Character& who, float after = 0);
// free_time_at_work.cpp
Routine<> sitInStaffRoom(Character& who);
Routine<> mindInfirmary(Character& who);
Routine<> patrol(Character& who);
Routine<> keepShop(Character& who);
Routine<> wander(Character& who);
