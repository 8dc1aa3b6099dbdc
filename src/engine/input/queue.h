// Everything that happens to the game comes through one queue, whether a real device or a script sent it.
#pragma once
#include <string>

#include "engine/input/input.h"

namespace input {
struct Event {
    enum class Kind : uint8_t { finger, key, text, composing, pad, axis, wheel, turn };
    Kind kind;
    int id = 0;        ///< number of a finger
    std::string name;  ///< of a key, button or axis; or the text
    Finger::Phase phase = Finger::Phase::began;
    vec2 position{0};
    float value = 0;  ///< of an axis or the wheel; 1 for down, 2 for a key that repeats
    vec3 turn{0};
    Device device = Device::touch;
};
void send(Event event);
/// For a computer without a touch screen, before anything was pressed: expects that keys and mouse will play.
void expectKeys();
/// Call it when the last gamepad is unplugged: texts then name the keys of the device that is left.
void forgetGamepad();
/// Releases everything that is held, for a window that goes into the background: it isn't told of releases.
void releaseEverything();

/// Turns what the system reports into events. Without a window there is nothing to ask.
void listenToDevices();
/// The capital letter that stands on a key. The key is given by its letter on an English keyboard.
char32_t letterOnKey(char englishLetter);
/// The system's part of typing: a phone's keyboard, and input methods.
void showKeyboard(vec4 field);
void hideKeyboard();
void closeDevices();
}  // namespace input
