// Hunters, and those whom they turn.
#pragma once
#include "character/character.h"

/// Runs after somebody, and lets nobody get in between.
inline bool isHunter(const Character& who) { return who.zomFlag || who.killerFlag || who.state == st::gotoCapture; }
/// Zombies and masked killers are after whoever is neither.
inline bool isPreyOf(const Character& who, const Character& hunter) {
    return (hunter.zomFlag || hunter.killerFlag) && !hunter.isDead && !who.zomFlag && !who.killerFlag;
}
/// A night without a master makes human again whoever was bitten, or one bite would close the school for good. So it
/// does with dead staff, who are back in the morning.
void sleepOffBite(Character& who);
/// What a player who was bitten needs to know.
std::string adviceToZombie();
/// A masked killer who was born without the mask is itself again; the player takes it off by hand.
void takeOffMask(Character& who);
/// The steps of a masked killer are heard before it is seen.
void tread(Character& killer);
/// Near enough for teeth and claws. Whoever sits at a desk is no farther away than the desk.
bool isWithinReach(const Character& hunter, const Character& prey);
