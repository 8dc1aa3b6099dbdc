// The sound of moving machines: engines, the tram, the Ferris wheel.
#pragma once
#include <string>

#include "engine/scene/component.h"

class SoundSource;

/// A sound that gets louder and higher with the object's speed. "Hum": {"clip": "se25", "pitch": 0.6, "volume": 1.2,
/// "idle": 0.5, "fastest": 9, "edge": 0}. For things that turn on the spot, `edge` is the point that is measured.
class Hum final : public Component {
public:
    std::string clip;
    float pitch = 1, volume = 1;
    float idle = 0;     ///< share of the volume while it stands still
    float fastest = 8;  ///< metres per second at full volume
    float edge = 0;     ///< metres from the object's middle

    void read(const Data& data) override;
    void onStart() override;
    void onFrame() override;
    void onSwitched(bool runs) override;

private:
    Ref<SoundSource> sounds_;
    vec3 before_{0};
    float pace_ = 0;  ///< speed as a share of `fastest`, 0..1
};
