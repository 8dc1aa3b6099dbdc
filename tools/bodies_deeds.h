#pragma once
#include <span>
#include <string>

/// Plays everything that brings two bodies close together, and reports where heads or hands come too close to the
/// other's body, so that the game can prevent it. Takes a picture of the worst moment and prints each moment to
/// standard error. `only`: deeds whose names begin like one of these parts, separated by commas. `players`: 0 girl, 1
/// boy. `films`: pictures of the whole deed.
void watchDeeds(const std::string& folder, const std::string& only, std::span<const int> players, bool films);
