// Whom the head turns to, and where the hands reach.
#pragma once
#include <array>
#include <optional>

#include "engine/base/maths.h"

struct Looking {
    std::optional<vec3> lookPoint;   ///< in the air, as long as there is something to see
    int lookTarget = -1;             ///< slot of whom it looks at; -1 nobody
    bool lookTargetFlag = true;      ///< also looks at whoever is near by itself
    int lookTarget2 = -1;            ///< slot of whom it looks at before anybody else, at cards
    float lookWeight = 0;            ///< 0..1: how far the head has turned
    int lookCount = 0;               ///< how often it has: then it has seen enough
    float afloat = 0;                ///< 1: swims, carried by the water, however deep it is; -1: dives
    std::array<float, 2> footing{};  ///< Ground under the left and the right foot, above the person's own height
};
