// Weapons in use.
#pragma once
#include "engine/scene/component.h"

class Line;
class Picture;

struct Fighting {
    int reload = 0, magazine = 0;  ///< shots in the gun that is held, and spare magazines
    ObjectRef gunfire;             ///< its muzzle
    int NPCfireTarget = -1;        ///< slot of whom it is about to shoot
    // The player
    ObjectRef gunTarget;                 ///< what it aims at: a point in the world
    Ref<Line> LR;                        ///< the way there
    Ref<Picture> crosshair, crosshair2;  ///< on the screen
    int weaponNo = 0;                    ///< of the helicopter's
    int kickCombo = 0;                   ///< kicks in a row
    double comboEnds = 0;                ///< until when the next kick belongs to the row
};
