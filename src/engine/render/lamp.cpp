// The component behind "Lamp" in asset files.
#include <utility>

#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/sky.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"

namespace {
class Lamp final : public Component {
public:
    void read(const Data& data) override {
        reach_ = data.number("reach", reach_);
        strength_ = data.number("strength", strength_);
        colour_ = readColour(data.field("colour"), colour_);
        open_ = data.flag("open", open_);
    }
    void onStart() override {
        onSwitched(runs());
        if (isLoose()) repeat(1, 1, &Lamp::follow);
    }
    void onSwitched(bool runs) override {
        if (lamp_ >= 0) lamps::remove(lamp_);
        lit_ = object().position();
        lamp_ = runs ? lamps::add(lit_, reach_, linear(colour_, strength_), open_) : -1;
    }

private:
    /// True if the lamp, or something it hangs on, can be carried off. What the world is built of stays.
    bool isLoose() const {
        for (const Object* part = &object(); part; part = part->parent().get())
            if (part->layer() != Layer::standard) return true;
        return false;
    }
    /// Moves the light of a lamp that was carried off to where it was put down.
    void follow() {
        if (!runs() || object().position() == lit_) return;
        const bool rests = object().position() == std::exchange(before_, object().position());
        if (rests) onSwitched(true);
    }

    float reach_ = 9, strength_ = 1.35f;
    uint32_t colour_ = 0xFFC27A;
    bool open_ = false;  ///< below a roof without walls, so it also lights what is round it
    int lamp_ = -1;
    vec3 lit_{0}, before_{0};  ///< where it gives light, and where it was a second ago
};
const ComponentType<Lamp> type("Lamp");
}  // namespace
