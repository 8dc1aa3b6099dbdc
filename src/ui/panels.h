// Handles into the panels under "/Canvas".
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Picture;
class Text;

struct Panels {
    static inline ObjectRef canvas;  ///< The UI root "/Canvas"
    int UImode = 0;                  ///< HUD mode chosen in the setup menu (0 full HUD, higher values hide parts of it)
    ObjectRef ONOFFUI;               ///< The on-off button group of the game panel
    Ref<::Text> StatusText;          ///< The game panel's status line (day, time, head counts)
    Ref<::Text> text;                ///< The game panel's text line
    Ref<Picture> PanelImage;         ///< The image on the game panel; the talk window switches it off
    Ref<::Text> GreenTimerText;      ///< Shows the remaining Boost time
    ObjectRef talkWindow;            ///< The talk window of the player's conversations
    Ref<::Text> talkInfoWindow, talkInfo2Window;  ///< The two information lines of the talk window
    ObjectRef MobileView;                         ///< Content of the phone's timeline view
    ObjectRef PlayerNameField, LoverNameField;    ///< Input fields for the player's and the lover's display names
    int KakuninMode = 0, KakuninVAR = 0;          ///< What the confirm dialog confirms and its argument
    std::vector<std::vector<std::string>> timeLine;  ///< The phone's timeline: up to 20 lines for each person
    /// The mission rows of the mission panel, one per mission, made by Main::loadMission
    static inline std::vector<ObjectRef> mission;
    int missionMax = 30;  ///< The mission table
    std::vector<std::string> missionJ, missionE;
    /// Tips shown by the help button
    std::vector<std::string> help, helpE, HelpSpa, help_iOS, helpE_iOS, HelpSpa_iOS;
    std::vector<std::string> firstTips, toldTips;  ///< those for newcomers; and what the button has told already
};
