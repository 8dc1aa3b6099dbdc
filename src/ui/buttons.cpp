#include "ui/buttons.h"

#include "character/everybody.h"
#include "engine/ui/widget.h"
#include "ui/dialog.h"
#include "ui/move_menu.h"

namespace {
PanelButtons buttonsOf(UiPanel panel) {
    switch (panel) {
        case UiPanel::Game:
            return gameButtons();
        case UiPanel::TopMenu:
            return titleButtons();
        case UiPanel::SetupMenu:
            return setupButtons();
        case UiPanel::Mission:
            return missionButtons();
        case UiPanel::SmartPhone:
            return phoneButtons();
        case UiPanel::Move:
            return moveButtons();
        default:
            return {};
    }
}

/// True for buttons that are pressed again and again, such as zooming and turning. They make no sound.
bool isSilent(UiPanel panel, int button) {
    return (panel == UiPanel::Game && (button == 11 || button == 12)) ||
           (panel == UiPanel::TopMenu && (button == 13 || button == 14));
}

std::string lastAnswer;

/// Remembers the player's message if pressing a button changes it.
class Listener {
public:
    Listener() : before_(line()) {}
    ~Listener() {
        if (const std::string now = line(); now != before_) lastAnswer = now;
    }

private:
    static std::string line() {
        const Ref<Character> player = person(Character::playerNo);
        return player && player->gameMessage ? player->gameMessage->text() : "";
    }
    const std::string before_;
};
}  // namespace

bool isAnswer(const std::string& line) { return !line.empty() && line == lastAnswer; }

void Main::onButtonClick(int panelNo, int button) {
    if (!loadComplete) return;
    const Listener listener;
    UiPanel panel = UiPanel(panelNo);
    switch (panel) {  // these panels make their own sounds, or none
        case UiPanel::ClothColor:
            return clothColorEditWindowButtonClick(button);
        case UiPanel::HairColor:
            return hairColorEditWindowButtonClick(button);
        case UiPanel::Talk:
            return talkWindowButtonClick(button);
        case UiPanel::Kakunin:
            return answerDialog(*this, button == 1);
        case UiPanel::Kuji:
            return kujiButtonClick(button);
        case UiPanel::Chat:
            chatButtonClick(button);
            if (button != 1) return;  // sending a line makes a sound
            break;
        case UiPanel::Ghost:
            return ghostButtonClick(button);
        default:
            break;
    }
    if (!isSilent(panel, button)) playSound(se22);
    cc = person(playerNo);
    if (!cc) return;
    switch (panel) {
        case UiPanel::Wardrobe:
            return wardrobeButtonClick(button);
        case UiPanel::CallContact:
            return callContact(button);
        case UiPanel::ContactTimeline:
            return showTimeline(button);
        case UiPanel::DeleteContact:
            return askForDeleting(*this, button);
        case UiPanel::Move:
            if (goTo(*this, *cc, button)) return;
            break;
        default:
            break;
    }
    for (const PanelButton& one : buttonsOf(panel))
        if (one.button == button) return one.press(*this, *cc);
}
