// Two sticks that appear under the player's thumbs: the left one walks, the right one turns the camera.
#pragma once
#include "engine/scene/component.h"

/// Receives the touches of one side of the screen. The left two fifths are for walking.
class TouchEventHandler final : public Component {
public:
    static constexpr float border = 0.4f;  ///< share of the screen's width
    /// In window pixels, with y upwards.
    std::function<void(vec2)> onBeginPress, onDrag;
    std::function<void()> onEndPress;

    void onStart() override;
    /// True if this touch starts this stick: it is on the stick's own side of the screen, and nobody is drawing on a
    /// blackboard. With keys for walking, the mouse turns the camera on the whole screen.
    bool isTouchOk(vec2 at) const;
    bool isLeft() const;
};

/// A stick that appears under the finger. Its knob follows the finger up to the rim. Hidden by a size of 0.
class FloatingStick : public Component {
public:
    static constexpr float _radius = 100;  ///< distance in screen units that the knob can move
    vec2 Position{0};                      ///< each from -1 to 1, up and right positive; the length is at most 1

    void onStart() override;
    void onSwitched(bool runs) override;

protected:
    explicit FloatingStick(const char* handler) : handler_(handler) {}

private:
    void OnBeginPress(vec2 at);
    void OnDrag(vec2 at);
    void OnEndDrag();
    void setKnob(vec2 offset);

    const char* handler_;  ///< the sibling object that receives the touches
    ObjectRef knob, cursor;
};

class Joystick final : public FloatingStick {
public:
    Joystick() : FloatingStick("TouchL") {}
    void onStart() override;
};

class JoystickR final : public FloatingStick {
public:
    JoystickR() : FloatingStick("TouchR") {}
    void onStart() override;
};
