/*
 * Checks the layout of the panels without a window, on screens of several sizes. Screens sets up
 * the panels, its method each goes through them page by page, and walkWidgets gives the place of
 * each widget, which the tests compare with the text, the screen's edges or a simulated tap. The
 * first test instead puts a face behind a message and watches the message move.
 */
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/labels.h"
#include "ui/screens.h"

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
    // The y of the rectangle and that of toWorld run in opposite directions, so the middle is
    // mirrored at the screen's height.
    const vec2 middle((usual.x + usual.z) / 2, screen::size().y - (usual.y + usual.w) / 2);
    // Puts a face 2 in front of the camera, exactly behind the message's usual place.
    labels::faces = {{eye->toWorld(middle, 2), 0.15f}};
    const Place face = labels::facesIn(*eye)[0];
    const vec4 aside = tell("The picture is saved\nthere");
    CHECK((aside.z < face.low.x || aside.x > face.high.x));
    CHECK(aside.x >= 0);
    CHECK(aside.z <= screen::size().x);
    // The list of faces is shared by the whole program. Without faces the message must return to
    // its usual place.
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
        // The area free of the notch, with y running upwards: low takes the left and bottom
        // margins, high the right and top ones. For 2340 by 1080 this gives 132, 63 to 2280, 1080.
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
                    // Buttons in a scrolling list may lie beyond the edge, as the player can
                    // scroll to them. The margin of 0.1 allows for rounding.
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
        // The taps come after the walk, so that no tap can change the panel while it is being
        // walked through. If something else is hit, why holds the reason.
        for (ObjectRef button : buttons) {
            std::string why;
            CHECK_MESSAGE(ui::tap(button->path(), &why), why);
        }
    });
}
