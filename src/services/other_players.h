// Players elsewhere, seen as ghosts where they last were.
#pragma once
#include <string>

class Character;
class Main;

/// Who the player is for the server: the name in the open panel, and a few letters of its own. Empty without a panel.
std::string onlineId(const Main& main);
/// The ghost to which the player could give what it holds: the nearest in front, else behind; -1 for none.
int ghostToGive(const Main& main, const Character& player);
/// Hands over what the player holds. It stays in the hand until the server has it.
void giveToGhost(Main& main, int ghost);
