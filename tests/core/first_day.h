// A new game for tests, as the title's button begins it.
#pragma once
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "player_folder.h"

// The sanitizers watch short scenes; a whole day would take them minutes.
#if defined(__has_feature) && __has_feature(address_sanitizer)
inline constexpr bool slow = true;
#else
inline constexpr bool slow = false;
#endif

/// The world, played until everybody is there.
struct FirstDay {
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
    static void frames(int count) {
        while (count-- > 0) Engine::frame();
    }
    static void pass(float time) { frames(int(time * 60)); }
    /// A button of the gamepad, as a player taps it.
    static void press(const char* button) {
        input::sendPad(button, true);
        pass(0.05f);
        input::sendPad(button, false);
        pass(0.3f);
    }
    ~FirstDay() { Engine::stop(); }
};
