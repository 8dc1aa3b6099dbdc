// One line per event on standard error; repeats of a line are counted, not printed again and again.
#pragma once
#include <functional>
#include <string>

/// Something the player need not know, printed only with --verbose or when tests ask for it.
void logNote(const std::string& line);
/// A fault the game can live with: a missing model, a wrong word in a scene.
void logFault(const std::string& line);

/// How many faults were reported so far; tests and the content check ask this.
int faultCount();
/// Sends faults to a function instead of standard error, on whatever thread they happen. Returns the function before.
using FaultReader = std::function<void(const std::string& line)>;
FaultReader setFaultReader(FaultReader reader);
void setVerbose(bool on);
