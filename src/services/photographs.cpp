// Pictures that the player takes. They are saved beside the saved game. A photograph replaces the one before.
#include <filesystem>

#include "character/everybody.h"
#include "character/privacy.h"
#include "core/main_manager.h"
#include "engine/base/device.h"
#include "engine/files/save_file.h"
#include "engine/net/platform.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
/// Flashes the screen, so that the player sees that a picture was taken.
Routine<> flash() {
    co_await nextFrame();
    co_await thinAway("Flash", 0.5f);
}

std::string photograph() { return files::dataFolder() + "/image.png"; }

std::string takePicture() {
    const std::string path = photograph();
    screen::finishPictures();  // the picture before has the same file name
    screen::savePhotograph(path);
    return path;
}

bool isTaken(const std::string& path) {
    if (screen::isSaved(path)) return true;
    tellPlayer(words("写真を保存できません", "The picture can't be saved"));
    return false;
}

/// Tells the player where the picture was saved. It waits until the picture is taken, or the message would be on it.
Routine<> tellWhere(std::string path, bool replacesLast = false) {
    co_await seconds(0.5f);
    if (!isTaken(path)) co_return;
    const std::string text = replacesLast ? words("写真を前の写真に\n上書き保存しました\n\n{file}",
                                                  "The picture is saved\nin place of the last one\n\n{file}")
                                          : words("写真を保存しました\n\n{file}", "The picture is saved\n\n{file}");
    tellPlayer(filled(text, {{"file", path}}));
}
}  // namespace

void Main::CaptchaScreen() {
    const Ref<Character> player = person(playerNo);
    const Ref<Camera> lens = Camera::main();
    if (const std::string why = player && lens ? whyNotLook(*player, *lens) : ""; !why.empty())
        return player->showMessage(why);
    const device::Date now = device::clock();
    char name[40];
    std::snprintf(name, sizeof name, "cap_%04d%02d%02d%02d%02d%02d%03d.png", now.year, now.month, now.day, now.hour,
                  now.minute, now.second, now.millisecond);
    const std::string path = files::dataFolder() + "/" + name;
    screen::saveScreenshot(path);
    playSound(se38);
    start(tellWhere(path));
}

Routine<> Main::Capture() {
    const bool replacesLast = std::filesystem::exists(photograph());
    const std::string path = takePicture();
    co_await endOfFrame();
    start(flash());
    co_await tellWhere(path, replacesLast);
}

Routine<> Main::Share() {
    const std::string path = takePicture();
    co_await endOfFrame();
    start(flash());
    co_await seconds(1);
    if (isTaken(path)) Platform::here().share("#Quorvane", path);
}
