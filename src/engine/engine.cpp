#include "engine/engine.h"

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/animation/animator.h"
#include "engine/base/device.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/input/queue.h"
#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"
#include "engine/net/http.h"
#include "engine/physics/physics.h"
#include "engine/render/screen.h"
#include "engine/scene/loader.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "engine/ui/widget.h"

namespace {
Settings current;
bool wantsToQuit = false, rests = false;
std::function<bool()> asksFirst;
double physicsDue = 0;
int drawEvery = 1;    ///< one frame in so many is drawn
bool behind = false;  ///< a slow display draws fewer frames; the game takes all of them

enum Part {
    physicsPart,
    inputPart,
    walkingPart,
    startsPart,
    framesPart,
    routinesPart,
    animationPart,
    posesPart,
    lateFramesPart,
    soundPart,
    drawingPart,
    endPart
};
FrameCost spent[] = {
    {"physics"},   {"input"},  {"ground to walk on"}, {"onStart"}, {"onFrame"}, {"routines and delayed calls"},
    {"animation"}, {"onPose"}, {"onLateFrame"},       {"sound"},   {"drawing"}, {"end of frame"}};

bool isMeasured = false;  ///< true once somebody has asked for the costs, because reading the clock takes time, too

/// Counts the time since the last call as cost of this part of the frame.
class Stopwatch {
public:
    void book(Part part) {
        if (!runs_) return;
        auto now = Clock::now();
        spent[part].milliseconds += std::chrono::duration<double, std::milli>(now - since_).count();
        since_ = now;
    }

private:
    using Clock = std::chrono::steady_clock;
    const bool runs_ = isMeasured;
    Clock::time_point since_ = runs_ ? Clock::now() : Clock::time_point();
};

void switchScene() {
    std::string wanted;
    if (!Scene::takeRequest(wanted)) return;
    Scene::clear();
    nav::load(wanted);
    if (!buildScene(wanted)) logFault("there is no scene " + wanted);
    if (!nav::loaded() && !nav::groundOfScene().solids.empty())
        logFault("nobody can walk here: nav/" + wanted +
                 ".nav beside the program is missing or damaged. Delete that folder and build the game again");
}

/// Gives large blocks of memory back to the system as soon as they are free. By default, the C library begins to keep
/// them after the first few, and the title took 50 MB more.
void keepMemorySmall() {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
}
}  // namespace

void Engine::start(const Settings& settings) {
    keepMemorySmall();
    current = settings;
    wantsToQuit = rests = false;
    physicsDue = 0;
    behind = false;
    drawEvery = 1;
    seedRandom(settings.seed);
    Scene::restartTime();
    device::start();
    sound::start();
    physics::start();
    screen::start();
}

const Settings& Engine::settings() { return current; }
void Engine::quit() { wantsToQuit = true; }
void Engine::onClose(std::function<bool()> asks) { asksFirst = std::move(asks); }
void Engine::close() {
    if (!asksFirst || !asksFirst()) quit();
}
bool Engine::quitting() { return wantsToQuit; }
void Engine::rest(bool on) {
    rests = on;
    sound::rest(on);
}

std::span<const FrameCost> Engine::costs() {
    isMeasured = true;
    return spent;
}

void Engine::frame() {
    Stopwatch watch;
    Scene::tick();

    // 1. Physics and its callbacks: no step or one step in each frame.
    physicsDue += frameTime;
    if (physicsDue >= physicsTime) {
        physicsDue -= physicsTime;
        physics::step();
        Scene::physicsSteps();
    }
    watch.book(physicsPart);
    // 2. Touches, pointer events of widgets, gamepad.
    input::poll();
    ui::handleInput();
    watch.book(inputPart);
    nav::step();
    watch.book(walkingPart);

    // 3. and 4. New components start, then all of them take a step.
    Scene::starts();
    watch.book(startsPart);
    Scene::frames();
    watch.book(framesPart);
    // 5. Delayed calls, then routines whose wait is over.
    Scene::delayedCalls();
    routines::resumeDue();
    watch.book(routinesPart);
    // 6. Animation, the `onPose` steps, and then what follows people who have moved, such as cameras.
    animation::advance(frameTime);
    watch.book(animationPart);
    Scene::poses();
    watch.book(posesPart);
    Scene::lateFrames();
    watch.book(lateFramesPart);
    sound::step();
    watch.book(soundPart);
    // 7. Drawing. The last frame of a scene is left out: loading the next one takes longer, so nobody misses it.
    if (!behind && !Scene::ends() && frameNumber() % drawEvery == 0) screen::draw();
    watch.book(drawingPart);

    // 8. Pictures are written, scenes switched, and what was destroyed is freed.
    routines::resumeEndOfFrame();
    Scene::endOfFrame();
    watch.book(endPart);
    switchScene();
}

void Engine::drawOneIn(int frames) { drawEvery = std::max(frames, 1); }

void Engine::run(const std::function<void()>& before) {
    using Clock = std::chrono::steady_clock;
    auto due = Clock::now();
    constexpr auto step = std::chrono::nanoseconds(1'000'000'000 / 60);
    for (int undrawn = 0; !wantsToQuit;) {
        if (rests) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            input::listenToDevices();
            continue;
        }
        if (current.mode == Settings::Mode::window) {
            auto now = Clock::now();
            if (now < due) std::this_thread::sleep_until(due);
            if (now > due + 6 * step) due = now - 6 * step;  // after a hitch at most 6 frames are caught up
            due += step;
            behind = now > due && undrawn < 5;
            undrawn = behind ? undrawn + 1 : 0;
        }
        if (before) before();
        frame();
    }
}

void Engine::stop() {
    WebRequest::stop();
    Scene::clear();
    nav::clear();
    input::stop();
    physics::stop();
    routines::clear();
    sound::stop();
    screen::stop();
}
