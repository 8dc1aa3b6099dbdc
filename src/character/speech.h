// Whose words come before all others.
#pragma once
class Character;

/// What it says within the next seconds answers what the player has just done, and is read in any crowd.
void expectAnswer(const Character& who);
