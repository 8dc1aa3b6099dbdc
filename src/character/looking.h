// Whom the head turns to, and where the hands reach.
#pragma once
#include <array>
#include <optional>

#include "engine/base/maths.h"

/// Of the sea and of all pools.
inline constexpr float waterSurface = -0.3f;

struct Looking {
    std::optional<vec3> lookPoint;  ///< in the air, as long as there is something to see
    int lookTarget = -1;            ///< Character the head turns to
    int lookTarget2 = -1;           ///< Second look target, used by the card game
    bool lookTargetFlag = true;     ///< Lets the look-at code pick the nearest character by itself
    float lookWeight = 0;           ///< Blend weight and blend step count of the head turn
    int lookCount = 0;
    float afloat = 0;                ///< 1 for who swims: then the water carries the body, however deep it is
    std::array<float, 2> footing{};  ///< Ground under the left and the right foot, above the person's own height
};
