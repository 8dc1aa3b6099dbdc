/*
 * Plays sounds in a headless engine and measures what reaches the ears at the camera. World sets
 * up the engine, the camera and, if wanted, a recording; sources are then placed around the
 * origin. Most checks compare one loudness with another instead of with a fixed value, so the
 * order of playing, listening and letting a sound fade matters.
 */
#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "engine/ears.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/sound/descriptions.h"
#include "engine/sound/sound.h"

namespace {
struct World {
    explicit World(bool heard) {
        Engine::start({.mode = Settings::Mode::headless});
        if (heard) sound::startRecording();
        ObjectRef camera = createObject("eyes");
        camera->add<Camera>();
        camera->setRotation(yaw(90));  // faces +x, so that -z is on the right
        // One frame passes with the camera in place before a test plays anything.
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

TEST_CASE("sounds are heard from the side they come from, and more quietly from afar") {
    World world(true);
    sound::length("se22");  // so that the sound exists before the recording counts
    Ref<SoundSource> source = world.sourceAt({0, 0, -4});
    source->playOnce("se22");
    Heard right = listen(15);
    CHECK(right.right > 2 * right.left);
    CHECK(right.left > 0);
    // On the other side now and three times as far away.
    source->object().setPosition({0, 0, 12});
    source->playOnce("se22");
    Heard left = listen(15);
    CHECK(left.left > 2 * left.right);
    CHECK(left.both() < right.both() / 2);  // farther away
    ObjectRef wall = createObject("wall");
    // The wall stands at z = 6, halfway between the ears and the source.
    wall->add<Collider>()->setShape(Collider::Shape::box, {8, 8, 0.2f}, {0, 0, 6});
    source->playOnce("se22");
    CHECK(listen(15).both() < left.both() / 4);
    // Without the wall, the silence that follows can only come from the distance.
    wall->destroy();
    source->object().setPosition({0, 0, 21});
    source->playOnce("se22");
    CHECK(listen(15).both() == 0);  // out of earshot: never started
    sound::length("firework");
    source->playOnce("firework");
    CHECK(listen(60).both() > 0);  // carries farther
    // Lets the firework die away, so that it does not add to the next measurement.
    listen(180);

    source->everywhere = true;
    source->playOnce("se22", .5f);
    Heard quiet = listen(15);
    source->playOnce("se22");
    CHECK(listen(15).both() > 2 * quiet.both());
    // The first volume is for music, the second for sounds played once.
    sound::setVolumes(1, 0);
    source->playOnce("se22");
    CHECK(listen(15).both() < quiet.both() / 100);
    sound::setVolumes(1, 1);
}

TEST_CASE("a near sound is heard even when many distant ones play") {
    World world(true);
    sound::length("se29");
    // These 60 play at volume 0: they compete for a place but add nothing, so whatever is heard
    // comes from the near one.
    for (int i = 0; i < 60; i++) world.sourceAt({-15, 0, 0})->playOnce("se29", 0);
    world.sourceAt({1, 0, 0})->playOnce("se29");
    CHECK(listen(30).both() > 0);
}

TEST_CASE("music is heard everywhere, can be paused, and has a volume of its own") {
    World world(true);
    Ref<SoundSource> music = world.sourceAt({500, 0, 0});
    music->everywhere = true;
    music->setLoop(true);
    music->setClip("se20");
    music->play();
    CHECK(listen(10).both() > 0);
    music->pause(true);
    // Skips the moment of the change, so that only what follows it is measured.
    listen(2);
    CHECK(listen(10).both() == 0);
    CHECK(!music->playing());
    music->pause(false);
    CHECK(listen(30).both() > 0);

    sound::setVolumes(0, 1);
    listen(2);
    CHECK(listen(10).both() == 0);
    music->playOnce("se22");
    CHECK(listen(15).both() > 0);
    sound::setVolumes(1, 0);
    CHECK(listen(30).both() > 0);
    sound::setVolumes(1, 1);
}

TEST_CASE("music that gave way to another piece later goes on where it stopped") {
    World world(true);
    Ref<SoundSource> music = world.sourceAt(vec3(0));
    music->everywhere = true;
    music->setLoop(true);
    // Takes the samples of each frame right after running it, so that the recording and the
    // engine's time advance together.
    auto hear = [](int frames) {
        std::vector<float> heard;
        for (int i = 0; i < frames; i++) {
            Engine::frame();
            for (float x : sound::record(frameTime)) heard.push_back(x);
        }
        return heard;
    };
    // Gives about 1 for the same waveform at any loudness and about 0 for unrelated ones. The tiny
    // addend prevents a division by zero in silence. The second list must be at least as long as
    // the first.
    auto likeness = [](const std::vector<float>& a, const std::vector<float>& b) {
        double both = 0, first = 0, second = 0;
        for (size_t i = 0; i < a.size(); i++) both += a[i] * b[i], first += a[i] * a[i], second += b[i] * b[i];
        return both / std::sqrt(first * second + 1e-12);
    };
    music->setClip("se20");
    music->play();
    hear(60);
    // Holds the music from second 1 to second 5, the stretch it should play again after the break.
    const std::vector<float> later = hear(240);
    // Starts from the beginning again, so that the music is interrupted at about second 1.
    music->play();
    hear(60);
    music->setClip("birds");
    CHECK(listen(10).both() > 0);
    hear(120);
    // The old piece has fallen silent, and setting a clip has not started the new one.
    CHECK(listen(10).both() == 0);
    music->setClip("se20");
    music->goOn();
    const std::vector<float> again = hear(240);
    double best = 0;  // the music may start a frame or two late
    // Samples for left and right alternate, so a second has 88200 and a frame 1470. Each
    // comparison leaves out the first two seconds and three frames more, split between start and
    // end according to the delay tried, so both pieces are always 117 frames long.
    const long second = 2 * 44100, frame = second / 60;
    for (long late = 0; late <= 3; late++)
        best = std::max(best, likeness({later.begin() + second * 2 + late * frame, later.end() - (3 - late) * frame},
                                       {again.begin() + second * 2, again.end() - 3 * frame}));
    CHECK(best > 0.9);
}

TEST_CASE("the same sound played twice at once is no louder") {
    World world(true);
    for (const char* clip : {"se22", "se3", "se4"}) sound::length(clip);
    Ref<SoundSource> source = world.sourceAt({0, 0, 2});
    // Starts all the clips in the same frame, and waits after measuring so that nothing runs over
    // into the next call.
    auto loudness = [&](std::initializer_list<const char*> clips) {
        for (const char* clip : clips) source->playOnce(clip);
        const double heard = listen(60).both();
        listen(60);  // lets the sounds fade
        return heard;
    };
    CHECK(loudness({"se22", "se22"}) < 1.2 * loudness({"se22"}));
    // se3 and se4 count as the same sound here, unlike se3 and se22 below.
    CHECK(loudness({"se3", "se4", "se4"}) < 1.2 * loudness({"se3"}));
    CHECK(loudness({"se3", "se22"}) > loudness({"se3"}));

    const double one = loudness({"se3"});
    // The limit also holds across sources: twenty of them stay below five times one.
    for (int i = 0; i < 20; i++) world.sourceAt({0, 0, 2})->playOnce("se3");
    CHECK(listen(60).both() < 5 * one);
}

TEST_CASE("a sound ends on time, even without a loudspeaker") {
    for (bool heard : {false, true}) {
        World world(heard);
        Ref<SoundSource> source = world.sourceAt({100, 0, 0});
        source->setClip("se29");
        CHECK(!source->playing());
        source->play();
        // The bound of 1000 ends the loop if the sound never does.
        int frames = 0;
        while (source->playing() && frames < 1000) Engine::frame(), frames++;
        CHECK(frames == std::ceil(sound::length("se29") * 60));
        source->setLoop(true);
        source->play();
        // Three times its length, which a sound without the loop would not survive.
        for (int i = 0; i < frames * 3; i++) Engine::frame();
        CHECK(source->playing());
        source->object().setOn(false);
        CHECK(!source->playing());
    }
}

TEST_CASE("every sound description can be read") {
    // Taken before anything is read, so that a fault in any description shows at the end.
    int faults = faultCount();
    sound::stop();
    for (const char* clip : {"se", "se22", "se52", "rain"}) CHECK(sound::known(clip));
    for (const synth::Description& piece : synth::Book().sounds)
        for (const std::string& next : piece.song.then) CHECK(sound::known(next));
    // Asking for an unknown name is no fault either, as the count is compared after it.
    CHECK(!sound::known("se7"));
    CHECK(faultCount() == faults);
}
