// What is said about people who aren't there.
#pragma once
#include <string>

class Character;

/// Tells the player what others tell each other, unless there is something that concerns it.
void tellGossip(const std::string& text);
/// Tells the player what only goes on nearby: it stands over no other news than what was told `before` it.
void tellInPassing(const std::string& text, std::string& before);

/// Passes on a rumour, the good one first. False when there is none that the other one could hear.
bool tellRumour(Character& who, Character& other);
