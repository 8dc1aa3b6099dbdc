// Carrying, dragging and riding on people. Each link is stored on both people and always removed from both.
#pragma once
#include <string>

#include "character/everybody.h"

/// Carries a person in the arms or on the back, depending on `dakkoType`; masked killers use a shoulder. The carried
/// person can't move.
void carry(Character& carrier, Character& who);
/// Drags a person by the hand, or a tiny one by the collar. `isDrag` is for the dead and `isDrag2` for the living.
void drag(Character& who, Character& body);
/// Puts the player on a person's back. That person's legs do the walking.
void rideOn(Character& player, Character& who);
bool bearsPlayer(const Character& who);
/// Takes the player off the back they are riding on. `letGo` does the same and also gives the other person something to
/// do.
void getDown(Character& player);
/// Lets go of everybody. Pets and living people are put down in front of the carrier and go on by themselves.
void letGo(Character& carrier);
/// Slot of the dragged person, dead or alive; -1 if there is none.
int draggedBy(const Character& who);
bool dragsSomebody(const Character& who);
/// True if the person carries or drags somebody, or holds a pet.
bool hasBurden(const Character& who);
/// True if both arms are free: the person holds nobody, rides on nobody's back, and has nothing that needs both hands.
bool hasFreeArms(const Character& who);
/// True if the person has a hand free for a partner beside them. Not with a rifle at the shoulder.
bool hasFreeHand(const Character& who);
/// True if `by` carries or drags this person.
bool isCarried(const Character& who, const Ref<Character>& by);
/// Removes all links: nobody holds this person, and the person holds nobody.
void setFree(Character& who);
bool carriesSomebody(const Character& who);
/// The person who carries, drags or bears this one, if any.
Ref<Character> bearerOf(const Character& who);
/// Moves a person there at once, standing or limp as before, without counting it as a fall.
void putAt(Character& who, vec3 ground);
/// Removes a dead person from the world, for good or until staff return in the morning.
void bury(Character& who);
/// True if somebody holds this person, or they are tied up or frozen. Then they stay held, whatever else ends.
bool isKept(const Character& who);
/// Held in the cell or the basement against their will.
bool isCaptive(const Character& who);
