// Chat, other players online, the lottery and videos.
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
    /// The address of the server for chat, other players and the lottery. It's set at build time or on the command
    /// line. Without it the game doesn't offer them.
    static std::string webHost;
    // Chat
    Ref<InputField> ChatNameField, ChatTextField;
    Ref<::Text> ChatText;
    std::string preChatText;  ///< the line being sent to the server; empty when there is none
    // Other players, indexed by the number of their ghost
    Ref<InputField> GhostNameField;
    std::vector<ObjectRef> netGhost;
    std::vector<Ref<Label>> netGhostName;
    std::vector<int> netGhostIsItemHave;            ///< the number of the thing they hold, or -1
    Running chatRoutine, ghostRoutine, cmdRoutine;  ///< run while the chat or ghost panel is open
    std::vector<std::string> giftsTaken;            ///< gifts that the player has got, but that the server still lists
    ObjectRef givenFood;  ///< food being given to another player: it's still in the hand, but can't be used
    // The lottery
    int kujiPrize = 0, kujiLevel = 0;
    int kujiNumber = 0, kujiNumber1 = 0, kujiNumber2 = 0, kujiNumber3 = 0,
        kujiNumber4 = 0;                         ///< the number the player guesses, and its digits
    bool kujiGuessed = false, kujiLeft = false;  ///< did the player hand in the ticket, or change their mind?
    Ref<AdsScript> ads;
};
