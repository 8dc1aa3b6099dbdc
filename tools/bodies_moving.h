#pragma once
#include <string>

/// Every bone of whoever is near the eye, from frame to frame, until this clock; the eye is where most people are.
/// Prints what no body does, and writes each case into the folder.
void watchMovements(const std::string& folder, float fromHour, float untilHour);

/// A day's scenes as strips, ten pictures a second, from beside somebody who takes part.
void filmMovements(const std::string& folder, float fromHour);
