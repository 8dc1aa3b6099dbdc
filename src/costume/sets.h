// What the wardrobe puts on that has no outfit's number.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Character;

/// On the body of an adult, and gone with it: what was chosen over the outfit, whatever else is changed.
class MadeUp final : public Component {
public:
    bool isZombie = false;  ///< only the skin
    std::string colours;    ///< of the clothes; none are the usual ones
};

struct WornSet {
    std::string name;         ///< of clothes that are worn piece by piece, ...
    int step = 0;             ///< ... and how often they were chosen since they were put on
    std::vector<int> extras;  ///< entries of the wardrobe: an apron, make-up, other colours
};
WornSet setOf(const Character& who);
void wearSet(Character& who, const WornSet& set);
