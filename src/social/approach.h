// Whoever the player comes to for a word sees that from afar, as people do.
#pragma once
class Character;

/// Is it this one that the player walks up to, or has just stopped before?
bool isApproached(const Character& who);
/// It has seen by now that the player comes to it, and is close enough to stop for that.
bool seesPlayerCome(const Character& who);
