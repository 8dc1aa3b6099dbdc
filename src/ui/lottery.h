// The shrine's lottery: everybody who plays hunts the same number of four digits.
#pragma once
#include <string>

class Character;

/// What the prompt beside the shrine girl says of it; nothing when no ticket can be had from this person.
std::string lotteryLine(const Character& player, const Character& seller);
/// Does she sell one now?
bool sellsTicket(const Character& player, const Character& seller);
/// Both are busy with it until the guess is answered, the player gives up, or something else ends it.
void buyTicket(Character& player, Character& seller);
