// Names and templates of things, and the bag.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/component.h"

struct ItemTables {
    std::vector<std::string> gameItems;                    ///< "templates": stored models by number
    std::vector<std::string> foods, weapons, items, hats;  ///< what can be given, by number
    std::vector<ObjectRef> inventory;                      ///< the five slots of the player's bag
    std::vector<vec3> inventoryOrgScale;                   ///< how large the things in the bag are
};
