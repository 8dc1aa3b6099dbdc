// Who comes, chases, catches, and what the cell is like.
#pragma once
#include <string>

class Character;

/// Why somebody is chased or arrested, in a word; see `reason`.
std::string reasonText(int arrest);

/// For each frame of the player: who is after it and why stands on the screen for as long as that lasts.
void showHunt(Character& player);
/// What goes on among others, with {who}, {other} and the {reason} filled in.
void tellGossip(const std::string& text, const Character& who, const Character& other);

/// Has this prisoner been in the cell for long enough?
bool hasServedTime(const Character& who);
void leaveCell(Character& who);
/// The same, and it goes where the others are.
void regainFreedom(Character& who);
