// The sounds of the world, without pressing anything.
#include <doctest/doctest.h>

#include "character/people.h"
#include "engine/ears.h"
#include "engine/render/camera.h"
#include "world/rides/hum.h"

namespace {
struct Ears : People {
    Ref<Camera> ears;
    Ears() {
        sound::startRecording();
        ears = createObject("ears")->add<Camera>();
        Engine::frame();
    }
};
}  // namespace

TEST_CASE_FIXTURE(Ears, "rain sounds different in the left and the right ear") {
    create("Rain Storm Parent Mobile");
    listen(120);  // until it rains with full force
    const Heard rain = listen(120);
    CHECK(rain.both() > 0);
    CHECK(std::abs(rain.likeness()) < 0.6);
    CHECK(std::abs(std::log(rain.left / rain.right)) < 0.3);
}

TEST_CASE_FIXTURE(Ears, "a car's engine sounds louder the faster the car drives") {
    ObjectRef car = createObject("car");
    const Ref<Hum> engine = car->add<Hum>();
    engine->clip = "se25";
    CHECK(listen(60).both() == 0);
    auto drive = [&](float speed) {
        double heard = 0;
        for (int i = 0; i < 120; i++) {
            car->setPosition({0, 0, i % 2 ? speed / 60 : 0});
            heard += listen(1).both();
        }
        return heard;
    };
    const double slow = drive(2);
    CHECK(slow > 0);
    CHECK(drive(8) > 2 * slow);
    engine->setEnabled(false);  // a wreck
    listen(30);
    CHECK(drive(8) == 0);
}

TEST_CASE_FIXTURE(Ears, "falling into the sea makes a much louder splash than wading in") {
    sound::length("se43");
    Ref<Character> who = add(5, {}, {0, 1, -300});
    ears->object().setPosition({0, 1, -304});
    auto sink = [&](float speed) {
        double heard = 0;
        for (float y = 1; y > -1; y -= speed / 60) {
            who->object().setPosition({0, y, -300});
            heard += listen(1).both();
        }
        heard += listen(30).both();
        who->object().setPosition({0, 1, -300});
        listen(120);
        return heard;
    };
    who->freeze = true;
    sink(1);
    const double wades = sink(1), falls = sink(6);
    CHECK(falls > 4 * wades);
    CHECK(falls > 0);
}
