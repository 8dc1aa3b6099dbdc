// Rock, paper, scissors for money.
#pragma once
#include "engine/scene/component.h"

class Character;

/// Each hand beats the next one, and the last beats the first.
enum class Hand : int { rock, scissors, paper };
/// Both show a hand. Three seconds later the winner is announced and paid.
void playJanken(Character& player, Character& other, Hand hand);
