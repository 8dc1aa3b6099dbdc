// Gives people something to do. `send` starts it at once. `request` asks for a school period or event, which some
// people don't follow.
//     send(who, st::Call, player.object().position());
#pragma once
#include "character/character.h"

inline void send(Character& who, int state, const ObjectRef& thing = nullptr) {
    who.state = state;
    who.headFor(thing);
    who.newGoal();
}
inline void send(Character& who, int state, vec3 point) {
    who.state = state;
    who.headFor(point);
    who.newGoal();
}
inline void send(Character& who, int state, const Character& somebody) {
    who.state = state;
    who.goal = nullptr;
    who.goalNo = somebody.no;
    who.newGoal();
}

inline void request(Character& who, int state, ObjectRef goal = nullptr) { who.newGoal0(state, goal); }
