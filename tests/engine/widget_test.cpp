/*
 * Plays fingers, gamepads and keys on a small screen without a window, and checks what the widgets
 * make of them. Input is only sent by the `input::send` functions; frames have to pass before its
 * effect can be read from the click counters, `ui::focused()` or the state that the game would
 * see. The tests build their widgets on a `Stage`, which starts the engine and stops it again.
 * Many cases are about who gets the input: the buttons on the screen, a text field or the game.
 */
#include "engine/ui/widget.h"

#include <doctest/doctest.h>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/looks.h"
#include "passing.h"

using Phase = input::Finger::Phase;

namespace {
// A running engine with a canvas and a panel that fills it. The engine is started and stopped with
// the stage, so one stage has to be gone before the next is made, as in the loop over screen
// sizes.
struct Stage : Passing {
    ObjectRef canvas, panel;
    explicit Stage(int width = 1280, int height = 720) {
        Engine::start({.mode = Settings::Mode::headless, .width = width, .height = height});
        canvas = createObject("Canvas");
        panel = createObject("Panel", canvas);
        Ref<Widget> widget = panel->add<Widget>();
        // Stretched both ways with no extent of its own, the panel is as large as the canvas.
        // Offsets of its children therefore count from the corners of the screen.
        widget->stretchX = widget->stretchY = true, widget->extent = vec2(0);
    }
    ~Stage() { Engine::stop(); }
    Ref<Widget> add(const char* name, vec2 corner, vec2 at, vec2 size, ObjectRef parent = nullptr) {
        Ref<Widget> widget = createObject(name, parent ? parent : panel)->add<Widget>();
        // Corner and pivot are the same, so {1, 1} with an offset of -24 puts the widget's upper
        // right corner 24 inside that of its parent.
        widget->corner = widget->pivot = corner, widget->offset = at, widget->extent = size;
        return widget;
    }
    // A null `clicks` leaves the button without a handler. Otherwise the handler keeps the
    // pointer, so the counter has to live as long as the button can be clicked.
    Ref<Button> button(const char* name, vec2 at, int* clicks = nullptr, vec2 size = {100, 100}) {
        Ref<Button> made = add(name, {0, 0}, at, size)->object().add<Button>();
        if (clicks) made->onClick([clicks] { ++*clicks; });
        return made;
    }
};
}  // namespace

TEST_CASE("a widget stays in its corner and grows with the screen") {
    struct {
        int width, height;
        vec4 upperRight;
    } screens[] = {{1280, 720, {1056, 608, 1256, 696}},              // a window
                   {2340, 1080, {2004, 912, 2304, 1044}},            // a long phone: u is 1.5
                   {1024, 768, {844.8f, 678.4f, 1004.8f, 748.8f}}};  // a tablet: u is 0.8
    // The scale u is the smaller of width / 1280 and height / 720. For 2340 x 1080 that is 1.5:
    // the right edge is 2340 - 24 * 1.5 = 2304 and the left one 2304 - 200 * 1.5 = 2004. For 1024
    // x 768 the width decides, with 0.8. A rectangle is left, low, right, high.
    for (auto& [width, height, wanted] : screens) {
        Stage stage(width, height);
        vec4 found = stage.add("Menu", {1, 1}, {-24, -24}, {200, 88})->rectangle();
        for (int i = 0; i < 4; i++) CHECK(found[i] == doctest::Approx(wanted[i]));
    }
    Stage stage;
    Ref<Widget> stick = stage.add("Stick", {0, 0}, {100, 100}, {200, 200});
    // A widget shrunk to nothing doesn't even contain its own corner.
    stick->object().setLocalSize(vec3(0));
    CHECK(!stick->contains({100, 100}));
    stick->object().setLocalSize(vec3(1));
    // Moving the object moves the area for touches, too: it reaches from 100 to 300 before and
    // from 150 to 350 after, so x = 340 is inside only now.
    stick->object().setLocalPosition({50, 0, 0});
    CHECK(stick->contains({340, 200}));
}

