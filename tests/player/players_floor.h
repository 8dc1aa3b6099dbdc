// The player alone on a wide floor, with a gamepad.
#pragma once
#include <doctest/doctest.h>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "passing.h"
#include "player_folder.h"

struct PlayersFloor : Passing {
    Ref<Main> main;
    Ref<Character> player;
    ObjectRef camera;  ///< stays in its place unless a test adds a TPSCamera
    PlayersFloor() {
        Engine::start({.mode = Settings::Mode::headless, .language = "en", .data = freshFolder()});
        main = createObject("Main")->add<Main>();
        // Main doesn't run its own frames here. The tests use it for its settings and flags, and
        // the two loading flags are set by hand.
        main->setEnabled(false);
        main->loadComplete = main->loadComplete3 = true;
        // An earlier game in this process may have changed these.
        Main::isTopMenu = Main::isGameOver = Main::Auto = Main::Spanish = Main::iOS = false;
        Main::English = true;
        Main::MultiLang.clear();
        Main::isBlackBoard = 0;
        // One metre thick with its middle at -0.5, so that the floor's surface is at height 0.
        block({0, -0.5f, 0}, {200, 1, 200});
        camera = createObject("Camera");
        ObjectRef root = create("Velmora/player");
        create("Velmora/f02_h_noRag", root);
        // People are found by their place in this list. The player has number 2, so two empty
        // places come first; a test that adds a person must give them the number of their place.
        Main::chcc = {nullptr, nullptr, root->get<Character>()};
        player = person(2);
        player->no = 2;
        player->height = 1;
        player->hp = player->hpMax = player->power = player->o2 = 100;
        player->cameraTransform = camera;
        // The animator and the character controller are there only after a few frames, hence the
        // wait before the two conditions.
        pass(0.3f);
        REQUIRE(player->anim);
        REQUIRE(player->cc);
    }
    ~PlayersFloor() {
        // These are static and outlive the engine. The list lets go of the people before the
        // engine stops.
        Main::isTopMenu = true;
        Main::chcc.clear();
        Engine::stop();
    }
    ObjectRef block(vec3 middle, vec3 size) {
        ObjectRef made = createObject("Block");
        made->setPosition(middle);
        made->add<Collider>()->setShape(Collider::Shape::box, size);
        return made;
    }
    void press(const char* button) {
        input::sendPad(button, true);
        pass(0.1f);
        input::sendPad(button, false);
        pass(0.1f);
    }
};
