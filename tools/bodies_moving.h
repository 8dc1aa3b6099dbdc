#pragma once
#include <string>

#include "engine/scene/object.h"

class Character;

/// Every bone of whoever is near the eye, from frame to frame, until this clock of a weekday (0 is Monday); the eye is
/// where most people are. Prints what no body does, and writes each case into the folder. With less than a close look,
/// only places count.
struct Watched {
    float fromHour, untilHour;
    int weekday;
    bool closely;
    enum class Player : uint8_t { idle, autopilot, whims, sneaks } player;
};
void watchMovements(const std::string& folder, const Watched& day);

/// A day's scenes as strips, ten pictures a second, from beside somebody who takes part.
void filmMovements(const std::string& folder, float fromHour);

/// The way from somebody or something to where an eye sees most of it: up to so far, with no wall in between.
vec3 roomBeside(const Object& star, float far);
/// Puts the eye there, or before the first wall.
void lookFrom(Object& eye, vec3 middle, vec3 aside);
