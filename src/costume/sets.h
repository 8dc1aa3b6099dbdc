// Clothes of the wardrobe that are worn piece by piece.
#pragma once
#include <string>

class Character;

/// Which set somebody wears, and how often it was chosen since it was put on.
struct WornSet {
    std::string name;
    int step = 0;
};
WornSet setOf(const Character& who);
void wearSet(Character& who, const WornSet& set);
