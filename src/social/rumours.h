// What is said about people who aren't there.
#pragma once
#include <string>

class Character;

/// Tells the player what others tell each other, unless there is something that concerns it.
void tellGossip(const std::string& text);

/// Passes on a rumour, the good one first. False when there is none that the other one could hear.
bool tellRumour(Character& who, Character& other);
