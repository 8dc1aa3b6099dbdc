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

enum ActivityTrait {
    usual,
    plansWay,  ///< whoever asked for it has set where it begins: the dispatcher plans the way there
    isOuting,  ///< away from school, and not in sportswear
};
struct ActivityRow {
    int state;
    Doing begin;
    ActivityTrait trait = usual;
};
/// None for what is no activity of its own: a conversation, waiting in a queue. Tests put others into the rows.
ActivityRow* activity(int state);
