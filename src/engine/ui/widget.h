// Widgets are objects under "/Canvas". Measures are in u: u = min(height / 720, width / 1280) pixels.
#pragma once
#include <functional>

#include "engine/scene/object.h"

/// Place and size within the parent: a share of the parent's rectangle plus a distance in u.
///     "Widget": {"corner": [0, 1], "at": [24, -24], "width": 320, "height": 88}
class Widget final : public Component {
public:
    vec2 corner{0.5f, 0.5f};  ///< which point of the parent it hangs on, 0..1 from the lower left
    vec2 pivot{0.5f, 0.5f};   ///< which of its own points lies there
    vec2 offset{0, 0}, extent{100, 100};
    bool stretchX = false, stretchY = false;  ///< then `extent` is taken off the parent's size
    float opacity = 1;
    enum class Look : uint8_t {
        none,
        window,
        head,
        button,
        mainButton,
        board,
        row,
        field,
        balloon,
        stick,
        pad,
        dim,
        icon
    } look = Look::none;
    std::string icon;

    /// Left, bottom, right, top in pixels of the window, y upwards.
    vec4 rectangle() const;
    bool contains(vec2 windowPoint) const;
    void onSwitched(bool runs) override;
    void read(const Data& data) override;
};

class Text final : public Component {
public:
    void setText(const std::string& text);
    const std::string& text() const { return text_; }
    float size = 26;
    uint32_t rgb = 0x14302A;
    bool bold = false, wraps = true;
    enum class Align : uint8_t { left, middle, right } align = Align::middle;
    void read(const Data& data) override;

private:
    std::string text_;
};

class Picture final : public Component {
public:
    uint32_t rgb = 0xFFFFFF;
    float opacity = 1, filled = 1;
    int texture = 0;
    std::string icon;
    void read(const Data& data) override;
};

class Button final : public Component {
public:
    /// Called in the order in which they were added.
    void onClick(std::function<void()> listener);
    void clearListeners();
    void click();  ///< as if pressed
    bool usable = true;
    bool pressed() const { return pressed_; }
    void read(const Data& data) override;

private:
    friend struct UiParts;
    std::vector<std::function<void()>> listeners_;
    bool pressed_ = false;
};

/// Hears fingers on its widget. One that is switched off while pressed gets its `up`.
class PointerArea final : public Component {
public:
    struct Pointer {
        int finger;
        vec2 position, moved;  ///< window pixels, y upwards
    };
    std::function<void(const Pointer&)> down, drag, up;
    bool pressed() const { return finger_ >= 0; }
    void onSwitched(bool runs) override;

private:
    friend struct UiParts;
    int finger_ = -1;
};

class InputField final : public Component {
public:
    std::string text, hint;
    int longest = 100;
    std::function<void(const std::string&)> changed, finished;
    bool focused() const;
    void focus();
    void read(const Data& data) override;
};

/// A list whose rows are made at run time, from the first child as a pattern.
class ScrollList final : public Component {
public:
    float position = 0;  ///< u scrolled down
    float gap = 8;
    ObjectRef addRow(Name name);
    void clearRows();
    void scrollTo(ObjectRef row);
    void read(const Data& data) override;
};

namespace ui {
/// With an input field in focus, pads and sticks are silent.
bool typing();
bool usesGamepad();
/// The widget a gamepad's A would press.
ObjectRef focused();
void setFocus(ObjectRef widget);
/// Presses a widget as a finger does; false, with the reason, when no finger could: hidden, covered, off the screen.
bool tap(std::string_view path, std::string* why = nullptr);
void setScale(float percent);  ///< 100, 115 or 130

void handleInput();  ///< for the frame loop
}  // namespace ui
