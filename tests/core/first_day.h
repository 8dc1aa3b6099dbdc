// A new game for tests, as the title's button begins it.
#pragma once
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "passing.h"
#include "player_folder.h"
#include "ui/buttons.h"

// Tests of whole days are skipped under the sanitizers, where they would take minutes.
#if defined(__has_feature) && __has_feature(address_sanitizer)
inline constexpr bool slow = true;
#else
inline constexpr bool slow = false;
#endif

/// A new game, ready to play once all people have been created.
struct FirstDay : Passing {
    Ref<Main> main;
    FirstDay(const char* platform = "desktop", Settings::Mode mode = Settings::Mode::headless) {
        Settings settings{.mode = mode, .language = "ja", .platform = platform, .data = freshFolder()};
        if (mode != Settings::Mode::headless) settings.width = 64, settings.height = 36;
        Engine::start(settings);
        loadScene("Velmora");
        for (int i = 0; i < 3; i++) Engine::frame();
        main = find("/Main")->get<Main>();
    }
    void play() {
        main->afterLookingAd();
        for (int i = 0; i < 600 && !main->loadComplete3; i++) Engine::frame();
    }
    /// Chooses a row of the Move menu and closes it.
    void moveMenu(int button) {
        main->onButtonClick(int(UiPanel::Move), button);
        main->pause = false;
    }
    /// A student of the player's age without an office in the student council.
    static Character& pupil(int which = 0) {
        for (Ref<Character>& who : Main::chcc)
            if (who && who->type == student && who->no > 3 && who->clubNo < president && which-- == 0) return *who;
        throw std::runtime_error("nobody is there");
    }
    void stand(Character& who, vec3 at, vec3 towards) {
        if (who.no == Character::playerNo)
            main->warp(&who, at);
        else
            who.object().setPosition(at);
        who.object().setRotation(lookYaw(towards - at, who.object().rotation()));
    }
    /// Presses a button of the gamepad: a tap, or `held` seconds.
    static void press(const char* button, float held = 0.05f) {
        input::sendPad(button, true);
        pass(held);
        input::sendPad(button, false);
        pass(0.3f);
    }
    ~FirstDay() { Engine::stop(); }
};
