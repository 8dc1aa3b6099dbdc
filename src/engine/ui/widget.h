// Widgets are objects under "/Canvas". Measures are in u: u = min(height / 720, width / 1280) pixels of the safe area.
#pragma once
#include <functional>
#include <memory>

#include "engine/scene/object.h"

/// Place and size within the parent: a share of the parent's rectangle plus a distance in u. The object's own local
/// position shifts it by as many u, and its local size scales it; a size of 0 hides it.
///     "Widget": {"corner": [0, 1], "at": [24, -24], "width": 320, "height": 88, "look": "board"}
class Widget final : public Component {
public:
    vec2 corner{0.5f, 0.5f};  ///< the point of the parent on which it hangs, 0..1 from the lower left
    vec2 pivot{0.5f, 0.5f};   ///< the point of its own that lies there; by default the same one
    vec2 offset{0, 0}, extent{100, 100};
    bool stretchX = false, stretchY = false;  ///< then it is as large as the parent, less `extent`
    vec2 share{1, 1};                         ///< of the parent's size, when it stretches
    std::string above, below;                 ///< path of a sibling it stands on or hangs from, while that is on show
    bool hugs = false;                        ///< as large as its text, hidden without one; `extent` is the most
    /// In a parent with a Grid: the page on which it is shown. 0: on all pages; -2: on all but page 2.
    int page = 0;
    int cell = -1;  ///< in a parent with a Grid: the number of its cell
    float opacity = 1;
    bool keysOnly = false;  ///< a hint for keys, hidden while fingers play
    bool once = false;      ///< a gamepad doesn't begin here at the next visit, because it changes much
    bool ofPads = false;    ///< says what the gamepad does in play; hidden while that chooses among the tools
    enum class Look : uint8_t {
        none,
        window,
        head,
        button,
        mainButton,
        ghostButton,  ///< on a board: see-through until chosen
        board,
        row,
        field,
        balloon,
        stick,
        knob,
        pad,
        chip,  ///< a yellow mark: today, a mood
        phone,
        rail,  ///< the dark side of a phone
        label,
        dim,
        cover,   ///< hides everything: loading
        scope,   ///< dark but for a round hole
        finder,  ///< dark but for a picture's frame
        swatch,
        icon
    } look = Look::none;
    std::string icon;

    // For panels, the direct children of "/Canvas".
    bool hasFocus = true;  ///< a gamepad chooses its buttons; false: the gamepad plays, and Menu opens the tools
    std::vector<std::string> hides;  ///< other panels that are hidden, and get no input, while this one is open
    /// The button that the gamepad's B presses. In play Menu does that, while the button is on show.
    std::string back;
    std::string firstFocus;  ///< where the gamepad begins; else with the first widget

    /// Left, bottom, right, top in pixels of the window, y upwards.
    vec4 rectangle() const;
    bool contains(vec2 windowPoint) const;
    /// A point of the window relative to the widget's middle, in u.
    vec2 toLocal(vec2 windowPoint) const;
    void onSwitched(bool runs) override;
    void read(const Data& data) override;

private:
    friend struct UiParts;
    double shownAt_ = -1;
    ObjectRef focus_;  ///< of a panel: the widget that had the gamepad's focus
};

struct LaidText;
class Text final : public Component {
public:
    void setText(const std::string& text);
    /// The text that was set, or else the scene's words in the language of the widgets.
    const std::string& text() const;
    static constexpr uint32_t byPlace = 0x1000000;  ///< dark on paper, white on a board, or as a button's state asks
    float size = 26;
    uint32_t rgb = byPlace;
    bool bold = false, wraps = true;
    bool flows = false;   ///< its own line breaks count only if there is room for them
    bool soft = false;    ///< paler, for notes
    bool splits = false;  ///< a setting: its value stands to the right
    bool fromTop = false;
    bool spread = false;  ///< letters stand in columns of equal width
    int lines = 0;        ///< it shrinks before it takes more lines; 0: any number
    float spacing = 1.16f;
    enum class Align : uint8_t { left, middle, right } align = Align::middle;
    void read(const Data& data) override;

private:
    friend struct UiParts;
    struct Words;
    std::string text_;
    std::shared_ptr<const Words> words_;
    mutable std::shared_ptr<LaidText> laid_;
};

