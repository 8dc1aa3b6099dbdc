// Starting the layer, and the loop that gives every part of it its turn.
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
    /// Frames until somebody quits: as the clock on the wall asks for them in a window, as fast as they go else.
    /// `before` is called before each.
    static void run(const std::function<void()>& before = {});
    /// Who only wants a picture now and then draws one frame in so many. The game takes all of them.
    static void drawOneIn(int frames);
    static void quit();
    /// The window is closed: the game ends, unless `asks`, called for each click, says that it asks first.
    static void onClose(std::function<bool()> asks);
    static void close();
    static bool quitting();
    /// While the window is minimised, time stands still.
    static void rest(bool on);
    static void stop();
    /// What each part of the frames has cost since this was asked first.
    static std::span<const FrameCost> costs();
};

inline bool drawsNothing() { return Engine::settings().mode == Settings::Mode::headless; }
