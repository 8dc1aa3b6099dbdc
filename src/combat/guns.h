// The guns: a row for each. `gunNamed(who.holdItem)` answers whether it is one, how it is held, and how it fires.
#pragma once
#include "combat/shots.h"

struct Gun {
    enum Trait : uint8_t {
        oneHanded = 1,
        keepsCase = 2,  ///< nothing is thrown out of it
        harmless = 4,   ///< nobody minds who fires it
        automatic = 8,  ///< fires as long as the button is held
    };
    const char* name;
    const ShotKind* shot;
    float damage, speed, pause;  ///< 0 damage and speed: the shot's own; seconds to the next shot
    const char* sound;
    int bullets, magazines;  ///< in a full magazine, and how many come with it
    uint8_t traits = 0, pellets = 1;
    bool is(Trait trait) const { return traits & trait; }
};
/// None for an empty hand, and for what is no gun.
const Gun* gunNamed(const ObjectRef& thing);
