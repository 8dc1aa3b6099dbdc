// The shrine's lottery: everybody who plays hunts the same number of four digits.
#pragma once
#include <string>

class Character;

/// What the prompt beside the shrine girl says of the lottery; nothing when no ticket can be had from this person.
std::string lotteryLine(const Character& player, const Character& seller);
/// Does the shrine girl sell a ticket now?
bool sellsTicket(const Character& player, const Character& seller);
/// Player and seller are busy with a ticket until the guess is answered, the player gives up, or something else ends
/// it.
void buyTicket(Character& player, Character& seller);
