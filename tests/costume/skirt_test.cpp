/*
 * Renders dressed figures offscreen and checks that a skirt never shows what is beneath it. Both
 * tests build the same small scene, a person with an animated body and a skin whose mesh is
 * swapped for each case, and run whole engine frames on it. The first reads the cameras' pictures
 * back and counts red pixels, while the second asks the renderer whether it drew the skin at all.
 * The engine has to be started before any object is created, and each test stops it at its end.
 * Both also use the sports suit as a counter-proof.
 */
#include <doctest/doctest.h>

#include "costume/tailor.h"
#include "costume/tubes.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/gl.h"
#include "engine/render/renderer.h"
#include "engine/render/textures.h"
#include "engine/scene/scene.h"

// Everything is grey but the sports suit below the skirt, which is red: any red in the picture means the skirt is open.
TEST_CASE("a skirt stays closed while its wearer runs, sits, kicks and jumps") {
    // The window can be tiny because each camera draws into a texture of its own, 260 pixels
    // square.
    Engine::start({.mode = Settings::Mode::offscreen, .width = 64, .height = 64});
    constexpr int size = 260;
    Wardrobe wardrobe;
    fillWardrobe(wardrobe);
    auto grey = std::make_shared<Material>();
    grey->palette.fill(0x808080);
    grey->palette[colour::under] = 0xFF0000;

    ObjectRef person = createObject("npc"), body = createObject("Body", person);
    body->add<Figure>()->build({});
    Ref<Animator> animator = body->add<Animator>();
    Ref<Renderer> dress = createObject("Skin", body)->add<Renderer>();
    const int behind = textures::create(size, size), ahead = textures::create(size, size),
              aside = textures::create(size, size);
    std::vector<Ref<Camera>> eyes;
    for (int picture : {behind, ahead, aside}) {
        ObjectRef eye = createObject("Eye", person);
        // The first two cameras stand 2 behind and 2 ahead, a little to the side and 0.9 high. The
        // third looks down from the side at 1.3.
        eye->setPosition(picture == aside ? vec3(1.6f, 1.3f, 0.3f) : vec3(0.6f, 0.9f, picture == behind ? -2 : 2));
        eye->lookAt({0, 0.6f, 0});
        eyes.push_back(eye->add<Camera>());
        eyes.back()->texture = picture;
    }
    // Counts the pixels that are clearly red, whatever the light. Grey of 128 fails, as 128 is not
    // above 2 * 128 + 20 = 276, and a dim red of 40 with no green passes, as 40 is above 20.
    auto red = [&](int picture) {
        std::vector<uint8_t> pixels(size * size * 4);
        glBindTexture(GL_TEXTURE_2D, textures::cardName(picture));
        glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        int count = 0;
        for (size_t i = 0; i < pixels.size(); i += 4) count += pixels[i] > 2 * pixels[i + 1] + 20;
        return count;
    };
    const std::string states[] = {"Run", "SitDown", "Kick", "Pickup", "Seiza", "SlipDown", "Jump"};
    for (int outfit : {2, 7, 25, 30}) {
        CAPTURE(outfit);
        dress->setMesh(dressFor(wardrobe, 0, 0, outfit, 0).mesh);
        // Both slots get the same material, so that no other colour can be mistaken for red.
        for (int slot = 0; slot < 2; slot++) dress->setMaterial(slot, grey);
        for (const std::string& state : states) {
            CAPTURE(state);
            const bool runs = state == states[0];
            // Running follows from the speed, while the other states are entered by name with the
            // speed at zero.
            animator->set("speed", runs ? 4.f : 0.f);
            if (!runs) animator->fadeTo(state);
            for (int frame = 0; frame < 40; frame++) {
                // True in frames 7, 15, 23, 31 and 39, which gives five looks at each movement.
                // The cameras are switched before the frame is drawn, so the pictures are fresh
                // when they are counted.
                const bool looks = frame % 8 == 7;
                // The first camera stays on: cloth moves only while a camera sees it.
                for (size_t i = 1; i < eyes.size(); i++) eyes[i]->setEnabled(looks);
                Engine::frame();
                if (looks) {
                    // One or two stray pixels are tolerated.
                    CHECK(red(behind) < 3);
                    CHECK(red(ahead) < 3);
                    CHECK(red(aside) < 3);
                }
            }
        }
        // Running is never entered by name, so the next outfit has to begin from idle and not from
        // the last jump.
        animator->fadeTo("idle");
    }
    dress->setMesh(wardrobe.sportsSuit);  // proves that the test would see red
    Engine::frame();
    // The camera behind was never switched off, so a single frame is enough to fill its picture.
    CHECK(red(behind) > 100);
    Engine::stop();
}

TEST_CASE("a person in a skirt isn't drawn when the camera looks up from below the hem") {
    Engine::start({.mode = Settings::Mode::offscreen, .width = 64, .height = 36});
    Wardrobe wardrobe;
    fillWardrobe(wardrobe);
    ObjectRef eye = createObject("Eye"), person = createObject("npc"), body = createObject("Body", person);
    eye->add<Camera>();
    body->add<Figure>()->build({});
    body->add<Animator>();
    Ref<Renderer> dress = createObject("Skin", body)->add<Renderer>();
    struct {
        const char* from;
        vec3 eye;
        float size, floor;  ///< the size of the person in view, and the height of the floor they stand on
        // Whether somebody in a skirt is still drawn from there.
        bool skirt;
    } cases[] = {{"before somebody", {0, 1.4f, 2}, 1, 0, true},
                 {"tiny, at the feet", {0, 0.3f, 1}, 1, 0, false},
                 {"tiny, with the phone in the skirt", {0, 0.7f, 0.12f}, 1, 0, false},
                 {"tiny, some steps away", {0, 0.4f, 4}, 1, 0, true},
                 {"under a giant", {0, 1.4f, 3}, 4, 0, false},
                 {"far before a giant", {0, 1.4f, 14}, 4, 0, true},
                 {"up a stair", {0, 1.4f, 3}, 1, 2, false},
                 {"under somebody who flies", {0, 1.4f, 0.2f}, 1, 3, false}};
    for (const auto& one : cases) {
        CAPTURE(one.from);
        person->setPosition({0, one.floor, 0});
        // Size matters as much as distance. Measured in body sizes, the eye is 0.35 high in both
        // cases with a giant, but 0.75 away in the first and 3.5 in the second, and only the first
        // hides the skirt.
        person->setLocalSize(vec3(one.size));
        eye->setPosition(one.eye);
        eye->lookAt({0, one.floor + 0.8f * one.size, 0});
        for (bool trousers : {false, true}) {
            dress->setMesh(trousers ? wardrobe.sportsSuit : dressFor(wardrobe, 0, 0, 2, 0).mesh);
            // The camera and the mesh have just jumped, so several frames pass before the last one
            // is judged.
            for (int frame = 0; frame < 30; frame++) Engine::frame();
            // Trousers must be drawn from every place. This also proves that a missing skirt was
            // hidden on purpose and was not merely out of view.
            CHECK(dress->wasDrawn() == (trousers || one.skirt));
        }
    }
    Engine::stop();
}
