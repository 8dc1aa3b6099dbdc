// The Ferris wheel of the amusement park.
#pragma once
#include <vector>

#include "engine/scene/component.h"

class Character;

struct FerrisWheel {
    ObjectRef kanranAxis;  ///< the wheel's axle
    std::vector<ObjectRef> kanranGondra;
    quat kanranRest{1, 0, 0, 0};  ///< rotation of the axle at the start
    float kanranAxisAngle = 0;
    std::vector<int> kanranGondraRideCount;
    bool kanranRotate = false;
};

/// Puts the player into the gondola at the platform. They stand, and get off when they like.
void boardFerrisWheel(Character& player);