/// Colours or covers its widget: a texture, an icon, or the widget's own look. While it is off, the widget isn't drawn.
class Picture final : public Component {
public:
    uint32_t rgb = 0xFFFFFF;
    float opacity = 1, filled = 1;
    int texture = 0;
    /// A PNG or JPEG below the asset folder, read when it is first shown. It replaces `texture`.
    std::string file;
    std::string icon;
    void read(const Data& data) override;
};

class Button final : public Component {
public:
    /// Called in the order in which they were added.
    void onClick(std::function<void()> listener);
    void click();  ///< as if pressed
    bool usable = true;
    bool chosen = false;  ///< marks the open page, or the current one of several
    int opens = 0;        ///< pressing it opens this page of the Grid above it
    bool pressed() const { return pressed_; }
    void read(const Data& data) override;

private:
    friend struct UiParts;
    std::vector<std::function<void()>> listeners_;
    bool pressed_ = false;
    double pressedAt_ = -1;
};

/// Reports fingers on its widget. If it is switched off while pressed, `up` is still called.
class PointerArea final : public Component {
public:
    struct Pointer {
        int finger;
        vec2 position, moved;  ///< window pixels, y upwards
    };
    std::function<void(const Pointer&)> down, drag, up;
    std::function<void(const Pointer&)> clicked;  ///< after `up`, when the finger was lifted on the widget
    bool shares = false;                          ///< the game world gets its fingers, too
    bool pressed() const { return finger_ >= 0; }
    void onSwitched(bool runs) override;
    void read(const Data& data) override;

private:
    friend struct UiParts;
    int finger_ = -1;
    vec2 last_{0};
};

class InputField final : public Component {
public:
    std::string text, hint;
    int longest = 100;  ///< how many letters it takes at most
    std::function<void(const std::string&)> changed, finished;
    std::function<void()> entered;  ///< Return was pressed; the caret stays for the next line
    bool focused() const;
    void focus();
    void read(const Data& data) override;
};

/// Rows below one another, which a finger, the wheel or the gamepad's focus scrolls. Every child with a widget is a
/// row.
class ScrollList final : public Component {
public:
    float position = 0;  ///< u scrolled down
    float gap = 8;
    std::string pattern;  ///< stored model of the rows that are made at run time
    ObjectRef addRow(Name name);
    void clearRows();
    void scrollTo(ObjectRef row);
    void read(const Data& data) override;
};

/// Places children by their number: row by row, on pages. "Widget": {"page": 2, "cell": 3}
class Grid final : public Component {
public:
    int page = 1, pages = 1;
    int columns = 2;
    vec2 corner{0, 1};           ///< the point of the parent from which `at` is measured
    vec2 at{0}, cell{468, 100};  ///< the upper left corner of cell 0; y downwards
    float gap = 12;
    bool closes = false;  ///< widgets move up into the cells of those that are switched off
    void turn(int by);    ///< stops at the first and the last page
    void read(const Data& data) override;
};

/// A row of small bars: the school day's periods, a setting's values, friendship. In a setting, the current bar follows
/// from the value in the caption, which is one of `words`: ["Off|关", "On|开"].
class Steps final : public Component {
public:
    int count = 0, now = -1;
    std::vector<std::string> words;
    bool showsPast = false;
    void read(const Data& data) override;
};

namespace ui {
/// True while an input field has the focus. Keys and gamepad don't play then.
bool typing();
bool usesGamepad();
/// True if Menu on a gamepad, or Escape, was just pressed.
bool pressesMenu();
/// The widget a gamepad's A would press.
ObjectRef focused();
void setFocus(ObjectRef widget);  ///< null: the gamepad plays the game again
/// Presses a widget as a finger does, in the next two frames. Turns pages and scrolls lists first, as a player would.
/// False, with the reason, when no finger could: hidden, covered, off the screen.
bool tap(std::string_view path, std::string* why = nullptr);
/// "en", "ja", "es" or "zh", for words that stand in the scene. The device's language until the game sets another.
void setLanguage(const std::string& language);
const std::string& language();

void handleInput();  ///< for the frame loop
}  // namespace ui
