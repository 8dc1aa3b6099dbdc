// Setting out without waiting to arrive: for whoever looks about while it runs.
#pragma once
#include "character/character.h"

inline bool hasArrived(const Character& who) { return who.isGoal || who.isGoal2; }

inline void runTo(Character& who, vec3 point) {
    who.goal = nullptr;
    who.goalNo = -1;
    who.goalPos = point;
    who.calcPath();
    who.isGoal = who.isGoal2 = false;
}
/// To somebody who may be moving, too.
inline void runTo(Character& who, const Character& other) {
    who.goal = other.object();
    who.goalNo = other.no;
    who.calcPath();
    who.isGoal = who.isGoal2 = false;
}
