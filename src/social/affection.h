// Confessions, kisses and hugs. All ask `mayCourt`, and none happens to somebody who can't walk away.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// May one tell the other what it feels for it? Not in the water.
bool mayConfess(const Character& one, const Character& other);
/// Not beside a bed or a tub, nor while one of them needs both hands.
bool mayHoldHands(const Character& one, const Character& other);
/// Nobody is kissed or hugged at home, beside a bed or a tub, nor in what one swims, bathes or sleeps in.
bool mayEmbrace(const Character& one, const Character& other);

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

/// " kiss possible", " AskOut interval 12sec": what the player may hope for.
std::string KissAskOutInterval(const Character& player, const Character& who);
