// Short courtesies: a salute, thanks, exchanging contacts.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// Two officers salute each other. The second one may be the player.
Routine<> Keirei(Ref<Character> who, Ref<Character> other);
/// A person thanks the player for saving them.
Routine<> ThankYou(Ref<Character> who);
/// True for staff and students. Strangers in town don't give contacts.
bool givesContacts(const Character& who);
/// The player asks for a contact: a student's account, or a staff member's school mail.
Routine<> GetEmail(Ref<Character> who, Ref<Character> other);
/// Cowers in front of the player for a while.
Routine<> targeted(Ref<Character> who);
