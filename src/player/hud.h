// Texts and windows on the player's screen. Other people don't use them.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Camera;
class Picture;
class Text;

struct Hud {
    /// Up to three lines with possible actions, and the help line.
    Ref<::Text> ActionText, ActionText1, ActionText2, ActionStatic;
    std::string preAction, preAction1, preAction2, preActionStatic;  ///< their current texts
    Ref<::Text> gameMessage;    ///< the message to the player, in a line of its own
    float mesTimer = 0;         ///< seconds until the message disappears
    Ref<::Text> StatusText2;    ///< health, money and ammunition
    double deedTold = -100;     ///< when the player was last told about a witness
    Ref<::Text> Text;           ///< the panel about a person
    int passerBy = -1;          ///< slot of the last person the player could have spoken to
    double passedAt = 0;        ///< when the player could last speak to that person
    int addressee = -1;         ///< slot of the person the screen offers to speak to
    double addressedAt = -100;  ///< when the screen last offered that
    int hunter = -1;            ///< slot of the pursuer shown on the screen
    /// Open windows: speaking to everybody, the panel about a person, the locker, the thing in the hand.
    bool messageWindow = false, informationWindow = false, lockerWindow = false, itemWindow = false;
    Ref<Picture> PanelImage;  ///< the background of these windows
    int UIoff = 0;            ///< 1 while the icons are hidden, because the player is walking
    float OnOffUiTimer = 0;   ///< seconds until the icons appear or disappear
    ObjectRef toilet03;       ///< in front of the girls' restroom
};
