// Steps are heard when a foot is set down, and sound like what it is set on. In deep water there are splashes.
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "world/scenery/building.h"
#include "world/scenery/ground.h"

namespace {
struct Clips {
    const char *walking, *running;
};
constexpr Clips wood{"se31", "se14"}, stone{"se31-stone", "se14-stone"}, sand{"se31-sand", "se14-sand"};
constexpr float runsFrom = 2.5f;

const Clips& clipsOf(Surface surface) {
    switch (surface) {
        case Surface::grass:
        case Surface::earth:
        case Surface::sand:
        case Surface::snow:
            return sand;
        case Surface::tiles:
        case Surface::asphalt:
        case Surface::smooth:
            return stone;
        default:
            return wood;
    }
}

/// Rooms and the open ground know what they are made of. Of other things, those below a roof are wood, and bridges and
/// stands in the open are stone.
const Clips& clipsAt(vec3 feet) {
    constexpr float lift = 0.3f, high = 8;
    const Hit floor = castRay(feet + vec3(0, lift, 0), {0, -1, 0}, 1);
    const Hit ceiling = castRay(feet + vec3(0, 1, 0), {0, 1, 0}, high);
    for (const Hit* part : {&floor, &ceiling})  // on the ground floor one may walk on the ground itself
        if (const Ref<Building> house = *part ? part->object->get<Building>() : nullptr)
            if (const Building::Room* room = house->roomAt(feet)) return clipsOf(room->floor);
    if (floor && floor.object->root()->name() == "Terrain") return clipsOf(Ground::surfaceAt(feet));
    return !floor || ceiling ? wood : stone;
}

/// On everybody.
class Footsteps final : public Component {
public:
    void onStart() override { who_ = object().get<Character>(); }
    void onLateFrame() override {
        constexpr float far = 20, pause = 1;  // nobody comes from there into earshot meanwhile
        if (!who_ || !who_->anim) return;
        const bool wasAfar = isAfar_;
        isAfar_ = who_->distCamera >= far;
        if (isAfar_) return doze(pause);
        if (wasAfar) height_ = object().position().y;
        if (const float depth = who_->waterDepth(); depth > 0 || isWet_) swim(depth);
        height_ = object().position().y;
        if (who_->anim->landed()) step();
    }

private:
    bool isPlayer() const { return ::isPlayer(*who_); }
    void step() {
        constexpr float othersReach = 10, others = 0.5f;
        const bool isStalker = who_->type == killer;
        if (isStalker) return who_->playSound("boots");
        if (!isPlayer() && (who_->distCamera >= othersReach || isCrowded())) return;
        const float volume = isPlayer() ? 1 : others;
        if (who_->waterDepth() > 0.05f) return who_->playSound("wading", volume);
        const Clips& clips = clipsAt(object().position());
        const bool runs = who_->anim->value("speed") > runsFrom;
        who_->playSound(runs ? clips.running : clips.walking, volume);
    }
    /// A splash for whoever falls in, and one for each arm of a swimmer.
    void swim(float depth) {
        constexpr float fall = 2, leap = 40, stroke = 0.9f, others = 0.6f;
        const float speed = (height_ - object().position().y) / frameTime;
        if (!std::exchange(isWet_, depth > 0) && speed > fall && speed < leap) who_->playSound(Main::se43);
        if (who_->anim->value("Swim") <= 0) return void(stroke_ = stroke / 2);
        if ((stroke_ -= frameTime) > 0) return;
        stroke_ = stroke;
        who_->playSound("wading", isPlayer() ? 1 : others);
    }
    /// However many people walk about, one hears steps and no drizzle.
    static bool isCrowded() {
        constexpr double apart = 0.11;
        static double last = 0;
        if (std::abs(timeNow() - last) < apart) return true;
        last = timeNow();
        return false;
    }
    Ref<Character> who_;
    float height_ = 0, stroke_ = 0;  ///< in the frame before; seconds until the next arm
    bool isWet_ = false, isAfar_ = false;
};
const ComponentType<Footsteps> type("Footsteps");
}  // namespace
