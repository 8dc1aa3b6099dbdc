// Button actions: each panel's file has a table with a row for each button, and `Main::onButtonClick` finds the row.
#pragma once
#include <span>

#include "character/character.h"
#include "core/main_manager.h"

/// The panel's number, which each button sends first.
enum class UiPanel : int {
    Game,
    TopMenu,
    SetupMenu,
    Kakunin,  ///< the dialog with a yes or no question
    Mission,
    SmartPhone,
    CallContact,  ///< a row of the phone; the button's number is the person's slot
    ContactTimeline,
    Wardrobe,  ///< the list at the title; the button's number is the item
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

/// True if this message came from the last button press.
bool isAnswer(const std::string& line);

/// The next value within first..last. After the last comes the first.
inline int next(int value, int last, int first = 0) { return value >= last ? first : value + 1; }
