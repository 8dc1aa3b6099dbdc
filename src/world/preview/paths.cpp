// Components for preview scenes: a path drawn on the ground, and a person moved with the left stick.
#include "engine/animation/animator.h"
#include "engine/files/data.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"

namespace {
/// Draws the path to "GOAL" when the gamepad's A is pressed, and puts "NAV1" to "NAV3" at its corners.
///     "NavTest": {"index": 1}      so many points of the line stay at this object
class navtest final : public Component {
public:
    void read(const Data& data) override { index = data.whole("index", index); }
    void onStart() override {
        LR = object().getOrAdd<Line>();
        LR->width = 0.1f;
        LR->rgb = 0xFF0000;
        LR->endRgb = 0x0000FF;
    }
    void onFrame() override {
        const ObjectRef goal = input::padPressed("a") ? find("GOAL") : nullptr;
        if (!goal) return;
        path = nav::findPath(object().position(), goal->position());
        LineRender();
        for (size_t i = 0; i < 3 && i < path.corners.size(); i++)
            if (ObjectRef mark = find("NAV" + std::to_string(i + 1))) mark->setPosition(path.corners[i]);
    }

private:
    void LineRender() {
        if (!LR) return;
        constexpr vec3 lift{0, 0.5f, 0};
        LR->points.clear();
        for (size_t i = 0; i < path.corners.size(); i++)
            LR->points.push_back((int(i) < index ? object().position() : path.corners[i]) + lift);
    }
    Ref<Line> LR;
    nav::Path path;
    int index = 0;
};

class Player final : public Component {
public:
    void onFrame() override {
        const float ax = input::axis("left x"), ay = input::axis("left y");
        object().setPose(object().position() + object().forward() * (3 * ay * frameTime),
                         object().rotation() * yaw(10 * ax * frameTime));
        if (Ref<Animator> anim = object().getBelow<Animator>()) anim->set("speed", 3 * std::abs(ay));
    }
};

ComponentType<navtest> way("NavTest");
ComponentType<Player> mover("Player");
}  // namespace
