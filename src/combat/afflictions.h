// What covers or befalls a body: ice, stone, fire, soot, sleep, a medicine at work. It is the victim's own: it runs its
// course or is cured, whatever becomes of whoever caused it. How large somebody is: Main::setTitan.
//     touchWithFire(who, thrower, forward);   // the frozen thaw and say thanks, anybody else burns
//     befall(who, fallsAsleepSoon(who));      // a course of its own, which no bell ends and no blow
#pragma once
#include <string>

#include "engine/base/maths.h"
#include "engine/routine/routine.h"

class Character;

/// Why somebody living can't lie drugged, stand in ice or stone, be dragged or be a killer's captive here: it is a
/// private place, or the player kneels, sits on the ground or lies beside. Nothing where they can, and for monsters.
std::string whyNotHelpless(const Character& who);
/// Each frame: whoever has come to such a place, however that went, is on its own feet again.
void comeRound(Character& who);

/// Covers body and clothes alike.
enum class Cover : unsigned char { none, ice, stone, soot };

/// In ice or stone nothing goes on until flames thaw it; in the end it melts by itself, the player's soon. False for
/// those whom nothing covers, and where nobody is helpless.
bool cover(Character& who, Cover with);
/// As before: what went on goes on.
void uncover(Character& who);

/// Flames: whoever is in ice or stone comes out of it, and anybody else dies. `by`: a slot, or -1.
void touchWithFire(Character& who, int by, vec3 along);

/// Ends whatever somebody does, and takes it off whatever carries it.
void stopShort(Character& who);
/// Lies down where it stands, until it wakes up or is hurt; nowhere where nobody is helpless.
void fallAsleep(Character& who);
/// Up again, out of the hands of whoever drags it along, and on with what is due.
void wake(Character& who);

/// Runs until it ends, or until this person is gone for good. It asks after each wait whether it still applies.
void befall(Character& who, Routine<> course);
