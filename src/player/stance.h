// The player's stance: standing, crouching, kneeling, lying.
#pragma once
#include "engine/base/maths.h"

class Character;

/// Adapts the height of the player's collider to the posture. Without room to stand up, the player keeps crouching.
void fitController(Character& player);
/// True in a chair, a bed or a bath, where the body isn't moved.
bool rests(const Character& player);
/// True on a seat, a lounger or a bed, or in a tub.
bool isOnSeat(const Character& player);
/// True if the player crouches, kneels or lies on the ground. (B) is then for standing up, whatever else is near.
bool isLow(const Character& player);
/// True for a tiny player in the hot spring, who would be under water when crouching or sitting.
bool isUpToTheNeck(const Character& player);
/// True if the player lies on the floor or in a bed, or is in a bathtub. They have to get up before they can fight or
/// fly.
bool mustGetUpFirst(const Character& player);
/// Stands up, beside the seat.
void getUp(Character& player);
/// True if nothing is below the feet, for example after getting off a helicopter in the air.
bool fallsDeep(const Character& player);
/// Lets the player drop to the ground before an arrest or freezing. Sitting players stay seated.
void comeDown(Character& player);
/// This place, or one in front of the house if a giant would be under a roof.
vec3 placeForGiant(Character& giant, vec3 place);
