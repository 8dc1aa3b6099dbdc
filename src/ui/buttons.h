// What the buttons of the panels do: a row for each. A panel's file holds its rows; `Main::onButtonClick` finds them.
#pragma once
#include <span>

#include "character/character.h"
#include "core/main_manager.h"

/// The first number that a button sends.
enum class UiPanel : int {
    Game,
    TopMenu,
    SetupMenu,
    Kakunin,  ///< the dialog that asks for a yes or no
    Mission,
    SmartPhone,
    CallContact,  ///< of the phone's rows; the button is a cast slot
    ContactTimeline,
    Wardrobe,  ///< the title's list; the button is the item
    DeleteContact,
    Chat,
    Ghost,
    Move,
    Kuji,
    Talk,
    HairColor,
    ClothColor
};

struct PanelButton {
    int button;
    void (*press)(Main& main, Character& player);
};
using PanelButtons = std::span<const PanelButton>;
PanelButtons gameButtons();
PanelButtons titleButtons();
PanelButtons setupButtons();
PanelButtons missionButtons();
PanelButtons phoneButtons();
PanelButtons moveButtons();

/// Is this line what the last press of a button was answered with?
bool isAnswer(const std::string& line);

/// `value` moved on within first..last, beginning again behind the last.
inline int next(int value, int last, int first = 0) { return value >= last ? first : value + 1; }