TEST_CASE("a finger clicks a button only if it goes down and up on it") {
    Stage stage;
    int clicks = 0;
    stage.button("Ok", {100, 100}, &clicks);
    // Fingers count y from the top, widgets from the bottom. On a screen 720 high, y = 570 is 150
    // above the lower edge, the middle of a button that reaches from 100 to 200.
    struct {
        vec2 down, up;
        int clicks;
        bool onWidget;
    } cases[] = {{{150, 570}, {150, 570}, 1, true},
                 {{150, 570}, {600, 570}, 0, true},
                 {{600, 300}, {150, 570}, 0, false},
                 {{204, 570}, {204, 570}, 1, true}};  // a little way into the gap beside the widget
    for (auto& [down, up, wanted, onWidget] : cases) {
        clicks = 0;
        input::sendFinger(0, Phase::began, down);
        stage.frames();
        // Exactly one finger also means that the one from the case before is gone after its last
        // frame.
        REQUIRE(input::fingers().size() == 1);
        CHECK(input::fingers()[0].onWidget == onWidget);
        input::sendFinger(0, Phase::moved, up);
        stage.frames();
        input::sendFinger(0, Phase::ended, up);
        stage.frames();
        CHECK(clicks == wanted);
    }
}

TEST_CASE("a touch pad that is switched off while pressed is released exactly once") {
    Stage stage;
    Ref<PointerArea> pad = stage.add("PadA", {0, 0}, {100, 100}, {100, 100})->object().add<PointerArea>();
    int ups = 0, clicks = 0;
    pad->up = [&](const PointerArea::Pointer&) { ups++; };
    pad->clicked = [&](const PointerArea::Pointer&) { clicks++; };
    input::sendFinger(0, Phase::began, {150, 570});
    stage.frames();
    CHECK(pad->pressed());
    // Switching off the parent is enough, and `up` is called at once, before another frame. The
    // real end of the touch comes later, when the pad is on again, and must count neither as a
    // second release nor as a click.
    stage.panel->setOn(false);
    CHECK(ups == 1);
    stage.panel->setOn(true);
    input::sendFinger(0, Phase::ended, {150, 570});
    stage.frames(2);
    CHECK(ups == 1);
    CHECK(clicks == 0);
    CHECK(!pad->pressed());
}

TEST_CASE("tap presses only a button that a finger could press, and otherwise says why it can't") {
    Stage stage;
    int clicks = 0;
    stage.button("Ok", {100, 100}, &clicks);
    std::string why;
    // `tap` only starts the press; the click arrives during the frames that follow.
    CHECK(ui::tap("/Canvas/Panel/Ok", &why));
    stage.frames(3);
    CHECK(clicks == 1);

    CHECK(!ui::tap("/Canvas/Panel/No", &why));
    CHECK(why == "there is no /Canvas/Panel/No");
    // The window is added after the button and spans the whole screen, so it lies in front.
    Ref<Widget> window = stage.add("Window", {0, 0}, {0, 0}, {1280, 720});
    window->look = Widget::Look::window;
    CHECK(!ui::tap("/Canvas/Panel/Ok", &why));
    CHECK(why == "/Canvas/Panel/Ok is covered by /Canvas/Panel/Window");
    // With the window gone, the next obstacle is reported. The message names the panel that is
    // off, not the button within it.
    window->object().setOn(false);
    stage.panel->setOn(false);
    CHECK(!ui::tap("/Canvas/Panel/Ok", &why));
    CHECK(why == "/Canvas/Panel is switched off");
}

