// Windows, touch screens, keyboards and gamepads as SDL reports them.
#include <SDL.h>

#include <cctype>

#include "engine/base/device.h"
#include "engine/engine.h"
#include "engine/input/queue.h"
#include "engine/render/screen.h"
#include "engine/render/window.h"

namespace input {
namespace {
// Opened here and closed by `close` or `closeDevices`; a handle leaves the list whenever it is
// closed.
std::vector<SDL_GameController*> controllers;
std::vector<SDL_FingerID> touches;  ///< the index of a touch in this list is the number of its finger
// Movements are passed on only while this is true, so a mouse acts like a finger that touches
// while its button is held.
bool mouseDown = false;

std::string lower(std::string text) {
    for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

/// Converts a mouse position to pixels. On a sharp display, it comes in points that are larger than pixels.
vec2 pixels(Uint32 window, int x, int y) {
    // A window of 800 x 600 points on a screen of 1600 x 1200 pixels gives a scale of 2, so (100,
    // 50) becomes (200, 100). An unknown window keeps the scale 1, which also avoids a division by
    // zero.
    int width = 0, height = 0;
    if (SDL_Window* shown = SDL_GetWindowFromID(window)) SDL_GetWindowSize(shown, &width, &height);
    vec2 scale = width > 0 && height > 0 ? screen::size() / vec2(width, height) : vec2(1);
    return vec2(x, y) * scale;
}

// Gives a touch the lowest free number. With fingers 0 and 1 down, lifting 0 leaves -1 in its
// place, and the next touch becomes 0 while the other stays 1. Removing the entry instead would
// renumber the fingers behind it.
int fingerNumber(SDL_FingerID id) {
    for (size_t i = 0; i < touches.size(); i++)
        if (touches[i] == id) return int(i);
    for (size_t i = 0; i < touches.size(); i++)
        if (touches[i] == -1) {
            touches[i] = id;
            return int(i);
        }
    touches.push_back(id);
    return int(touches.size()) - 1;
}

// The words must match those in `buttonKeys` of input.cpp, such as "left shoulder", or the keys
// and the gamepad would have different names for one button. A button without a name gives an
// empty text.
std::string padName(Uint8 button) {
    const char* name = SDL_GameControllerGetStringForButton(SDL_GameControllerButton(button));
    std::string word = name ? name : "";
    if (word.starts_with("dp")) return word.substr(2);  // such as "dpup"
    if (word == "leftshoulder") return "left shoulder";
    if (word == "rightshoulder") return "right shoulder";
    if (word == "leftstick") return "left stick";
    if (word == "rightstick") return "right stick";
    return word;
}

// SDL gives touch positions from 0 to 1, hence the product with the screen size. The number is
// freed only after the end was sent, as that event still needs it.
void sendTouch(const SDL_TouchFingerEvent& touch, Finger::Phase phase) {
    int number = fingerNumber(touch.fingerId);
    sendFinger(number, phase, vec2(touch.x, touch.y) * screen::size());
    if (phase == Finger::Phase::ended) touches[size_t(number)] = -1;
}

void sendStick(const SDL_ControllerAxisEvent& moved) {
    static const char* names[] = {"left x", "left y", "right x", "right y", "left trigger", "right trigger"};
    if (moved.axis >= std::size(names)) return;
    float value = float(moved.value) / 32767.f;
    // SDL counts a stick pushed down as positive. The sign is turned for both y axes, so that up
    // is positive, as "w" and "up" are in `axisKeys`.
    sendAxis(names[moved.axis], moved.axis == 1 || moved.axis == 3 ? -value : value);
}

void open(int index) {
    SDL_GameController* found = SDL_GameControllerOpen(index);
    if (!found) return;
    // Without this, SDL sends no gyroscope events. A gamepad that has no such sensor is used all
    // the same, so the result is ignored.
    SDL_GameControllerSetSensorEnabled(found, SDL_SENSOR_GYRO, SDL_TRUE);
    controllers.push_back(found);
}

// For gamepads that the system's library doesn't know. Only the order of their buttons is known.
constexpr const char* layouts[] = {
    "a:b0,b:b1,x:b2,y:b3,leftshoulder:b4,rightshoulder:b5,back:b6,start:b7,leftx:a0,lefty:a1,rightx:a3,righty:a4,"
    "dpup:h0.1,dpright:h0.2,dpdown:h0.4,dpleft:h0.8,",
    "a:b1,b:b13,x:b0,y:b2,leftshoulder:b3,rightshoulder:b14,back:b8,start:b9,leftx:a0,lefty:a1,rightx:a2,righty:a3,"
    "dpup:h0.1,dpright:h0.2,dpdown:h0.4,dpleft:h0.8,"};
size_t layout = 0;
std::vector<std::string> strangers;  ///< ids of gamepads that the library doesn't know

// A mapping is the id, a name and the layout, divided by commas. Adding one for the same id again
// replaces the earlier one, which `setPadLayout` relies on.
void explain(const std::string& stranger) {
    SDL_GameControllerAddMapping((stranger + ",Gamepad," + layouts[layout]).c_str());
}

void welcome(int index) {
    if (SDL_IsGameController(index)) return;  // a known gamepad is reported again, as SDL_CONTROLLERDEVICEADDED
    // 32 hexadecimal digits and the closing zero.
    char id[33];
    SDL_JoystickGetGUIDString(SDL_JoystickGetDeviceGUID(index), id, sizeof id);
    std::fill_n(id + 4, 4, '0');  // a checksum of the name, which a mapping leaves out
    // The mapping must come first, since SDL opens a joystick as a gamepad only if it has one.
    explain(strangers.emplace_back(id));
    open(index);
}

// Takes the lasting id of an opened gamepad, whereas `open` takes its place in the list of
// devices; SDL uses the same field of the event for both.
void close(SDL_JoystickID which) {
    SDL_GameController* gone = SDL_GameControllerFromInstanceID(which);
    if (!gone || !std::erase(controllers, gone)) return;
    SDL_GameControllerClose(gone);
    // A gamepad that is pulled out can't report its buttons as released, so they would stay down.
    releaseEverything();
    if (controllers.empty()) forgetGamepad();
}

/// True for F11 and Alt+Enter, which switch the window to the whole screen. The game doesn't get them.
bool isForWindow(const SDL_KeyboardEvent& key) {
    const bool alt = key.keysym.mod & KMOD_ALT;
    const SDL_Scancode code = key.keysym.scancode;
    const bool asks =
        code == SDL_SCANCODE_F11 || (alt && (code == SDL_SCANCODE_RETURN || code == SDL_SCANCODE_KP_ENTER));
    // Repeats are swallowed without switching again, or the window would flicker while the key is
    // held.
    if (asks && !key.repeat) window::switchFullScreen();
    return asks;
}

void translate(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            Engine::close();
            if (SDL_Window* shown = SDL_GL_GetCurrentWindow(); shown && !Engine::quitting())
                SDL_RestoreWindow(shown);  // the game asks something before it ends
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // SDL also makes mouse events out of touches. They are skipped here and below, because
            // each touch already arrives as a finger.
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
            mouseDown = event.type == SDL_MOUSEBUTTONDOWN;
            sendMouse(mouseDown ? Finger::Phase::began : Finger::Phase::ended,
                      pixels(event.button.windowID, event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID || !mouseDown) break;
            sendMouse(Finger::Phase::moved, pixels(event.motion.windowID, event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEWHEEL:
            int x, y;
            SDL_GetMouseState(&x, &y);
            sendWheel(event.wheel.preciseY, pixels(event.wheel.windowID, x, y));
            break;
        case SDL_FINGERDOWN:
            sendTouch(event.tfinger, Finger::Phase::began);
            break;
        case SDL_FINGERMOTION:
            sendTouch(event.tfinger, Finger::Phase::moved);
            break;
        case SDL_FINGERUP:
            sendTouch(event.tfinger, Finger::Phase::ended);
            break;
        case SDL_KEYDOWN:
            // The release still goes into the queue, where it changes nothing, because this press
            // never counted as down.
            if (isForWindow(event.key)) break;
            [[fallthrough]];
        case SDL_KEYUP:
            // The name belongs to the place of the key on a US keyboard, not to its label: the key
            // labelled A on a French one gives "q". The value is 1 for a press, 0 for a release
            // and 2 for a repeat.
            send({.kind = Event::Kind::key,
                  .name = lower(SDL_GetScancodeName(event.key.keysym.scancode)),
                  .value = event.key.repeat ? 2.f : float(event.type == SDL_KEYDOWN),
                  .device = Device::keys});
            break;
        case SDL_TEXTINPUT:
            sendText(event.text.text);
            break;
        case SDL_TEXTEDITING:
            send({.kind = Event::Kind::composing, .name = event.edit.text, .device = Device::keys});
            break;
        case SDL_JOYDEVICEADDED:
            welcome(event.jdevice.which);
            break;
        case SDL_CONTROLLERDEVICEADDED:
            open(event.cdevice.which);
            break;
        case SDL_CONTROLLERDEVICEREMOVED:
            close(event.cdevice.which);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            sendPad(padName(event.cbutton.button), event.type == SDL_CONTROLLERBUTTONDOWN);
            break;
        case SDL_CONTROLLERAXISMOTION:
            sendStick(event.caxis);
            break;
        case SDL_CONTROLLERSENSORUPDATE:
            // Radians a second around the axes of the gamepad, the unit that `poll` expects.
            if (event.csensor.sensor == SDL_SENSOR_GYRO)
                sendTurn({event.csensor.data[0], event.csensor.data[1], event.csensor.data[2]});
            break;
        case SDL_WINDOWEVENT:
            // A button let go outside the window may not be reported here. Without the reset,
            // later movements would count as dragging.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) releaseEverything(), mouseDown = false;
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) Engine::rest(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_MAXIMIZED)
                Engine::rest(false);
            break;
        default:
            break;
    }
}
}  // namespace

void listenToDevices() {
    if (!SDL_WasInit(SDL_INIT_EVENTS)) return;
    // Done at the first call only. Gamepads that are already connected are then reported as added,
    // so the loop below opens them in the same call.
    if (!SDL_WasInit(SDL_INIT_GAMECONTROLLER) && !drawsNothing()) {
        SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
        SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
        SDL_StopTextInput();  // a phone would keep its keyboard open
        const bool window = Engine::settings().mode == Settings::Mode::window;
        // On a computer without a touch screen, play by keys is assumed before the first key is
        // pressed.
        if (window && !device::isPhone() && SDL_GetNumTouchDevices() == 0) expectKeys();
    }
    SDL_Event event;
    while (SDL_PollEvent(&event)) translate(event);
}

// 1 chooses the second layout, any other number the first. Gamepads met before get the new mapping
// at once, later ones through `welcome`.
void setPadLayout(int wanted) {
    layout = wanted == 1;
    for (const std::string& stranger : strangers) explain(stranger);
}

// `strangers` and `layout` are kept, so `setPadLayout` still reaches the ids met earlier.
void closeDevices() {
    for (SDL_GameController* one : controllers) SDL_GameControllerClose(one);
    controllers.clear(), touches.clear();
    mouseDown = false;
}

// Expects 'A' to 'Z', whose scancodes follow each other in SDL. On a French keyboard 'W' gives
// 'Z'; on a Cyrillic one the letter is outside the range below, and 'W' itself comes back.
char32_t letterOnKey(char englishLetter) {
    const SDL_Scancode place = SDL_Scancode(SDL_SCANCODE_A + (englishLetter - 'A'));
    const SDL_Keycode letter = SDL_GetKeyFromScancode(place);
    // Keys with another alphabet have Latin letters as well, which are used here.
    return letter > ' ' && letter <= '~' ? char32_t(std::toupper(letter)) : char32_t(englishLetter);
}

void showKeyboard(vec4 field) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    // The field is x, y, width and height, cut to whole numbers. It tells the system where text
    // appears, so that its own windows can keep clear of it.
    SDL_Rect place{int(field.x), int(field.y), int(field.z), int(field.w)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}
void hideKeyboard() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
}
}  // namespace input
