// Other players online, shown as ghosts at the last place they sent.
#pragma once
#include <string>

class Character;
class Main;

/// The player's id for the server: the name typed in the open panel, and a few random letters. Empty when no panel is
/// open.
std::string onlineId(const Main& main);
/// The ghost to which the player can give what they hold, or -1. It's the nearest one, with those in front preferred.
int ghostToGive(const Main& main, const Character& player);
/// Gives the food in the hand to the player behind a ghost. It stays in the hand until the server has
/// answered.
void giveToGhost(Main& main, int ghost);
