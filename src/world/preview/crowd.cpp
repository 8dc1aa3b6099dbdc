// Components for preview scenes that show the frame rate, alone and with a hundred people.
#include <chrono>

#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
/// Counts drawn frames by real time, and shows the rate once a second on "/Canvas/FPS".
class FrameCounter {
public:
    void begin() {
        if (ObjectRef line = find("/Canvas/FPS")) fpsText = line->getBelow<Text>();
        nextTime = now() + 0.5;
        frameCount = screen::framesDrawn();
    }
    void count() {
        const double time = now();
        if (time < nextTime) return;
        const double rate = double(screen::framesDrawn() - frameCount) / (time - nextTime + 1);
        if (fpsText) fpsText->setText(formatNumber(float(rate), 1) + " fps");
        frameCount = screen::framesDrawn();
        nextTime = time + 1;
    }

private:
    static double now() {
        using namespace std::chrono;
        return duration<double>(steady_clock::now().time_since_epoch()).count();
    }
    Ref<Text> fpsText;
    long frameCount = 0;
    double nextTime = 0;
};

/// A hundred people who sit about, without shadows. The keys A, D, W and X move the camera.
class test3 final : public Component {
public:
    void onStart() override {
        screen::setShadows(false);
        if (Ref<Camera> camera = Camera::main()) cam = camera->object();
        counter.begin();
        for (int i = 0; i < 100; i++) {
            const vec3 aside(randomFloat(-2, 2), 0, randomFloat(-2, 2));
            const ObjectRef one = create("Velmora/netGhost", vec3(-63, 0.2f, 20) + aside);
            if (Ref<Animator> anim = one->getBelow<Animator>()) anim->set("SitDown", true);
        }
    }
    void onFrame() override {
        counter.count();
        if (!cam) return;
        const std::pair<const char*, vec3> ways[] = {
            {"a", -cam->right()}, {"d", cam->right()}, {"w", cam->forward()}, {"x", -cam->forward()}};
        for (const auto& [key, way] : ways)
            if (input::keyDown(key)) cam->setPosition(cam->position() + way * (speed * frameTime));
    }

private:
    ObjectRef cam;
    FrameCounter counter;
    float speed = 5;
};

/// Renders at a width of 800 pixels at most.
class test0 final : public Component {
public:
    void onStart() override {
        screen::setSharpness(std::min(800 / screen::size().x, 1.f));
        counter.begin();
    }
    void onFrame() override { counter.count(); }

private:
    FrameCounter counter;
};

ComponentType<test3> crowd("Test3");
ComponentType<test0> small("Test0");
}  // namespace
