// Chases, and how the player is told about them.
#pragma once
#include <string>

#include "engine/routine/routine.h"
#include "engine/scene/object.h"

class Character;

/// Called in each frame for the player: shows who is chasing them and why, for as long as it lasts.
void showHunt(Character& player);
/// Tells the player what others do, with {who}, {other} and {reason} filled in.
void tellGossip(const std::string& text, const Character& who, const Character& other);
/// Waits outside the door while the hunted person is where the hunter may not go. False if they are gone or take too
/// long.
Routine<bool> lieInWait(Character& who, Ref<Character> other);
