// Who carries, drags or bears whom. A link has two ends, and is cut at both.
#pragma once
#include <string>

#include "character/everybody.h"

/// In the arms or on the back, as `dakkoType` says; masked killers use a shoulder. Whoever is carried is held still.
void carry(Character& carrier, Character& who);
/// By a hand, behind the right hand; somebody tiny by the collar. The dead and the living have a place each: `isDrag`,
/// `isDrag2`.
void drag(Character& who, Character& body);
/// The player on somebody's back; the other one's legs do the walking.
void rideOn(Character& player, Character& who);
bool bearsPlayer(const Character& who);
/// The player gets off the back that it rides on; `letGo` also gives the other one something to do.
void getDown(Character& player);
/// Hands, arms and back are free; pets and the living who were held go on by themselves, before the carrier.
void letGo(Character& carrier);
/// Slot of whom it drags, dead or alive; -1 for nobody.
int draggedBy(const Character& who);
bool dragsSomebody(const Character& who);
/// Has it somebody in its arms or in tow, or a pet?
bool hasBurden(const Character& who);
/// Carries, drags and holds nobody, isn't on somebody's back, and has nothing that takes both hands.
bool hasFreeArms(const Character& who);
/// Has it a hand for somebody who walks beside it? Not with a rifle at the shoulder.
bool hasFreeHand(const Character& who);
/// Does `by` have this person in its arms, or in tow?
bool isCarried(const Character& who, const Ref<Character>& by);
/// Nobody holds this person any more, and it holds nobody.
void setFree(Character& who);
bool carriesSomebody(const Character& who);
/// Who carries, drags or bears this person; none for who is free.
Ref<Character> bearerOf(const Character& who);
/// There at once, on its feet or as limp as it is, and not fallen from where it was.
void putAt(Character& who, vec3 ground);
/// The dead are out of the world, for good or until staff returns.
void bury(Character& who);
/// Somebody carries or drags it, or it is bound, or in ice: it stays so, whatever else ends.
bool isKept(const Character& who);
/// In the cell or in the basement, against its will.
bool isCaptive(const Character& who);
