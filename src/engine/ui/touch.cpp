// Fingers on widgets: what they press, drag and scroll.
#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/parts.h"

namespace {
/// A finger that went down on a widget, until it is lifted.
struct Hold {
    int finger;
    Ref<Button> button;
    Ref<PointerArea> area;
    Ref<InputField> field;
    Ref<ScrollList> list;
    vec2 from{0};
    bool scrolls = false;
    bool pushes = false;  ///< it has moved far enough to push a stick
};
// One entry for each finger id, as begin() drops an older one. Fingers that hit nothing are kept
// too, so that steerAgain() can give them a stick later.
std::vector<Hold> holds;
Ref<ScrollList> rolling;  ///< the list that goes on scrolling after a finger threw it
// In u per frame, not per second: handleInput() adds it to the list's position once a frame.
float rollSpeed = 0;
constexpr float slow = 0.2f;
bool showedPads = true;  ///< were they on the screen in the last frame, when the finger aimed?

struct Hit {
    ObjectRef object;
    Ref<ScrollList> list;  ///< the list that it is in
};

// Decides whether a widget that hears no finger still stops one, so that nothing behind it is
// pressed. A board does. A label or a widget that hugs its text lets the finger through, and so
// does one whose Picture is off.
bool isSolid(const Widget& widget) {
    if (Ref<Picture> picture = widget.object().get<Picture>(); picture && !picture->runs()) return false;
    using Look = Widget::Look;
    switch (widget.look) {
        case Look::none:
        case Look::label:
        case Look::chip:
        case Look::balloon:
        case Look::icon:
        case Look::knob:
        case Look::stick:
            return false;
        default:
            return !widget.hugs;
    }
}

// The first of these components that the object has decides: a button that is switched off makes
// it deaf even with a running PointerArea. `usable` isn't asked, so a locked button still catches
// the finger.
bool listens(const Object& object) {
    if (Ref<Button> button = object.get<Button>()) return button->runs();
    if (Ref<PointerArea> area = object.get<PointerArea>()) return area->runs();
    Ref<InputField> field = object.get<InputField>();
    return field && field->runs();
}

// A pad must be on show now, by idle(), and in the last frame as well. So a finger can't press a
// pad that only appears in the frame in which it lands.
bool isSeen(const Widget& widget) {
    const bool isPad = widget.look == Widget::Look::pad;
    return !UiParts::idle(widget) && (!isPad || showedPads);
}

/// The topmost widget under a point. Fingers reach half-way into the gap between two buttons.
Hit under(vec2 point) {
    // Later widgets in the walk replace earlier ones. `exact` contains the point; `near` is a
    // button that misses it by up to 6 u. An exact match clears `near`, so a board above a button
    // hides that button's margin, too.
    Hit exact, near;
    walkWidgets([&](const Object& object, const Place& place) {
        ObjectRef self(const_cast<Object*>(&object));
        bool hears = listens(object);
        Ref<Widget> widget = object.get<Widget>();
        if (widget && !isSeen(*widget)) return;
        if (place.has(point)) {
            if (hears || object.get<ScrollList>() || (widget && isSolid(*widget)))
                exact = {self, object.getAbove<ScrollList>()}, near = {};
        } else if (hears && object.get<Button>() && place.has(point, 6 * place.unit)) {
            near = {self, object.getAbove<ScrollList>()};
        }
    });
    // A near button wins over a bare board, but not over something that listens: 5 u beside a
    // button on a board presses the button, while a point on one button and 5 u from the next
    // stays with the first.
    return near.object && !(exact.object && listens(*exact.object)) ? near : exact;
}

// Input counts y from the top, widgets from the bottom: in a window 720 high, 100 becomes 620.
vec2 upwards(vec2 position) { return {position.x, screen::size().y - position.y}; }

// Finds what a new finger touches and stores it in a Hold, from which follow() and end() work
// later. Touches that hit nothing or a shared stick are left to the game; the others are taken
// from it.
void begin(const input::Finger& finger) {
    // Drops a finger that was never lifted.
    std::erase_if(holds, [&](const Hold& hold) { return hold.finger == finger.id; });
    vec2 from = upwards(finger.position - finger.moved);  // where it went down; it may have moved since
    Hit hit = under(from);
    const Hold rests{.finger = finger.id, .from = from};
    if (!hit.object) {
        ui::setFocus(nullptr);
        holds.push_back(rests);
        return;
    }
    Hold hold = rests;
    hold.list = hit.list;
    hold.button = hit.object->get<Button>();
    hold.area = hit.object->get<PointerArea>();
    hold.field = hit.object->get<InputField>();
    const bool isStick = hold.area && hold.area->shares && !hold.button;
    if (!isStick) input::takeFinger(finger.id);
    if (!hold.field && ui::typing() && !UiParts::keepsTyping(*hit.object)) ui::setFocus(nullptr);
    const bool stops = rolling && rolling == hold.list && std::abs(rollSpeed) > slow;
    rolling = nullptr;
    // Just after a window opened or closed, a press may be meant for what stood there before. It
    // is swallowed: the game doesn't get it, and its hold names no widget. Sticks go on working.
    if (!isStick && UiParts::isNew()) {
        holds.push_back(rests);
        return;
    }
    if (stops) hold.button = nullptr, hold.field = nullptr;  // the tap only stopped the list
    if (hold.button && hold.button->usable) UiParts::press(*hold.button, true);
    holds.push_back(hold);
    // A stick that another finger already holds is left alone. This finger gets it when it moves
    // far enough in follow(), or when the other one is lifted in end().
    if (hold.area && !(isStick && hold.area->pressed())) UiParts::down(*hold.area, finger.id, hold.from);
}

/// Gives a stick to another finger on its side of the screen. The middle is where that finger went down.
void takeOver(const Hold& hold, vec2 at) {
    // The whole way since the touch is reported as one move: down at (100, 100) and now at (130,
    // 100) gives a drag by (30, 0).
    UiParts::down(*hold.area, hold.finger, hold.from);
    UiParts::move(*hold.area, at, at - hold.from);
}

/// Lets a thumb steer again that stayed down while a window was open, if it pressed nothing there.
void steerAgain(Hold& hold, vec2 at) {
    const bool isIdle = !hold.area || (hold.area->shares && !hold.area->pressed());
    if (!isIdle || hold.button || hold.field || hold.list) return;
    const Hit hit = under(hold.from);
    const Ref<PointerArea> stick = hit.object ? hit.object->get<PointerArea>() : nullptr;
    if (!stick || !stick->shares) return;
    hold.area = stick;
    hold.pushes = false;
    if (!stick->pressed()) takeOver(hold, at);
}

// `down` is the finger's way upwards in pixels, which moves the list further down. The speed is
// blended with each frame's step, so a finger that rests before it is lifted hardly throws the
// list.
void scroll(Hold& hold, float down) {
    if (!hold.list) return;
    float unit = UiParts::of(hold.list->object()).unit;
    hold.list->position += down / unit;
    UiParts::clamp(*hold.list);
    rollSpeed = blend(rollSpeed, down / unit, 0.5f);
}

void follow(Hold& hold, const input::Finger& finger) {
    vec2 at = upwards(finger.position), by(finger.moved.x, -finger.moved.y);
    steerAgain(hold, at);
    // A second finger leaves the stick to the first one, until it moves itself.
    if (hold.area && hold.area->shares && !hold.pushes && glm::distance(at, hold.from) > 12 * UiParts::canvas().unit) {
        hold.pushes = true;
        if (!UiParts::holds(*hold.area, finger.id)) takeOver(hold, at);
    }
    if (hold.area && UiParts::holds(*hold.area, finger.id) && finger.moved != vec2(0))
        UiParts::move(*hold.area, at, by);
    // 12 u of vertical motion turn a tap into a scroll, until the finger is lifted. Zeroing the
    // speed keeps an earlier throw out of the blend, and releasing the button keeps the lift from
    // clicking it.
    if (hold.list && !hold.scrolls && std::abs(at.y - hold.from.y) > 12 * UiParts::canvas().unit) {
        hold.scrolls = true;
        rollSpeed = 0;
        if (hold.button) UiParts::press(*hold.button, false);
    }
    // The button follows the finger: it is released when the finger slides off beyond the margin,
    // and pressed again when it comes back. What counts is its state at the lift.
    if (hold.scrolls)
        scroll(hold, by.y);
    else if (hold.button && hold.button->usable)
        UiParts::press(*hold.button, hold.button->runs() && UiParts::of(hold.button->object()).has(at, 24));
}

const input::Finger* touching(int id) {
    for (const input::Finger& finger : input::fingers())
        if (finger.id == id && finger.phase != input::Finger::Phase::ended) return &finger;
    return nullptr;
}

// Gets a copy, because handleInput() has already erased the entry; the loop over `holds` therefore
// meets other fingers only. A cancelled finger releases what it held, but clicks nothing and
// focuses no field.
void end(Hold hold, const input::Finger& finger) {
    bool lifted = finger.phase == input::Finger::Phase::ended;
    vec2 at = upwards(finger.position);
    if (hold.scrolls && hold.list) rolling = hold.list;
    if (hold.area && UiParts::holds(*hold.area, finger.id)) {
        UiParts::up(*hold.area, lifted && UiParts::of(hold.area->object()).has(at));
        for (const Hold& other : holds)
            if (const input::Finger* still =
                    other.area == hold.area && hold.area->shares ? touching(other.finger) : nullptr)
                return takeOver(other, upwards(still->position));
    }
    if (hold.button && hold.button->pressed()) {
        // Released before the click, so that listeners find the button up.
        UiParts::press(*hold.button, false);
        if (lifted && hold.button->runs()) hold.button->click();
    }
    if (hold.field && lifted && !hold.scrolls && hold.field->runs()) hold.field->focus();
}

/// Turns a page for each notch of the wheel. Touchpads turn in small parts, which are added up.
void turnPages(Grid& grid, float turned) {
    constexpr double pause = 0.12;
    static float sum = 0;
    static double turnedAt = 0;
    if (std::abs(timeNow() - turnedAt) < pause) return;
    // A change of direction drops what was gathered: 0.8 and then -0.3 gives -0.3. Three parts of
    // 0.4 make 1.2 and turn one page; the 0.2 left over is dropped as well.
    sum = sum * turned < 0 ? turned : sum + turned;
    if (std::abs(sum) < 1) return;
    grid.turn(sum > 0 ? -1 : 1);
    sum = 0, turnedAt = timeNow();
}

/// The wheel scrolls the list below the mouse. Without one, it turns the pages of the topmost grid, or scrolls the
/// topmost list.
void wheel() {
    const float turned = input::wheel();
    if (turned == 0) return;
    const vec2 at = upwards(input::wheelPosition());
    Ref<ScrollList> top, pointed;
    Ref<Grid> pages;
    walkWidgets([&](const Object& object, const Place& place) {
        if (Ref<Grid> grid = object.get<Grid>(); grid && grid->pages > 1) pages = grid, top = nullptr;
        if (Ref<ScrollList> list = object.get<ScrollList>()) top = list, pointed = place.has(at) ? list : pointed;
    });
    // A list under the mouse comes first. Without one, a grid with several pages goes before the
    // topmost list.
    if (Ref<ScrollList> list = pointed || pages ? pointed : top) {
        list->position -= turned * 90;
        UiParts::clamp(*list);
    } else if (pages) {
        turnPages(*pages, turned);
    }
}
}  // namespace

