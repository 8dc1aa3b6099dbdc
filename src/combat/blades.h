// Weapons to swing, one row for each, from the sword to the chair. `bladeNamed(who.holdItem)` returns the row, or
// nothing for other things. Guns have their own rows in guns.h.
#pragma once
#include <array>

#include "engine/scene/object.h"

class Character;

struct Blade {
    enum Trait : uint8_t {
        blunt = 1,      ///< swinging it is no crime unless it hits somebody
        stabs = 2,      ///< for close range: the player grabs the victim first
        bothHands = 4,  ///< leaves no hand for a second blade
        anyOrder = 8,   ///< its swings come in random order
        toy = 16,       ///< startles people, but hardly hurts
    };
    const char* name;
    /// The movements of three swings in a row; if only the first is set, it is repeated.
    std::array<const char*, 3> swings;
    int traits = 0;
    bool is(Trait trait) const { return traits & trait; }
};
/// Nothing for an empty hand and for other things.
const Blade* bladeNamed(const ObjectRef& thing);

/// True if this is the player's third blow or kick in quick succession.
bool isThirdInRow(Character& player);
/// The movement of the player's next swing.
const char* nextSwing(Character& player, const Blade& blade);
