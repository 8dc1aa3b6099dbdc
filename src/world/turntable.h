// The playground's turning platform takes along whoever stands on it, as long as the player does.
#pragma once

class Character;

/// Now and then: on it, with all who stand round, and off again.
void stepOnTurntable(Character& player);
/// Paths don't know it: whoever hunts somebody there comes straight on.
bool isOnTurntable(const Character& who);
/// In each frame: it turns under the player.
void turnWith(const Character& player);
