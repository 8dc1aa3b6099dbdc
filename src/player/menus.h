// What the player has open while the game goes on round it.
#pragma once

class Character;

/// Menus of the hand, the locker and the voice, the phone's camera, and the chalk.
void closeMenus(Character& player);
/// The cross beside the icons closes these menus, and so does Menu.
void showWayOut(const Character& player);
/// A menu from which somebody walks off, or that nobody chooses from for half a minute, or for some seconds of walking,
/// darkens the view for nothing.
void closeForgottenMenu(Character& player);
/// Ends menus, talk, cards, photo booth and lottery: whatever a blow leaves no peace for.
void breakOff(Character& player);
/// Ends whatever a blow ends, and all that the player looks through or reads: when the game is over, and when somebody
/// is no longer human or has no will of its own.
void closeViews(Character& player);
