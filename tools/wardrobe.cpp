// Takes pictures of everything in the title's wardrobe list, worn by the first student it suits, and by a boy if
// it suits one, so that boys find themselves in the list.
//   build/quorvane-wardrobe folder [row ...]
//   build/quorvane-wardrobe folder sheet [row ...]     all on one sheet, beside their pictures in the list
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
#include "player/camera/tps_camera.h"

namespace {
constexpr int side = 112, finer = 4;

/// The framing of a picture: yaw of the camera, height of the middle above the neck, and visible height in metres.
struct Frame {
    float around, middle, metres;
    bool ofHand = false;  ///< shows the right hand instead
};

Frame frameFor(const Data& item, const std::string& row) {
    if (row == "HaraWing" || row == "CatTail") return {150, -0.3f, 1.1f};
    if (row.starts_with("Ribbon") || row == "BigRibbon") return {150, 0.06f, 0.56f};
    if (row.starts_with("chouchou")) return {-60, 0, 0.26f, true};
    if (item.has("outfit") || item.has("pieces") || item.has("colours") || item.flag("apron"))
        return {20, -0.34f, 1.16f};
    return {28, 0.06f, 0.56f};
}

/// A picture of the screen, scaled down by this factor.
Image shrunk(const std::string& file, int by) {
    const Image large = readImage(file, 3);
    Image small{.width = large.width / by, .height = large.height / by};
    for (int y = 0; y < small.height; y++)
        for (int x = 0; x < small.width * 3; x++) {
            int sum = 0;
            for (int i = 0; i < by * by; i++)
                sum += large.bytes[size_t(((y * by + i / by) * large.width + x / 3 * by + i % by) * 3 + x % 3)];
            small.bytes.push_back(uint8_t(sum / (by * by)));
        }
    return small;
}

/// The title's student, high above the ground in front of the sky.
struct Model {
    Ref<Main> main;
    Ref<Character> who;