// follow() repeats this call while a finger holds a button, so the time is taken only when the
// state changes.
void UiParts::press(Button& button, bool on) {
    if (on != button.pressed_) button.pressedAt_ = timeNow();
    button.pressed_ = on;
}

bool UiParts::idle(const Widget& widget) {
    using Look = Widget::Look;
    if (widget.keysOnly) return input::playsOnScreen();
    if (widget.ofPads) return toolsOpen();
    return (widget.look == Look::stick || widget.look == Look::pad || widget.look == Look::knob) &&
           !input::playsOnScreen();
}

void UiParts::down(PointerArea& area, int finger, vec2 at) {
    area.finger_ = finger, area.last_ = at;
    if (area.down) Scene::guarded(area, [&] { area.down({finger, at, vec2(0)}); });
}

void UiParts::move(PointerArea& area, vec2 at, vec2 by) {
    area.last_ = at;
    if (area.drag) Scene::guarded(area, [&] { area.drag({area.finger_, at, by}); });
}

// The finger is cleared first, so the area counts as released inside the listeners, and switching
// it off there doesn't report `up` twice. That listener may also remove the area, hence the check
// of `self` before `clicked`.
void UiParts::up(PointerArea& area, bool inside) {
    PointerArea::Pointer pointer{std::exchange(area.finger_, -1), area.last_, vec2(0)};
    Ref<PointerArea> self = area;
    if (area.up) Scene::guarded(area, [&] { area.up(pointer); });
    if (inside && self && self->clicked) Scene::guarded(area, [&] { area.clicked(pointer); });
}

