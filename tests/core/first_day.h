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

// The sanitizers watch short scenes; a whole day would take them minutes.
#if defined(__has_feature) && __has_feature(address_sanitizer)
inline constexpr bool slow = true;
#else
inline constexpr bool slow = false;
#endif

/// The world, played until everybody is there.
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
    /// A row of the Move menu, after which the game goes on.
    void moveMenu(int button) {
        main->onButtonClick(int(UiPanel::Move), button);
        main->pause = false;
    }
    /// Of the player's age, and with no office.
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
    /// A button of the gamepad: as a player taps it, or held for longer.
    static void press(const char* button, float held = 0.05f) {
        input::sendPad(button, true);
        pass(held);
        input::sendPad(button, false);
        pass(0.3f);
    }
    ~FirstDay() { Engine::stop(); }
};
