// Which routine does what `Character::state` says.
#pragma once
#include "engine/routine/routine.h"

class Character;

struct ActivityRow {
    int state;
    Routine<> (Character::*begin)();
    bool plansWay = false;  ///< whoever asked for it has set where it begins: the dispatcher plans the way there
};
/// None for what is no activity of its own: a conversation, waiting in a queue. Tests of decisions fill empty rows.
ActivityRow* activity(int state);
/// Decisions ask before they choose.
bool canDo(int state);
