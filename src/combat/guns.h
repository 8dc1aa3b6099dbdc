// The guns: a row for each. `gunNamed(who.holdItem)` answers whether it is one, how it is held, and how it fires.
#pragma once
#include "combat/shots.h"

struct Gun {
    enum Trait : uint8_t {
        oneHanded = 1,
        keepsCase = 2,  ///< nothing is thrown out of it
        harmless = 4,   ///< nobody minds who fires it
        automatic = 8,  ///< fires as long as the button is held
        squads = 16,    ///< the player can't fire it
    };
    const char* name;
    const ShotKind* shot;
    float damage, speed, pause;  ///< 0 damage and speed: the shot's own; seconds to the next shot
    const char* sound;
    float weight, kick;      ///< kg, which slow down; degrees by which a shot lifts the view
    const char* flash;       ///< at the muzzle; none for what makes no fire
    float light;             ///< its size
    int bullets, magazines;  ///< in a full magazine, and how many come with it
    int traits = 0, pellets = 1;
    bool is(Trait trait) const { return traits & trait; }
};
/// None for an empty hand, and for what is no gun.
const Gun* gunNamed(const ObjectRef& thing);

/// What is left in a gun, on a bow, or of a bundle of knives. Whoever holds it has the same numbers as `reload` and
/// `magazine`.
class weapon final : public Component {
public:
    int maxBullets = 0, bullets = 0, magazine = 0;
};
/// None for what needs no ammunition.
Ref<weapon> ammunitionOf(const ObjectRef& thing);
/// A gun has come into the hand: finds its muzzle, and what is loaded.
void takeUpWeapon(Character& who);
void addBullets(Character& who, int bullets, int magazines);
/// From a spare magazine; false when there is none.
bool reloadGun(Character& who);
/// What the player can fire now, with the button.
bool canFire(const Character& who);
