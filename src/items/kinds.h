// The numbers by which people know what they hold and carry.
#pragma once
#include <string_view>

/// -1 for a thing that nobody can hold. `from` 100 leaves out foods, 200 also weapons: a toy chair is a chair.
int itemCode(std::string_view name, int from = 0);
