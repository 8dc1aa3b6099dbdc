// Marks answers that the player should see.
#pragma once
class Character;

/// What this person says within the next seconds is an answer to the player, and is shown in any crowd.
void expectAnswer(const Character& who);