TEST_CASE("a gamepad moves to the nearest button in the pressed direction") {
    Stage stage;
    int clicks = 0;
    const char* names[] = {"0", "1", "2", "3", "4", "5", "6", "7", "8"};  // three columns, three rows
    // Columns begin at 100, 350 and 600, rows at 500, 380 and 260. Button 7 is in the middle of
    // the lowest row and is the only one that counts its clicks.
    for (int i = 0; i < 9; i++)
        stage.button(names[i], {100 + i % 3 * 250, 500 - i / 3 * 120}, i == 7 ? &clicks : nullptr, {240, 100});
    stage.panel->childNamed("4")->setOn(false);  // a button that is switched off leaves its place empty
    auto press = [&](const char* button) {
        // Down and up arrive before the same frame, and the press still has to be noticed.
        input::sendPad(button, true), input::sendPad(button, false);
        stage.frames(2);
        return ui::focused() ? ui::focused()->name().text() : "";
    };
    // Moves skip the hole left by 4: left from 5 leads to 3, and down from 1 leads to 7. At the
    // edge the focus stays where it is, as with the second "right" on 2 and the last "down" on 7.
    struct {
        const char *way, *to;
    } walk[] = {{"right", "1"}, {"right", "2"}, {"right", "2"}, {"down", "5"}, {"left", "3"},
                {"up", "0"},    {"right", "1"}, {"down", "7"},  {"down", "7"}};
    for (auto& [way, to] : walk) CHECK(press(way) == std::string(to));
    press("a");
    CHECK(clicks == 1);
    stage.panel->setOn(false);
    stage.frames();
    CHECK(!ui::focused());
    // The panel remembers the focused button while it is off, and has it back without waiting for
    // a frame.
    stage.panel->setOn(true);
    CHECK(ui::focused()->name() == "7");

    // Leaving by the panel's own back button starts at the first button again, and so does a button that is pressed
    // only once.
    stage.panel->get<Widget>()->back = "7";
    stage.frames(30);
    press("a");
    CHECK(clicks == 2);
    CHECK(ui::focused()->name() == "0");
    stage.panel->get<Widget>()->back = "";
    stage.panel->childNamed("7")->get<Widget>()->once = true;
    // From 0 to 1, then past the hole to 7.
    press("right"), press("down"), press("a");
    CHECK(clicks == 3);
    CHECK(ui::focused()->name() == "0");
}

TEST_CASE("a gamepad scrolls a list that has no buttons") {
    Stage stage;
    Ref<ScrollList> list = stage.add("Goals", {0, 0}, {100, 200}, {400, 300})->object().add<ScrollList>();
    // Rows of 92 with gaps of 8 make 10 * 100 - 8 = 992. The list shows 300 of that, so 692 is the
    // furthest position. The rows have no buttons, which leaves Close as the only place for the
    // focus.
    for (int i = 0; i < 10; i++) list->addRow(std::to_string(i))->add<Widget>()->extent = {0, 92};
    stage.button("Close", {100, 50});
    auto press = [&](const char* way) {
        input::sendPad(way, true), input::sendPad(way, false);
        stage.frames(2);
        CHECK(ui::focused()->name() == "Close");
    };
    press("down");
    // One press scrolls by three quarters of the visible height, 300 * 3 / 4.
    CHECK(list->position == 225);
    // Five more steps would lead to 1350, so the position stops at the end, 692.
    for (int i = 0; i < 5; i++) press("down");
    CHECK(list->position == 10 * 100 - 8 - 300);
    press("up");
    CHECK(list->position == 10 * 100 - 8 - 300 - 225);
    // The right stick scrolls, too, and doesn't turn the camera meanwhile.
    input::sendAxis("right y", 1);
    stage.frames(60);
    CHECK(list->position == 0);
    CHECK(input::axis("right y") == 0);
    // The stick is still held. Once the list is gone, the game sees it again.
    stage.panel->setOn(false);
    stage.frames();
    CHECK(input::axis("right y") == 1);
}

