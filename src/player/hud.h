// The lines and windows of the player; everybody else leaves them empty.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Camera;
class Picture;
class Text;

struct Hud {
    /// Prompt lines "/Canvas/Game/ActionText", "/Canvas/Game/ActionText (1)", "/Canvas/Game/ActionText (2)" and the
    /// help line "/Canvas/Game/ONOFF/ActionStatic"
    Ref<::Text> ActionText, ActionText1, ActionText2, ActionStatic;
    /// Last texts written to the four prompt lines; a line is rewritten only when its text changes
    std::string preAction, preAction1, preAction2, preActionStatic;
    Ref<::Text> Text;         ///< General HUD text "/Canvas/Game/Text"
    Ref<::Text> StatusText2;  ///< The player's status line "/Canvas/Game/StatusText2"
    Ref<::Text> gameMessage;  ///< The player's message line "/Canvas/Game/Message"
    float mesTimer = 0;       ///< Life of the player's message line (11 s)
    float timer6 = 0;         ///< Cooking time of the player's dish
    /// Which of the player's windows is open
    bool messageWindow = false, informationWindow = false, lockerWindow = false, itemWindow = false;
    Ref<Picture> PanelImage;  ///< Full-screen panel "/Canvas/Game/Panel" (hidden at start)
    /// The player's help panel is hidden (UIoff 1) after 1.5 s of continuous movement input and shown again (UIoff
    /// 0, timer back to 1.5 s) when the input stops
    int UIoff = 0;
    float OnOffUiTimer = 0;
    Ref<Camera> mainCamera;  ///< The main camera and its transform
    ObjectRef cameraTransform;
    ObjectRef toilet03;  ///< The third toilet stall "School/Toilet/Toilet03"
};
