// No body comes to lie, kneel or sit on another. Who bends, kneels or lies down does so beside others, never on them;
// who is limp is kept off the feet of the others, and the feet go round whoever lies still. No head comes to the hips
// of somebody who stands: the two keep apart, whoever came last. Postures, dragging, tending, biting, injecting,
// falling and all who walk or stand ask here.
#pragma once
#include <optional>

#include "engine/base/maths.h"
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// From a place to the nearest head or trunk of others who lie there, limp or asleep: 3 metres at most.
float awayFromLying(const Character& who, vec3 place);
/// Somebody lies so near that nobody else may crouch, sit or lie down there.
bool isOverSomebody(const Character& who, vec3 place);
/// Crouches, kneels, ties a shoe, picks something up or is tiny: the head is as low as the hips of those who stand.
bool isBentLow(const Character& who);
/// From the ground, and the head is still low.
bool isGettingUp(const Character& who);
/// The point of the floor that is below the head of whoever bends ...
vec3 belowHead(const Character& who);
/// ... and below the hips of whoever stands.
vec3 belowHips(const Character& who);
/// How far from somebody who stands or sits a low head stays: one sneaks up from behind, not before the knees.
float roomBefore(const Character& who, vec3 head);
/// Somebody stands so near that there is no room to bend down.
bool isCrowded(const Character& who, vec3 place);
/// Who else stands near the line between two places, or farther on up a stair or at the rim of a pool: how far the
/// floor of the highest one is above the first place. Nothing if nobody does.
std::optional<float> floorOfOthers(const Character& but, vec3 from, vec3 to, float reach);
/// The way of somebody low, in metres a second, led round those who stand or sit there. Who rests is led off those who
/// can't make room.
vec3 roundOthers(const Character& low, vec3 way);
/// The way of somebody upright, led past the shoulders of those who walk there. Who stands makes room by itself, and
/// may be whom one walks up to.
vec3 pastOthers(const Character& who, vec3 way);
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
/// Somebody tiny is held up by the collar, not dragged.
bool isHeldUp(const Character& who, const Character& by);
/// Each frame of whoever lies there, limp or not, or sits on the floor: the others make room.
void keepApart(Character& lying);
