/*
 * Feeds made-up input to a headless engine and checks what the game reads after each poll. Some
 * tests queue fingers, keys, buttons and axes directly, others push SDL events or use a virtual
 * joystick, so the way from the system to the game is covered as well. What is sent becomes
 * visible with a later poll, and several changes of one finger or key are spread over several
 * polls. The engine is shared state: each test starts it first and stops it at the end.
 */
#include "engine/input/input.h"

#include <SDL.h>
#include <doctest/doctest.h>

#include "engine/engine.h"
#include "engine/input/queue.h"

using Phase = input::Finger::Phase;

TEST_CASE("a quick press and its release are both noticed") {
    Engine::start({.mode = Settings::Mode::headless});
    input::sendFinger(0, Phase::began, {100, 200});
    input::sendFinger(0, Phase::ended, {130, 200});
    input::sendFinger(0, Phase::began, {500, 500});
    // Both presses of the key are queued before the first poll. Merging them would lose one, and a
    // release that cancelled its press would lose both.
    for (int i = 0; i < 2; i++) input::sendKey("w", true), input::sendKey("w", false);
    input::sendPad("a", true), input::sendPad("a", false);

    std::vector<Phase> phases;
    int pressed = 0, held = 0, padPressed = 0, padReleased = 0;
    for (int frame = 0; frame < 6; frame++) {
        input::poll();
        REQUIRE(input::fingers().size() <= 1);
        for (const input::Finger& finger : input::fingers()) phases.push_back(finger.phase);
        // The second poll shows the release, and its movement is 130 - 100 = 30 across.
        if (frame == 1) CHECK(input::fingers()[0].moved == vec2(30, 0));
        pressed += input::keyPressed("w"), held += input::keyDown("w");
        padPressed += input::padPressed("a"), padReleased += input::padReleased("a");
    }
    // One poll passes on one phase of the finger: the first touch takes two frames, the second
    // begins in the third and then rests for three.
    CHECK(phases == std::vector{Phase::began, Phase::ended, Phase::began, Phase::still, Phase::still, Phase::still});
    CHECK(pressed == 2);
    // Each of the two presses is held for exactly one frame, although its release was already
    // waiting.
    CHECK(held == 2);
    CHECK(padPressed == 1);
    CHECK(padReleased == 1);
    Engine::stop();
}

TEST_CASE("sticks ignore small movements and reach their full range") {
    Engine::start({.mode = Settings::Mode::headless});
    struct {
        // The first two positions lie 0.19 and about 0.18 from the centre and count as rest. The
        // last has length 1, and its x must come back unchanged, so the ignored middle may not
        // shrink the outer range.
        float x, y, wantedX;
    } cases[] = {{0.19f, 0, 0}, {-0.1f, 0.15f, 0}, {1, 0, 1}, {-1, 0, -1}, {0.6f, 0.8f, 0.6f}};
    for (auto& [x, y, wanted] : cases) {
        input::sendAxis("left x", x), input::sendAxis("left y", y);
        input::poll();
        CHECK(input::axis("left x") == wanted);
    }
    // The stick goes back to the centre first, so that the -1 below can come only from the key.
    input::sendAxis("left x", 0), input::sendAxis("left y", 0);
    input::sendKey("a", true), input::sendKey("space", true);  // keys act as gamepad buttons and sticks, too
    input::poll();
    CHECK(input::axis("left x") == -1);
    CHECK(input::padPressed("a"));
    CHECK(input::letterOf('A') == 'J');
    // Silence takes effect without another poll, although both keys are still down.
    input::silence(true);
    CHECK(input::axis("left x") == 0);
    CHECK(!input::padDown("a"));
    Engine::stop();
}

TEST_CASE("button letters match the last used device, also after the window loses the focus") {
    Engine::start({.mode = Settings::Mode::headless});
    input::expectKeys();
    input::sendMouse(Phase::began, {100, 100});
    input::poll();
    input::releaseEverything();  // the window loses the focus while the button is held
    // The forced release needs polls of its own before the finger has ended and is gone from the
    // list.
    for (int i = 0; i < 3; i++) input::poll();
    CHECK(input::fingers().empty());
    CHECK(!input::playsOnScreen());
    CHECK(input::letterOf('A') == 'J');
    // The gamepad is now the last used device, so the letter changes from the keyboard's J to the
    // gamepad's A.
    input::sendPad("a", true);
    input::poll();
    CHECK(input::letterOf('A') == 'A');
    input::releaseEverything();
    input::forgetGamepad();
    for (int i = 0; i < 3; i++) input::poll();
    CHECK(input::letterOf('A') == 'J');
    Engine::stop();
}

