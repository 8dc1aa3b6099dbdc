// Who comes, chases, catches, and what the cell is like.
#pragma once
#include <string>

class Character;

/// Why somebody is chased or arrested, in a word; see `reason`.
std::string reasonText(int arrest);

/// Tells the player, with {who}, {other} and the {reason} filled in.
void tellPlayer(const std::string& text, const Character& who, const Character& other);

/// The bell lets out whoever sits in the cell.
void leaveCell(Character& who);
