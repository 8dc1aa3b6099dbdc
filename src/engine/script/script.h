// A play of the game as a text: what a person does and what is expected, one step a line. It drives the game through
// the same input path as a finger, so whatever works here works for a player.
//
//     tap /Canvas/TopMenu/Button          press a widget; waits up to 5 s until a finger could
//     hold /Canvas/PadL for 2 s           keep a finger on it ...
//     hold /Canvas/StickL towards 0 1 for 3 s
//                                         ... or drag it, -1..1 of half the widget's size, up and right positive
//     finger 640 360 to 700 360 for 2 s   one that comes down at a place of the picture, in points from its upper left
//     mouse 640 360              its button: a click, or dragged like the finger
//     thumb 150 600 to 150 500            another one that stays while further steps press, until: thumb up
//     key w for 2 s                       also: key down w, key up w
//     pad a for 0.2 s                     a gamepad's button; also: pad down a, pad up a
//     axis "left y" 1                     a gamepad's stick, until it is set again
//     type "hello"
//     wait 3 s                            frame time
//     wait until clock >= 08:40 within 600 s
//     expect text /Canvas/Game/StatusText contains "Mon"
//     when exists /Canvas/Menu == yes tap /Canvas/Menu/Close
//                                         a step that is done only if something is so, where chance decides
//     picture gate.png
//     film jump each 0.1 s                one picture after the other while the play goes on: jump-000.png ...
//     film ends
//     hear lunch                          what one hears goes to lunch.wav, until ...
//     hear ends                           ... then each second's loudness is told
//     print clock
//     # a comment
//
// Facts (clock, text ...) and further steps are registered by whoever knows them; each script_*.cpp of the game begins
// with a list of its own. A step that fails ends the script with its file and line. From a pipe (mkfifo) steps are
// played as they are written, and the game rests in between.
#pragma once
#include <functional>
#include <string>
#include <vector>

namespace script {
using Words = std::vector<std::string>;

/// Answers a question: `expect state 5 == freetime` asks "state" with the words {"5"}. An empty answer is "no".
void addFact(const std::string& name, std::function<std::string(const Words&)> answer);
/// A step of its own. An answer is the reason why it failed.
void addStep(const std::string& name, std::function<std::string(const Words&)> act);

/// For a step that stands for several: they follow it.
void insert(const std::vector<std::string>& lines);

/// False, with a printed reason, when the file can't be read.
bool load(const std::string& file);
/// Does what is due before the next frame.
void advance();
bool running();
bool failed();
/// Where pictures go.
void setPictureFolder(const std::string& folder);
}  // namespace script
