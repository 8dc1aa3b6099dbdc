// Prisoners: being led away, the time in the cell, and the release.
#pragma once

class Character;

/// True for people who are led away or in the cell. Nobody hits them any more.
bool isArrested(const Character& who);
/// True in the player's basement, which can't be left on foot.
bool isBelowHouse(const Character& who);
/// True if this prisoner has been in the cell for long enough.
bool hasServedTime(const Character& who);
/// One frame of a prisoner, until the time is over or they are out of the cell somehow.
void serveTime(Character& who);
void leaveCell(Character& who);
/// Leaves the cell, and joins the others.
void regainFreedom(Character& who);