TEST_CASE("during play a gamepad controls the game until Menu leads to the buttons on the screen") {
    Stage stage;
    int clicks = 0;
    stage.button("Phone", {100, 500}, &clicks);
    // Without this the panel would take the gamepad at once; now it belongs to the game until Menu
    // is pressed.
    stage.panel->get<Widget>()->hasFocus = false;
    auto press = [&](const char* button) {
        input::sendPad(button, true);
        stage.frames();
        // Read while the button is still down. The result tells whether the game heard it, which
        // is the opposite of a button on the screen using it.
        bool heard = input::padDown(button);
        input::sendPad(button, false);
        stage.frames();
        return heard;
    };
    CHECK(press("a"));
    CHECK(clicks == 0);
    CHECK(!press("start"));
    CHECK(!press("a"));
    CHECK(clicks == 1);
    // B gives the gamepad back to the game, so the next A is heard there and clicks nothing.
    press("b");
    CHECK(press("a"));
    CHECK(clicks == 1);
    // After a tool was used, the stick walks again.
    press("start"), press("a");
    CHECK(clicks == 2);
    CHECK(input::axis("left y") == 0);
    input::sendAxis("left y", 1);
    stage.frames(2);
    CHECK(input::axis("left y") == 1);
    CHECK(press("a"));
    // The stick has to rest from here on, so that a value on this axis can only come from the W
    // key.
    input::sendAxis("left y", 0);
    // The arrow keys choose buttons, while the keys for walking keep moving the player.
    auto hold = [&](const char* key, bool down) { input::sendKey(key, down), stage.frames(2); };
    // Escape does for the keyboard what Menu does for the gamepad. W was down before and is
    // silenced while a button has the focus.
    hold("w", true), hold("escape", true);
    CHECK(input::axis("left y") == 0);
    CHECK(ui::focused());
    // A fresh press of W takes the focus away and walks.
    hold("escape", false), hold("w", false), hold("w", true);
    CHECK(input::axis("left y") == 1);
    CHECK_FALSE(ui::focused());
    hold("w", false);
}

TEST_CASE("with a chat window open, a gamepad controls the game until Menu leads into the window") {
    Stage stage;
    stage.panel->get<Widget>()->hasFocus = false;
    int sent = 0;
    // The window hangs on the canvas beside the panel, not inside it, so there are two places that
    // Menu can lead to.
    const Ref<Widget> chat = stage.add("Chat", {0, 0}, {0, 0}, {1280, 720}, stage.canvas);
    chat->hasFocus = false;
    stage.add("Send", {0, 0}, {400, 100}, {100, 100}, &chat->object())->object().add<Button>()->onClick([&] {
        sent++;
    });
    chat->object().setOn(false);
    stage.button("Open", {100, 500})->onClick([&] { chat->object().setOn(true); });
    auto press = [&](const char* button) {
        input::sendPad(button, true);
        stage.frames();
        const bool isHeard = input::padDown(button);
        input::sendPad(button, false);
        stage.frames();
        return isHeard;
    };
    press("start"), press("a");
    REQUIRE(chat->object().isOn());
    // Opening the window took no focus: A still goes to the game and sends nothing.
    CHECK(press("a"));
    CHECK(sent == 0);
    press("start");
    CHECK(ui::focused()->name() == "Send");
    CHECK_FALSE(press("a"));
    CHECK(sent == 1);
    // Menu goes on from the window in front to the panel behind it, and after that back to the
    // game.
    press("start");
    CHECK(ui::focused()->name() == "Open");
    press("start");
    CHECK(press("a"));
    CHECK(sent == 1);
}

TEST_CASE("a button or stick still in use for the game chooses nothing in a window that opens") {
    Stage stage;
    stage.panel->get<Widget>()->hasFocus = false;  // the game is running
    ObjectRef window = createObject("Talk", stage.canvas);
    Ref<Widget> widget = window->add<Widget>();
    widget->stretchX = widget->stretchY = true, widget->extent = vec2(0);
    widget->back = "Praise";
    int praised = 0, teased = 0;
    // Praise is the first button and also the way back; Tease lies to its right, under the finger
    // at {450, 570}.
    for (auto& [name, left, clicks] : {std::tuple("Praise", 100, &praised), std::tuple("Tease", 400, &teased)}) {
        Ref<Button> button = stage.add(name, {0, 0}, {left, 100}, {200, 100}, window)->object().add<Button>();
        button->onClick([clicks] { ++*clicks; });
    }
    window->setOn(false);
    // The stick is pushed before the window opens and stays so. It must not count as a move from
    // Praise to Tease.
    input::sendAxis("left x", 1);
    stage.frames(5);
    window->setOn(true);
    auto press = [&] {
        input::sendPad("a", true), input::sendPad("a", false);
        input::sendFinger(0, Phase::began, {450, 570}), input::sendFinger(0, Phase::ended, {450, 570});
        stage.frames(2);
    };
    stage.frames(5);
    press();  // the second of two quick presses
    stage.frames(60);
    // Neither the early A nor the early finger was kept for later, though a second has passed.
    CHECK(praised + teased == 0);
    input::sendPad("a", true), input::sendPad("a", false);
    stage.frames(2);
    // It is Praise that got the click, so the held stick hasn't moved the focus.
    CHECK(praised == 1);
    // Only after the stick was let go does a push count as a choice.
    input::sendAxis("left x", 0);
    stage.frames();
    input::sendAxis("left x", 1);
    stage.frames();
    CHECK(ui::focused()->name() == "Tease");
    input::sendPad("start", true), input::sendPad("start", false);
    stage.frames(2);
    CHECK(praised == 2);  // Menu leads back, too
}

