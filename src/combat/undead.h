// Hunters, and the people they turn into zombies.
#pragma once
#include "character/character.h"

/// True for zombies, masked killers and pursuers. They let nobody get between them and their target.
inline bool isHunter(const Character& who) { return who.zomFlag || who.killerFlag || who.state == st::gotoCapture; }
/// True if `hunter` is a zombie or masked killer, and `who` is neither.
inline bool isPreyOf(const Character& who, const Character& hunter) {
    return (hunter.zomFlag || hunter.killerFlag) && !hunter.isDead && !who.zomFlag && !who.killerFlag;
}
/// Makes bitten people human again after a night without a master, so that a single bite doesn't close the school for
/// good. Dead staff are cured, too, before they return in the morning.
void sleepOffBite(Character& who);
/// Tells a bitten player what to do.
std::string adviceToZombie();
/// Takes the mask off people who became killers by wearing it. The player takes it off by hand.
void takeOffMask(Character& who);
/// Lets a masked killer stride at speeds at which others would run.
void tread(Character& killer);
/// True if the victim is near enough for teeth and claws. People at a desk can be reached across it.
bool isWithinReach(const Character& hunter, const Character& prey);
