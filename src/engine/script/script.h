// Play scripts. A script is a text that says what a person does and what is expected, one step a line. It uses the same
// input path as a finger, so whatever works here works for a player.
//
//     tap /Canvas/TopMenu/Button          press a widget; waits up to 5 s until a finger could
//     hold /Canvas/PadL for 2 s           keep a finger on it ...
//     hold /Canvas/StickL towards 0 1 for 3 s
//                                         ... or drag it, -1..1 of half the widget's size, up and right positive
//     finger 640 360 to 700 360 for 2 s   a finger anywhere: pixels from the upper left of the picture
//     mouse 640 360                       the mouse button: a click, or dragged like the finger
//     thumb 150 600 to 150 500            a second finger that stays down during further steps, until: thumb up
//     key w for 2 s                       also: key down w, key up w
//     pad a for 0.2 s                     a gamepad's button; also: pad down a, pad up a
//     axis "left y" 1                     a gamepad's stick, until it is set again
//     type "hello"
//     wait 3 s                            frame time
//     wait until clock >= 08:40 within 600 s
//     expect text /Canvas/Game/StatusText contains "Mon"
//     when exists /Canvas/Menu == yes tap /Canvas/Menu/Close
//                                         does a step only if a condition holds, for what depends on chance
//     picture gate.png
//     film jump each 0.1 s                one picture after another while the script goes on: jump-000.png ...
//     film ends
//     hear lunch                          records the sound to lunch.wav, until ...
//     hear ends                           ... and prints how loud each second was
//     print clock
//     # a comment
//
// Other files register facts (clock, text ...) and further steps; each script_*.cpp of the game begins with a list of
// its own. A step that fails ends the script with its file and line. From a pipe (mkfifo), steps are played as they are
// written, and the game pauses in between.
#pragma once
#include <functional>
#include <string>
#include <vector>

namespace script {
using Words = std::vector<std::string>;

/// Registers a fact. `expect state 5 == freetime` asks "state" with the words {"5"}. An empty answer means "no".
void addFact(const std::string& name, std::function<std::string(const Words&)> answer);
/// Registers a step. It returns the reason why it failed, or an empty text.
void addStep(const std::string& name, std::function<std::string(const Words&)> act);

/// Inserts steps after the current one, for a step that stands for several.
void insert(const std::vector<std::string>& lines);

/// False if the file can't be read; the reason is printed.
bool load(const std::string& file);
/// Call it before each frame: takes the steps that are due.
void advance();
bool running();
bool failed();
/// Sets the folder for pictures.
void setPictureFolder(const std::string& folder);
}  // namespace script
