// Who comes, chases, catches, and what the cell is like.
#pragma once
class Character;

/// The bell lets out whoever sits in the cell.
void leaveCell(Character& who);
