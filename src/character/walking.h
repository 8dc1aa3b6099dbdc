// Walking: the way to where somebody is going, and each frame's step along it.
#pragma once
#include "character/character.h"

/// The last stage of a person's frame: on along the path, at its own speed.
void walkOn(Character& who);
void setPace(Character& who, float pace);  ///< of its legs; 0 stands
/// This close to the goal somebody has arrived.
inline constexpr float nearEnough = 0.4f;
/// Whom it walks after, unless that one is where it may not go.
Ref<Character> followed(const Character& who);
/// Where the ground has a step, ways lead over a slope, and at the foot of some stairs a way goes on through the air.
/// Whoever stops there stands on the ground.
void standOnStep(Character& who);
/// To a point, and not to `goalBias` beside it.
Routine<bool> walkRightTo(Character& who, vec3 pos);
/// Sets out without waiting to arrive, for whoever looks about while it runs: to a point, or to somebody who may be
/// moving, too.
void runTo(Character& who, vec3 point);
void runTo(Character& who, const Character& other);
/// Is where it was going, or as near as it gets.
inline bool hasArrived(const Character& who) { return who.isGoal || who.isGoal2; }
/// One frame of whoever goes by helicopter.
void flyOn(Character& who);

// planning.cpp
void planWay(Character& who);           ///< to where it is going
bool isWayBlocked(Character& who);      ///< by something that stands there only now
void openWayOut(const Character& who);  ///< of a hut that somebody has shut

// footsteps.cpp
void leaveFootsteps(Character& who);   ///< where the mesh ends, for whoever follows
bool walkInFootsteps(Character& who);  ///< false where the mesh leads on
