// Notices early which person the player walks up to, so that this person can stop and wait.
#pragma once
class Character;

/// True if the player is walking up to this person, or has just stopped in front of them.
bool isApproached(const Character& who);
/// True if this person has noticed that, and the player is close enough to stop for.
bool seesPlayerCome(const Character& who);
