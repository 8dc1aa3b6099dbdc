// Fists, feet, blades and clubs.
#pragma once
#include "engine/routine/routine.h"

class Character;

/// Begins a kick, or a swing of what the hand holds, and lands it on whoever it meets. The last of three kicks is the
/// hardest.
void kickAt(Character& who, bool hard = false);
void swingAt(Character& who, const char* movement);
/// Once a frame: whoever the vehicle has run into is hurt. Bicycles and boats only push past.
void runOver(Character& driver);
/// Once a frame, of a giant who walks: the small under its foot are hurt.
void trample(Character& giant);
/// On something that flies, because somebody threw it: hurts whom it hits.
void makeDangerous(Character& thrower, class Object& thing);