TEST_CASE("a gamepad can leave the text field that it entered") {
    Stage stage;
    stage.add("Name", {0, 0}, {100, 300}, {300, 88})->object().add<InputField>();
    stage.add("Below", {0, 0}, {100, 100}, {300, 88})->object().add<Button>();
    const auto press = [&](const char* button) {
        input::sendPad(button, true), stage.frames(2);
        input::sendPad(button, false), stage.frames(2);
    };
    press("up");
    for (const char* way : {"down", "stick", "a", "b"}) {
        CAPTURE(way);
        // Up leads to Name from Below, where "down" and "stick" have left the focus, and changes
        // nothing if it is on Name already. A then opens the field.
        press("up"), press("a");
        input::sendKey("s", true), input::sendText("s"), stage.frames(2);  // on the keyboard
        input::sendKey("s", false), stage.frames(2);
        REQUIRE(ui::typing());
        // A and B close the field and stay on it, while a direction closes it and moves on in the
        // same press.
        const bool stays = *way == 'a' || *way == 'b';
        // Both sides would be pointers without the `std::string`, and == would compare addresses.
        if (way == std::string("stick")) {
            input::sendAxis("left y", -1), stage.frames(2);
            input::sendAxis("left y", 0), stage.frames(2);
        } else {
            press(way);
        }
        CHECK(!ui::typing());
        CHECK(ui::focused()->name() == (stays ? "Name" : "Below"));
    }
}

TEST_CASE("a text field takes letters up to its limit, and keys don't control the game meanwhile") {
    Stage stage;
    Ref<InputField> field = stage.add("Name", {0, 0}, {100, 100}, {300, 88})->object().add<InputField>();
    // The limit counts letters, not bytes: the four Japanese letters below take twelve bytes and
    // still fit.
    field->longest = 5;
    std::string finished;
    field->finished = [&](const std::string& text) { finished = text; };
    ui::tap("/Canvas/Panel/Name");
    stage.frames(3);
    REQUIRE(field->focused());
    auto key = [&](const char* name) {
        input::sendKey(name, true), input::sendKey(name, false);
        stage.frames(2);
    };
    input::sendText("森ひなた");
    stage.frames();
    // The cursor goes before た and な is deleted. That leaves three letters, so of "abcdef" only a
    // and b are taken, at the cursor.
    key("left"), key("backspace");
    input::sendText("abcdef");
    stage.frames();
    CHECK(field->text == "森ひabた");
    input::sendKey("w", true), input::sendAxis("left x", 1);
    stage.frames();
    CHECK(!input::keyDown("w"));
    CHECK(input::axis("left x") == 0);
    key("k");  // "k" is the gamepad's B elsewhere, but a letter here
    CHECK(ui::typing());
    key("return");
    CHECK(!ui::typing());
    CHECK(finished == "森ひabた");
    field->focus();
    field->text.clear();
    input::sendText("last");
    // Touching elsewhere finishes the text just as Return does, and the field is closed after one
    // frame.
    input::sendFinger(0, Phase::began, {900, 100});  // outside the field
    stage.frames();
    CHECK(!ui::typing());
    CHECK(finished == "last");
    stage.frames();
    CHECK(!input::keyDown("w"));  // the key was a letter of the text
    // W has been held since before the field closed. It has to be released and pressed again
    // before the game sees it.
    input::sendKey("w", false), input::sendKey("w", true);
    stage.frames(2);
    CHECK(input::keyDown("w"));
}

