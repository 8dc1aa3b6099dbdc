#include "combat/guns.h"

#include "core/sound_numbers.h"
#include "engine/scene/object.h"

namespace {
using Se = SoundNumbers;
// clang-format off
constexpr Gun guns[] = {
    // name            shot            damage speed pause  sound     bullets, spare
    {"Pistol",         &shot::bullet,  20,    25,   1.3f,  Se::se2,  12, 2, Gun::oneHanded},
    {"Revolver",       &shot::bullet,  45,    30,   1.3f,  Se::se2,  6,  3, Gun::oneHanded | Gun::keepsCase},
    {"UZI",            &shot::bullet,  16,    30,   0.3f,  Se::se1,  32, 2, Gun::oneHanded | Gun::automatic},
    {"Ak-47",          &shot::bullet,  50,    40,   0.6f,  Se::se1,  30, 1},
    {"M4_Rifle",       &shot::bullet,  50,    40,   0.3f,  Se::se1,  30, 1},
    {"M4a1",           &shot::bullet,  50,    40,   0,     Se::se1,  30, 1},  // the squad's own
    {"Mk98",           &shot::bullet,  50,    45,   1,     Se::se1,  5,  3},
    {"Shotgun",        &shot::bullet,  30,    25,   2,     Se::se1,  8,  2, 0, 4},
    {"RocketLauncher", &shot::rocket,  0,     15,   1.5f,  Se::se1,  1,  3, Gun::keepsCase},
    {"flamegun",       &shot::flame,   0,     0,    1.3f,  Se::se33, 20, 1, Gun::oneHanded | Gun::keepsCase},
    {"waterGun",       &shot::water,   0,     0,    1.5f,  Se::se44, 40, 2, Gun::keepsCase | Gun::harmless},
    {"GravityGun",     &shot::hole,    0,     0,    1.5f,  Se::se50, 4,  1, Gun::oneHanded | Gun::keepsCase | Gun::harmless},
};
// clang-format on
}  // namespace

const Gun* gunNamed(const ObjectRef& thing) {
    if (thing)
        for (const Gun& gun : guns)
            if (thing->name() == gun.name) return &gun;
    return nullptr;
}
