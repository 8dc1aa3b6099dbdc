// The names and templates of things, and what is in the player's bag.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/component.h"

struct ItemTables {
    std::vector<std::string> gameItems;                    ///< names of the stored models, by number
    std::vector<std::string> foods, weapons, items, hats;  ///< names of what the player can be given, by number
    std::vector<ObjectRef> inventory;                      ///< the five slots of the player's bag
    std::vector<vec3> inventoryOrgScale;  ///< the size of each thing in the bag, which is scaled to 0 meanwhile
};
