// Clothes and make-up of the wardrobe that have no outfit number.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Character;

/// Part of the body of an adult. Keeps what the player has chosen besides the outfit. It stays when the outfit changes,
/// and goes with the body.
class MadeUp final : public Component {
public:
    bool isZombie = false;  ///< has the skin of a zombie, and nothing else of it
    std::string colours;    ///< name of the colours of the clothes; empty for the usual ones
};

struct WornSet {
    std::string name;         ///< name of the clothes that are worn piece by piece
    int step = 0;             ///< how often they were chosen since they were put on
    std::vector<int> extras;  ///< numbers of wardrobe items: an apron, make-up, other colours
};
WornSet setOf(const Character& who);
void wearSet(Character& who, const WornSet& set);
