// The goals by name, as the deeds report them: main.SetMissionComplete(mission::praise);
#pragma once
#include <string>

class Character;
class Main;

namespace mission {
enum : int {
    ownSeat = 0,      ///< sits down at the own desk
    wholeLesson = 1,  ///< is at the desk when a lesson ends
    praise = 2,       ///< praises somebody
    buySnack = 3,     ///< buys food at the school store
    giveFood = 4,     ///< gives somebody food
    stealFood = 5,    ///< takes it from somebody
    zombie = 6,       ///< defeats one, and so many in all
    zombies10 = 7,
    zombies100 = 8,
    zombies200 = 9,
    classmateWins = 10,  ///< somebody else defeats a pupil who had become one
    cureZombie = 11,     ///< somebody is human again
    unseen1 = 12,        ///< so many unseen crimes
    unseen5 = 13,
    unseen30 = 14,
    joinClub = 16,
    confess = 18,  ///< or asks for a contact
    kiss = 19,
    couple = 21,          ///< a confession succeeds
    seenConfessing = 22,  ///< the own lover sees the player confess to somebody else
    seenKissing = 23,
    clever = 24,  ///< intelligence 100 at the end of a lesson
};
}

/// As play begins: what pays by itself, and still waited in the file.
void payWhatWaits(Main& main);
/// The player's line on the screen: what a deed says of itself stands below the goal that it has just reached.
std::string belowGoal(const Character& player, const std::string& text);
