// Weapons in use.
#pragma once
#include "engine/scene/component.h"

class Line;
class Picture;

struct Fighting {
    /// The aim point: the transform of the scene object "GunTarget"; guns, bows, throwing knives and the IK pass
    /// aim at it
    ObjectRef gunTarget;
    ObjectRef gunfire;                   ///< Muzzle point "gunFire" of the held gun
    int reload = 0, magazine = 0;        ///< Shots left in the loaded magazine and spare magazines of the held gun
    int weaponNo = 0;                    ///< Weapon chosen on the helicopter
    int NPCfireTarget = -1;              ///< Target of an NPC's shot
    int kickCombo = 0;                   ///< The player's kick combo counter
    Ref<Line> LR;                        ///< The player's aiming line, width 0.01
    Ref<Picture> crosshair, crosshair2;  ///< The player's two aiming crosshairs (hidden at start)
};
