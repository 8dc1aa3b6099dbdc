// Clubs: what members do and wear, and who is playing.
#pragma once
#include "engine/scene/component.h"

class Character;

/// What a club's members do when it meets, and their outfits; -1 if the club has none.
struct ClubHour {
    int state, boys, girls;
    int outfit(int sex) const { return sex ? boys : girls; }
    bool isDressed(const Character& who) const;
};
/// Nothing for people without a club, and for clubs that meet in free time.
const ClubHour* clubHourOf(int club);
bool isSportswear(int sex, int cosNo);  ///< true for the outfit of any sports club

struct Clubs {
    /// Slots of the two tennis players, and of two who wait for their turn.
    int tennisPlayer1 = -1, tennisPlayer2 = -1, tennisPlayer1b = -1, tennisPlayer2b = -1;
    int tennisState1 = 0;  ///< players at their ends of the court; the match begins with 2
    ObjectRef tball1;      ///< the tennis ball in play
};
