// The lines and windows of the player; everybody else leaves them empty.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Camera;
class Picture;
class Text;

struct Hud {
    /// What can be done now, in up to three lines; and what the other buttons do.
    Ref<::Text> ActionText, ActionText1, ActionText2, ActionStatic;
    std::string preAction, preAction1, preAction2, preActionStatic;  ///< what they say
    Ref<::Text> gameMessage;                                         ///< news
    float mesTimer = 0;                                              ///< seconds for which news are still shown
    Ref<::Text> StatusText2;                                         ///< health, money, what is loaded
    double deedTold = -100;                                          ///< when it last told who saw a deed
    Ref<::Text> Text;                                                ///< about somebody
    int passerBy = -1;                                               ///< whom one could just speak to
    double passedAt = 0;                                             ///< when one could last speak to that one
    int addressee = -1;                                              ///< whom the lines offer to speak to
    double addressedAt = -100;                                       ///< when the lines last offered that
    int hunter = -1;                                                 ///< of the player, as the screen says
    /// Which window is open: words to the group, about somebody, the locker, the thing in the hand.
    bool messageWindow = false, informationWindow = false, lockerWindow = false, itemWindow = false;
    Ref<Picture> PanelImage;  ///< behind them
    int UIoff = 0;            ///< 1 while the icons are hidden: whoever walks on has no use for them
    float OnOffUiTimer = 0;   ///< seconds until they come or go
    ObjectRef toilet03;       ///< before the girls' restroom
};
