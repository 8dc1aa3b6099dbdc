// Confessions, kisses and hugs. What they need of the two stands in social/closeness.h.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

inline constexpr float betweenKisses = 240;  ///< seconds until the same two may ask for the next
Routine<> kiss(Ref<Character> who, Ref<Character> other);
Routine<> hug(Ref<Character> who, Ref<Character> other);
/// Whoever hugs somebody has both arms round them. From `onPose`.
void holdInArms(const Character& who);
Routine<> LoveYou(Ref<Character> who, Ref<Character> other);

/// Both bear each other in mind from now on, and nobody else.
void becomeLovers(Character& one, Character& other);
/// A love is over, for both. Whoever ends it goes its own way, with a word.
void partFrom(Character& who, Character& love);
/// Two become lovers, and the player hears of it if it is one of them; the second follows the first.
void celebrate(Character& one, Character& other);

/// " kiss possible", " AskOut interval 12sec", " Kiss or hug: not in the water": what the player may hope for, or why
/// not.
std::string KissAskOutInterval(const Character& player, const Character& who);
