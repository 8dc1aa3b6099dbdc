// A few people in an empty world, without the rest of the game.
#pragma once
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "passing.h"

// The constructor starts the engine and the destructor stops it, so two of these must not live at
// once. Main::chcc is static and outlives a test, which is why it is emptied at both ends.
struct People : Passing {
    Ref<Main> main;
    explicit People(const char* language = "en") {
        Engine::start({.mode = Settings::Mode::headless, .language = language});
        Main::chcc.clear();
        Main::isGameOver = false;
        Main::Lang = std::string_view(language) == "ja" ? 1 : std::string_view(language) == "es" ? 2 : 0;
        // English stays true for Spanish as well: "es" gives Lang 2 with both flags set, while
        // "ja" gives Lang 1 with neither.
        Main::English = Main::Lang != 1;
        Main::Spanish = Main::Lang == 2;
        main = createObject("Main")->add<Main>();
        main->setEnabled(false);
        main->loadComplete = true;
    }
    ~People() {
        Main::chcc.clear();
        Engine::stop();
    }
    struct Kind {
        int type = student, sex = 0, model = 0;
        const char* body = "Velmora/f02_h_noRagNPC";
    };
    Ref<Character> add(int slot, const Kind& kind, vec3 at = vec3(0), float turn = 0) {
        ObjectRef root = create("Velmora/npc", at, yaw(turn));
        create(kind.body, root);
        // The list grows to reach the slot, so slot 5 in an empty list makes six entries. A slot
        // must not be negative.
        if (Main::chcc.size() <= size_t(slot)) Main::chcc.resize(size_t(slot) + 1);
        Ref<Character> who = Main::chcc[size_t(slot)] = root->get<Character>();
        who->no = slot;
        who->type = kind.type;
        who->sex = kind.sex;
        who->model = kind.model;
        who->height = 1;
        who->isNoRagDoll = true;
        return who;
    }
    /// A square floor with this side in metres. Only falling things need it: people walk on the navigation mesh.
    static void layFloor(float wide = 40) {
        // The box is half a metre thick and its middle lies 0.25 below zero, which puts the
        // walking surface exactly at height 0.
        createObject("floor")->add<Collider>()->setShape(Collider::Shape::box, {wide, 0.5f, wide}, {0, -0.25f, 0});
    }
};
inline constexpr People::Kind boy{.sex = 1, .body = "Velmora/m01_h_noRagNPC"};