// The order matters: the last frame's silence is lifted first, since typing may impose it again,
// and fingers come before rolling, so that a touch stops a thrown list in the same frame.
void ui::handleInput() {
    input::silence(false);
    UiParts::lookForWindow();
    UiParts::handleTyping();  // first, because a finger may leave the field
    for (const input::Finger& finger : input::fingers()) {
        using Phase = input::Finger::Phase;
        if (finger.phase == Phase::began) begin(finger);
        auto hold = std::find_if(holds.begin(), holds.end(), [&](const Hold& h) { return h.finger == finger.id; });
        if (hold == holds.end()) continue;
        if (finger.phase == Phase::ended || finger.phase == Phase::cancelled) {
            Hold last = *hold;
            holds.erase(hold);
            end(last, finger);
        } else {
            follow(*hold, finger);
        }
    }
    // A throw at 10 u a frame loses 6 % each frame. It falls below 0.2 after 64 frames and has
    // moved the list by about 160 u, unless clamp() stops it earlier.
    if (rolling && std::abs(rollSpeed) > slow) {
        rolling->position += rollSpeed;
        rollSpeed *= 0.94f;
        UiParts::clamp(*rolling);
    }
    wheel();
    UiParts::handleFocus();
    showedPads = input::playsOnScreen();
}

