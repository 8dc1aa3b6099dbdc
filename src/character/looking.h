// Whom the head turns to, and where the hands reach.
#pragma once
#include <array>

#include "engine/base/maths.h"

struct Looking {
    int lookTarget = -1;         ///< Character the head turns to
    int lookTarget2 = -1;        ///< Second look target, used by the card game
    bool lookTargetFlag = true;  ///< Lets the look-at code pick the nearest character by itself
    float lookWeight = 0;        ///< Blend weight and blend step count of the head turn
    int lookCount = 0;
    std::array<float, 2> footing{};  ///< Ground under the left and the right foot, above the person's own height
};
