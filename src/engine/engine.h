// Starts and stops the engine, and runs its frame loop.
#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>

struct Settings {
    enum class Mode { window, offscreen, headless };
    Mode mode = Mode::headless;  ///< as tests want it; main.cpp opens the window
    int width = 1280, height = 720;
    uint64_t seed = 1;
    std::string language, platform, clock;  ///< empty: the device's own
    std::string data;                       ///< folder of the save file; empty: the usual one of the system
    std::array<int, 4> notch{};             ///< what a phone's notch and round corners cover: see screen::safeArea
};

/// What one part of the frame has cost since the start.
struct FrameCost {
    const char* part;
    double milliseconds = 0;
};

class Engine {
public:
    static void start(const Settings& settings);
    static const Settings& settings();
    /// One frame of the game, 1/60 s. See engine.cpp for who takes part, in which order.
    static void frame();
    /// Runs frames until the game quits: 60 a second in a window, otherwise as fast as possible. `before` is called
    /// before each.
    static void run(const std::function<void()>& before = {});
    /// Draws only one frame in so many, for those who need a picture now and then. The game still runs all frames.
    static void drawOneIn(int frames);
    static void quit();
    /// Sets what is asked when the player closes the window. `asks` is called for each click. If it returns true, the
    /// game asks the player first; otherwise it ends.
    static void onClose(std::function<bool()> asks);
    static void close();
    static bool quitting();
    /// Pauses the game while the window is minimised.
    static void rest(bool on);
    static void stop();
    /// What each part of the frames has cost since this was called first.
    static std::span<const FrameCost> costs();
};

inline bool drawsNothing() { return Engine::settings().mode == Settings::Mode::headless; }
