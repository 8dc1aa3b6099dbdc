// What the player's buttons do, apart from walking and looking: an ordered list of entries. The first entry that
// applies shows its prompt, hears the buttons, and as a rule ends the list for this frame. So the order is the priority
// between competing actions, and a new action is one new entry in actions.cpp.
#pragma once
#include <functional>
#include <span>
#include <string>
#include <vector>

class Character;

struct Action {
    enum class Ends : uint8_t { always, whenPressed, never };
    struct Button {
        char letter;  ///< 'A' 'B' 'X' 'Y' 'L' 'R'; 'a' 'x' 'l' 'r' while it is held
        void (*effect)(Character& player);
    };

    std::string_view name;  ///< for whoever reads the list
    bool (*applies)(Character& player);
    /// Names the buttons: "(A)Sit down". Written into the same string in every frame, so that it costs no memory; see
    /// `wording` in ui/texts.h. None: no prompt.
    void (*prompt)(Character& player, std::string& text) = nullptr;
    void (Character::*line)(const std::string&) = nullptr;  ///< which of the prompt lines; none: the usual one
    std::vector<Button> buttons;                            ///< the first one that is pressed counts
    Ends ends = Ends::always;
    void (*meanwhile)(Character& player) = nullptr;  ///< what goes on in every frame, buttons or not
};

/// Runs through a list in its order.
void runActions(Character& player, std::span<const Action> actions);
/// All of them, in their order.
std::span<const Action> playerActions();
