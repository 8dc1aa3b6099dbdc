// Eyes of the player, and what lies before them.
#pragma once
#include <array>

#include "engine/scene/component.h"

class Camera;
class Picture;

struct Cameras {
    Ref<Camera> mainCamera;
    ObjectRef subCamera;       ///< the other half of a split view
    float cameraDistance = 4;  ///< as the settings say; 0 looks through the player's eyes
    /// A swing round the player: metres away, seconds left, degrees a second.
    float cameraEffect = 0, cameraEffectTimer = 0, cameraEffectRotateSpeed = 0;
    bool selfieMode = false;                             ///< the phone's camera looks at the player
    std::array<int, 6> posesAt{-1, -1, -1, -1, -1, -1};  ///< who has which place in such a picture
    Ref<Picture> SmartPhoneFrame, ScopeFrame;            ///< what one looks through
    ObjectRef shadow;                                    ///< below a flying player
};
