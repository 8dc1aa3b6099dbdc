// Sticks and pads on the screen.
#pragma once
#include "engine/scene/component.h"

class Joypad;
class Joystick;
class JoystickR;

struct Pads {
    Ref<Joystick> _joystickL;  ///< The on-screen left and right sticks
    Ref<JoystickR> _joystickR;
    Ref<Joypad> _joypadA, _joypadB, _joypadX, _joypadY, _joypadL, _joypadR;  ///< The six on-screen pad buttons
};
