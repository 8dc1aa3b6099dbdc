// Conditions of a body: ice, stone, fire, soot, sleep, or a medicine at work. A condition belongs to the victim. It
// runs its course or is cured, whatever happens to the person who caused it. For a person's size see Main::setTitan.
//     touchWithFire(who, thrower, forward);   // frozen people thaw, others burn
//     befall(who, fallsAsleepSoon(who));      // runs on when a bell or a blow ends the activity
#pragma once
#include <string>

#include "engine/base/maths.h"
#include "engine/routine/routine.h"

class Character;

/// Tells that a living person can't be drugged, frozen, turned to stone, dragged or held captive here: the place is
/// private, or the player sits, lies or rides beside them, or isn't in day clothes there. Empty if it is possible, and
/// for killers and zombies who never were anybody else.
std::string whyNotHelpless(const Character& who);
/// Called every few frames: frees a helpless person who has come to such a place, and puts them on their feet.
void comeRound(Character& who);

/// What covers body and clothes.
enum class Cover : unsigned char { none, ice, stone, soot };

/// Covers a person. Ice and stone stop them until flames thaw them, or until they melt after a while (soon for the
/// player). False for people who can't be covered, and in places where nobody may be helpless.
bool cover(Character& who, Cover with);
/// Removes the covering. The person's activity goes on.
void uncover(Character& who);

/// Flames reach a person: frozen people thaw, and others die. `by` is a slot, or -1.
void touchWithFire(Character& who, int by, vec3 along);

/// Ends the person's activity, and frees them from people who carry or drag them.
void stopShort(Character& who);
/// Makes a person fall asleep on the spot, until they wake up or are hurt. Does nothing where people may not be
/// helpless.
void fallAsleep(Character& who);
/// Ends the sleep and its time, and leaves the body where it lies. False if the person wasn't asleep.
bool endSleep(Character& who);
/// Wakes a person, frees them from anybody who drags them, and lets them do what the timetable asks for.
void wake(Character& who);

/// Runs a condition's routine until it ends or the person is gone for good. The routine has to check after each wait
/// whether it still applies.
void befall(Character& who, Routine<> course);
