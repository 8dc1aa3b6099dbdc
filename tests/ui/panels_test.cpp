#include <doctest/doctest.h>

#include <cstdio>
#include <sstream>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/screen.h"
#include "engine/scene/loader.h"
#include "engine/ui/labels.h"
#include "engine/ui/parts.h"
#include "ui/status_board.h"

namespace {
struct Screens {
    ObjectRef canvas;
    Screens(Settings::Mode mode, int width, int height, std::array<int, 4> notch = {}) {
        Engine::start({.mode = mode, .width = width, .height = height, .notch = notch});
        buildScene("canvas");
        canvas = find("/Canvas");
        REQUIRE(canvas);
    }
    ~Screens() {
        ui::setLanguage("");
        Engine::stop();
    }
    /// Calls `look` for every panel alone, and for each of its pages.
    template <class F>
    void each(F&& look) {
        for (Object& panel : canvas->children()) panel.setOn(false);
        for (Object& panel : canvas->children()) {
            panel.setOn(true);
            Ref<Grid> grid = panel.get<Grid>();
            for (int page = 1; page <= (grid ? grid->pages : 1); page++) {
                if (grid) grid->page = page;
                look(panel, page);
            }
            panel.setOn(false);
        }
    }
};

/// Examples for lines that the game fills in while it runs.
const std::pair<const char*, const char*> samples[] = {
    {"Game/StatusText2", "HP100.0 Hungry12.5 $124.5 Eval50.0"},
    {"Game/Timer", "Boost 24:10"},
    {"Game/ActionText (1)", "(A)Sit down\n(X)Pick up chair"},
    {"Game/ActionText (2)", "(B)Get off the bicycle"},
    {"Game/Message", "Hinata Mori \"I'm coming\""},
    {"Game/ONOFF/ActionStatic", "(A) use, talk\n(B) sit, crouch\n(X) attack, throw\n(Y) cancel\n(L) about a person"},
    {"FPS", "60 fps"},
    {"Talk/Text2",
     "Hinata Mori's information\n\n#13 Class 2 Club:Cooking\nInteligence:40 Power:20 H.P:100/100\nEmotion:35\n"
     "eval for you:64 Distance:1.2\n"},
    {"Talk/Text3", "You are good friends"},
    {"Kuji/Text", "Draw of Friday: guess four digits"}};

void fillIn() {
    for (auto& [path, text] : samples)
        if (ObjectRef found = findAny(std::string("/Canvas/") + path)) found->get<Text>()->setText(text);
    findAny("/Canvas/Game/Status")
        ->get<StatusBoard>()
        ->show({"Día 21", "Mié", "Revisión física", "12:24", {"Alumnos 62", " Prof. 10", " Pol. 4", " Zom. 12"}});
    for (auto& [path, pattern] : {std::pair("Mission", "goal"), std::pair("SmartPhone", "Node2")})
        for (int i = 1; i <= 11; i++) {
            ObjectRef row = create(pattern, findAny(std::string("/Canvas/") + path + "/ScrollView/Content"));
            row->getBelow<Text>()->setText(pattern == std::string("goal")
                                               ? "#" + std::to_string(i) +
                                                     ". Kiss another before your sweetheart's eyes"
                                               : "Hinata Mori Class2 #13 Cooking [Lover]");
        }
}
}  // namespace

TEST_CASE("a message on the screen moves aside when it would cover a face") {
    Screens screens(Settings::Mode::headless, 1280, 720);
    for (Object& panel : screens.canvas->children()) panel.setOn(panel.name() == "Game");
    const Ref<Camera> eye = createObject("Eye")->add<Camera>();
    const ObjectRef news = find("/Canvas/Game/Message");
    const auto tell = [&](const char* text) {
        news->get<Text>()->setText(text);
        Engine::frame();
        return news->get<Widget>()->rectangle();
    };
    const vec4 usual = tell("The picture is saved\nhere");
    const vec2 middle((usual.x + usual.z) / 2, screen::size().y - (usual.y + usual.w) / 2);
    labels::faces = {{eye->toWorld(middle, 2), 0.15f}};
    const Place face = labels::facesIn(*eye)[0];
    const vec4 aside = tell("The picture is saved\nthere");
    CHECK((aside.z < face.low.x || aside.x > face.high.x));
    CHECK(aside.x >= 0);
    CHECK(aside.z <= screen::size().x);
    labels::faces.clear();
    CHECK(tell("The picture is saved\nhere") == usual);
}

TEST_CASE("captions fit their widgets and buttons fit the screen, in four languages on three screens") {
    struct Device {
        int width, height;
        std::array<int, 4> notch;  ///< left, top, right, bottom
    };
    for (auto [width, height, notch] : {Device{1280, 720}, {2340, 1080, {132, 0, 60, 63}}, {1024, 768}}) {
        Screens screens(Settings::Mode::headless, width, height, notch);
        const vec2 low(notch[0], notch[3]), high(width - notch[2], height - notch[1]);
        fillIn();
        for (const char* language : {"en", "ja", "es", "zh"}) {
            ui::setLanguage(language);
            screens.each([&](Object& panel, int page) {
                walkWidgets(panel, UiParts::of(panel), [&](const Object& object, const Place& place) {
                    std::string what = object.path() + " " + language + " page " + std::to_string(page);
                    Ref<Text> text = object.get<Text>();
                    if (text && !text->splits && !text->text().empty()) {
                        Ref<Widget> around = object.getAbove<Widget>();
                        Place room = place.inner(UiParts::padding(around->look));
                        float icon = around->icon.empty() ? 0 : 50 * place.unit;
                        CHECK_MESSAGE(UiParts::lay(*text, room.size() - vec2(icon, 0), place.unit).fits, what);
                    }
                    if (object.get<Button>() && !object.getAbove<ScrollList>()) {
                        CHECK_MESSAGE(glm::all(glm::greaterThanEqual(place.low, low - 0.1f)), what);
                        CHECK_MESSAGE(glm::all(glm::lessThanEqual(place.high, high + 0.1f)), what);
                    }
                });
            });
        }
    }
}

TEST_CASE("no button is covered by another part of its panel") {
    Screens screens(Settings::Mode::headless, 1280, 720);
    screens.each([&](Object& panel, int) {
        std::vector<ObjectRef> buttons;
        walkWidgets(panel, UiParts::of(panel), [&](const Object& object, const Place&) {
            if (object.get<Button>()) buttons.push_back(ObjectRef(const_cast<Object*>(&object)));
        });
        for (ObjectRef button : buttons) {
            std::string why;
            CHECK_MESSAGE(ui::tap(button->path(), &why), why);
        }
    });
}

// LOOK="es 2340x1080 gamepad" build/quorvane-tests -ns -tc="pictures of all panels" writes them into pictures/.
TEST_CASE("pictures of all panels" * doctest::skip()) {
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
    if (gamepad) input::sendPad("down", true), input::sendPad("down", false);
    screens.each([&](Object& panel, int page) {
        for (int i = 0; i < 14; i++) Engine::frame();
        screen::savePicture("pictures/" + panel.name() + "-" + std::to_string(page) + "-" + ui::language() + ".png");
        Engine::frame();
    });
    screen::finishPictures();
}

TEST_CASE("picture of names and balloons" * doctest::skip()) {
    Engine::start({.mode = Settings::Mode::offscreen});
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
    writing->facesViewer = false, writing->height = 0.3f;
    writing->setText("Class 2-1");
    for (int i = 0; i < 12; i++) Engine::frame();
    screen::savePicture("pictures/labels.png");
    Engine::frame();
    screen::finishPictures();
    Engine::stop();
}
