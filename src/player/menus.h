// What the player has open while the game goes on round it.
#pragma once

class Character;

/// Menus of the hand, the locker and the voice, the phone's camera, and the chalk.
void closeMenus(Character& player);
/// The cross beside the icons closes them, and so does Menu.
void showWayOut(const Character& player);
/// One from which somebody walks off, or that nobody chooses from for half a minute, or for some seconds of walking,
/// darkens the view for nothing.
void closeForgottenMenu(Character& player);
/// Those, and talk, cards, photo booth and lottery: whatever a blow leaves no peace for.
void breakOff(Character& player);
/// All that, and whatever the player looks through or reads. What ends with the game, with being human, and with having
/// one's own will.
void closeViews(Character& player);
