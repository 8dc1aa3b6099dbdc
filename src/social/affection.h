// Confessions, kisses and hugs. For their conditions see social/closeness.h.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// Seconds until the same person can be asked again for a kiss, a hug or their love.
inline constexpr float betweenKisses = 240;
Routine<> kiss(Ref<Character> who, Ref<Character> other);
Routine<> hug(Ref<Character> who, Ref<Character> other);
/// Puts both arms of a hugging person round the other one. Called by `onPose`.
void holdInArms(const Character& who);
Routine<> LoveYou(Ref<Character> who, Ref<Character> other);

/// Makes two people partners. That ends their earlier relationships, except the player's: an earlier partner stays one
/// until they notice. `lover` of the player is the latest partner.
void becomeLovers(Character& one, Character& other);
/// Ends a relationship for both. `who` says so and leaves.
void partFrom(Character& who, Character& love);
/// Makes two people partners and tells the player if they are one of them. The second person then follows the first.
void celebrate(Character& one, Character& other);

/// The line about romance in the panel: " kiss possible", " AskOut interval 12sec" or " Kiss or hug: not in the water".
std::string KissAskOutInterval(const Character& player, const Character& who);
