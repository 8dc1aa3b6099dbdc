/*
 * Takes a screenshot with an offscreen engine and reads the file back, then asks for one with and
 * without a changing zone and looks at the player's message line. The first test needs the order
 * request, draw, finish, because the folder is listed right afterwards. The second keeps one floor
 * for both rounds, so the round without the zone has to come first.
 */
#include <doctest/doctest.h>

#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/files/images.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/players_floor.h"
#include "player_folder.h"

TEST_CASE("a screenshot shows the whole screen and is named after the time") {
    const std::string folder = freshFolder();
    Engine::start(
        {.mode = Settings::Mode::offscreen, .width = 64, .height = 36, .clock = "2026-03-04 05:06", .data = folder});
    createObject("Main")->add<Main>()->CaptchaScreen();
    screen::draw();
    screen::finishPictures();
    std::vector<std::filesystem::path> pictures;
    for (const auto& file : std::filesystem::directory_iterator(folder)) pictures.push_back(file.path());
    REQUIRE(pictures.size() == 1);
    // The name comes from the clock given to Engine::start: 20260304 for the day, 0506 for the
    // time, and five zeros for what that text leaves out.
    CHECK(pictures[0].filename() == "cap_20260304050600000.png");
    const Image picture = readImage(pictures[0], 4);
    CHECK(picture.width == 64);
    CHECK(picture.height == 36);
    CHECK(picture.bytes[3] == 255);
    Engine::stop();
}

TEST_CASE("a screenshot where people change clothes is refused") {
    PlayersFloor floor;
    floor.camera->add<Camera>();
    const Ref<Text> line = floor.player->gameMessage = createObject("Message")->add<Text>();
    for (bool changes : {false, true}) {
        if (changes) {
            const ObjectRef room = floor.block(vec3(0), vec3(4));
            room->rename("DressingArea");
            room->setLayer(Layer::zone);
            room->get<Collider>()->setTrigger(true);
        }
        floor.main->CaptchaScreen();
        // An empty line means that the picture was allowed, so the text must be empty in the first
        // round and filled in the second.
        CHECK(line->text().empty() != changes);
    }
}
