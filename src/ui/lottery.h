// The shrine's lottery: all players of the game guess the same number of four digits.
#pragma once
#include <string>

class Character;

/// The text about the lottery beside the shrine girl. Empty if this person sells no ticket.
std::string lotteryLine(const Character& player, const Character& seller);
/// True if the shrine girl sells a ticket now.
bool sellsTicket(const Character& player, const Character& seller);
/// Keeps player and seller busy with a ticket until the guess is answered, the player gives up, or something else ends
/// it.
void buyTicket(Character& player, Character& seller);
