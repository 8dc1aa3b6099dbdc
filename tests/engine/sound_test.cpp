#include <doctest/doctest.h>

#include <chrono>
#include <cmath>
#include <thread>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"

namespace {
/// Loudness of the left and the right ear.
struct Heard {
    double left = 0, right = 0;
    double both() const { return left + right; }
};
Heard listen(int frames) {
    Heard heard;
    for (int i = 0; i < frames; i++) {
        Engine::frame();
        std::vector<float> samples = sound::record(frameTime);
        for (size_t n = 0; n < samples.size(); n += 2) {
            heard.left += samples[n] * samples[n];
            heard.right += samples[n + 1] * samples[n + 1];
        }
    }
    return heard;
}

struct World {
    explicit World(bool heard) {
        Engine::start({.mode = Settings::Mode::headless});
        if (heard) sound::startRecording();
        ObjectRef camera = createObject("eyes");
        camera->add<Camera>();
        camera->setRotation(yaw(90));  // looks along +x, so that -z is on its right
        Engine::frame();
    }
    ~World() { Engine::stop(); }
    Ref<SoundSource> sourceAt(vec3 place) {
        ObjectRef object = createObject("speaker");
        object->setPosition(place);
        return object->add<SoundSource>();
    }
};
}  // namespace

TEST_CASE("sounds come from where they are") {
    World world(true);
    sound::length("se22");  // has been made from now on
    Ref<SoundSource> source = world.sourceAt({0, 0, -4});
    source->playOnce("se22");
    Heard right = listen(15);
    CHECK(right.right > 2 * right.left);
    CHECK(right.left > 0);
    source->object().setPosition({0, 0, 12});
    source->playOnce("se22");
    Heard left = listen(15);
    CHECK(left.left > 2 * left.right);
    CHECK(left.both() < right.both() / 2);  // farther away
    source->object().setPosition({0, 0, 21});
    source->playOnce("se22");
    CHECK(listen(15).both() == 0);  // out of reach: not started

    source->everywhere = true;
    source->playOnce("se22", .5f);
    Heard quiet = listen(15);
    source->playOnce("se22");
    CHECK(listen(15).both() > 2 * quiet.both());
    sound::setVolume(0);
    source->playOnce("se22");
    CHECK(listen(15).both() < quiet.both() / 100);
    sound::setVolume(1);
}

TEST_CASE("of many sounds the nearest are heard") {
    World world(true);
    sound::length("se29");
    for (int i = 0; i < 60; i++) world.sourceAt({-15, 0, 0})->playOnce("se29", 0);
    world.sourceAt({1, 0, 0})->playOnce("se29");
    CHECK(listen(30).both() > 0);
}

TEST_CASE("music comes from the background and goes on over one-shots") {
    World world(true);
    Ref<SoundSource> music = world.sourceAt({500, 0, 0});
    music->everywhere = true;
    music->setLoop(true);
    music->setClip("se20");
    music->play();
    double heard = 0;
    for (int i = 0; i < 20000 && heard == 0; i++) {  // a busy machine takes its time to make it
        heard = listen(1).both();
        if (heard == 0) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    CHECK(heard > 0);
    music->pause(true);
    listen(2);
    CHECK(listen(10).both() == 0);
    CHECK(!music->playing());
    music->pause(false);
    CHECK(listen(30).both() > 0);
    music->setClip("se22");
    listen(2);
    CHECK(listen(10).both() == 0);
}

TEST_CASE("who waits for a sound goes on without a loudspeaker too") {
    for (bool heard : {false, true}) {
        World world(heard);
        Ref<SoundSource> source = world.sourceAt({100, 0, 0});
        source->setClip("se29");
        CHECK(!source->playing());
        source->play();
        int frames = 0;
        while (source->playing() && frames < 1000) Engine::frame(), frames++;
        CHECK(frames == std::ceil(sound::length("se29") * 60));
        source->setLoop(true);
        source->play();
        for (int i = 0; i < frames * 3; i++) Engine::frame();
        CHECK(source->playing());
        source->object().setOn(false);
        CHECK(!source->playing());
    }
}

TEST_CASE("every description can be read") {
    int faults = faultCount();
    sound::stop();
    for (const char* clip : {"se", "se22", "se52", "title", "rain"}) CHECK(sound::known(clip));
    CHECK(!sound::known("se7"));
    CHECK(faultCount() == faults);
}
