// Walking: planning the path to the goal, and the step along it in each frame.
#pragma once
#include "character/character.h"

/// The last part of a person's frame: a step along the path.
void walkOn(Character& who);
void setPace(Character& who, float pace);  ///< animates the legs for this speed; 0 stands
/// Within this distance in metres a person has arrived.
inline constexpr float nearEnough = 0.4f;
/// The person that `who` follows, unless they are where `who` may not go.
Ref<Character> followed(const Character& who);
/// Puts a standing person on the ground. Paths lead over steps as over a slope, so people who stop there would hang in
/// the air.
void standOnStep(Character& who);
/// Walks to exactly this point, without `goalBias`.
Routine<bool> walkRightTo(Character& who, vec3 pos);
/// Starts walking without waiting to arrive, for activities that do something on the way: to a point, or to a person
/// who may be moving.
void runTo(Character& who, vec3 point);
void runTo(Character& who, const Character& other);
/// At the goal, or as near as possible.
inline bool hasArrived(const Character& who) { return who.isGoal || who.isGoal2; }
/// One frame of a person in the helicopter.
void flyOn(Character& who);

// planning.cpp
void planWay(Character& who);           ///< plans the path to the goal
bool isWayBlocked(Character& who);      ///< true if something new blocks the path
void openWayOut(const Character& who);  ///< opens a hut that somebody has shut

// footsteps.cpp
void leaveFootsteps(Character& who);   ///< records the player's way where the mesh ends, for followers
bool walkInFootsteps(Character& who);  ///< follows these footsteps; false where the mesh reaches
