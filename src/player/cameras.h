// Eyes of the player, and what lies before them.
#pragma once
#include "engine/scene/component.h"

class Camera;
class Picture;

struct Cameras {
    Ref<Camera> mainCamera;    ///< The main camera
    ObjectRef subCamera;       ///< The second camera of the split-screen view
    float cameraDistance = 4;  ///< Distance of the orbit camera; setup buttons step it by 1
    /// A camera sway effect started by a button: strength, time left (4-6 s), turn rate (-15 to 15 degrees per
    /// second)
    float cameraEffect = 0, cameraEffectTimer = 0, cameraEffectRotateSpeed = 0;
    bool selfieMode = false;  ///< The phone camera faces the player; the player's phone action toggles it
    ObjectRef shadow;         ///< The player's blob shadow, moved under the player each frame
    /// The phone-camera frame and the sniper-scope frame (hidden at start)
    Ref<Picture> SmartPhoneFrame, ScopeFrame;
};
