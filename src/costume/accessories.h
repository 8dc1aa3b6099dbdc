// Hats, glasses, ears, ribbons and what else hangs on a person.
#pragma once
#include <string_view>

#include "engine/render/mesh.h"

/// By the name of the thing: "WinterHat", "Neko01", "megane3". Nothing when there is none.
MeshRef makeAccessory(std::string_view name);
bool isAccessory(std::string_view name);
/// Ears, horns and bands do: a hat has no room for them.
bool standsOnHair(std::string_view name);
std::vector<std::string> accessoryNames();
