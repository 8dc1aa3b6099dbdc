// Where followers stand and walk: at the leader's side, not in the way, and visible to the player.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/ref.h"

class Character;

/// True if the leader is in a vehicle such as a bus and the follower isn't. The follower waits beside it.
bool isBehindWalls(const Character& leader, const Character& who);
/// True if one of the two is an adult and the other a student, and the leader sits or lies on the ground, or one of
/// them is dressed for the water or for bed. They keep a distance then.
bool keepsOff(const Character& who, const Character& leader);
/// True if the leader drives, swings or rides, or the two keep a distance for another reason.
bool needsRoom(const Character& leader, const Character& who);
/// True if the leader's swing would hit the follower, or the follower should keep more distance for another reason.
bool isTooNear(const Character& who, const Character& leader);
/// The partner whose hand this person holds.
Ref<Character> sweetheartOf(const Character& who);

/// The follower's place relative to the leader: close for partners, and never in front of a vehicle.
vec3 offsetFromLeader(const Character& who, const Character& leader, vec3 usual);
/// A follower's place beside the running player, some on the left and some on the right: behind, they would fill the
/// picture. They pass doors one after the other.
vec3 laneBeside(const Character& who, const Character& player, vec3 velocity);
/// Places a follower who has reached the player: at one side, near enough to be spoken to, and hiding nobody from the
/// camera.
void standBeside(Character& who, const Character& leader);
/// Walks hand in hand with the partner at any speed. False if this person walks alone.
bool walkHandInHand(Character& who);
