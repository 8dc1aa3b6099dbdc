#pragma once
#include <string>

#include "engine/scene/object.h"

class Character;

/// Watches every bone of the people near the camera, frame by frame, until this hour of a weekday (0 is Monday). The
/// camera goes where most people are. Prints movements that no real body makes, and writes each case to the folder.
/// Without `closely` it only checks places.
struct Watched {
    float fromHour, untilHour;
    int weekday;
    bool closely;
    enum class Player : uint8_t { idle, autopilot, whims, sneaks } player;
};
void watchMovements(const std::string& folder, const Watched& day);

/// Films scenes of a day, ten pictures a second, from beside a person who takes part.
void filmMovements(const std::string& folder, float fromHour);

/// The offset for a camera that sees most of a person or thing: at most `far`, with no wall in between.
vec3 roomBeside(const Object& star, float far);
/// Moves the camera there, or in front of the first wall.
void lookFrom(Object& eye, vec3 middle, vec3 aside);
