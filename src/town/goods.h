// Goods in shops, and the furniture that the player has bought.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// Marks an object called "item" as a good in a shop. Furniture has the tag "Kagu" there, too.
class buy final : public Component {
public:
    std::string itemName;       ///< name of the thing the customer gets
    int price = 0;              ///< yen, or cents
    int no = 0;                 ///< the kind of a medicine or ticket; for other things their `itemCode`
    std::string name() const;   ///< the name in the prompt
    std::string offer() const;  ///< "(A)Buy Cola($1.20)"
    void read(const Data& data) override;
};

/// A piece of furniture that the player has put somewhere.
class Kagu final : public Component {
public:
    int no = -1;                 ///< slot in the saved list; -1 if the list was full
    std::vector<int> obstacles;  ///< in the navigation mesh, one for each wall or part
};
