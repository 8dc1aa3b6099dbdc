// The panel that tells about somebody.
#pragma once
#include <string>

class Character;

/// Opens the player's panel about somebody, or closes it when it tells of the same person.
void lookOver(Character& player, int whom);
/// "Class 2 #17"
std::string classAndNumber(const Character& who);
/// Class and number, or what somebody works as, and below it the club or office.
std::string roleAndOffice(const Character& who);
/// What somebody does, in the language in use: "in a lesson".
std::string activityName(int state);
