// What the player presses and pushes, whatever it is done with: screen, gamepad or keys. Everybody asks here.
#include "core/main_manager.h"
#include "engine/input/input.h"
#include "player/joypad.h"
#include "player/joystick.h"

namespace {
/// A press counts when it ends.
bool pressed(const Ref<Joypad>& pad, std::string_view button) {
    return (pad && pad->onClicked) || input::padReleased(button);
}
bool held(const Ref<Joypad>& pad, std::string_view button) { return (pad && pad->onDown) || input::padDown(button); }
}  // namespace

bool Main::buttonA() const { return pressed(_joypadA, "a"); }
bool Main::buttonB() const { return pressed(_joypadB, "b"); }
bool Main::buttonX() const { return pressed(_joypadX, "x"); }
bool Main::buttonY() const { return pressed(_joypadY, "y"); }
bool Main::buttonL() const { return pressed(_joypadL, "left shoulder"); }
bool Main::buttonR() const { return pressed(_joypadR, "right shoulder"); }

bool pressesButton(const Main& main) {
    const std::pair<const Ref<Joypad>&, std::string_view> all[] = {{main._joypadA, "a"},
                                                                   {main._joypadB, "b"},
                                                                   {main._joypadX, "x"},
                                                                   {main._joypadY, "y"},
                                                                   {main._joypadL, "left shoulder"},
                                                                   {main._joypadR, "right shoulder"}};
    return std::any_of(std::begin(all), std::end(all),
                       [](const auto& one) { return pressed(one.first, one.second) || held(one.first, one.second); });
}

bool Main::buttonAdown() const { return held(_joypadA, "a"); }
bool Main::buttonXdown() const { return held(_joypadX, "x"); }
bool Main::buttonLdown() const { return held(_joypadL, "left shoulder"); }
bool Main::buttonRdown() const { return held(_joypadR, "right shoulder"); }

float Main::joystickLx() const {
    return _joystickL && _joystickL->Position.x != 0 ? _joystickL->Position.x : input::axis("left x");
}
float Main::joystickLy() const {
    return _joystickL && _joystickL->Position.y != 0 ? _joystickL->Position.y : input::axis("left y");
}
float Main::joystickRx() const { return input::axis("right x"); }
float Main::joystickRy() const { return input::axis("right y"); }
float Main::joystickAxis3() const { return input::axis("right x"); }
