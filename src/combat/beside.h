// No body comes to lie, kneel or sit on another. Who bends, kneels or lies down does so beside whoever lies there; who
// is limp is kept off the feet of the others, and the feet go round whoever lies still. Postures, dragging, tending,
// biting, injecting and falling ask here. For those who stand or sit there see character/bystanders.h.
#pragma once
#include <optional>

#include "engine/base/maths.h"
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// Limp, asleep, or getting up as long as the head is low; nobody who is carried.
bool liesThere(const Character& who);
/// From a place to the nearest head or trunk of others who lie there, limp or asleep: 3 metres at most.
float awayFromLying(const Character& who, vec3 place);
/// Somebody lies so near that nobody else may crouch, sit or lie down there.
bool isOverSomebody(const Character& who, vec3 place);
/// From the ground, and the head is still low.
bool isGettingUp(const Character& who);
/// A limp body lies across this seat or bed.
bool isLainOn(const Object& place);
/// Beside the shoulder of somebody who lies, an arm away, on the side from which one comes unless there is no room.
/// None while others stand all round.
std::optional<vec3> placeBeside(const Character& who, const Character& lying);
/// Nobody stands right ahead, where the head would be.
bool mayKneel(const Character& who);
/// The last steps there, with the eyes on the other one's face. False when there is no room to kneel down.
Routine<bool> stepBeside(Character& who, Ref<Character> lying);
/// To a hand of somebody who lies, away from its head and chest.
void stepToHand(Character& who, const Character& lying, vec3 hand);
/// Somebody tiny is held up by the collar, not dragged.
bool isHeldUp(const Character& who, const Character& by);
/// Each frame of whoever lies there, limp or not, or sits on the floor: the others make room.
void keepApart(Character& lying);
