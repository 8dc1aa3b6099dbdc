#pragma once
#include <span>
#include <string>

/// Whatever the player and others do that brings two bodies together, with girls and boys. Prints for how long one's
/// head or hands were at the other's hips or breast, and takes a picture of the worst moment; each moment goes to
/// standard error. `only`: deeds whose names begin like this, or like one of several with commas between. `players`: 0
/// is a girl, 1 a boy. `films`: all of each deed in pictures.
void watchDeeds(const std::string& folder, const std::string& only, std::span<const int> players, bool films);
