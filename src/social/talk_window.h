// The window with the player's choices in a talk: twelve buttons. Each press ends the player's side of the talk, and
// the partner finishes their answer.
#pragma once
class Character;

bool isTalkWindowOpen(const Character& player);
/// Opens the window with everything the player can do with this partner.
void openTalkWindow(Character& player, Character& other);
/// Updates which buttons are offered, and what the player has to wait for.
void updateTalkWindow(Character& player, Character& other);
void closeTalkWindow(Character& player);
/// Ends the talk at once, so that the next one can start soon.
void waveOff(Character& player, Character& other);
