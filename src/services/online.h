// Chat, other players, the lottery and videos.
#pragma once
#include <string>
#include <vector>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class AdsScript;
class InputField;
class Label;
class Text;

struct Online {
    /// Address of the server that chat, other players and the lottery live on: a setting of the build, or of the
    /// command line. Without one the game doesn't show them.
    static std::string webHost;
    /// The chat and ghost panels' fields and the last chat line sent
    Ref<InputField> ChatNameField, ChatTextField, GhostNameField;
    Ref<::Text> ChatText;
    std::string preChatText;
    /// Other players' ghost avatars, their name labels and the item each holds
    std::vector<ObjectRef> netGhost;
    std::vector<Ref<Label>> netGhostName;
    std::vector<int> netGhostIsItemHave;
    /// The chat, ghost and command polling routines: they run while a panel of theirs is open
    Running chatRoutine, ghostRoutine, cmdRoutine;
    std::vector<std::string> giftsTaken;  ///< Commands of the server that have been followed, until it has cleared them
    ObjectRef givenFood;                  ///< On its way to another player: still in the hand, and of no use there
    /// The lottery: the four digits and the guessed number, the current prize and level
    int kujiNumber = 0, kujiPrize = 0, kujiLevel = 0, kujiNumber1 = 0, kujiNumber2 = 0, kujiNumber3 = 0,
        kujiNumber4 = 0;
    bool kujiGuessed = false, kujiLeft = false;  ///< The ticket was handed in, or the player changed its mind
    Ref<AdsScript> ads;                          ///< The video-ads component
};
