// Pictures that the player takes, beside the saved game: each new one replaces the last.
#include <filesystem>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/files/save_file.h"
#include "engine/net/platform.h"
#include "engine/render/screen.h"
#include "ui/texts.h"

namespace {
/// The old one goes first: if the new one fails, nobody takes the old one for it.
std::string takePicture() {
    const std::string path = files::dataFolder() + "/image.png";
    screen::finishPictures();
    std::error_code error;
    std::filesystem::remove(path, error);
    screen::savePhotograph(path);
    return path;
}

bool isTaken(const std::string& path) {
    screen::finishPictures();
    std::error_code error;
    if (std::filesystem::file_size(path, error) > 0 && !error) return true;
    if (Ref<Character> player = person(Character::playerNo))
        player->showMessage(words("写真を保存できません", "The picture can't be saved"));
    return false;
}
}  // namespace

Routine<> Main::Capture() {
    const std::string path = takePicture();
    co_await endOfFrame();
    co_await seconds(1);
    isTaken(path);
}

Routine<> Main::Share() {
    const std::string path = takePicture();
    co_await endOfFrame();
    co_await seconds(1);
    if (isTaken(path)) Platform::here().share("#Quorvane", path);
}