// Checks what could keep a finger from the widget, and sends one only if nothing does. Pages and
// lists that it moves on the way stay moved, even when it then returns false.
bool ui::tap(std::string_view path, std::string* why) {
    auto no = [&](const std::string& reason) {
        if (why) *why = reason;
        return false;
    };
    ObjectRef object = findAny(path);
    if (!object) return no("there is no " + std::string(path));
    for (Object* o = object.get(); o; o = o->parent().get())
        if (!o->isOn()) return no(o->path() + " is switched off");
    if (!object->path().starts_with("/Canvas/")) return no(object->path() + " is no widget");

    for (Object* o = object.get(); o->parent(); o = o->parent().get()) {
        Ref<Widget> widget = o->get<Widget>();
        if (!widget) continue;
        if (Ref<Grid> grid = o->parent()->get<Grid>(); grid && widget->page > 0) grid->page = widget->page;
        if (Ref<ScrollList> list = o->parent()->get<ScrollList>()) {
            list->scrollTo(o);
            // A list that still rolls would carry the row away from under the finger.
            rolling = nullptr;
        }
    }
    Place place = UiParts::of(*object);
    vec2 point = place.middle(), window = screen::size();
    if (!place.shown) return no(object->path() + " isn't shown");
    if (point.x < 0 || point.y < 0 || point.x >= window.x || point.y >= window.y)
        return no(object->path() + " lies off the screen");
    if (UiParts::isNew()) return no("a window has only just opened or closed");
    Hit hit = under(point);
    if (!hit.object) return no(object->path() + " can't be pressed");
    // The object may lie inside the one that is hit, so the path of a button's caption works as
    // well.
    if (!object->isBelow(*hit.object)) return no(object->path() + " is covered by " + hit.object->path());
    // listens() doesn't look at `usable`, so a locked button needs a check of its own.
    if (Ref<Button> button = hit.object->get<Button>(); button && !button->usable)
        return no(object->path() + " is locked");
    if (!listens(*hit.object)) return no(object->path() + " can't be pressed");
    constexpr int fingerOfScripts = 90;
    vec2 down(point.x, window.y - point.y);
    input::sendFinger(fingerOfScripts, input::Finger::Phase::began, down);
    input::sendFinger(fingerOfScripts, input::Finger::Phase::ended, down);
    return true;
}
