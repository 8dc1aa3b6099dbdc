// Pictures of all that the title's wardrobe list offers, worn by the student whom it suits.
//   build/quorvane-wardrobe folder [row ...]
#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "character/character.h"
#include "core/main_manager.h"
#include "costume/wardrobe.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/files/images.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "player/tps_camera.h"

namespace {
constexpr int side = 112, finer = 4;

/// What a picture shows: from which side, how far above the neck its middle is, and how many metres fit in.
struct Frame {
    float around, middle, metres;
};

Frame frameFor(const Data& item, const std::string& row) {
    if (row == "HaraWing" || row == "CatTail") return {150, -0.3f, 1.1f};
    if (item.has("outfit") || item.has("pieces") || item.has("colours") || item.flag("apron"))
        return {20, -0.34f, 1.16f};
    return {28, 0.06f, 0.56f};
}

void shrink(const std::string& from, const std::string& to) {
    const Image large = readImage(from, 3);
    if (!large.width) return;
    Image small{.width = side, .height = side, .bytes = std::vector<uint8_t>(side * side * 3)};
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side * 3; x++) {
            int sum = 0;
            for (int i = 0; i < finer * finer; i++)
                sum +=
                    large
                        .bytes[size_t(((y * finer + i / finer) * large.width + x / 3 * finer + i % finer) * 3 + x % 3)];
            small.bytes[size_t(y * side * 3 + x)] = uint8_t(sum / (finer * finer));
        }
    writeImage(to, small);
}

void take(const std::string& row, int number, const std::string& file) {
    const Data item = Data::load("costume/wardrobe.json").field(std::to_string(number));
    loadScene("Velmora");
    for (int i = 0; i < 5; i++) Engine::frame();
    Ref<Main> main = find("/Main")->get<Main>();
    Character& who = *person(main->playerNo);
    main->cc = &who;
    for (int body = 0; body < 7 && !suitsWardrobe(number, who); body++) main->onButtonClick(1, 18);
    for (int i = 0; i < 3; i++) Engine::frame();
    main->setLockItems(number);

    const Frame frame = frameFor(item, row);
    const vec3 high(-72, 45, 22);  // with nothing but sky behind
    Main::canvas->setOn(false);
    Object& eye = main->mainCamera->object();
    eye.get<TPSCamera>()->setEnabled(false);
    main->mainCamera->fieldOfView = 20;
    who.object().setPose(high, yaw(0));
    for (int i = 0; i < 40; i++) Engine::frame();  // clothes and hair come to rest
    vec3 middle = who.playerHead->position();
    middle.y += frame.middle;
    eye.setPosition(middle + yaw(frame.around) * vec3(0, 0.02f, frame.metres / 2 / std::tan(glm::radians(10.f))));
    eye.lookAt(middle);
    Engine::drawOneIn(1);
    for (int i = 0; i < 20; i++) Engine::frame();  // the light of the new place
    // Eyes that are open take more room in a file than a blink does.
    const std::string tries[] = {file + "1.png", file + "2.png", file + "3.png"};
    for (const std::string& one : tries) {
        screen::savePicture(one);
        for (int i = 0; i < 13; i++) Engine::frame();
    }
    Engine::drawOneIn(20);
    screen::finishPictures();
    auto size = [](const std::string& one) { return std::filesystem::file_size(one); };
    shrink(*std::ranges::max_element(tries, {}, size), file + ".jpg");
    for (const std::string& one : tries) std::filesystem::remove(one);
}
}  // namespace

int main(int count, char** words) {
    if (count < 2) return std::fputs("quorvane-wardrobe folder [row ...]\n", stderr), 2;
    const std::string folder = words[1], data = (std::filesystem::temp_directory_path() / "quorvane-wardrobe").string();
    std::filesystem::create_directories(folder);
    std::filesystem::remove_all(data);
    Engine::start({.mode = Settings::Mode::offscreen, .width = side * finer, .height = side * finer, .data = data});
    Engine::drawOneIn(20);
    for (auto& [row, number] : Data::load("tables/wardrobe_items.json").fields())
        if (count == 2 || std::find(words + 2, words + count, row) != words + count)
            take(row, int(number.asNumber()), folder + "/" + row);
    Engine::stop();
    std::filesystem::remove_all(data);
}
