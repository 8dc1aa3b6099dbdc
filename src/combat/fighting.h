// Weapons in use.
#pragma once
#include "engine/scene/component.h"

class Line;
class Picture;

struct Fighting {
    int reload = 0, magazine = 0;  ///< bullets in the held gun, and spare magazines
    ObjectRef gunfire;             ///< the gun's muzzle
    int NPCfireTarget = -1;        ///< slot of the person about to be shot
    // The player
    ObjectRef gunTarget;                 ///< the point in the world at which the player aims
    Ref<Line> LR;                        ///< the aiming line
    Ref<Picture> crosshair, crosshair2;  ///< on the screen
    int weaponNo = 0;                    ///< the selected weapon of the helicopter
    int kickCombo = 0;                   ///< kicks in a row
    double comboEnds = 0;                ///< a kick before this time continues the series
};
