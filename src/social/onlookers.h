// Whoever sees something turns round, says a word, and mostly comes nearer.
#pragma once
#include "character/everybody.h"
#include "combat/bodies.h"

/// Visits everybody awake who sees `who` from so far, but for one who has a part in it.
template <class F>
void forWitnesses(const Character& who, const Character* other, float sight, F&& each) {
    for (Character& one : everybody())
        if (&one != &who && &one != other && isAwake(one) && one.lookable(who.no, sight)) {
            if (!isPlayer(one)) one.LookAtNow(who.no);
            each(one);
        }
}

/// "wow"
void comeAndSee(Character& onlooker, const Character& who);
void comeAndSay(Character& onlooker, const Character& who, const std::string& text);