TEST_CASE("system events for keys, gamepads and fingers reach the game") {
    Engine::start({.mode = Settings::Mode::headless});
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    SDL_Event event{};
    event.type = SDL_KEYDOWN, event.key.keysym.scancode = SDL_SCANCODE_LSHIFT;
    SDL_PushEvent(&event);
    // SDL_Event is a union, so it is cleared before each new kind of event; otherwise bytes of the
    // previous one would show up in the new fields.
    event = {}, event.type = SDL_CONTROLLERBUTTONDOWN, event.cbutton.button = SDL_CONTROLLER_BUTTON_LEFTSHOULDER;
    SDL_PushEvent(&event);
    event = {}, event.type = SDL_CONTROLLERBUTTONDOWN, event.cbutton.button = SDL_CONTROLLER_BUTTON_DPAD_UP;
    SDL_PushEvent(&event);
    event = {}, event.type = SDL_CONTROLLERAXISMOTION, event.caxis.axis = SDL_CONTROLLER_AXIS_LEFTY;
    // SDL counts a stick's y downwards, so this value means fully up.
    event.caxis.value = -32767;
    SDL_PushEvent(&event);
    event = {}, event.type = SDL_FINGERDOWN, event.tfinger.fingerId = 7001, event.tfinger.x = event.tfinger.y = 0.5f;
    SDL_PushEvent(&event);
    input::poll();
    CHECK(input::keyDown("left shift"));
    CHECK(input::padPressed("left shoulder"));
    CHECK(input::padPressed("up"));
    CHECK(input::axis("left y") == 1);  // up is positive
    REQUIRE(input::fingers().size() == 1);
    // The system's finger number 7001 becomes the small id 0, and the relative position 0.5, 0.5
    // becomes the middle of a 1280 x 720 picture.
    CHECK(input::fingers()[0].id == 0);
    CHECK(input::fingers()[0].position == vec2(640, 360));
    Engine::stop();
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST_CASE("time stands still while the window is minimised") {
    Engine::start({.mode = Settings::Mode::headless});
    SDL_InitSubSystem(SDL_INIT_EVENTS | SDL_INIT_TIMER);
    int frames = 0;
    Engine::run([&] {
        // Only the first frame minimises the window and sets the timer. Later frames would merely
        // be counted, so the final count of 1 shows that none ran during the 50 ms.
        if (frames++) return;
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT, event.window.event = SDL_WINDOWEVENT_MINIMIZED;
        SDL_PushEvent(&event);
        // SDL calls this on its timer thread, where pushing an event is allowed. Returning 0 keeps
        // the timer from firing again.
        auto quit = [](Uint32, void*) -> Uint32 {
            SDL_Event event{};
            event.type = SDL_QUIT;
            SDL_PushEvent(&event);
            return 0;
        };
        SDL_AddTimer(50, quit, nullptr);
    });
    CHECK(frames == 1);
    Engine::stop();
    SDL_QuitSubSystem(SDL_INIT_EVENTS | SDL_INIT_TIMER);
}

TEST_CASE("an unknown gamepad's buttons follow the chosen layout") {
    Engine::start({.mode = Settings::Mode::headless});
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // the test has no window that could be in front
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    // The virtual pad has 4 axes, 15 buttons and 1 hat, so button 14, the highest number in the
    // cases, is its last.
    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_UNKNOWN, 4, 15, 1);
    REQUIRE(index >= 0);
    SDL_Joystick* pad = SDL_JoystickOpen(index);
    input::poll();
    struct {
        int layout, number;
        const char* button;
    } cases[] = {{0, 0, "a"}, {0, 5, "right shoulder"}, {1, 1, "a"}, {1, 13, "b"}, {1, 14, "right shoulder"}};
    for (auto& [layout, number, button] : cases) {
        CAPTURE(layout);
        CAPTURE(button);
        input::setPadLayout(layout);
        SDL_JoystickSetVirtualButton(pad, number, 1);
        input::poll();
        CHECK(input::padDown(button));
        // The button is let go before the next case; a press left over could otherwise satisfy a
        // case that expects the same name.
        SDL_JoystickSetVirtualButton(pad, number, 0);
        input::poll();
        CHECK(!input::padDown(button));
    }
    SDL_JoystickClose(pad);
    SDL_JoystickDetachVirtual(index);
    Engine::stop();
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}
