// Accessories: hats, glasses, ears, ribbons and others.
#pragma once
#include <string_view>

#include "engine/render/mesh.h"

/// The mesh of an accessory, by the name of the thing: "WinterHat", "Neko01", "megane3". Null when there is none.
MeshRef makeAccessory(std::string_view name);
bool isAccessory(std::string_view name);
/// Is this accessory worn on top of the hair, as ears, horns and bands are? There's no room for it under a hat.
bool standsOnHair(std::string_view name);
std::vector<std::string> accessoryNames();
