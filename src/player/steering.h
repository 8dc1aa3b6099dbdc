// Moving on foot, for living players and zombies.
#pragma once
#include "engine/base/maths.h"

class Character;

bool gyroView();
bool pushesStick(const Character& player);
/// The direction that "up" on the left stick means: that of the camera. In a selfie it is the player's own.
quat aheadOf(const Character& player);
/// The direction of the left stick in the world, along the ground.
vec3 wayOf(const Character& player);
void turnBy(Character& player, float stick);
/// Gives back seats, beds and places in queues when the player walks away, and ends their pose.
void leavePlaces(Character& player);
void endPoses(Character& player);
/// Moves the player by this vector, as far as walls allow.
vec3 slide(Character& player, vec3 by);
/// Moves towards this velocity in metres a second. Speed changes take a moment. Returns how far the player got.
vec3 stepAlong(Character& player, vec3 way);
/// A step for walking players, zombies and riders on a back: round other people, within the walls of a vehicle, and
/// floating in deep water.
vec3 stepAmongOthers(Character& player, vec3 way);
/// A person's position and direction, and that of their camera, at the last change.
class Bearing {
public:
    /// True if the person has moved by `step` metres, or turned so far that the cosine is below `turn`. Then stores the
    /// new values.
    bool hasChanged(const Character& who, float step, float turn);

private:
    vec3 place_{0}, facing_{0}, view_{0};
};
/// Called once a second. If the player has pushed the stick for a while and can't move in any direction, puts them
/// beside the obstacles.
void helpOutOfCorner(Character& player);
