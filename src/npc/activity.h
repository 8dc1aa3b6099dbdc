// What somebody is doing, and what is kept while a conversation interrupts it.
#pragma once
#include <array>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"
#include "npc/state_info.h"
#include "world/seats.h"

inline constexpr int pajamas = 6;  ///< what girls wear at home; `cosNo` remembers the day's outfit

struct Activity {
    int state = -1;      ///< Current activity, a Character::st value; -1 until the first request
    int nextState = -1;  ///< Activity taken when a bus ride ends (set before boarding; read by the bus)
    Running routine;     ///< The state routine now run by the dispatcher
    /// Hand-over flag: a state routine that ends with it set makes the dispatcher start the next state
    bool newGoalTanomu = false;
    int stackPoint = 0;  ///< State stack that keeps the activity across a conversation (push and pop)
    std::array<StateInfo, 80> stateStack;
    int targetNo = -1;  ///< Character this one attacks, dodges or plays catch with
    int reportNo = -1;  ///< Character that called this one over or reported to it
    /// 1 while the indoor shoes are on: the arrival routine sets it at the shoe locker and the going-home routine
    /// clears it; the think tick reads it; the start step, Main::GotoSchool and Main::NextDay set it to 0
    int shoes = 0;
    int mySadohNo = -1;         ///< Seat number in the tea ceremony lesson (-1 none; set by Main::TaikuClass)
    int event = -1;             ///< The school event that it belongs to, also while something else keeps it; -1 none
    int livePos = -1;           ///< Place on the live stage (-1 none)
    ObjectRef tempItem;         ///< Temporary prop of a club or cleaning routine; destroyed by the dispatcher
    ObjectRef myDesk, myChair;  ///< Own desk and chair (Main::SetDeskChair)
    Seat seat;                  ///< where it sits, or is about to, until it walks off
    ObjectRef myBag;            ///< School bag object created at game start
    /// The player's shoe locker (Character::getLocker of slot playerNo); only the player's code reads it
    ObjectRef myLocker;
};
