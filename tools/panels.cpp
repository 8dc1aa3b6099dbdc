// Takes pictures of all panels, and of names and balloons over people's heads: tools/look panels es 2340x1080 gamepad
#include <doctest/doctest.h>

#include <cstdio>
#include <sstream>

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/screen.h"
#include "ui/screens.h"

// Reads its wishes from the LOOK variable, in whatever order they stand: "es 2340x1080 gamepad"
// gives Spanish panels, a screen of 2340 by 1080 and gamepad prompts. Without LOOK the loop finds
// no words, so the defaults hold: English, 1280 by 720, no gamepad.
TEST_CASE("panels") {
    std::istringstream wishes(getenv("LOOK") ? getenv("LOOK") : "");
    int width = 1280, height = 720;
    std::string language = "en";
    bool gamepad = false;
    for (std::string word; wishes >> word;)
        if (word == "gamepad")
            gamepad = true;
        else if (std::sscanf(word.c_str(), "%dx%d", &width, &height) != 2)
            language = word;
    Screens screens(Settings::Mode::offscreen, width, height);
    fillIn();
    ui::setLanguage(language);
    // The button goes down and up at once, so nothing stays pressed while the panels are shown.
    if (gamepad) input::sendPad("down", true), input::sendPad("down", false);
    screens.each([&](Object& panel, int page) {
        for (int i = 0; i < 14; i++) Engine::frame();
        // Panel, page and language are all in the name, so runs in several languages can share the
        // folder.
        screen::savePicture("pictures/" + panel.name() + "-" + std::to_string(page) + "-" + ui::language() + ".png");
        // One more frame passes with the same panel before each() moves on to the next.
        Engine::frame();
    });
    screen::finishPictures();
}

TEST_CASE("names and balloons") {
    Screens screens(Settings::Mode::offscreen, 1280, 720);  // names are shown only while there are widgets
    for (Object& panel : screens.canvas->children()) panel.setOn(panel.name() == "Game");
    Ref<Camera> eye = createObject("Eye")->add<Camera>();
    eye->object().setPosition({0, 1.6f, 0});
    struct {
        vec3 at;
        const char *name, *says;
    } people[] = {{{-0.9f, 1.75f, 4}, "Hinata Mori", "Is there any\nmelon bread left?"},
                  {{0.6f, 1.75f, 4.6f}, "Ren Okabe", "Let's run!"},
                  {{0.1f, 1.75f, 7}, "森 ひなた", "パン、まだ残ってるかな？"},
                  {{2.5f, 1.75f, 12}, "Yui Tachibana", ""},
                  {{-3, 1.75f, 17}, "Sora Nishino", "Good morning!"}};
    for (auto& [at, name, says] : people) {
        ObjectRef person = createObject("person");
        person->setPosition(at);
        // First the name on a board at the person's own place, then the balloon 0.2 above it. Yui
        // Tachibana's balloon gets an empty text, to show what that looks like.
        for (bool balloon : {false, true}) {
            ObjectRef holder = createObject("label", person);
            holder->setLocalPosition({0, balloon ? 0.2f : 0, 0});
            Ref<Label> label = holder->add<Label>();
            label->back = balloon ? Label::Back::balloon : Label::Back::board;
            label->setText(balloon ? says : name);
        }
    }
    ObjectRef board = createObject("board");
    board->setPose({2.2f, 1, 4}, yaw(30));
    Ref<Label> writing = board->add<Label>();
    // Unlike the labels over heads, this one keeps the board's own turn of 30 degrees, so it is
    // seen at an angle.
    writing->facesViewer = false, writing->height = 0.3f;
    writing->setText("Class 2-1");
    for (int i = 0; i < 60; i++) Engine::frame();
    screen::savePicture("pictures/labels.png");
    Engine::frame();
    screen::finishPictures();
}
