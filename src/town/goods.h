// What shops sell, and the furniture that the player has bought.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// On a good in a shop, an object called "item". Furniture carries the tag "Kagu" there too.
class buy final : public Component {
public:
    std::string itemName;       ///< of what is handed over
    int price = 0;              ///< yen, or cents
    int no = 0;                 ///< which medicine or ticket it is; otherwise the number the thing is known by
    std::string name() const;   ///< as a prompt calls it
    std::string offer() const;  ///< "(A)Buy Cola($1.20)"
    void read(const Data& data) override;
};

/// A piece of furniture that stands where the player put it.
class Kagu final : public Component {
public:
    int no = -1;                 ///< its place in the saved list; -1 for a piece that found no room there
    std::vector<int> obstacles;  ///< people walk round it; a room has walls
};
