// Rock, paper, scissors, for money.
#pragma once
#include "engine/scene/component.h"

class Character;

/// Each beats the next one, and the last the first.
enum class Hand : int { rock, scissors, paper };
/// Both show a hand; who wins is said three seconds later, and paid.
void playJanken(Character& player, Character& other, Hand hand);
