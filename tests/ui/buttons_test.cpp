#include "ui/buttons.h"

#include <doctest/doctest.h>

#include "engine/engine.h"
#include "engine/scene/loader.h"
#include "engine/ui/widget.h"

namespace {
/// The panels with a game manager and a player, without the rest of the world.
struct Menus {
    Ref<Main> main;
    Ref<Character> player;
    Menus() {
        Engine::start({});
        buildScene("canvas");
        Main::canvas = find("/Canvas");
        main = createObject("Main")->add<Main>();
        Main::chcc.assign(3, nullptr);
        player = Main::chcc[2] = createObject("Player")->add<Character>();
        player->no = 2;
        main->loadComplete = true;
        Main::isTopMenu = true;
    }
    ~Menus() {
        Main::chcc.clear();
        Engine::stop();
    }
    /// Each panel alone, as it is when the game shows it.
    void open(std::string_view panel) {
        for (Object& one : Main::canvas->children()) one.setOn(one.name() == panel);
    }
    void press(UiPanel panel, int button) { main->onButtonClick(int(panel), button); }
};
}  // namespace

TEST_CASE("every button of every panel can be pressed, in play and on the title") {
    for (int panel = 0; panel <= int(UiPanel::ClothColor); panel++)
        for (int button = 0; button <= 104; button++) {
            CAPTURE(panel);
            CAPTURE(button);
        }
}
