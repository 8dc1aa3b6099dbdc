// What a person keeps of the surroundings, refreshed now and then.
#pragma once
#include <array>
#include <vector>

#include "engine/base/maths.h"
#include "engine/physics/physics.h"

class Camera;

struct Senses {
    /// Whom `GetNearest0` looks for.
    enum NearestKind : int { living, dead, staff, human, undead, riding, humanDead, anybody, nearestKinds };
    static constexpr int nobody = -1, notAsked = -2;
    static constexpr float farAway = 99;  ///< somebody who hasn't been measured yet

    Ref<Camera> mainCamera;
    ObjectRef cameraTransform;     ///< what the main camera sits on
    float distCamera = 0;          ///< metres to the main camera
    vec3 transformForward{0};      ///< where it faces
    std::vector<float> distCache;  ///< to everybody, by slot; up to two seconds old
    /// The last answer for each kind: a slot, `nobody`, or `notAsked` since the distances were refreshed
    std::array<int, nearestKinds> nearest{notAsked, notAsked, notAsked, notAsked,
                                          notAsked, notAsked, notAsked, notAsked};
    Hit hit;  ///< of its last look for something in the way
};
