// The numbers by which people know what they hold and carry.
#pragma once
#include <string_view>

/// -1 for a thing that nobody can hold.
int itemCode(std::string_view name);
