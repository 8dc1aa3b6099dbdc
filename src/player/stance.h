// Standing, crouching, kneeling, lying.
#pragma once
#include "engine/base/maths.h"

class Character;

/// Makes the capsule that meets the walls as tall as the posture. Who finds no room to stand up goes on crouching.
void fitController(Character& player);
/// On a chair, in a bed or in a bath the body stays where it was put.
bool rests(const Character& player);
/// On a seat, a lounger or a bed, or in a tub: whoever gets up gives it back.
bool isOnSeat(const Character& player);
/// Crouches, kneels or lies on the ground. (B) is for getting up then, whoever and whatever is near.
bool isLow(const Character& player);
/// Tiny and in the hot spring: whoever crouched or sat there would be under the water, unseen.
bool isUpToTheNeck(const Character& player);
/// Lies on the floor or in a bed, or in a bathtub: nobody fights or takes off from there without getting up first.
bool mustGetUpFirst(const Character& player);
/// Nobody stands in the chair, or on the lounger, that it gets up from.
void leaveSeat(Character& player);
/// Onto its feet, and beside the seat.
void getUp(Character& player);
/// With nothing below its feet, as who got off a helicopter in the air: nobody stands there.
bool fallsDeep(const Character& player);
/// Nobody is arrested or frozen in the air. Whoever sits stays on its chair.
void comeDown(Character& player);
/// A place, or the nearest one before the house for a giant who would be below a roof: no door is wide enough.
vec3 placeForGiant(Character& giant, vec3 place);
