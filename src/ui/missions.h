// The names of the goals, for code that reports them: main.SetMissionComplete(mission::praise);
#pragma once
#include <string>

class Character;
class Main;

namespace mission {
enum : int {
    ownSeat = 0,      ///< sits down at their own desk
    wholeLesson = 1,  ///< is at their desk when a lesson ends
    praise = 2,       ///< praises somebody
    buySnack = 3,     ///< buys food at the school shop
    giveFood = 4,     ///< gives somebody food
    stealFood = 5,    ///< steals food
    zombie = 6,       ///< defeats a zombie; the next three: 10, 100 and 200 in all
    zombies10 = 7,
    zombies100 = 8,
    zombies200 = 9,
    classmateWins = 10,  ///< another student defeats a zombie
    cureZombie = 11,     ///< a zombie is human again
    unseen1 = 12,        ///< one unseen murder; the next two: 5 and 30
    unseen5 = 13,
    unseen30 = 14,
    joinClub = 16,
    confess = 18,  ///< confesses their love, or asks for a contact
    kiss = 19,
    couple = 21,          ///< a confession succeeds
    seenConfessing = 22,  ///< the player's partner sees the player confess to somebody else
    seenKissing = 23,
    clever = 24,  ///< intelligence 100 at the end of a lesson
};
}

/// Called at the start of a game: pays rewards that come by themselves and were still open in the saved game.
void payWhatWaits(Main& main);
/// Adds a text below the goal that was reached in the same moment. Otherwise returns the text alone.
std::string belowGoal(const Character& player, const std::string& text);
