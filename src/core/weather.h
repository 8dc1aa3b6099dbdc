// Sky, rain, snow and lamps.
#pragma once
#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class Particles;

struct Weather {
    int whether = 0;                                    ///< 1 while rain or snow falls from a dark sky
    float weatherTimer = 0;                             ///< seconds until it changes
    ObjectRef whether1, whether2;                       ///< what falls, and the lightning
    Running settling;                                   ///< lets the snow settle
    static inline Ref<Particles> RainInner, RainOuter;  ///< near the player, and farther off
    ObjectRef sun;
};
