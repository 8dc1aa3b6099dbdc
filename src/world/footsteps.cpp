// Sounds of footsteps, one for each step, by surface. Deep water splashes.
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

/// The clips for the floor under the feet. Rooms and open ground know their surface. Other things are wood under a
/// roof, and stone in the open.
const Clips& clipsAt(vec3 feet) {
    constexpr float lift = 0.3f, high = 8;
    const Hit floor = castRay(feet + vec3(0, lift, 0), {0, -1, 0}, 1);
    const Hit ceiling = castRay(feet + vec3(0, 1, 0), {0, 1, 0}, high);
    for (const Hit* part : {&floor, &ceiling})  // the ray may hit the open ground below a ground floor
        if (const Ref<Building> house = *part ? part->object->get<Building>() : nullptr)
            if (const Building::Room* room = house->roomAt(feet)) return clipsOf(room->floor);
    if (floor && floor.object->root()->name() == "Terrain") return clipsOf(Ground::surfaceAt(feet));
    return !floor || ceiling ? wood : stone;
}

/// One for each person.
class Footsteps final : public Component {
public:
    void onStart() override { who_ = object().get<Character>(); }
    void onLateFrame() override {
        constexpr float far = 20, pause = 1;  // nobody comes within earshot from there during a pause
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
    /// A splash when somebody falls into the water, and one for each stroke of a swimmer.
    void swim(float depth) {
        constexpr float fall = 2, leap = 40, stroke = 0.9f, others = 0.6f;
        const float speed = (height_ - object().position().y) / frameTime;
        if (!std::exchange(isWet_, depth > 0) && speed > fall && speed < leap) who_->playSound(Main::se43);
        if (who_->anim->value("Swim") <= 0) return void(stroke_ = stroke / 2);
        if ((stroke_ -= frameTime) > 0) return;
        stroke_ = stroke;
        who_->playSound("wading", isPlayer() ? 1 : others);
    }
    /// Limits the steps of all people together, so that a crowd doesn't rattle.
    static bool isCrowded() {
        constexpr double apart = 0.11;
        static double last = 0;
        if (std::abs(timeNow() - last) < apart) return true;
        last = timeNow();
        return false;
    }
    Ref<Character> who_;
    float height_ = 0, stroke_ = 0;  ///< height: in the last frame; stroke: seconds until the next one
    bool isWet_ = false, isAfar_ = false;
};
const ComponentType<Footsteps> type("Footsteps");
}  // namespace
