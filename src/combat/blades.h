// What is swung: a row for each, from the sword to the chair. `bladeNamed(who.holdItem)` answers whether it is one, and
// how it is used. Guns have their own rows, in guns.h.
#pragma once
#include <array>

#include "engine/scene/object.h"

class Character;

struct Blade {
    enum Trait : uint8_t {
        blunt = 1,      ///< nobody minds who swings it, unless it hits somebody
        stabs = 2,      ///< for close range: the player takes hold of somebody first
        bothHands = 4,  ///< leaves none for a second blade
        anyOrder = 8,   ///< its swings come by chance, not one after the other
        toy = 16,       ///< startles people, and hurts them little
    };
    const char* name;
    std::array<const char*, 3> swings;  ///< movements of three swings in a row; without the last ones always the first
    int traits = 0;
    bool is(Trait trait) const { return traits & trait; }
};
/// None for an empty hand, and for what is no weapon of this kind.
const Blade* bladeNamed(const ObjectRef& thing);

/// Is this blow or kick of the player's the third, if each follows the one before within a moment?
bool isThirdInRow(Character& player);
/// The movement of the player's next swing with it.
const char* nextSwing(Character& player, const Blade& blade);
