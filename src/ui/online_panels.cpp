// The chat, and the ghosts of those who play elsewhere.
#include "engine/ui/widget.h"
#include "ui/buttons.h"

namespace {
/// Closes the rest, and begins to ask for what others do.
void open(Main& main, std::string_view panel, const Ref<InputField>& name) {
    closeWindows(main);
    main.makeGhosts();
    main.ghostRoutine.resume();
    main.cmdRoutine.resume();
    Main::SetActive(Main::canvas, panel, true);
    if (name) name->text = main.env1.chatUserName;
    main.setButton();
}

void close(Main& main, std::string_view panel, const Ref<InputField>& name) {
    if (name) main.env1.chatUserName = name->text;
    main.envSave();
    main.chatOff();
    Main::SetActive(Main::canvas, panel, false);
}

void nextRoom(Main& main) {
    constexpr int japaneseRoom = 1, last = 4;
    int& room = main.env1.chatRoomNo;
    room = next(room, last);
    if (Main::English && room == japaneseRoom) room++;
    main.setButton();
}
}  // namespace

void Main::openChat() {
    open(*this, "Chat", ChatNameField);
    chatRoutine.resume();
    start(ChatUpdateNow());
}

void Main::openGhosts() { open(*this, "Ghost", GhostNameField); }

void Main::chatButtonClick(int button) {
    if (!ChatNameField || !ChatTextField) return;
    if (button == 1 && ChatTextField->text != preChatText) {
        preChatText = ChatTextField->text;
        webChat(ChatNameField->text, preChatText);
        webPosSendNow(ChatNameField->text);
    } else if (button == 2) {
        close(*this, "Chat", ChatNameField);
    } else if (button == 3) {
        nextRoom(*this);
        start(ChatUpdateNow());
    }
}

void Main::ghostButtonClick(int button) {
    if (!GhostNameField) return;
    if (button == 1) webPosSendNow(GhostNameField->text);
    if (button == 2) nextRoom(*this);
    if (button == 3) close(*this, "Ghost", GhostNameField);
}
