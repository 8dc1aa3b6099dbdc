// Where the head turns, and what the feet stand on.
#pragma once
#include <array>
#include <optional>

#include "engine/base/maths.h"

struct Looking {
    std::optional<vec3> lookPoint;  ///< a point to look at, as long as it is set
    int lookTarget = -1;            ///< slot of the person to look at, or -1
    bool lookTargetFlag = true;     ///< false: doesn't glance at people nearby; never set
    int lookTarget2 = -1;           ///< slot of the person to look at first, in card games
    float lookWeight = 0;           ///< how far the head has turned, 0..1
    int lookCount = 0;              ///< glances at the current person so far; after some the person loses interest
    float afloat = 0;               ///< 1: swims on the surface in any depth; -1: dives
    /// Height of the ground below the left and the right foot, above the person's position.
    std::array<float, 2> footing{};
};
