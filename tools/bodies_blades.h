#pragma once
#include <string>

/// Swings each weapon eight times at a person 0.7 to 1.3 m away, prints how many blows hit, and films a swing from the
/// side. `only`: weapons whose names begin like this.
void measureBlades(const std::string& folder, const std::string& only);
