// Keeps the texts of the player's buttons steady. In a crowd people come and go, and each of them would use (A). So a
// text stays until it no longer applies, or until another one has waited for its button for a second. A press always
// does what the screen showed when the thumb went down. If the player moves, turns or presses something, the texts
// change at once.
#pragma once
#include <array>
#include <string>
#include <string_view>

#include "player/steering.h"

class Prompts {
public:
    /// Called in each frame before anything is offered.
    void follow(const Character& player);
    /// True if this text has to wait for the one that is shown. An action that takes the frame uses all buttons.
    bool mustWait(std::string_view text, bool takesFrame);
    bool hasWaited() const { return hasWaited_; }  ///< a text had to wait in this frame
    /// True if a text waited for another one that has disappeared.
    bool hasWaitedInVain() const;
    void letGo();                      ///< ends all waiting in this frame
    void show(std::string_view text);  ///< "(A)Talk (B)Follow me"
    void help(std::string_view text);  ///< shows a help text, "(B)Crouch", which doesn't depend on the place
    /// True if the player saw this text when pressing. A text that is too new can't be meant.
    bool isMeant(char letter, std::string_view text, bool isHelp) const;
    /// The number of the person named in the line that is being pressed; 0 if there is none.
    int whomPressed() const;
    void finish(bool isPressed);

private:
    struct Deed {
        std::string what;  ///< the text without numbers, which may count down
        int whom = -1;     ///< the number behind "#"
        bool isHelp = false;
        bool isLike(const Deed& other) const;
    };
    struct Rival {
        Deed deed;
        double since = -100, last = -100;
        bool hasStayed(const Deed& now, double enough);
    };
    struct Button {
        Deed before, now, next;  ///< the previous text, the visible one, and the one after this frame
        Deed meant;              ///< the visible text when the thumb went down
        Rival rival;             ///< another text that waits for this button
        bool isOffered = false, willBeOffered = false;  ///< whether `now` and `next` are offers, not help texts
        bool isDown = false, isPressed = false, isWaitedFor = false;
        double since = -100;  ///< time at which `now` appeared
    };
    /// The buttons whose texts are kept steady. (X) is for blows and balls, which can't wait, and (Y) and (L) do no
    /// harm.
    static constexpr std::string_view letters = "ABR";
    static Deed deedOf(std::string_view text, char letter);
    void feel(const Character& player);
    void startOver();
    void change(Button& button, char letter) const;

    std::array<Button, letters.size()> buttons_;
    Bearing bearing_;  ///< the player's position and direction at their last action
    double movedAt_ = -100, pressedAt_ = -100;
    bool isAtRest_ = false;  ///< the player isn't doing anything
    bool hasWaited_ = false, isLetGo_ = false;
};
