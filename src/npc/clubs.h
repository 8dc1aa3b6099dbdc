// Matches in play, and who takes part.
#pragma once
#include "engine/scene/component.h"

struct Clubs {
    /// The tennis match: the two players on each court and the phase of each court (the second court's phase is
    /// only reset)
    int tennisPlayer1 = -1, tennisPlayer2 = -1, tennisPlayer1b = -1, tennisPlayer2b = -1, tennisState1 = 0,
        tennisState2 = 0;
    ObjectRef tball1;  ///< The tennis ball in play
};
