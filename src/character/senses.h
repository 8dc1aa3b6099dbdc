// What a person keeps of the surroundings, refreshed now and then.
#pragma once
#include <array>
#include <vector>

#include "engine/base/maths.h"
#include "engine/physics/physics.h"

struct Senses {
    /// Whom `GetNearest0` looks for.
    enum NearestKind : int { living, dead, staff, human, undead, riding, humanDead, anybody, nearestKinds };
    static constexpr int nobody = -1, notAsked = -2;
    static constexpr float farAway = 99;  ///< somebody who hasn't been measured yet

    float distCamera = 0;          ///< Distance to the camera, refreshed each frame
    std::vector<float> distCache;  ///< Distances to every cast slot, refreshed every 2 s
    /// The last answer for each kind: a slot, `nobody`, or `notAsked` since the distances were refreshed
    std::array<int, nearestKinds> nearest{notAsked, notAsked, notAsked, notAsked,
                                          notAsked, notAsked, notAsked, notAsked};
    vec3 transformForward{0};  ///< Facing direction cached each frame
    Hit hit;                   ///< Scratch result of the character's ray casts
};
