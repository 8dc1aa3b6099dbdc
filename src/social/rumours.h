// Rumours about people who aren't there.
#pragma once
#include <string>

class Character;

/// Tells the player what others talk about, unless a more important message is shown.
void tellGossip(const std::string& text);
/// Tells the player something unimportant from nearby. It only replaces its own previous text, which is stored in
/// `before`.
void tellInPassing(const std::string& text, std::string& before);

/// Passes on a rumour, good ones first. False if there is none that the other person could hear.
bool tellRumour(Character& who, Character& other);
