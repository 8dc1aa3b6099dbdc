// Menus that are open while the game goes on.
#pragma once

class Character;

/// Closes the menus for the thing in the hand, the locker, speaking to everybody, the phone's camera, and the chalk.
void closeMenus(Character& player);
/// Shows the cross beside the icons, which closes these menus, as the Menu button does.
void showWayOut(const Character& player);
/// Closes a menu if the player walks away from it, doesn't use it for half a minute, or walks for some seconds without
/// using it.
void closeForgottenMenu(Character& player);
/// Ends menus, talks, card games, the photo booth and the lottery, because the player was hit.
void breakOff(Character& player);
/// Ends the same things, and also the scope, the camera and panels. Used after a game over, and when the player becomes
/// a zombie or the autopilot starts.
void closeViews(Character& player);
