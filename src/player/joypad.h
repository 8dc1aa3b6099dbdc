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

/// Is any of the six pressed or held, here or on the gamepad?
bool pressesButton(const Main& main);
