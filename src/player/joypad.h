// The six round buttons of the screen.
#pragma once
#include "engine/scene/component.h"

class Main;
class Picture;
class Widget;

/// Sits on "PadA" .. "PadR" beside a PointerArea. It swells while it is pressed, and pulses after a tap; it is faint
/// while no line on the screen names it.
class Joypad final : public Component {
public:
    bool onClicked = false;  ///< tapped in this frame; a tap counts in no other
    bool onDown = false;     ///< held now

    void onStart() override;
    void onPhysicsStep() override { onClicked = false; }
    void onLateFrame() override;
    void onSwitched(bool runs) override;

private:
    bool isNamed() const;
    void Clicked();
    void Down();
    void Up();
    Routine<> clickButton();

    Ref<Picture> im;
    Ref<Widget> widget;
    float opacity = 1;  ///< of the picture at rest
    vec3 sc{1};         ///< size at rest
    Running pulse;
};

/// One of the six, on the screen or on the gamepad, by its letter. A press counts when it ends.
bool pressesButton(const Main& main, char letter);
bool holdsButton(const Main& main, char letter);
bool usesButtons(const Main& main);  ///< presses or holds any of them
