// Onlookers: people who see something turn round, say a word, and often come closer.
#pragma once
#include "character/everybody.h"
#include "combat/bodies.h"

/// Calls `each` for everybody awake who can see `who` from at most `sight` metres, except for `other`, who takes part.
template <class F>
void forWitnesses(const Character& who, const Character* other, float sight, F&& each) {
    for (Character& one : everybody())
        if (&one != &who && &one != other && isAwake(one) && one.lookable(who.no, sight)) {
            if (!isPlayer(one)) one.LookAtNow(who.no);
            each(one);
        }
}

/// Makes the onlooker call out "wow" or the given text, and come closer if they have time.
void comeAndSee(Character& onlooker, const Character& who);
void comeAndSay(Character& onlooker, const Character& who, const std::string& text);
