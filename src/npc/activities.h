// The table from `Character::state` to the routine that carries it out.
#pragma once
#include "engine/routine/routine.h"

class Character;

/// A routine for an activity: a method of Character, or a free function that only activities.cpp names.
class Doing {
public:
    constexpr Doing(std::nullptr_t) {}
    constexpr Doing(Routine<> (Character::*method)()) : method_(method) {}
    constexpr Doing(Routine<> (*function)(Character&)) : function_(function) {}
    explicit operator bool() const { return method_ || function_; }
    Routine<> operator()(Character& who) const { return function_ ? function_(who) : (who.*method_)(); }

private:
    Routine<> (Character::*method_)() = nullptr;
    Routine<> (*function_)(Character&) = nullptr;
};

/// Properties of activities. A row may have several: isEmergency | plansWay.
enum ActivityTrait : int {
    usual = 0,
    plansWay = 1,     ///< the goal has been set already, and the dispatcher plans the path to it
    isOuting = 2,     ///< away from school, and not in sportswear
    isEmergency = 4,  ///< fleeing, chasing, tending a body, or leading somebody to the cell: nothing else comes first
    beforeMeals = 8,  ///< a meal, or something that nobody leaves for a snack
    /// People come in any outfit, since there is no time to change or the way leads past the lockers.
    inAnyOutfit = 16,
};
struct ActivityRow {
    int state;
    Doing begin;
    int traits = usual;
};
/// Nothing for states without a routine of their own, such as a talk or waiting in a queue. Tests replace the routines
/// in the rows.
ActivityRow* activity(int state);
bool hasTrait(int state, ActivityTrait trait);
/// True for emergencies that bells and events don't end. People who merely step aside for somebody don't count.
bool outlastsBells(int state);
