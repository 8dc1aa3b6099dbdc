// The panel about a person.
#pragma once
#include <string>

class Character;

/// Opens the panel about a person. If it already shows that person, closes it.
void lookOver(Character& player, int whom);
/// "Class 2 #17"
std::string classAndNumber(const Character& who);
/// Class and number, or the job, and below it the club or office.
std::string roleAndOffice(const Character& who);
/// An activity in the current language: "in a lesson".
std::string activityName(int state);
