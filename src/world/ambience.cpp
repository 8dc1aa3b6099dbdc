// Background sounds of places: birds in the yard, the sea, a full canteen, rain. A listener outside the area hears them
// from its nearest point, one inside hears them all around.
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "world/scenery/builders/plan_words.h"
#include "world/scenery/building.h"

namespace {
/// "Ambience": {"clip": "birds", "area": [x0, z0, x1, z1], "reach": 80, "volume": 0.5, "hours": [5, 18], "dry": true,
/// "people": 12}. Only the clip is required. Without an area the sound is everywhere or, with "people", in the room of
/// the listener. Hours may go past midnight.
class Ambience final : public Component {
public:
    void read(const Data& data) override {
        clip_ = data.text("clip");
        if (const Data area = data.field("area"); area.present()) {
            area_ = readRect(area);
            isSomewhere_ = true;
        }
        reach_ = data.number("reach", reach_);
        volume_ = data.number("volume", volume_);
        if (const std::vector<Data> hours = data.field("hours").list(); hours.size() == 2)
            from_ = hours[0].asNumber(), until_ = hours[1].asNumber();
        dry_ = data.flag("dry");
        people_ = data.number("people");
    }
    void onStart() override {
        if (people_ > 0 && !isSomewhere_) houses_ = everyOf<Building>(true);
        for (Ref<SoundSource>& side : sides_) {
            side = createObject("side", object())->add<SoundSource>();
            side->setClip(clip_);
            side->setLoop(true);
        }
    }
    void onFrame() override {
        const Ref<Camera> camera = Camera::main();
        if (!camera) return;
        const vec3 ears = camera->object().position();
        if (pause_ -= frameTime; pause_ <= 0) {
            pause_ = 0.5f;
            wanted_ = volume_ * share(ears);
        }
        now_ = moveTowards(now_, wanted_, 0.4f * frameTime);
        if ((now_ > 0) != sides_[0]->playing()) now_ > 0 ? play() : stop();
        if (now_ <= 0) return;
        constexpr float usualReach = 60, aside = 3, half = 0.7f;  // two different sources at 0.7 are as loud as one
        const vec3 middle = isSomewhere_ ? ears + (nearest(ears) - ears) * (usualReach / reach_) : ears;
        const vec3 right = camera->object().right() * aside;
        sides_[0]->object().setPosition(middle - right);
        sides_[1]->object().setPosition(middle + right);
        for (const Ref<SoundSource>& side : sides_) side->setVolume(half * now_);
    }

private:
    /// Plays the same clip on both sides, half its length apart, so that left and right differ.
    void play() {
        const float length = sound::length(clip_);
        sides_[0]->play(at_);
        sides_[1]->play(std::fmod(at_ + length / 2, length));
    }
    void stop() {
        at_ = sides_[0]->position();
        for (const Ref<SoundSource>& side : sides_) side->stop();
    }
    vec3 nearest(vec3 ears) const {
        return {std::clamp(ears.x, area_.x, area_.z), ears.y, std::clamp(ears.z, area_.y, area_.w)};
    }
    /// Current volume, 0..1, by distance, time, weather, people and walls.
    float share(vec3 ears) const {
        const Ref<Main> main = gameManager();
        if (!main || (isSomewhere_ && glm::distance(nearest(ears), ears) > reach_)) return 0;
        const float hour = main->datetime / 3600;
        const bool isTime = from_ < until_ ? hour >= from_ && hour <= until_ : hour >= from_ || hour <= until_;
        if (!isTime || (dry_ && main->whether1)) return 0;
        constexpr float few = 3;
        if (people_ > 0) {
            const float there = float(isSomewhere_ ? countInArea() : countInRoom(ears));
            return std::sqrt(std::clamp((there - few) / people_, 0.f, 1.f));
        }
        constexpr float roof = 12, behindWalls = 0.3f;
        return castRay(ears, {0, 1, 0}, roof) ? behindWalls : 1;
    }
    template <class Test>
    static int count(Test isThere) {
        return int(std::ranges::count_if(Main::chcc, [&](const Ref<Character>& who) {
            return who && isAlive(*who) && isThere(who->object().position());
        }));
    }
    int countInArea() const {
        return count([&](vec3 at) { return nearest(at) == at; });
    }
    int countInRoom(vec3 ears) const {
        for (const Ref<Building>& house : houses_)
            if (const Building::Room* room = house->roomAt(ears))
                return count([&](vec3 at) { return house->roomAt(at) == room; });
        return 0;
    }

    std::string clip_;
    vec4 area_{0};
    bool isSomewhere_ = false, dry_ = false;
    float reach_ = 60, volume_ = 1, from_ = 0, until_ = 24, people_ = 0;
    float wanted_ = 0, now_ = 0, pause_ = 0;
    float at_ = 1;  ///< where the clip continues, in seconds
    std::array<Ref<SoundSource>, 2> sides_;
    std::vector<Ref<Building>> houses_;
};
const ComponentType<Ambience> type("Ambience");
}  // namespace
