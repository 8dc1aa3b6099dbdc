// References to the panels under "/Canvas".
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Picture;
class Text;

struct Panels {
    static inline ObjectRef canvas;  ///< "/Canvas", which contains all panels
    // Parts of the game's screen.
    int UImode = 0;          ///< how many parts the player has hidden
    ObjectRef ONOFFUI;       ///< the icons at the top right
    Ref<::Text> StatusText;  ///< day, time and number of people
    Ref<::Text> text;
    Ref<Picture> PanelImage;     ///< the background of its windows
    Ref<::Text> GreenTimerText;  ///< the remaining time of a boost

    ObjectRef talkWindow;
    Ref<::Text> talkInfoWindow, talkInfo2Window;     ///< information about the partner, and the line about romance
    ObjectRef MobileView;                            ///< the rows of the phone
    std::vector<std::vector<std::string>> timeLine;  ///< each person's timeline on the phone, by slot
    ObjectRef PlayerNameField, LoverNameField;
    int KakuninMode = 0, KakuninVAR = 0;  ///< the dialog's question, and the number of what it is about

    static inline std::vector<ObjectRef> mission;  ///< rows of the list of goals
    int missionMax = 30;
    std::vector<std::string> missionJ, missionE;  ///< three texts for each goal: its name, the money and the points
    /// The tips of the question mark, by language and device.
    uint32_t hintsRead = 0;  ///< hints shown since the start of this game, one bit for each
    std::vector<std::string> help, helpE, HelpSpa, help_iOS, helpE_iOS, HelpSpa_iOS;
};
