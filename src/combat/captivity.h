// Whoever is caught: led away, in the cell, and free again.
#pragma once

class Character;

/// Is somebody in the hands of whoever caught it, or in the cell? Nobody strikes those any more.
bool isArrested(const Character& who);
/// In the player's basement, from where no way leads out on foot.
bool isBelowHouse(const Character& who);
/// Has this prisoner been in the cell for long enough?
bool hasServedTime(const Character& who);
/// Each frame of a prisoner: until then, or until it is out of the cell somehow.
void serveTime(Character& who);
void leaveCell(Character& who);
/// Leaves the cell, and goes where the others are.
void regainFreedom(Character& who);
