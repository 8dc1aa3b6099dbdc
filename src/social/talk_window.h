// What the player can do with whom it talks: a window of twelve buttons. Each press ends the player's side of the talk;
// the other one finishes its answer.
#pragma once
class Character;

bool isTalkWindowOpen(const Character& player);
/// Offers what there is between these two.
void openTalkWindow(Character& player, Character& other);
/// What has become possible since it was opened, and what one has to wait for.
void updateTalkWindow(Character& player, Character& other);
void closeTalkWindow(Character& player);
/// Ends the talk at once, so that the next one may begin soon.
void waveOff(Character& player, Character& other);
