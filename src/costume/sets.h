// What the wardrobe puts on that has no outfit's number.
#pragma once
#include <string>
#include <vector>

class Character;

struct WornSet {
    std::string name;         ///< of clothes that are worn piece by piece, ...
    int step = 0;             ///< ... and how often they were chosen since they were put on
    std::vector<int> extras;  ///< entries of the wardrobe: an apron, make-up, other colours
};
WornSet setOf(const Character& who);
void wearSet(Character& who, const WornSet& set);
