#pragma once
#include <string>

/// Eight blows with each thing that is swung, at whoever stands 0.7 to 1.3 m away: how many hit. Takes pictures of each
/// swing from the side. `only`: things whose name begins like this.
void measureBlades(const std::string& folder, const std::string& only);
