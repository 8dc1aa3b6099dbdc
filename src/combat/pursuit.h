// Who comes, chases, catches, and what the cell is like.
#pragma once
#include <string>

class Character;

/// Why somebody is chased or arrested, in a word; see `reason`.
std::string reasonText(int arrest);

/// The bell lets out whoever sits in the cell.
void leaveCell(Character& who);
