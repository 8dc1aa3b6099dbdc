// What somebody is doing, and what is kept while a conversation interrupts it.
#pragma once
#include <array>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"
#include "npc/state_info.h"
#include "world/seats.h"

struct Activity {
    int state = -1;              ///< what it does, as `st` names it
    bool newGoalTanomu = false;  ///< something else follows: see `goOnWith`
    int nextState = -1;          ///< what it does after a bus ride
    int event = -1;              ///< the school event that it belongs to, also while something else keeps it
    Running routine;             ///< that does it
    int targetNo = -1;           ///< slot of whom it attacks, flees or plays with
    int reportNo = -1;           ///< slot of who has told it of a deed
    int leaderNo = -1;           ///< slot of whom it comes along with, also while something else keeps it

    int shoes = 0;                ///< 1 in indoor shoes
    bool isToBeMeasured = false;  ///< at the latest health check
    int mySadohNo = -1;           ///< place at the tea ceremony; -1 its host
    int livePos = -1;             ///< place on the stage
    ObjectRef tempItem;           ///< what it holds for an activity, and no longer
    ObjectRef myDesk, myChair;
    Seat seat;  ///< where it sits, or is about to, until it walks off
    ObjectRef myBag;
    ObjectRef myLocker;  ///< the player's

    /// What a conversation interrupts.
    int stackPoint = 0;
    std::array<StateInfo, 80> stateStack;
};
