// Who runs from somebody, tells of a deed, comes, chases, catches, and what the cell is like.
#pragma once
#include <string>

class Character;
struct Deed;

// What somebody does about another one, at once, whatever went on before.
/// Out of reach. `danger`: a slot, or -1.
void fleeFrom(Character& who, int danger);
/// Runs from the culprit, and tells a teacher of it.
void runToTell(Character& who, const Deed& deed);
/// After the culprit. Nobody runs after those in a mask.
void giveChase(Character& who, const Deed& deed);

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
