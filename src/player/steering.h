// What walking on two feet and shambling have in common.
#pragma once
#include "engine/base/maths.h"

class Character;

bool gyroView();
bool pushesStick(const Character& player);
/// What is ahead for the left stick: where the camera looks. Through the lens of a selfie it's where the player looks.
quat aheadOf(const Character& player);
/// Where the left stick points, seen from the camera, along the ground.
vec3 wayOf(const Character& player);
void turnBy(Character& player, float stick);
/// Whoever walks off gives back whatever it sat on, lay on or queued at, and ends its pose.
void leavePlaces(Character& player);
void endPoses(Character& player);
/// Moves by so much, as far as walls let it.
vec3 slide(Character& player, vec3 by);
/// Goes so many metres a second from now on; nobody starts, turns or stops in no time. Answers how far it got.
vec3 stepAlong(Character& player, vec3 way);
/// A step of whoever walks, shambles or rides on a back: past others, within the walls of a car, and afloat.
vec3 stepAmongOthers(Character& player, vec3 way);
/// Where somebody stands and looks, with the body and with the eye, as that was when it last changed.
class Bearing {
public:
    /// By so many metres, or by a turn with less than this cosine? Then the new one is kept.
    bool hasChanged(const Character& who, float step, float turn);

private:
    vec3 place_{0}, facing_{0}, view_{0};
};
/// Once a second: whoever has pushed the stick for a while and gets nowhere, to any side, stands beside it all again.
void helpOutOfCorner(Character& player);
