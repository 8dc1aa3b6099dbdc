// Keeps people from lying, kneeling or sitting on each other. People who bend, kneel or lie down do so beside a person
// on the ground; limp bodies are kept off other people's feet, and walking people go round them. For people who stand
// or sit see character/bystanders.h.
#pragma once
#include <optional>

#include "engine/base/maths.h"
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// True for people on the ground who are limp, asleep, or still getting up. Carried people don't count.
bool liesThere(const Character& who);
/// Distance from a place to the nearest head or trunk of another person on the ground, 3 metres at most.
float awayFromLying(const Character& who, vec3 place);
/// True if somebody on the ground is so near that nobody may crouch, sit or lie down here.
bool isOverSomebody(const Character& who, vec3 place);
/// True while a person gets up from the ground and their head is still low.
bool isGettingUp(const Character& who);
/// True if a limp body lies across this seat or bed.
bool isLainOn(const Object& place);
/// A free place an arm's length from the shoulder of a person on the ground, preferably on the side from which `who`
/// comes. Nothing while others stand all round.
std::optional<vec3> placeBeside(const Character& who, const Character& lying);
/// True if there is room ahead for the person's head.
bool mayKneel(const Character& who);
/// Takes the last steps to that place, looking at the other person's face. False if there is no room to kneel.
Routine<bool> stepBeside(Character& who, Ref<Character> lying);
/// Moves a person to a hand of somebody on the ground, away from the head and chest.
void stepToHand(Character& who, const Character& lying, vec3 hand);
/// True if the person is so small beside `by` that they are held up by the collar instead of being dragged.
bool isHeldUp(const Character& who, const Character& by);
/// Called in each frame for a person who lies, or sits on the floor: makes the others leave room.
void keepApart(Character& lying);