TEST_CASE("a text field stays open for the next line until Escape is pressed") {
    Stage stage;
    Ref<InputField> field = stage.add("Words", {0, 0}, {100, 100}, {300, 88})->object().add<InputField>();
    std::vector<std::string> lines;
    // Takes the text and empties the field in one step, so that the next line starts with nothing.
    // Return and the Send button share it.
    const auto send = [&] { lines.push_back(std::exchange(field->text, "")); };
    field->entered = send;
    stage.button("Send", {500, 100})->onClick(send);
    ui::tap("/Canvas/Panel/Words");
    stage.frames(3);
    const auto type = [&](const char* words) { input::sendText(words), stage.frames(); };
    const auto key = [&](const char* name) {
        input::sendKey(name, true), input::sendKey(name, false), stage.frames(2);
    };
    type("up"), key("return");
    // The emoji are dropped along with the invisible characters that join them, while the space
    // and the é stay. Tapping Send doesn't close the field, so the next line can be typed straight
    // away.
    type("森 ❤️👨‍👩‍👧é"), ui::tap("/Canvas/Panel/Send"), stage.frames(3);
    type("up"), key("return");
    CHECK(lines == std::vector<std::string>{"up", "森 é", "up"});
    CHECK(field->focused());
    key("escape");
    CHECK(!ui::typing());
}

TEST_CASE("a finger that drags a list scrolls it and presses no button") {
    Stage stage;
    ObjectRef content = stage.add("Content", {0, 0}, {100, 100}, {400, 300})->object();
    Ref<ScrollList> list = content->add<ScrollList>();
    int clicks = 0;
    for (int i = 0; i < 10; i++) {
        ObjectRef row = list->addRow(std::to_string(i));
        row->add<Widget>()->extent = {0, 92};
        row->add<Button>()->onClick([&] { clicks++; });
    }
    input::sendFinger(0, Phase::began, {200, 600});
    stage.frames();
    // Ten steps of 10, with a frame after each, drag the list by 100 in total.
    for (int y = 590; y >= 500; y -= 10) input::sendFinger(0, Phase::moved, {200, y}), stage.frames();
    input::sendFinger(0, Phase::ended, {200, 500});
    stage.frames();
    CHECK(list->position > 99);
    CHECK(clicks == 0);
    auto tap = [&] {
        input::sendFinger(0, Phase::began, {200, 500}), input::sendFinger(0, Phase::ended, {200, 500});
        stage.frames(3);
    };
    tap();  // a tap on a rolling list only stops it
    CHECK(clicks == 0);
    tap();
    // The counter goes back to 0 here, so that the next check sees only the click on the last row.
    CHECK(std::exchange(clicks, 0) == 1);
    CHECK(ui::tap("/Canvas/Panel/Content/9"));  // scrolls until the button is visible
    stage.frames(3);
    CHECK(clicks == 1);
    // To reach the last row, the list had to go to its very end: 992 - 300 = 692.
    CHECK(list->position == 10 * 100 - 8 - 300);
}

TEST_CASE("the tail of a speech balloon points towards the speaker") {
    // The balloon reaches from 100 to 300. A speaker at its middle, 200, gets an upright tail (0);
    // one at 20 is to the left (-1), one at 400 to the right (1).
    for (const auto& [speaker, way] : {std::pair(200.f, 0), {20.f, -1}, {400.f, 1}}) {
        CAPTURE(speaker);
        Quads quads;
        quads.begin({640, 360});
        looks::balloon(quads, {.low = {100, 100}, .high = {300, 160}}, speaker);
        // The balloon's tail: its two lower corners come first.
        const Quads::Corner* tail = &quads.corners()[quads.batches().back().from];
        const float lean = tail[0].position.x - tail[3].position.x;
        // The sign of the lean, where less than 0.01 either way counts as upright.
        CHECK((lean > 0.01f) - (lean < -0.01f) == way);
    }
}