    Model() {
        loadScene("Velmora");
        for (int i = 0; i < 5; i++) Engine::frame();
        main = find("/Main")->get<Main>();
        who = person(main->playerNo);
        main->cc = who;
        Main::canvas->setOn(false);
        main->mainCamera->object().get<TPSCamera>()->setEnabled(false);
        main->mainCamera->fieldOfView = 20;
    }
    /// Selects the first body that an entry suits, or a boy's body. False if no such body suits.
    bool suit(int number, bool boy = false) {
        const auto fits = [&] { return suitsWardrobe(number, *who) && (!boy || who->sex); };
        for (int body = 0; body < 7 && !fits(); body++) main->onButtonClick(1, 18);
        for (int i = 0; i < 3; i++) Engine::frame();
        return fits();
    }
    void stand(const Frame& frame, int frames) {
        who->object().setPose({-72, 45, 22}, yaw(0));
        for (int i = 0; i < frames; i++) Engine::frame();  // clothes and hair come to rest
        vec3 middle = (frame.ofHand ? who->playerRightHand : who->playerHead)->position();
        middle.y += frame.middle;
        Object& eye = main->mainCamera->object();
        eye.setPosition(middle + yaw(frame.around) * vec3(0, 0.02f, frame.metres / 2 / std::tan(glm::radians(10.f))));
        eye.lookAt(middle);
    }
};

void take(const std::string& row, int number, const std::string& file, bool boy) {
    Model model;
    if (!model.suit(number, boy)) return;
    model.main->setLockItems(number);
    model.stand(frameFor(Data::load("costume/wardrobe.json").field(std::to_string(number)), row), 40);
    Engine::drawOneIn(1);
    for (int i = 0; i < 20; i++) Engine::frame();  // the light adapts to the new place
    // Open eyes need more space in a file than closed ones, so the largest picture is without a blink.
    const std::string tries[] = {file + "1.png", file + "2.png", file + "3.png"};
    for (const std::string& one : tries) {
        screen::savePicture(one);
        for (int i = 0; i < 13; i++) Engine::frame();
    }
    Engine::drawOneIn(20);
    screen::finishPictures();
    auto size = [](const std::string& one) { return std::filesystem::file_size(one); };
    writeImage(file + ".jpg", shrunk(*std::ranges::max_element(tries, {}, size), finer));
    for (const std::string& one : tries) std::filesystem::remove(one);
}

void copyInto(Image& sheet, const Image& cell, int left, int top) {
    for (int y = 0; y < cell.height; y++)
        std::copy_n(&cell.bytes[size_t(y * cell.width * 3)], cell.width * 3,
                    &sheet.bytes[size_t(((top + y) * sheet.width + left) * 3)]);
}

void takeSheet(const std::vector<std::pair<std::string, int>>& rows, const std::string& folder) {
    constexpr int cell = side * 2, across = 2, looks = 3;  // the list's picture is half as large as the others
    Image sheet{.width = across * (side + looks * cell), .height = (int(rows.size()) + across - 1) / across * cell};
    sheet.bytes.assign(size_t(sheet.width * sheet.height * 3), 255);
    const std::string shot = folder + "/shot.png";
    Model model;
    Character& who = *model.who;
    const Data items = Data::load("costume/wardrobe.json");
    for (size_t i = 0; i < rows.size(); i++) {
        const auto& [row, number] = rows[i];
        const int left = int(i) % across * (side + looks * cell), top = int(i) / across * cell;
        copyInto(sheet, readImage("assets/ui/wardrobe/" + row + ".jpg", 3), left, top);
        model.suit(number);
        const Data item = items.field(std::to_string(number));
        for (int look = 0; look < looks; look++) {
            const int hair = who.hairNo, outfit = who.cosNo;
            who.cosNo = who.model >= 2 || who.sex ? look : std::array{1, 45, 7}[size_t(look)];
            model.main->setupHair(who.no, who.hairNo, who.rev, 2, who.eyeColor, who.megane, who.cosNo);
            model.main->setLockItems(number);
            model.stand(frameFor(item, row), 30);
            Engine::drawOneIn(1);
            for (int frame = 0; frame < 4; frame++) Engine::frame();
            screen::savePicture(shot);
            Engine::frame();
            Engine::drawOneIn(20);
            screen::finishPictures();
            copyInto(sheet, shrunk(shot, finer / 2), left + side + look * cell, top);
            if (item.has("pieces"))
                takeSetOff(who);
            else if (!item.has("hair") && !item.has("outfit"))
                model.main->setLockItems(number);  // takes the thing off again
            who.hairNo = hair, who.cosNo = outfit, who.rev = false;
        }
    }
    std::filesystem::remove(shot);
    writeImage(folder + "/sheet.png", sheet);
}
}  // namespace

int main(int count, char** words) {
    if (count < 2) return std::fputs("quorvane-wardrobe folder [row ...]\n", stderr), 2;
    const std::string folder = words[1], data = (std::filesystem::temp_directory_path() / "quorvane-wardrobe").string();
    std::filesystem::create_directories(folder + "/boys");
    std::filesystem::remove_all(data);
    Engine::start({.mode = Settings::Mode::offscreen, .width = side * finer, .height = side * finer, .data = data});
    Engine::drawOneIn(20);
    const bool sheet = count > 2 && words[2] == std::string("sheet");
    char** first = words + (sheet ? 3 : 2);
    std::vector<std::pair<std::string, int>> rows;
    for (auto& [row, number] : Data::load("tables/wardrobe_items.json").fields())
        if (first == words + count || std::find(first, words + count, row) != words + count)
            rows.emplace_back(row, int(number.asNumber()));
    std::ranges::sort(rows, {}, &std::pair<std::string, int>::second);
    if (sheet) takeSheet(rows, folder);
    for (auto& [row, number] : rows)
        if (!sheet)
            for (bool boy : {false, true}) take(row, number, folder + (boy ? "/boys/" : "/") + row, boy);
    Engine::stop();
    std::filesystem::remove_all(data);
}
