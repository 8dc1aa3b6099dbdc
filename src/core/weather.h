// Sky, rain, snow and lamps.
#pragma once
#include <vector>

#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class Particles;

struct Weather {
    int whether = 0;         ///< Weather: 0 sunny, 1 rain (rain, thunderstorm and snow alike)
    float weatherTimer = 0;  ///< Time left of the current weather
    /// The current rain (or snow) effect and the current lightning effect; destroyed when the weather changes
    ObjectRef whether1, whether2;
    Running settling;  ///< lets the snow settle
    ObjectRef sun;     ///< The sun, dimmed by hour
};
