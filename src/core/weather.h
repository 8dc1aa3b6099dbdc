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
    /// The inner and outer rain emitters of the current rain effect
    static inline Ref<Particles> RainInner, RainOuter;
    Running settling;                                                  ///< lets the snow settle
    MaterialRef rainSkyBox;                                            ///< The skybox while it rains
    MaterialRef skyboxMorning, skyboxDay, skyboxEvening, skyboxNight;  ///< Skybox by hour of the clock
    ObjectRef sun;                                                     ///< The sun, dimmed by hour
    bool LightFlag = true;          ///< Street lamps are on; Main::LightOn and Main::LightOff act only on a change
    std::vector<ObjectRef> lights;  ///< The lamps
    std::vector<MaterialRef> snowMaterials;  ///< The materials that take the snow cover (Main::setSnow)
};
