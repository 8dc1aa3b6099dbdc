// No body comes to lie, kneel or sit on another. Who bends, kneels or lies down does so beside others, never on them;
// who is limp is kept off the feet of the others, and the feet go round whoever lies still. Postures, dragging,
// tending, biting, injecting and falling all ask here.
#pragma once
#include "engine/base/maths.h"
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// Somebody lies so near, limp or asleep, that nobody else may crouch, sit or lie down there.
bool isOverSomebody(const Character& who, vec3 place);
/// A limp body lies across this seat or bed.
bool isLainOn(const Object& place);
/// Where somebody comes to stand beside `around`: that way from there, or on another side when one lies or stands
/// there.
vec3 placeToStand(const Character& who, vec3 around, vec3 way);
/// Beside the shoulder of somebody who lies, an arm away, on the side from which one comes unless there is no room.
vec3 placeBeside(const Character& who, const Character& lying);
/// The last steps there, with the eyes on the other one's face.
Routine<> stepBeside(Character& who, Ref<Character> lying);
/// To a hand of somebody who lies, away from its head and chest.
void stepToHand(Character& who, const Character& lying, vec3 hand);
/// Each frame of whoever lies there, limp or not.
void keepApart(Character& lying);
