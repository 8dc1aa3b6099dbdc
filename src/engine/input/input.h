// Fingers, keys and gamepads. The mouse counts as the first finger. Scripts send the same events as real devices.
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
    vec2 moved{0};     ///< pixels moved since the last frame
    Phase phase = Phase::began;
    bool onWidget = false;  ///< it went down on a widget, so the game world never gets it
};
const std::vector<Finger>& fingers();

/// Keys by their plain names and places on an English keyboard: "w", "space", "left shift", "escape".
bool keyDown(std::string_view key);
bool keyPressed(std::string_view key);  ///< the key went down in this frame
bool keyTyped(std::string_view key);    ///< pressed, or repeated while it is held
/// Letters typed this frame, as UTF-8.
const std::string& typed();
/// Text that an input method is still composing. Once the player has chosen it, it comes as `typed`.
const std::string& composing();

// The gamepad. The keyboard acts as one, too: W A S D are the left stick, the arrows the right one, J K U I the buttons
// A B X Y (space is A as well), Q and E the shoulders.
/// "left x", "left y", "right x", "right y", "left trigger", "right trigger": -1..1, up and right positive, exactly 0
/// in the dead zone.
float axis(std::string_view name);
/// "a", "b", "x", "y", "left shoulder", "right shoulder", "start", "back", "up", "down", "left", "right", ...
bool padDown(std::string_view button);
bool padPressed(std::string_view button);
bool padReleased(std::string_view button);

/// Button layout of gamepads that the system's library doesn't know: 0 as on Xbox pads, 1 as on Hori's pads for the
/// PS4.
void setPadLayout(int layout);

/// True if the player touches or clicks the screen to play. Sticks and pads on the screen are of no use otherwise.
bool playsOnScreen();
/// The letter by which this player knows the button 'A', 'B', 'X', 'Y', 'L' or 'R'. Players with keys get the letter on
/// their key.
char32_t letterOf(char32_t button);
std::string walkingKeys();  ///< "W A S D", as they stand on this keyboard

float wheel();
vec2 wheelPosition();  ///< where the mouse was meanwhile, in the same pixels as fingers
enum class Device : uint8_t { touch, mouse, keys, gamepad };
Device lastUsed();

void setGyroscope(bool on);
bool gyroscope(quat& attitude);  ///< attitude of the device, in a right-handed frame; false if it isn't known

// For scripts and tests. These events take the same path as those of real devices.
void sendFinger(int id, Finger::Phase phase, vec2 position);
void sendMouse(Finger::Phase phase, vec2 position);
void sendKey(std::string_view key, bool down);
void sendText(std::string_view text);
void sendPad(std::string_view button, bool down);
void sendAxis(std::string_view axis, float value);

void sendWheel(float notches, vec2 position = vec2(0));
/// Radians a second about the axes of the device.
void sendTurn(vec3 speed);

// For the widgets, which handle input before the game world does.
void takeFinger(int id);                ///< hides it from the world until it is lifted
void takePad(std::string_view button);  ///< hides a gamepad's button from the world until it is released
void takeKey(std::string_view key);     ///< hides a key from the world until it is released
void takeHeld();                        ///< hides every key and button that is down now
void takeStick(std::string_view side);  ///< "left" or "right": it rests at 0 for the remainder of this frame
void silence(bool on);                  ///< keys, buttons and sticks count as untouched; fingers still work
void arrowsLook(bool on);               ///< on: arrow keys are the right stick; off: they choose in a window
/// Begins typing into a field, and opens a phone's keyboard. `field` is left, top, width, height in pixels. Until
/// `stopTyping`, keys write and don't act as a gamepad.
void startTyping(vec4 field);
void stopTyping();

/// For the frame loop. Each finger, key and button changes once a frame at most: what came too fast waits for the next
/// one, so a press and its release both count.
void poll();
void stop();  ///< forgets everything that is held
}  // namespace input
