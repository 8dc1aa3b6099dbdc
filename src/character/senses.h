// What a person knows about the surroundings, updated now and then.
#pragma once
#include <array>
#include <vector>

#include "engine/base/maths.h"
#include "engine/physics/physics.h"

class Camera;

struct Senses {
    /// The kinds of people that `GetNearest0` can look for.
    enum NearestKind : int { living, dead, staff, human, undead, riding, humanDead, anybody, nearestKinds };
    static constexpr int nobody = -1, notAsked = -2;
    static constexpr float farAway = 99;  ///< distance of people who haven't been measured yet

    Ref<Camera> mainCamera;
    ObjectRef cameraTransform;     ///< the main camera's object
    float distCamera = 0;          ///< metres to the main camera
    vec3 transformForward{0};      ///< the direction in which the person faces
    std::vector<float> distCache;  ///< distance to everybody by slot; up to two seconds old
    /// The last answer for each kind: a slot, `nobody`, or `notAsked` if the distances are newer
    std::array<int, nearestKinds> nearest{notAsked, notAsked, notAsked, notAsked,
                                          notAsked, notAsked, notAsked, notAsked};
    Hit hit;  ///< what is under the player's crosshair
};
