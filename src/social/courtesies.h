// Small things that people do for each other: a salute, thanks, an address.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// Two officers salute each other; the player may be the second.
Routine<> Keirei(Ref<Character> who, Ref<Character> other);
/// Somebody whom the player has saved says so.
Routine<> ThankYou(Ref<Character> who);
/// Staff and pupils do, strangers in town don't.
bool givesContacts(const Character& who);
/// The player asks for a contact: the account of a pupil, the school mail of staff.
Routine<> GetEmail(Ref<Character> who, Ref<Character> other);
/// Cowers before the player for a while.
Routine<> targeted(Ref<Character> who);
