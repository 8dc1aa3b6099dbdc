// Who runs after whom, as others are told of it.
#pragma once
#include <string>

#include "engine/routine/routine.h"
#include "engine/scene/object.h"

class Character;

/// For each frame of the player: who is after it and why stands on the screen for as long as that lasts.
void showHunt(Character& player);
/// What goes on among others, with {who}, {other} and the {reason} filled in.
void tellGossip(const std::string& text, const Character& who, const Character& other);
/// Before the door, for as long as somebody is where it may not go. False when that one is gone, or takes too long.
Routine<bool> lieInWait(Character& who, Ref<Character> other);
