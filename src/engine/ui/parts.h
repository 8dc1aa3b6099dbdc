// What the files of the widgets share.
#pragma once
#include "engine/scene/scene.h"
#include "engine/text/layout.h"
#include "engine/ui/widget.h"

/// A rectangle of the window, in pixels, y upwards.
struct Place {
    vec2 low{0}, high{0};
    float unit = 1;  ///< pixels in a u
    vec2 clipLow{-1e6f}, clipHigh{1e6f};
    bool shown = true;  ///< false on another page, or with size 0

    vec2 size() const { return high - low; }
    vec2 middle() const { return (low + high) * 0.5f; }
    bool has(vec2 point, float around = 0) const {
        vec2 from = glm::max(low - around, clipLow), to = glm::min(high + around, clipHigh);
        return point.x >= from.x && point.y >= from.y && point.x < to.x && point.y < to.y;
    }
    bool meets(const Place& other) const {
        return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y && other.low.y < high.y;
    }
    void move(vec2 by) { low += by, high += by; }
    Place inner(vec4 leftTopRightBottom) const {
        Place p = *this;
        p.low += vec2(leftTopRightBottom.x, leftTopRightBottom.w) * unit;
        p.high -= vec2(leftTopRightBottom.z, leftTopRightBottom.y) * unit;
        return p;
    }
};

struct LaidText {
    std::string text;
    letters::Style style;
    vec2 room{0};
    letters::Layout layout;
    letters::Layout value;  ///< the value of a setting, which stands apart
    bool split = false;
    int step = -1;  ///< which of the setting's values it is
};

struct UiParts {
    static ObjectRef root();  ///< "/Canvas", while it is on
    /// True for widgets that are neither drawn nor pressed at the moment: sticks and pads on the screen while a gamepad
    /// or keys play, and hints for keys while fingers play.
    static bool idle(const Widget& widget);
    static bool toolsOpen();  ///< the gamepad chooses among the tools, see focus.cpp
    static Place canvas();
    /// The place of an object within its parent's. `rowTop` says how far down a row of a list begins; -1 works it out.
    static Place within(const Place& parent, const Object& object, float rowTop = -1);
    static Place of(const Object& object);
    static float rowTop(const ScrollList& list, const Object& row);
    static float rowsHeight(const ScrollList& list);
    static void clamp(ScrollList& list);

    static LaidText& laid(const Text& text, vec2 room, const letters::Style& style);
    static const letters::Layout& lay(const Text& text, vec2 room, float unit);
    /// Lays out the caption of a setting, and its value by itself.
    static const LaidText& laySetting(const Text& text, vec2 room, float unit);
    /// Room between a look's edge and its text: left, top, right, bottom in u.
    static vec4 padding(Widget::Look look);

    static void press(Button& button, bool on);
    static void down(PointerArea& area, int finger, vec2 at);
    static void move(PointerArea& area, vec2 at, vec2 by);
    static void up(PointerArea& area, bool inside);
    static bool holds(const PointerArea& area, int finger) { return area.finger_ == finger; }
    static double pressedAt(const Button& button) { return button.pressedAt_; }
    static double shownAt(const Widget& widget) { return widget.shownAt_; }
    static ObjectRef& focusOf(Widget& widget) { return widget.focus_; }

    /// The panel of "/Canvas" that holds an object.
    static ObjectRef panelOf(const Object& object);
    static bool takesFocus(const Object& object);
    /// True for a moment after a window has opened or closed. No press counts then: the second of two quick presses was
    /// meant for what was there before.
    static bool isNew();
    static void lookForWindow();  ///< notices in each frame which window is on top
    static void handleTyping();
    static void stopTyping();
    /// True if pressing this widget leaves the caret in the input field. Buttons beside a field that takes one line
    /// after another do.
    static bool keepsTyping(const Object& pressed);
    static void handleFocus();
    static size_t caret();
};

/// Calls `visit` for everything on "/Canvas" that is on show, in the order in which it is drawn.
template <class F>
void walkWidgets(const Object& object, const Place& place, F&& visit) {
    if (!place.shown) return;
    visit(object, place);
    Ref<ScrollList> list = object.get<ScrollList>();
    float down = 0;
    for (Object& child : object.children()) {
        if (!child.isOn()) continue;
        Place inside = UiParts::within(place, child, list ? down : -1);
        if (list && child.get<Widget>()) down += child.get<Widget>()->extent.y + list->gap;
        walkWidgets(child, inside, visit);
    }
}
template <class F>
void walkWidgets(F&& visit) {
    if (ObjectRef canvas = UiParts::root()) walkWidgets(*canvas, UiParts::canvas(), visit);
}
