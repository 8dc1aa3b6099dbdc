// Fingers, keys and gamepads. The mouse is the first finger. State comes from events, and scripts send the same events.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"

namespace input {
struct Finger {
    enum class Phase : uint8_t { began, moved, still, ended, cancelled };
    int id = 0;
    vec2 position{0};  ///< pixels of the window, y grows downwards
    vec2 moved{0};     ///< since the last frame
    Phase phase = Phase::began;
    bool onWidget = false;  ///< it went down on a widget: the world never hears of it
};
const std::vector<Finger>& fingers();

/// Keys by their plain names and places on an English keyboard: "w", "space", "left shift", "escape".
bool keyDown(std::string_view key);
bool keyPressed(std::string_view key);  ///< this frame
bool keyReleased(std::string_view key);
bool keyTyped(std::string_view key);  ///< pressed, or repeated while it is held
/// Letters typed this frame, as UTF-8.
const std::string& typed();
/// What an input method is still composing; it comes as typed once it is chosen.
const std::string& composing();

// The gamepad. The keyboard plays it too: W A S D the left stick, arrows the right one, J K U I the buttons A B X Y
// (space is A as well), Q and E the shoulders.
/// "left x", "left y", "right x", "right y", "left trigger", "right trigger": -1..1, up and right positive, exactly 0
/// in the dead zone.
float axis(std::string_view name);
/// "a", "b", "x", "y", "left shoulder", "right shoulder", "start", "back", "up", "down", "left", "right", ...
bool padDown(std::string_view button);
bool padPressed(std::string_view button);
bool padReleased(std::string_view button);

/// Gamepads that nobody knows tell only numbers: 0 counts buttons as Xbox pads do, 1 as Hori's pads for the PS4.
void setPadLayout(int layout);

/// Is the screen touched or clicked to play? Sticks and pads on it are of no use to others.
bool playsOnScreen();
/// What to call a button, 'A', 'B', 'X', 'Y', 'L' or 'R', to this player: who plays with keys reads what stands on
/// them.
char32_t letterOf(char32_t button);
std::string walkingKeys();  ///< "W A S D", as they stand on this keyboard

float wheel();
vec2 wheelPosition();  ///< of the mouse meanwhile, as a finger's
enum class Device : uint8_t { touch, mouse, keys, gamepad };
Device lastUsed();

void setGyroscope(bool on);
bool gyroscope(quat& attitude);  ///< of a right-handed device frame

// What a script or a test does: the same path as a real finger.
void sendFinger(int id, Finger::Phase phase, vec2 position);
void sendMouse(Finger::Phase phase, vec2 position);
void sendKey(std::string_view key, bool down);
void sendText(std::string_view text);
void sendPad(std::string_view button, bool down);
void sendAxis(std::string_view axis, float value);

void sendWheel(float notches, vec2 position = vec2(0));
/// Radians a second about the axes of the device.
void sendTurn(vec3 speed);

// For the widgets, which take their turn before the world.
void takeFinger(int id);                ///< the world doesn't hear of it until it is lifted
void takePad(std::string_view button);  ///< the same for a press on the gamepad
void takeKey(std::string_view key);     ///< the same for a key
void takeHeld();                        ///< the same for every key and button that is down now
void takeStick(std::string_view side);  ///< "left" or "right": it rests for everybody else in this frame
void silence(bool on);                  ///< keys, pads and sticks answer nothing; fingers still do
void arrowsLook(bool on);               ///< else they choose in a window, and are no stick
/// Opens the keyboard of a phone; left, top, width, height in pixels. Until one stops, keys write and play no gamepad.
void startTyping(vec4 field);
void stopTyping();

/// For the frame loop. Each finger, key and button changes once a frame at most: what came too fast waits for the next
/// one, so a press and its release both count.
void poll();
void stop();  ///< forgets everything that is held
}  // namespace input
