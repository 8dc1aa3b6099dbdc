/*
 * Keeps one light registered with lamps while its object is switched on. The data can replace the
 * default reach, strength and colour. Starting, switching and destroying add or remove the light,
 * whose number is in light_.
 */
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/sky.h"
#include "engine/scene/object.h"

namespace {
/// Lights its surroundings when it gets dark: "Lamp": {"reach": 9, "colour": "FFC27A", "strength": 1.3}
class Lamp final : public Component {
public:
    float reach = 9, strength = 1.3f;
    uint32_t colour = 0xFFC27A;

    void read(const Data& data) override {
        reach = data.number("reach", reach);
        strength = data.number("strength", strength);
        colour = readColour(data.field("colour"), colour);
    }
    void onSwitched(bool runs) override {
        // The old light goes first, so that switching on twice doesn't leave one behind.
        if (light_ >= 0) lamps::remove(light_);
        light_ = runs && object().isActive() && placed_ ? lamps::add(object().position(), reach, linear(colour, strength)) : -1;
    }
    void onStart() override {
        placed_ = true;
        onSwitched(true);
    }
    void onDestroy() override {
        if (light_ >= 0) lamps::remove(light_);
    }

private:
    int light_ = -1;
    // False until onStart(), so that an earlier switch adds no light.
    bool placed_ = false;
};
ComponentType<Lamp> type("Lamp");
}  // namespace
