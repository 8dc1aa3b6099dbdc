#include <doctest/doctest.h>

#include "core/main_manager.h"
#include "engine/engine.h"
#include "engine/input/queue.h"
#include "engine/scene/loader.h"
#include "player/joypad.h"
#include "player/joystick.h"

using Phase = input::Finger::Phase;

namespace {
/// The game's own screen at 1280 x 720, so that a unit is a pixel. Positions count from the lower left corner.
struct PlayScreen {
    Ref<Main> main;
    PlayScreen() {
        Engine::start({.mode = Settings::Mode::headless});
        main = createObject("Main")->add<Main>();
        buildScene("canvas");
        Engine::frame();  // the game manager opens the title
        for (Object& panel : find("/Canvas")->children()) panel.setOn(panel.name() == "Game");
        for (int i = 0; i < 20; i++) Engine::frame();  // after a window closes, touches are ignored for a moment
        REQUIRE(main->_joypadR);
        REQUIRE(main->_joystickR);
    }
    ~PlayScreen() { Engine::stop(); }
    void touch(int finger, Phase phase, vec2 at) {
        input::sendFinger(finger, phase, {at.x, 720 - at.y});
        Engine::frame();
    }
    bool shows(const FloatingStick& stick) { return stick.object().localSize().x > 0; }
};
/// Asks for buttons within a frame, as the game does.
struct Asker : Component {
    Ref<Main> main;
    int pressed = 0, held = 0;
    void onFrame() override { pressed += main->buttonA(), held += main->buttonAdown(); }
};
constexpr vec2 padA{1129, 107};
}  // namespace

TEST_CASE("a button press counts once, when the button is released") {
    PlayScreen play;
    Ref<Asker> asker = createObject("Asker")->add<Asker>();
    asker->main = play.main;
    play.touch(0, Phase::began, padA);
    CHECK(play.main->_joypadA->object().localSize().x == 1.5f);
    Engine::frame();
    CHECK(asker->held == 2);
    CHECK(asker->pressed == 0);
    play.touch(0, Phase::ended, padA);
    for (int i = 0; i < 30; i++) Engine::frame();
    CHECK(asker->pressed == 1);
    CHECK(play.main->_joypadA->object().localSize().x == 1);

    input::sendPad("a", true);
    Engine::frame();
    CHECK(asker->pressed == 1);
    input::sendPad("a", false);
    for (int i = 0; i < 3; i++) Engine::frame();
    CHECK(asker->pressed == 2);
}

TEST_CASE("hiding the touch controls releases the buttons, and the stick steers again when they return") {
    PlayScreen play;
    ObjectRef game = find("/Canvas/Game");
    play.touch(0, Phase::began, padA);
    play.touch(1, Phase::began, {200, 300});
    play.touch(1, Phase::moved, {260, 300});
    CHECK(play.main->buttonAdown());
    CHECK(play.main->joystickLx() == doctest::Approx(0.6f));
    game->setOn(false);
    Engine::frame();
    CHECK(play.main->joystickLx() == 0);
    CHECK(!play.shows(*play.main->_joystickL));
    game->setOn(true);
    Engine::frame();
    CHECK(!play.main->buttonAdown());
    CHECK(play.main->_joypadA->object().localSize().x == 1);
    CHECK(play.main->joystickLx() == doctest::Approx(0.6f));
}

TEST_CASE("a thumb put down while a window is open steers once the window closes") {
    PlayScreen play;
    ObjectRef game = find("/Canvas/Game"), talk = find("/Canvas")->childNamed("Talk");
    game->setOn(false), talk->setOn(true);
    Engine::frame();
    play.touch(0, Phase::began, {200, 300});  // a new window ignores touches for a moment
    for (int i = 0; i < 20; i++) Engine::frame();
    play.touch(1, Phase::began, {100, 300});
    play.touch(0, Phase::moved, {200, 350});
    CHECK(play.main->joystickLy() == 0);
    game->setOn(true), talk->setOn(false);
    Engine::frame();
    CHECK(play.main->joystickLy() == doctest::Approx(0.5f));
    play.touch(0, Phase::ended, {200, 350});
    play.touch(1, Phase::moved, {100, 250});
    CHECK(play.main->joystickLy() == doctest::Approx(-0.5f));
    play.touch(2, Phase::began, {300, 300});  // while another finger is still down
    play.touch(2, Phase::moved, {300, 400});
    CHECK(play.main->joystickLy() == doctest::Approx(1));
}

TEST_CASE("touch buttons can be pressed only while they are visible") {
    PlayScreen play;
    auto mouse = [&](Phase phase) {
        input::send({.kind = input::Event::Kind::finger,
                     .phase = phase,
                     .position = {padA.x, 720 - padA.y},
                     .device = input::Device::mouse});
        Engine::frame();
    };
    mouse(Phase::began);
    CHECK(play.main->buttonAdown());
    mouse(Phase::ended);
    input::sendKey("w", true);
    Engine::frame();
    mouse(Phase::began);
    CHECK(!play.main->buttonAdown());
    REQUIRE(input::fingers().size() == 1);
    CHECK(!input::fingers()[0].onWidget);  // the mouse turns the camera
    mouse(Phase::ended);
    input::sendPad("b", true), input::sendPad("b", false);
    for (int i = 0; i < 3; i++) Engine::frame();
    mouse(Phase::began);
    CHECK(!play.main->buttonAdown());  // nor after using a gamepad
    mouse(Phase::ended);
    play.touch(1, Phase::began, padA);  // the pads only appear with this touch
    CHECK(!play.main->buttonAdown());
    play.touch(1, Phase::ended, padA);
    play.touch(1, Phase::began, padA);
    CHECK(play.main->buttonAdown());
}

TEST_CASE("each thumb has its own stick, which disappears when the thumb is lifted") {
    PlayScreen play;
    Joystick& left = *play.main->_joystickL;
    JoystickR& right = *play.main->_joystickR;
    play.touch(0, Phase::began, {300, 200});
    play.touch(1, Phase::began, {900, 500});
    play.touch(0, Phase::moved, {300, 250});
    play.touch(1, Phase::moved, {1200, 700});  // beyond the rim of the stick
    CHECK(left.Position.y == doctest::Approx(0.5f));
    CHECK(glm::length(right.Position) == doctest::Approx(1));

    // A second finger doesn't interrupt the walk until it moves. From then on it steers, and the first finger no longer
    // counts.
    play.touch(2, Phase::began, {100, 100});
    CHECK(left.Position.y == doctest::Approx(0.5f));
    play.touch(2, Phase::moved, {75, 100});
    play.touch(0, Phase::moved, {300, 400});
    CHECK(left.Position.x == doctest::Approx(-0.25f));
    play.touch(0, Phase::ended, {300, 400});
    CHECK(play.shows(left));
    play.touch(2, Phase::moved, {600, 100});  // moved into the other half of the screen, and lifted there
    CHECK(left.Position.x == doctest::Approx(1));
    play.touch(2, Phase::ended, {600, 100});
    CHECK(!play.shows(left));
    CHECK(play.shows(right));
    CHECK(left.Position == vec2(0));
    play.touch(1, Phase::ended, {900, 500});
    CHECK(!play.shows(right));

    Main::isBlackBoard = 1;
    play.touch(0, Phase::began, {300, 200});
    CHECK(!play.shows(left));
    Main::isBlackBoard = 0;
}
