// Trips that people make by themselves, by the names of their states.
#pragma once
#include "engine/routine/routine.h"

class Character;

Routine<> waitForBusToSea(Character& who);
Routine<> waitForBusHome(Character& who);
Routine<> strollAboard(Character& who);
// These last until somebody calls, or the day ends.
Routine<> spendDayAtBeach(Character& who);
Routine<> visitShrine(Character& who);
Routine<> visitHotSpring(Character& who);
Routine<> visitAmusementPark(Character& who);
Routine<> waitForRopeway(Character& who);
Routine<> skiDown(Character& who);
Routine<> hangAbout(Character& who);  ///< the delinquents
