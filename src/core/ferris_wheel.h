// The Ferris wheel of the amusement park.
#pragma once
#include <vector>

#include "engine/scene/component.h"

class Character;

struct FerrisWheel {
    ObjectRef kanranAxis;  ///< The Ferris wheel: its axle, gondolas, angle, riders per gondola and whether it turns
    std::vector<ObjectRef> kanranGondra;
    quat kanranRest{1, 0, 0, 0};  ///< of the axle, before it turns
    float kanranAxisAngle = 0;
    std::vector<int> kanranGondraRideCount;
    bool kanranRotate = false;
};

/// Into the gondola at the platform. The player stands in it, and gets off when it likes.
void boardFerrisWheel(Character& player);
