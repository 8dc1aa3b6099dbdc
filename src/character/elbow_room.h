// Who makes room for whom. Whoever is behind keeps behind or overtakes, who meets somebody steps aside, everybody has a
// side of the way, and who stand too close step back.
#pragma once
#include "engine/base/maths.h"

class Character;

// On the way
void mindOthers(Character& who);
void keepLane(Character& who, vec3 here);
void cutCorner(Character& who);

// Where one stays
void standApart(Character& who);
void stepPastOthers(Character& who);                  ///< on its way to another place to stand
void stepOutOfSeat(Character& who);                   ///< for whoever has got up, and stays there for a moment
float lacksRoomAt(const Character& who, vec3 there);  ///< how many metres nearer to others than people stand
bool isStepUp(vec3 here, vec3 place);                 ///< onto a sofa, to which the mesh leads as to a stair
