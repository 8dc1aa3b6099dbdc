// What moves by itself is heard: engines, the tram, the Ferris wheel.
#pragma once
#include <string>

#include "engine/scene/component.h"

class SoundSource;

/// "Hum": {"clip": "se25", "pitch": 0.6, "volume": 1.2, "idle": 0.5, "fastest": 9, "edge": 0}. Louder and higher the
/// faster its object goes; what turns on the spot is measured at its edge.
class Hum final : public Component {
public:
    std::string clip;
    float pitch = 1, volume = 1;
    float idle = 0;     ///< share of the volume while it stands
    float fastest = 8;  ///< metres a second at full volume
    float edge = 0;     ///< metres from its middle

    void read(const Data& data) override;
    void onStart() override;
    void onFrame() override;
    void onSwitched(bool runs) override;

private:
    Ref<SoundSource> sounds_;
    vec3 before_{0};
    float pace_ = 0;  ///< 0..1
};
