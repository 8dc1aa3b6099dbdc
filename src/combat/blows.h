// Blows by fists, feet, blades and clubs.
#pragma once
#include "engine/routine/routine.h"

class Character;

/// Starts a kick, or a swing of the thing in the hand, which hits the people it reaches. The third of three quick kicks
/// is the hardest.
void kickAt(Character& who, bool hard = false);
void swingAt(Character& who, const char* movement);
/// Called once a frame: hurts people when the vehicle hits them. Bicycles and boats only push them.
void runOver(Character& driver);
/// Called once a frame for a walking giant: hurts small people under the foot.
void trample(Character& giant);
/// Makes a thrown thing hurt the people it hits.
void makeDangerous(Character& thrower, class Object& thing);
