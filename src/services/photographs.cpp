// Pictures that the player takes: each new one replaces the last.
#include "core/main_manager.h"
#include "engine/files/save_file.h"
#include "engine/net/platform.h"
#include "engine/render/screen.h"

namespace {
std::string takePicture() {
    std::string path = files::dataFolder() + "/image.png";
    screen::savePicture(path);
    return path;
}
}  // namespace

Routine<> Main::Capture() {
    takePicture();
    co_await nextFrame();
}

Routine<> Main::Share() {
    const std::string path = takePicture();
    co_await nextFrame();
    co_await seconds(1);
    screen::finishPictures();
    Platform::here().share("#Quorvane", path);
}
