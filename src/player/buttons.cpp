// The player's buttons and sticks on all devices: touch screen, gamepad and keys. All code asks here.
#include "core/main_manager.h"
#include "engine/input/input.h"
#include "player/joypad.h"
#include "player/joystick.h"

namespace {
// Each row ties a letter to its two sources. `pad` points to a member, so the table can be
// constant while `main.*one.pad` fetches the pad that is there at the moment of asking.
struct PadButton {
    char letter;
    Ref<Joypad> Pads::* pad;  ///< on the screen
    std::string_view name;    ///< on the gamepad
};
constexpr PadButton all[] = {{'A', &Pads::_joypadA, "a"},
                             {'B', &Pads::_joypadB, "b"},
                             {'X', &Pads::_joypadX, "x"},
                             {'Y', &Pads::_joypadY, "y"},
                             {'L', &Pads::_joypadL, "left shoulder"},
                             {'R', &Pads::_joypadR, "right shoulder"}};

// On the gamepad a press counts when the button is let go, not when it goes down. Without a pad on
// the screen, the gamepad alone decides.
bool isPressed(const Main& main, const PadButton& one) {
    const Ref<Joypad>& pad = main.*one.pad;
    return (pad && pad->onClicked) || input::padReleased(one.name);
}
bool isHeld(const Main& main, const PadButton& one) {
    const Ref<Joypad>& pad = main.*one.pad;
    return (pad && pad->onDown) || input::padDown(one.name);
}
}  // namespace

// A letter that has no row in the table gives false.
bool pressesButton(const Main& main, char letter) {
    return std::ranges::any_of(all, [&](const PadButton& one) { return one.letter == letter && isPressed(main, one); });
}
bool holdsButton(const Main& main, char letter) {
    return std::ranges::any_of(all, [&](const PadButton& one) { return one.letter == letter && isHeld(main, one); });
}
// Asks for both, since a gamepad's press counts only at the release, and until then the button is
// merely held.
bool usesButtons(const Main& main) {
    return std::ranges::any_of(all, [&](const PadButton& one) { return isPressed(main, one) || isHeld(main, one); });
}

bool Main::buttonA() const { return pressesButton(*this, 'A'); }
bool Main::buttonB() const { return pressesButton(*this, 'B'); }
bool Main::buttonX() const { return pressesButton(*this, 'X'); }
bool Main::buttonY() const { return pressesButton(*this, 'Y'); }
bool Main::buttonL() const { return pressesButton(*this, 'L'); }
bool Main::buttonR() const { return pressesButton(*this, 'R'); }

bool Main::buttonAdown() const { return holdsButton(*this, 'A'); }
bool Main::buttonXdown() const { return holdsButton(*this, 'X'); }
bool Main::buttonLdown() const { return holdsButton(*this, 'L'); }
bool Main::buttonRdown() const { return holdsButton(*this, 'R'); }

// Each axis chooses its source by itself: the stick on the screen goes first, and exactly 0 there
// leaves the axis to `input::axis`. With the screen's stick at (0.4, 0), x is 0.4 and y comes from
// `input::axis`.
float Main::joystickLx() const {
    return _joystickL && _joystickL->Position.x != 0 ? _joystickL->Position.x : input::axis("left x");
}
float Main::joystickLy() const {
    return _joystickL && _joystickL->Position.y != 0 ? _joystickL->Position.y : input::axis("left y");
}
float Main::joystickRx() const { return input::axis("right x"); }
float Main::joystickRy() const { return input::axis("right y"); }
float Main::joystickAxis3() const { return input::axis("right x"); }
