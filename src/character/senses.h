// What a person keeps of the surroundings, refreshed now and then.
#pragma once
#include <vector>

#include "engine/base/maths.h"
#include "engine/physics/physics.h"

struct Senses {
    float distCamera = 0;          ///< Distance to the camera, refreshed each frame
    std::vector<float> distCache;  ///< Distances to every cast slot, refreshed every 2 s
    /// Cached results of the nearest-character queries by kind, -2 not yet computed
    int nearest0 = -2, nearest7 = -2;
    vec3 transformForward{0};  ///< Facing direction cached each frame
    Hit hit;                   ///< Scratch result of the character's ray casts
};
