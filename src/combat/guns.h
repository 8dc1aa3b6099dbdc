// Guns, one row for each. `gunNamed(who.holdItem)` returns how the gun is held and how it fires, or nothing for other
// things.
#pragma once
#include "combat/shots.h"

struct Gun {
    enum Trait : uint8_t {
        oneHanded = 1,
        keepsCase = 2,  ///< throws out no cartridge case
        harmless = 4,   ///< firing it is no crime
        automatic = 8,  ///< fires as long as the button is held
        squads = 16,    ///< the player can't fire it
    };
    const char* name;
    const ShotKind* shot;
    float damage, speed, pause;  ///< damage and speed: 0 means those of the shot; pause: seconds until the next shot
    const char* sound;
    float weight, kick;      ///< in kg, which slows the bearer down; and degrees by which a shot lifts the camera
    const char* flash;       ///< the effect at the muzzle; none for guns without fire
    float light;             ///< the size of the flash
    int bullets, magazines;  ///< bullets in a full magazine, and spare magazines of a new gun
    int traits = 0, pellets = 1;
    bool is(Trait trait) const { return traits & trait; }
};
/// Nothing for an empty hand and for other things.
const Gun* gunNamed(const ObjectRef& thing);

/// The ammunition of a gun, a bow or a bundle of knives. The holder's `reload` and `magazine` have the same numbers.
class weapon final : public Component {
public:
    int maxBullets = 0, bullets = 0, magazine = 0;
};
/// Nothing for things without ammunition.
Ref<weapon> ammunitionOf(const ObjectRef& thing);
/// Called when a gun comes into the hand: finds its muzzle and reads its ammunition.
void takeUpWeapon(Character& who);
void addBullets(Character& who, int bullets, int magazines);
/// Loads a spare magazine. False if there is none.
bool reloadGun(Character& who);
/// True if the player can fire the held weapon now.
bool canFire(const Character& who);
