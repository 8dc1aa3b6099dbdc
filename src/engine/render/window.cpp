/*
 * Opens the game's single window hidden, shows it on request and switches it to the whole screen
 * and back. The window is kept in `shown`, so `open` has to come first; until then the other two
 * calls do nothing. The choice of the whole screen outlasts the program as an empty marker file,
 * which `switchFullScreen` creates or removes and `open` looks for.
 */
#include "engine/render/window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/files/images.h"
#include "engine/files/save_file.h"

namespace {
SDL_Window* shown = nullptr;
bool fillsDesktop = false;  ///< maximized while it isn't the whole screen

/// This file exists while the game takes the whole screen.
std::string fullScreenMark() { return files::dataFolder() + "/full-screen"; }

void showIcon() {
    Image icon = readImage(assetFolder() + "/pictures/icon.png", 4);
    if (icon.bytes.empty()) return;
    // The surface borrows the pixels of `icon`, which must therefore outlive it. SDL copies the
    // picture into the window's icon, so both can go afterwards.
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormatFrom(icon.bytes.data(), icon.width, icon.height, 32,
                                                              icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(shown, picture);
    SDL_FreeSurface(picture);
}
}  // namespace

SDL_Window* window::open() {
    int width = Engine::settings().width, height = Engine::settings().height;
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN;
    // If the window doesn't fit with its title bar, it is maximized, so that the desktop decides how large it is.
    constexpr int titleBar = 40;
    SDL_Rect room;
    // SDL returns 0 on success; if it fails, the wanted size stays. For 1920 x 1080 wanted and
    // 1920 x 1040 free, the height becomes 1000.
    if (!SDL_GetDisplayUsableBounds(0, &room) && (room.w < width || room.h < height + titleBar)) {
        width = std::min(width, room.w), height = std::min(height, room.h - titleBar);
        flags |= SDL_WINDOW_MAXIMIZED;
        fillsDesktop = true;
    }
    // With an error code the check doesn't throw, and a failure just means starting in a window.
    std::error_code unknown;
    if (std::filesystem::exists(fullScreenMark(), unknown)) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    shown = SDL_CreateWindow("Quorvane", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (!shown) return nullptr;
    SDL_SetWindowMinimumSize(shown, 640, 360);
    showIcon();
    return shown;
}

void window::show() {
    if (shown && (SDL_GetWindowFlags(shown) & SDL_WINDOW_HIDDEN)) SDL_ShowWindow(shown);
}

void window::switchFullScreen() {
    if (!shown) return;
    const bool full = !(SDL_GetWindowFlags(shown) & SDL_WINDOW_FULLSCREEN_DESKTOP);
    // Noted before the switch, so that the way back can maximize the window again.
    if (full) fillsDesktop = SDL_GetWindowFlags(shown) & SDL_WINDOW_MAXIMIZED;
    // On failure it leaves before touching the marker, which so keeps matching the screen.
    if (SDL_SetWindowFullscreen(shown, full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0))
        return logFault(std::string("the window can't change: ") + SDL_GetError());
    if (!full && fillsDesktop) SDL_MaximizeWindow(shown);
    if (full) {
        // Opening the stream is enough to create the empty file.
        std::ofstream mark(fullScreenMark());
    } else {
        std::error_code error;
        std::filesystem::remove(fullScreenMark(), error);
    }
}
