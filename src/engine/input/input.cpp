/*
 * Collects input events in a queue and turns them, once a frame, into a state that the game can
 * ask for. `send` and its helpers only add to the queue. `poll` fetches what the devices report,
 * clears what lasts one frame, and then applies the events in order; a change that would hide an
 * earlier one of the same key or finger waits for the next frame. Keys stand in for gamepad
 * buttons and sticks unless text is being written. The state is in file-wide variables without a
 * lock, so the calls belong on one thread.
 */
#include "engine/input/input.h"

#include <deque>
#include <map>
#include <set>

#include "engine/input/queue.h"
#include "engine/scene/scene.h"

namespace input {
namespace {
/// A key or a button of the gamepad.
struct Switch {
    // `down` lasts as long as the key is held; the other three are true for one frame and cleared
    // by `nextFrame`.
    bool down = false, pressed = false, released = false, repeated = false;
    bool taken = false;  ///< a widget answered the press
};
using Switches = std::map<std::string, Switch, std::less<>>;

std::deque<Event> queue;
// Fingers that touch, and the mouse while its button is held. One that ended stays for the rest of
// that frame, so that its end can be seen.
std::vector<Finger> touching;
// An entry stays after its key is released, until `stop`. So an empty `keys` means that no key
// event has arrived yet.
Switches keys, pads;
std::map<std::string, float, std::less<>> axes;
std::string letters, composition;
float wheelTurned = 0;
vec2 wheelAt{0};
Device last = Device::mouse;
std::string_view takenStick;  ///< "left" or "right": the stick that a window uses in this frame
bool silent = false, playsByKeys = false, gyroOn = false, gyroSeen = false;
bool writes = false;  ///< keys write letters, and don't act as a gamepad
bool arrowsAreStick = true;
/// The attitude of a phone as it is held. Flat on a table it would be the identity.
const quat upright = glm::angleAxis(glm::radians(90.f), vec3(1, 0, 0));
quat attitude = upright;
vec3 turning{0};  ///< radians a second

// Sticks rarely rest at exactly 0. Values up to this count neither as movement nor as use of the
// gamepad.
constexpr float deadZone = 0.2f;

/// Keys that act as buttons of the gamepad.
constexpr struct {
    std::string_view key, button;
} buttonKeys[] = {
    {"j", "a"}, {"space", "a"}, {"k", "b"}, {"u", "x"}, {"i", "y"}, {"q", "left shoulder"}, {"e", "right shoulder"}};
constexpr struct {
    std::string_view axis, less, more;
} axisKeys[] = {{"left x", "a", "d"}, {"left y", "s", "w"}, {"right x", "left", "right"}, {"right y", "down", "up"}};

Finger* fingerWith(int id) {
    for (Finger& finger : touching)
        if (finger.id == id) return &finger;
    return nullptr;
}

/// False when the event has to wait for the next frame.
bool apply(const Event& event) {
    Finger* finger = fingerWith(event.id);
    bool over = finger && (finger->phase == Finger::Phase::ended || finger->phase == Finger::Phase::cancelled);
    switch (event.phase) {
        case Finger::Phase::began:
            // The finger with this number ended in this frame. Its entry is removed at the next
            // `poll`, and only then can a new touch take the number.
            if (over) return false;
            if (!finger) touching.push_back({event.id, event.position});
            return true;
        case Finger::Phase::moved:
        case Finger::Phase::still:
            if (!finger || over) return true;
            // Movements within a frame add up: from x = 10 to 14 and then 17 makes 7.
            finger->moved += event.position - finger->position;
            finger->position = event.position;
            // A new finger stays `began` for its whole first frame even if it moves, or its
            // beginning would be missed.
            if (finger->phase != Finger::Phase::began && finger->moved != vec2(0)) finger->phase = Finger::Phase::moved;
            return true;
        default:
            if (!finger || over) return true;
            // A tap that begins and ends within one frame is spread over two: the end waits, so
            // `began` is seen first.
            if (finger->phase == Finger::Phase::began) return false;
            finger->moved += event.position - finger->position;
            finger->position = event.position;
            finger->phase = event.phase;
            return true;
    }
}

bool apply(const Event& event, Switches& all) {
    Switch& one = all[event.name];
    if (event.value == 2) {
        // A repeat counts only for a key that is known to be down, so it never acts as a press.
        one.repeated = one.down;
        return true;
    }
    bool down = event.value != 0;
    // Nothing changes, for example when the real release follows one that `releaseEverything`
    // sent.
    if (one.down == down) return true;
    // One change a frame at most. A press and a release that arrive together are seen in two
    // frames, so a quick tap isn't lost.
    if (one.pressed || one.released) return false;
    one.down = down;
    (down ? one.pressed : one.released) = true;
    return true;
}

// False only for fingers, keys and buttons; the other kinds add up or replace a value and never
// have to wait.
bool applyAny(const Event& event) {
    switch (event.kind) {
        case Event::Kind::finger:
            return apply(event);
        case Event::Kind::key:
            return apply(event, keys);
        case Event::Kind::pad:
            return apply(event, pads);
        case Event::Kind::axis:
            // A stick pushed fully to one side can give -32768 / 32767, slightly beyond -1.
            axes[event.name] = std::clamp(event.value, -1.f, 1.f);
            return true;
        case Event::Kind::text:
            letters += event.name;
            composition.clear();
            return true;
        case Event::Kind::composing:
            composition = event.name;
            return true;
        case Event::Kind::wheel:
            wheelTurned += event.value;
            wheelAt = event.position;
            return true;
        case Event::Kind::turn:
            gyroSeen = true;
            turning = event.turn;
            return true;
    }
    return true;
}

void nextFrame(Switches& all) {
    for (auto& [name, one] : all) {
        one.pressed = one.released = one.repeated = false;
        // A taken press stays hidden while it is held and in the frame of its release. So whoever
        // asks after the widget sees neither.
        if (!one.down) one.taken = false;
    }
}

// Gives a switch at rest for names that are unknown, taken or silenced, so callers needn't check
// for null.
const Switch& find(const Switches& all, std::string_view name) {
    static const Switch untouched;
    auto found = all.find(name);
    return silent || found == all.end() || found->second.taken ? untouched : found->second;
}

bool plays(std::string_view key) {
    for (auto& [own, button] : buttonKeys)
        if (own == key) return true;
    for (auto& [axis, less, more] : axisKeys)
        if (less == key || more == key) return true;
    return false;
}

/// A button of the gamepad, or the key that acts as it.
const Switch& button(std::string_view name) {
    const Switch& own = find(pads, name);
    // `released` is asked as well, because `down` is already false in the frame of a release. With
    // `down` alone, `padReleased` would never be true for a key.
    if (own.down || own.released || writes || keys.empty()) return own;  // no key was ever pressed, as on a phone
    for (auto& [key, plays] : buttonKeys)
        if (plays == name && (find(keys, key).down || find(keys, key).released)) return find(keys, key);
    return own;
}

// A stick outside the dead zone goes before the keys. A key counts as a full push, and two
// opposite keys cancel each other. Otherwise the small value of the stick is given, since `axis`
// needs it for the length: with 0.1 on "left x", holding "d" gives 1 and no key gives 0.1.
float rawAxis(std::string_view name) {
    if (axes.empty() && keys.empty()) return 0;
    if (auto found = axes.find(name); found != axes.end() && std::abs(found->second) > deadZone) return found->second;
    for (auto& [axis, less, more] : axisKeys)
        if (!writes && axis == name && (arrowsAreStick || axis.starts_with("left")) && keyDown(less) != keyDown(more))
            return keyDown(more) ? 1 : -1;
    auto found = axes.find(name);
    return found == axes.end() ? 0 : found->second;
}
/// True if an event shows that somebody uses a device. Releases don't count, because a window that goes into the
/// background releases everything.
bool isUse(const Event& event) {
    switch (event.kind) {
        case Event::Kind::finger:
            return event.phase != Finger::Phase::ended && event.phase != Finger::Phase::cancelled;
        case Event::Kind::key:
        case Event::Kind::pad:
            return event.value != 0;
        // A stick that trembles at rest mustn't make the gamepad the device in use.
        case Event::Kind::axis:
            return std::abs(event.value) > deadZone;
        default:
            return event.kind != Event::Kind::turn;
    }
}
}  // namespace

void send(Event event) { queue.push_back(std::move(event)); }

// Meant to run once a frame, before anything asks for input. One-frame states are cleared before
// the events are applied; the other way round, new presses would vanish unseen.
void poll() {
    listenToDevices();
    std::erase_if(touching, [](const Finger& finger) {
        return finger.phase == Finger::Phase::ended || finger.phase == Finger::Phase::cancelled;
    });
    for (Finger& finger : touching) finger.phase = Finger::Phase::still, finger.moved = vec2(0);
    nextFrame(keys);
    nextFrame(pads);
    // A window has to take the stick again in each frame.
    takenStick = {};
    letters.clear();
    wheelTurned = 0;

    // Turns by speed times time: 1.5 radians a second for 0.02 s is 0.03 radians. The step is
    // multiplied on the right, because the axes are those of the device. `normalize` keeps
    // rounding errors from growing, and the test avoids a division by zero.
    if (float speed = glm::length(turning); speed > 0)
        attitude = glm::normalize(attitude * glm::angleAxis(speed * frameTime, turning / speed));
    if (queue.empty()) return;  // most frames cost nothing
    std::deque<Event> waiting;
    // Keys and fingers with an event that waits: their later events wait, too.
    std::set<std::pair<int, std::string>> late;
    for (Event& event : std::exchange(queue, {})) {
        // Kind and id share one number, which stays distinct for ids below 1000. Keys and buttons
        // differ by name, fingers by id.
        auto who = std::make_pair(int(event.kind) * 1000 + event.id, event.kind == Event::Kind::text ? "" : event.name);
        if (isUse(event)) {
            last = event.device;
            // A key begins play by keys, and a finger ends it. The mouse changes nothing, because it is used along with
            // the keys.
            if (event.kind == Event::Kind::key && plays(event.name)) playsByKeys = true;
            if (event.device == Device::touch) playsByKeys = false;
        }
        // `late` is asked first. With press, release and press in one frame, the release waits;
        // the second press would then change nothing and be dropped, and the key would end up
        // released although it is held.
        if (late.contains(who) || !applyAny(event)) {
            late.insert(who);
            waiting.push_back(std::move(event));
        }
    }
    // What waited goes to the front, so that it is applied before newer events.
    queue.insert(queue.begin(), waiting.begin(), waiting.end());
}

void expectKeys() { playsByKeys = true; }
// Called when the last gamepad is gone, so that `lastUsed` no longer names it.
void forgetGamepad() {
    if (last == Device::gamepad) last = playsByKeys ? Device::keys : Device::touch;
}

// Only sends events, so the releases show after the next `poll` that applies them, and the lists
// don't change while the loops run.
void releaseEverything() {
    for (const Finger& finger : touching) sendFinger(finger.id, Finger::Phase::cancelled, finger.position);
    for (auto& [key, state] : keys)
        if (state.down) sendKey(key, false);
    for (auto& [button, state] : pads)
        if (state.down) sendPad(button, false);
    for (auto& [axis, value] : axes) sendAxis(axis, 0);
}

// `gyroOn` and `attitude` stay as they are; `setGyroscope` sets both.
void stop() {
    queue.clear(), touching.clear(), keys.clear(), pads.clear(), axes.clear(), letters.clear(), composition.clear();
    silent = gyroSeen = playsByKeys = writes = false;
    arrowsAreStick = true;
    last = Device::mouse;
    turning = vec3(0);
    closeDevices();
}

const std::vector<Finger>& fingers() { return touching; }
bool keyDown(std::string_view key) { return find(keys, key).down; }
bool keyPressed(std::string_view key) { return find(keys, key).pressed; }
bool keyTyped(std::string_view key) { return find(keys, key).pressed || find(keys, key).repeated; }
const std::string& typed() { return letters; }
const std::string& composing() { return composition; }
bool padDown(std::string_view name) { return button(name).down; }
bool padPressed(std::string_view name) { return button(name).pressed; }
bool padReleased(std::string_view name) { return button(name).released; }
bool playsOnScreen() { return last != Device::gamepad && !playsByKeys; }
// The two texts belong together by position and must agree with `buttonKeys`: 'X' is at 2, which
// gives 'U', and then the letter printed on that key. Other characters come back unchanged.
char32_t letterOf(char32_t button) {
    if (!playsByKeys || last == Device::gamepad) return button;
    constexpr std::u32string_view buttons = U"ABXYLR";
    constexpr std::string_view keys = "JKUIQE";
    size_t found = buttons.find(button);
    return found == buttons.npos ? button : letterOnKey(keys[found]);
}
// "W A S D" on an English keyboard, "Z Q S D" on a French one.
std::string walkingKeys() {
    std::string keys;
    for (char key : {'W', 'A', 'S', 'D'}) (keys += keys.empty() ? "" : " ") += char(letterOnKey(key));
    return keys;
}
float wheel() { return wheelTurned; }
vec2 wheelPosition() { return wheelAt; }
Device lastUsed() { return last; }

float axis(std::string_view name) {
    if (silent || (!takenStick.empty() && name.starts_with(takenStick))) return 0;
    float value = rawAxis(name), length = std::abs(value);
    if (name.ends_with(" x") || name.ends_with(" y")) {
        // The dead zone of a stick is round. A square one would hold the stick to the axes.
        std::string other(name);
        other.back() = name.back() == 'x' ? 'y' : 'x';
        length = std::hypot(value, rawAxis(other));
    }
    if (length <= deadZone) return 0;
    return std::clamp(value / length * std::min((length - deadZone) / (1 - deadZone), 1.f), -1.f, 1.f);
}

// Starts again from upright, so an attitude from earlier turning is forgotten.
void setGyroscope(bool on) {
    gyroOn = on;
    attitude = upright;
}
// `now` is left alone unless the gyroscope is on and has reported at least once.
bool gyroscope(quat& now) {
    if (gyroOn && gyroSeen) now = attitude;
    return gyroOn && gyroSeen;
}

void takeFinger(int id) {
    if (Finger* finger = fingerWith(id)) finger->onWidget = true;
}
// Takes the button and the keys that act as it, or the same press would still be seen through
// `keyPressed`. What isn't held is skipped, so a later press counts.
void takePad(std::string_view name) {
    auto take = [](Switches& all, std::string_view which) {
        if (auto found = all.find(which); found != all.end() && found->second.down) found->second.taken = true;
    };
    take(pads, name);
    for (auto& [key, plays] : buttonKeys)
        if (plays == name) take(keys, key);
}
void takeKey(std::string_view key) {
    if (auto found = keys.find(key); found != keys.end() && found->second.down) found->second.taken = true;
}
// What is held now stays hidden until it is let go and pressed again.
void takeHeld() {
    for (Switches* all : {&keys, &pads})
        for (auto& [name, one] : *all) one.taken = one.taken || one.down;
}
// Keeps a view and no copy, so the text must live until the next `poll`; a literal does.
void takeStick(std::string_view side) { takenStick = side; }
// Hides keys, buttons and axes only. Events are still applied, so the state is up to date when
// this ends.
void silence(bool on) { silent = on; }
void arrowsLook(bool on) { arrowsAreStick = on; }
// From here on `button` and `rawAxis` ignore the keys, so a typed "j" doesn't press "a".
// `keyPressed` and `keyTyped` still answer.
void startTyping(vec4 field) {
    writes = true;
    showKeyboard(field);
}
void stopTyping() {
    writes = false;
    hideKeyboard();
}

void sendFinger(int id, Finger::Phase phase, vec2 position) {
    send({.kind = Event::Kind::finger, .id = id, .phase = phase, .position = position});
}
// Gives no id, so the mouse is one and the same finger throughout.
void sendMouse(Finger::Phase phase, vec2 position) {
    send({.kind = Event::Kind::finger, .phase = phase, .position = position, .device = Device::mouse});
}
void sendKey(std::string_view key, bool down) {
    send({.kind = Event::Kind::key, .name = std::string(key), .value = float(down), .device = Device::keys});
}
void sendText(std::string_view text) {
    send({.kind = Event::Kind::text, .name = std::string(text), .device = Device::keys});
}
void sendPad(std::string_view button, bool down) {
    send({.kind = Event::Kind::pad, .name = std::string(button), .value = float(down), .device = Device::gamepad});
}
void sendAxis(std::string_view axis, float value) {
    send({.kind = Event::Kind::axis, .name = std::string(axis), .value = value, .device = Device::gamepad});
}
void sendWheel(float notches, vec2 position) {
    send({.kind = Event::Kind::wheel, .position = position, .value = notches, .device = Device::mouse});
}
void sendTurn(vec3 speed) { send({.kind = Event::Kind::turn, .turn = speed}); }
}  // namespace input
