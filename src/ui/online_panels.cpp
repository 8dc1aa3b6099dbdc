// The chat, and the figures of other players.
#include "engine/ui/widget.h"
#include "services/web_text.h"
#include "ui/buttons.h"
#include "ui/windows.h"

namespace {
/// Closes other windows, opens this one, and starts asking the host for news.
void open(Main& main, std::string_view panel, const Ref<InputField>& name) {
    // Has to come before the routines are started, since it also calls chatOff.
    closeWindows(main);
    main.makeGhosts();
    main.ghostRoutine = main.start(main.UserUpdate());
    main.cmdRoutine = main.start(main.CmdUpdate());
    Main::SetActive(Main::canvas, panel, true);
    if (name) {
        name->text = web::plainName(main.env1.chatUserName);
        // The cleaned name goes back into the field as well as into the settings, so that the
        // player sees the name that is used.
        name->changed = [&main, name](const std::string& typed) {
            main.env1.chatUserName = name->text = web::plainName(typed);
        };
    }
    main.setButton();
}

void close(Main& main, std::string_view panel) {
    main.chatOff();
    // Keeps the name and the room, which are changed only in memory until now.
    main.envSave();
    Main::SetActive(Main::canvas, panel, false);
}

void nextRoom(Main& main) {
    constexpr int japaneseRoom = 1, last = 4;
    int& room = main.env1.chatRoomNo;
    room = next(room, last);
    // Players in English skip room 1: if the next room would be 1, they get 2.
    if (Main::English && room == japaneseRoom) room++;
    main.setButton();
}
}  // namespace

void Main::openChat() {
    open(*this, "Chat", ChatNameField);
    // The enter key does the same as the send button.
    if (ChatTextField) ChatTextField->entered = [this] { chatButtonClick(1); };
    chatRoutine = start(ChatUpdate());
    start(ChatUpdateNow());
}

void Main::openGhosts() { open(*this, "Ghost", GhostNameField); }

void Main::chatButtonClick(int button) {
    if (!ChatNameField || !ChatTextField) return;
    if (button == 1 && !ChatTextField->text.empty()) {
        // Empties the field while its text is sent, so a second press finds nothing to send.
        webChat(ChatNameField->text, std::exchange(ChatTextField->text, ""));
        webPosSendNow(ChatNameField->text);
    } else if (button == 2) {
        close(*this, "Chat");
    } else if (button == 3) {
        nextRoom(*this);
        // Asks at once, so that the new room's messages don't have to wait for chatRoutine.
        start(ChatUpdateNow());
    }
}

// The numbers differ from those of the chat: here 2 changes the room and 3 closes the panel.
void Main::ghostButtonClick(int button) {
    if (!GhostNameField) return;
    if (button == 1) webPosSendNow(GhostNameField->text);
    if (button == 2) nextRoom(*this);
    if (button == 3) close(*this, "Ghost");
}
