// When and how clubs meet: what members do and wear, and the matches in play.
#pragma once
#include "engine/scene/component.h"

/// What members of a club do when it meets, and the outfit it takes; -1 for any that isn't for sports.
struct ClubHour {
    int state, boys, girls;
    int outfit(int sex) const { return sex ? boys : girls; }
    bool isDressed(int sex, int cosNo) const;
};
/// None for those without a club, or with one that meets in free time.
const ClubHour* clubHourOf(int club);
bool isSportswear(int sex, int cosNo);  ///< the outfit of some club

struct Clubs {
    /// Who has a place at tennis: the two who play, and two who wait for a place.
    int tennisPlayer1 = -1, tennisPlayer2 = -1, tennisPlayer1b = -1, tennisPlayer2b = -1;
    int tennisState1 = 0;  ///< how many stand at their ends; the match begins with 2
    ObjectRef tball1;      ///< The tennis ball in play
};
