// Where somebody stands or walks who is with somebody: at its side, not in its way, and seen by whoever plays.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/ref.h"

class Character;

/// The leader is in a bus or the like, and this one isn't: there one waits beside it.
bool isBehindWalls(const Character& leader, const Character& who);
/// A grown-up beside a pupil who sits or lies on the ground or is dressed to swim, or the other way round.
bool keepsOff(const Character& who, const Character& leader);
/// Drives, swings or rides: nobody stands close. Nor does whoever keeps off.
bool needsRoom(const Character& leader, const Character& who);
/// Would the leader's swing hit it, or must it leave more room for another reason?
bool isTooNear(const Character& who, const Character& leader);
/// Whose hand somebody takes.
Ref<Character> sweetheartOf(const Character& who);

/// So far from the leader somebody stops: sweethearts stand close, and nobody stands before a bonnet.
vec3 offsetFromLeader(const Character& who, const Character& leader, vec3 usual);
/// Beside the player who runs, some on the left and some on the right: behind it they would be all that the eye sees.
/// Through a door one goes after the other.
vec3 laneBeside(const Character& who, const Character& player, vec3 velocity);
/// Whoever has arrived at the player stands at a side, near enough to be spoken to but not in its clothes, and hides
/// nobody from the eye that follows.
void standBeside(Character& who, const Character& leader);
/// At its sweetheart's side, hand in hand, at any pace; false for whoever goes alone.
bool walkHandInHand(Character& who);
