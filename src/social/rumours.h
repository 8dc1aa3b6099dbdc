// What is said about people who aren't there.
#pragma once
class Character;

/// Passes on a rumour, the good one first. False when there is none that the other one could hear.
bool tellRumour(Character& who, Character& other);
