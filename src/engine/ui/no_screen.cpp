// Until the renderer tells its size.
#include "engine/engine.h"
#include "engine/render/screen.h"

// Weak definitions give way to ordinary ones at link time, so a program without a renderer still
// links.
[[gnu::weak]] vec2 screen::size() { return {Engine::settings().width, Engine::settings().height}; }
[[gnu::weak]] vec4 screen::safeArea() { return vec4(0); }
[[gnu::weak]] void screen::savePicture(const std::string&) {}
[[gnu::weak]] void screen::finishPictures() {}
