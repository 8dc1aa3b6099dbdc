// The player's cameras, and pictures over their view.
#pragma once
#include <array>

#include "engine/scene/component.h"

class Camera;
class Picture;

struct Cameras {
    Ref<Camera> mainCamera;
    ObjectRef subCamera;       ///< the other half of a split view
    float cameraDistance = 4;  ///< from the settings; 0 is first person
    /// Moves the camera round the player for a while: distance in metres, seconds left, and degrees a second.
    float cameraEffect = 0, cameraEffectTimer = 0, cameraEffectRotateSpeed = 0;
    bool selfieMode = false;                             ///< the phone's camera looks at the player
    std::array<int, 6> posesAt{-1, -1, -1, -1, -1, -1};  ///< slots of the people at the places in a selfie
    Ref<Picture> SmartPhoneFrame, ScopeFrame;            ///< frames of the phone and the scope
    ObjectRef shadow;                                    ///< below a flying player
};
