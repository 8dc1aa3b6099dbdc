// What stands on the player's buttons. In a crowd others come and go, and each of them wants (A): so what is shown
// stays until it is gone, or until something else has waited for its button for a second; and a press does what stood
// there when the thumb went down. Whoever walks, turns or presses something gets at once what is there then.
#pragma once
#include <array>
#include <string>
#include <string_view>

#include "player/steering.h"

class Prompts {
public:
    /// In each frame, before anything is offered.
    void follow(const Character& player);
    /// Does this have to wait for what is shown? What takes the frame leaves no button to others.
    bool mustWait(std::string_view text, bool takesFrame);
    bool hasWaited() const { return hasWaited_; }  ///< something, in this frame
    /// Has nobody said again what something waited for?
    bool hasWaitedInVain() const;
    void letGo();                      ///< then nothing waits any longer in this frame
    void show(std::string_view text);  ///< "(A)Talk (B)Follow me"
    void help(std::string_view text);  ///< "(B)Crouch", which is there whatever one stands before
    /// Is it this that the thumb went down for? Whatever is new is meant by nobody yet.
    bool isMeant(char letter, std::string_view text, bool isHelp) const;
    /// Whose number stood in the line that is pressed in this frame; 0: nobody's.
    int whomPressed() const;
    void finish(bool isPressed);

private:
    struct Deed {
        std::string what;  ///< without figures, which count down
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
        Deed before, now, next;  ///< what it was for; what the screen says; what it will say after this frame
        Deed meant;              ///< as the thumb went down
        Rival rival;             ///< would like to have it
        bool isOffered = false, willBeOffered = false;  ///< `now` and `next` are about something there, not for help
        bool isDown = false, isPressed = false, isWaitedFor = false;
        double since = -100;  ///< when `now` came
    };
    /// (X) is for blows and balls, which can't wait, and (Y) and (L) do no harm.
    static constexpr std::string_view letters = "ABR";
    static Deed deedOf(std::string_view text, char letter);
    void feel(const Character& player);
    void startOver();
    void change(Button& button, char letter) const;

    std::array<Button, letters.size()> buttons_;
    Bearing bearing_;  ///< as the player did something last
    double movedAt_ = -100, pressedAt_ = -100;
    bool isAtRest_ = false;  ///< what changes now does so without the player
    bool hasWaited_ = false, isLetGo_ = false;
};
