// Handles into the panels under "/Canvas".
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Picture;
class Text;

struct Panels {
    static inline ObjectRef canvas;  ///< "/Canvas", above all panels
    // On the game's own
    int UImode = 0;          ///< how much of it the player has hidden
    ObjectRef ONOFFUI;       ///< the icons at the top right
    Ref<::Text> StatusText;  ///< day, time and how many people there are
    Ref<::Text> text;
    Ref<Picture> PanelImage;     ///< behind its windows
    Ref<::Text> GreenTimerText;  ///< how long a boost lasts

    ObjectRef talkWindow;
    Ref<::Text> talkInfoWindow, talkInfo2Window;     ///< who one talks to, and what one may hope for
    ObjectRef MobileView;                            ///< rows of the phone
    std::vector<std::vector<std::string>> timeLine;  ///< what it shows of each person, by slot
    ObjectRef PlayerNameField, LoverNameField;
    int KakuninMode = 0, KakuninVAR = 0;  ///< what the dialog asks, and about which thing

    static inline std::vector<ObjectRef> mission;  ///< rows of the goals
    int missionMax = 30;
    std::vector<std::string> missionJ, missionE;  ///< three texts each: the goal, money, points
    /// What the question mark says, by language and device.
    uint32_t hintsRead = 0;  ///< since this game began, a bit for each
    std::vector<std::string> help, helpE, HelpSpa, help_iOS, helpE_iOS, HelpSpa_iOS;
};
