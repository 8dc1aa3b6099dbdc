#pragma once

class Character;

/// From now on the player looks that way.
void turnView(const Character& player, float compass);
