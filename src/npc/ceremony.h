// Ceremonies in the gym: pupils in rows, staff at the side, and a list of speeches that the principal's routine plays.
//
//     constexpr Speech opening[] = {{emcee, "卒業式を\n始めます", "We will start \n the graduation celemony", 3}, ...
//     co_await playSpeeches(principal, opening);
#pragma once
#include <span>

#include "character/character.h"

enum Speaker : uint8_t { emcee, head, pupils };
struct Speech {
    Speaker who;
    const char *japanese, *second;
    float pause;  ///< until the next one
    const char* movement = nullptr;
};

/// Rows of eight, one class behind the other.
vec3 placeInRows(const Character& who);
/// Takes the own place in the gym; false for who has no business there, or can't get through.
Routine<bool> standInGym(Character& who);
/// Stays until the principal ends the event, or is called away from it.
Routine<> stayInGym(Character& who);
/// Everybody who stands in the gym for it faces the front, however they have turned meanwhile.
void turnToFront(int event);
/// Whoever isn't there to speak is skipped.
Routine<> playSpeeches(Character& principal, std::span<const Speech> speeches);
/// For this person the event is over.
void dismiss(Character& who);
