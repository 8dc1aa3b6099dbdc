#pragma once

class Character;

/// Turns the player's camera that way.
void turnView(const Character& player, float compass);
