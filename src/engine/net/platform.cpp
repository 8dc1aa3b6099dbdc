#include "engine/net/platform.h"

#include <SDL_clipboard.h>
#include <SDL_error.h>
#include <SDL_misc.h>

#include <filesystem>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/net/http.h"

namespace {
std::unique_ptr<Platform>& current() {
    static auto* one = new std::unique_ptr<Platform>(std::make_unique<Platform>());
    return *one;
}
}  // namespace

Platform& Platform::here() { return *current(); }
void Platform::use(std::unique_ptr<Platform> other) {
    // Deletes the previous Platform, so a reference from here() must not be kept across this call.
    current() = other ? std::move(other) : std::make_unique<Platform>();
}

bool Platform::reachable() { return true; }
bool Platform::videoReady(const std::string&) { return true; }
void Platform::showVideo(const std::string&, const std::function<void(Video)>& then) { then(Video::finished); }
void Platform::count(const std::string& event) { logNote("event: " + event); }

void Platform::share(const std::string& text, const std::string& picturePath) {
    logNote("shared: " + text + " " + picturePath);
    if (Engine::settings().mode != Settings::Mode::window) return;
    SDL_SetClipboardText(text.c_str());
    std::string address = "file://";
    for (const auto& part : std::filesystem::absolute(picturePath).relative_path())
        address += "/" + WebRequest::escape(part.string());
    if (SDL_OpenURL(address.c_str())) logFault("can't show " + picturePath + ": " + SDL_GetError());
}
