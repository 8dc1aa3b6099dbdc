// The six round buttons on a touch screen.
#pragma once
#include "engine/scene/component.h"

class Main;
class Picture;
class Widget;

/// Attached to "PadA" to "PadR", beside a PointerArea. The button grows while it is pressed, pulses after a tap, and is
/// faint while no text on the screen uses it.
class Joypad final : public Component {
public:
    bool onClicked = false;  ///< tapped in this frame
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
    float opacity = 1;  ///< the picture's usual opacity
    vec3 sc{1};         ///< the usual size
    Running pulse;
};

/// True if the button with this letter is pressed, on the screen or the gamepad. A press counts when it ends.
bool pressesButton(const Main& main, char letter);
bool holdsButton(const Main& main, char letter);
bool usesButtons(const Main& main);  ///< true if any button is pressed or held
