// Two sticks that appear under the thumbs: the left one walks, the right one looks.
#pragma once
#include "engine/scene/component.h"

/// Hears the fingers of one side of the screen. The left two fifths walk.
class TouchEventHandler final : public Component {
public:
    static constexpr float border = 0.4f;  ///< share of the screen's width
    /// Window pixels, y upwards.
    std::function<void(vec2)> onBeginPress, onDrag;
    std::function<void()> onEndPress;

    void onStart() override;
    /// Fingers come down on their own side, and not while somebody draws. Who walks with keys looks with the mouse.
    bool isTouchOk(vec2 at) const;
    bool isLeft() const;
};

/// Moves under the finger, is hidden by a size of 0, and lets its knob go along as far as its rim.
class FloatingStick : public Component {
public:
    static constexpr float _radius = 100;  ///< u that the knob can travel
    vec2 Position{0};                      ///< -1..1, up and right positive; never longer than 1

    void onStart() override;
    void onSwitched(bool runs) override;

protected:
    explicit FloatingStick(const char* handler) : handler_(handler) {}

private:
    void OnBeginPress(vec2 at);
    void OnDrag(vec2 at);
    void OnEndDrag();
    void setKnob(vec2 offset);

    const char* handler_;  ///< the sibling that hears the fingers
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
