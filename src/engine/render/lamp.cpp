// The component behind "Lamp" in asset files.
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/sky.h"
#include "engine/scene/object.h"

namespace {
class Lamp final : public Component {
public:
    void read(const Data& data) override {
        reach_ = data.number("reach", reach_);
        strength_ = data.number("strength", strength_);
        colour_ = readColour(data.field("colour"), colour_);
        open_ = data.flag("open", open_);
    }
    void onStart() override { onSwitched(runs()); }
    void onSwitched(bool runs) override {
        if (lamp_ >= 0) lamps::remove(lamp_);
        lamp_ = runs ? lamps::add(object().position(), reach_, linear(colour_, strength_), open_) : -1;
    }

private:
    float reach_ = 9, strength_ = 1.35f;
    uint32_t colour_ = 0xFFC27A;
    bool open_ = false;  ///< below a roof without walls: it lights what is round it, too
    int lamp_ = -1;
};
const ComponentType<Lamp> type("Lamp");
}  // namespace
