// Which routine does what `Character::state` says.
#pragma once
#include "engine/routine/routine.h"

class Character;

/// What somebody does: a method, or a function that others needn't know of and that is named in activities.cpp alone.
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

/// What others ask of an activity. A row may have several: isEmergency | plansWay.
enum ActivityTrait : int {
    usual = 0,
    plansWay = 1,      ///< whoever asked for it has set where it begins: the dispatcher plans the way there
    isOuting = 2,      ///< away from school, and not in sportswear
    isEmergency = 4,   ///< flees, chases, sees to a body or leads to the cell: nothing else comes first
    beforeMeals = 8,   ///< a meal itself, or what one doesn't leave for a snack
    inAnyOutfit = 16,  ///< swimmers come as they are: there is no time, or the way leads to the lockers anyway
};
struct ActivityRow {
    int state;
    Doing begin;
    int traits = usual;
};
/// None for what is no activity of its own: a conversation, waiting in a queue. Tests put others into the rows.
ActivityRow* activity(int state);
bool hasTrait(int state, ActivityTrait trait);
/// Bells and events leave these emergencies alone. Whoever only runs out of somebody's way is sent on.
bool outlastsBells(int state);
