// Ceremonies in the gym: students stand in rows, staff at the side, and the principal's routine plays a list of
// speeches.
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
    float pause;  ///< seconds until the next speech
    const char* movement = nullptr;
};

/// This person's place in the rows of eight, one class behind the other.
vec3 placeInRows(const Character& who);
/// Walks to this person's place in the gym. False if they don't belong there or can't get through.
Routine<bool> standInGym(Character& who);
/// Stays until the principal ends the event, or until this person is called away.
Routine<> stayInGym(Character& who);
/// Turns everybody in the gym to the front again.
void turnToFront(int event);
/// Plays the speeches, and skips speakers who aren't there.
Routine<> playSpeeches(Character& principal, std::span<const Speech> speeches);
/// Ends the event for this person.
void dismiss(Character& who);
