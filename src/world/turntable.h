// The turning platform of the playground. It carries the people on it while the player is there.
#pragma once

class Character;

/// Called every 0.3 seconds. Puts the player and people nearby on the platform when the player walks onto it, and takes
/// the player off who has left it.
void stepOnTurntable(Character& player);
/// True for a person on the platform. Paths don't lead there, so pursuers run straight at them.
bool isOnTurntable(const Character& who);
/// Turns the platform each frame while the player is on it.
void turnWith(const Character& player);
