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
    // Chat
    Ref<InputField> ChatNameField, ChatTextField;
    Ref<::Text> ChatText;
    std::string preChatText;  ///< the line that is on its way to the server; empty when there is none
    // Other players, by the number of their ghost
    Ref<InputField> GhostNameField;
    std::vector<ObjectRef> netGhost;
    std::vector<Ref<Label>> netGhostName;
    std::vector<int> netGhostIsItemHave;            ///< what they hold; -1 nothing
    Running chatRoutine, ghostRoutine, cmdRoutine;  ///< while a panel of theirs is open
    std::vector<std::string> giftsTaken;  ///< commands of the server that have been followed, until it has cleared them
    ObjectRef givenFood;                  ///< on its way to another player: still in the hand, and of no use there
    // The lottery
    int kujiPrize = 0, kujiLevel = 0;
    int kujiNumber = 0, kujiNumber1 = 0, kujiNumber2 = 0, kujiNumber3 = 0,
        kujiNumber4 = 0;                         ///< the guess, and its digits
    bool kujiGuessed = false, kujiLeft = false;  ///< the ticket was handed in, or the player changed its mind
    Ref<AdsScript> ads;
};
