// Keeps people from walking into each other, and low heads away from the hips of others: a person who bends down or
// crouches keeps a distance, and the others make room (elbow_room.cpp).
#pragma once
#include <optional>

#include "engine/base/maths.h"

class Character;

/// True if another person stands or lies within this distance, on the same floor.
bool isAnybodyAt(vec3 place, float within, const Character& but);
/// True if the person's feet are moving, even if only to step aside.
bool isWalking(const Character& who);
/// True if there is room to pass a person at `there` on at least one side. Squeezing past in a narrow door doesn't
/// count as room.
bool hasRoomBeside(vec3 there, vec3 right);
/// True for narrow places where a standing person blocks the way: between two hedges, or between a table and the
/// lockers.
bool isPassage(vec3 place);
/// True for people who pray, talk or are held: they make room for nobody.
bool staysThere(const Character& who);
/// True if the person's head is as low as other people's hips: they crouch, kneel, tie a shoe, pick something up or are
/// tiny.
bool isBentLow(const Character& who);
/// The point on the floor below the head of a person who bends.
vec3 belowHead(const Character& who);
/// The point on the floor below the hips of a standing person.
vec3 belowHips(const Character& who);
/// How far a low head must stay from this standing or sitting person: more in front of them than behind.
float roomBefore(const Character& who, vec3 head);
/// True if somebody stands too close for this person to bend down.
bool isCrowded(const Character& who, vec3 place);
/// The height above `from` of the highest floor on which another person stands, near the line between the two places or
/// within `reach` beyond it: up a stair, or at the rim of a pool. Nothing if nobody is there.
std::optional<float> floorOfOthers(const Character& but, vec3 from, vec3 to, float reach);
/// Changes the velocity of a person with a low head so that it leads round people who stand or sit. A person at rest is
/// only moved away from people who can't make room.
vec3 roundOthers(const Character& low, vec3 way);
/// Changes the velocity of an upright person so that it leads past the shoulders of people who walk, and round people
/// who stand. Nobody walks through others or stops inside them.
vec3 pastOthers(const Character& who, vec3 way);
/// Called in each frame for a person who sits on the floor: moves the player back if they stop right in front of or
/// behind that person.
void keepPlayerOff(const Character& sitting);
