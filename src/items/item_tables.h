// Names and templates of things, and the bag.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/component.h"

struct ItemTables {
    /// Stored models by number: entries 39, 40 and 41 are the coins worth up to 50, up to 90 and more
    /// (Main::dropCoin); house loot and the music club draw from it
    std::vector<std::string> gameItems;
    /// Name tables of foods, weapons, items and hats (Main::getItemNo, Main::isHat, Main::hatNo)
    std::vector<std::string> foods, weapons, items, hats;
    /// The bag's five slots and the scale each item had before it went into the bag
    std::vector<ObjectRef> inventory;
    std::vector<vec3> inventoryOrgScale;
};
