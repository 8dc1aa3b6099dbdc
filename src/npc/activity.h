// A person's current activity, and what a talk has interrupted.
#pragma once
#include <array>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"
#include "npc/state_info.h"
#include "world/seats.h"

struct Activity {
    int state = -1;              ///< the current activity, one of `st`
    bool newGoalTanomu = false;  ///< another activity follows: see `goOnWith`
    int nextState = -1;          ///< the activity after a bus ride
    int event = -1;              ///< the school event this person takes part in, even while away for a moment
    Running routine;             ///< the routine of the activity
    int targetNo = -1;           ///< slot of the person to attack, flee from or play with
    int reportNo = -1;           ///< slot of the person who reported a crime to this one
    int leaderNo = -1;           ///< slot of the leader this person follows, even while away for a moment

    int shoes = 0;                ///< 1: indoor shoes
    bool isToBeMeasured = false;  ///< has a turn at the latest health check
    int mySadohNo = -1;           ///< place at the tea ceremony; -1 for the host
    int livePos = -1;             ///< place in the stage show
    ObjectRef tempItem;           ///< a tool that is held only during the activity
    ObjectRef myDesk, myChair;
    Seat seat;  ///< the seat this person uses or walks to; given back when they leave
    ObjectRef myBag;
    ObjectRef myLocker;  ///< the player's locker; others have none here

    /// Interrupted activities.
    int stackPoint = 0;
    std::array<StateInfo, 80> stateStack;
};
