/*
 * Fills widgets and their parts from scene data, and holds the small rules by which they react
 * when they are clicked, scrolled or switched. Most keys that are missing in the data leave a
 * field as it was, so each read() lays its data over the defaults. Clicks, page turns and
 * scrolling mostly just change plain fields such as `page` and `position`, while measuring and
 * limiting are left to UiParts. The chosen language is shared by all texts and looked up at each
 * call, so a change needs no new reading of the scene.
 */
#include "engine/ui/widget.h"

#include "engine/base/device.h"
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/scene/loader.h"
#include "engine/ui/parts.h"

namespace {
// These names are the keys by which scene data asks for the components, as in "Widget": {"page":
// 2}.
ComponentType<Widget> widgetType("Widget");
ComponentType<Text> textType("Text");
ComponentType<Picture> pictureType("Picture");
ComponentType<Button> buttonType("Button");
ComponentType<PointerArea> areaType("PointerArea");
ComponentType<InputField> fieldType("InputField");
ComponentType<ScrollList> listType("ScrollList");
ComponentType<Grid> gridType("Grid");
ComponentType<Steps> stepsType("Steps");

/// Reads one of several words, and returns its index in the list.
template <class T, size_t n>
T oneOf(const Data& data, std::string_view key, const char* const (&words)[n], T otherwise) {
    if (!data.has(key)) return otherwise;
    std::string word = data.text(key);
    // The index becomes the enum's value, so the words must stand in the order of the enum. An
    // unknown word is reported and changes nothing.
    for (size_t i = 0; i < n; i++)
        if (word == words[i]) return T(i);
    data.complain("\"" + word + "\" is no " + std::string(key));
    return otherwise;
}

}  // namespace

void Widget::read(const Data& data) {
    corner = data.pair("corner", corner);
    // A new corner without a pivot moves the pivot along: "corner": [0, 1] alone hangs the widget
    // by its own upper left corner.
    if (data.has("corner") || data.has("pivot")) pivot = data.pair("pivot", corner);
    offset = data.pair("at", offset);
    extent = {data.number("width", extent.x), data.number("height", extent.y)};
    if (data.has("stretch")) {
        std::string ways = data.text("stretch");
        stretchX = ways.find('x') != ways.npos, stretchY = ways.find('y') != ways.npos;
        // When stretched, `extent` is what the widget lacks of the parent's size. The default of
        // 100 would leave it 100 u short, so it becomes 0 unless the data gives a measure.
        if (stretchX && !data.has("width")) extent.x = 0;
        if (stretchY && !data.has("height")) extent.y = 0;
    }
    share = data.pair("share", share);
    above = data.text("above", above);
    below = data.text("below", below);
    hugs = data.flag("hugs", hugs);
    page = data.whole("page", page);
    cell = data.whole("cell", cell);
    opacity = data.number("opacity", opacity);
    // Same order as Widget::Look: "board" has index 6, and so has Look::board. A look that is
    // added there must be added here at the same place.
    look = oneOf(data, "look", {"none",  "window",  "head",  "button", "mainButton", "ghostButton", "board", "row",
                                "field", "balloon", "stick", "knob",   "pad",        "chip",        "phone", "rail",
                                "label", "dim",     "cover", "scope",  "finder",     "swatch",      "icon"},
                 look);
    icon = data.text("icon", icon);
    hasFocus = data.flag("hasFocus", hasFocus);
    if (data.has("hides")) hides = data.field("hides").texts();
    keysOnly = data.flag("keysOnly", keysOnly);
    ofPads = data.flag("ofPads", ofPads);
    back = data.text("back", back);
    once = data.flag("once", once);
    firstFocus = data.text("firstFocus", firstFocus);
}

void Widget::onSwitched(bool runs) {
    if (runs) shownAt_ = timeNow();
}

struct Text::Words {
    std::vector<std::pair<std::string, std::string>> byLanguage;
};

// Drops the scene's words, which would otherwise hide the new text, as text() prefers them.
void Text::setText(const std::string& text) {  // laid out when the frame is drawn
    text_ = text;
    words_ = nullptr;
}

const std::string& Text::text() const {
    if (!words_) return text_;
    for (auto& [language, words] : words_->byLanguage)
        if (language == ui::language()) return words;
    // Falls back to the first language given, in the order of read(): with only "en" and "ja", a
    // Spanish player gets English. There is a first one, because read() stores no empty list.
    return words_->byLanguage.front().second;
}

void Text::read(const Data& data) {
    // Comes before the languages, because setText() clears them. If the data has both, the
    // languages win.
    if (data.has("text")) setText(data.text("text"));
    Words words;
    for (const char* language : {"en", "ja", "es", "zh"})
        if (data.has(language)) words.byLanguage.emplace_back(language, data.text(language));
    if (!words.byLanguage.empty()) words_ = std::make_shared<Words>(std::move(words));
    size = data.number("size", size);
    rgb = readColour(data.field("rgb"), rgb);
    bold = data.flag("bold", bold);
    wraps = data.flag("wraps", wraps);
    flows = data.flag("flows", flows);
    soft = data.flag("soft", soft);
    splits = data.flag("splits", splits);
    fromTop = data.flag("fromTop", fromTop);
    spread = data.flag("spread", spread);
    lines = data.whole("lines", lines);
    spacing = data.number("spacing", spacing);
    align = oneOf(data, "align", {"left", "middle", "right"}, align);
}

void Picture::read(const Data& data) {
    rgb = readColour(data.field("rgb"), rgb);
    opacity = data.number("opacity", opacity);
    filled = data.number("filled", filled);
    file = data.text("file", file);
    icon = data.text("icon", icon);
    if (data.flag("off")) setEnabled(false);
}

void Button::onClick(std::function<void()> listener) { listeners_.push_back(std::move(listener)); }

void Button::click() {
    if (!usable) return;
    // The page is turned before the listeners run, so they already find the new one.
    if (Ref<Grid> grid = opens ? object().getAbove<Grid>() : nullptr) grid->page = opens;
    // A listener may remove this button, or change its listeners.
    Ref<Button> self = this;
    // Runs over a copy, so a listener that is added during a click is first called at the next
    // one.
    for (auto& listener : std::vector(listeners_)) {
        if (!self) return;
        Scene::guarded(*this, listener);
    }
}

void Button::read(const Data& data) {
    usable = data.flag("usable", usable);
    chosen = data.flag("chosen", chosen);
    opens = data.whole("opens", opens);
}

void PointerArea::onSwitched(bool runs) {
    // Passes false, so `up` is reported but `clicked` isn't.
    if (!runs && pressed()) UiParts::up(*this, false);
}
void PointerArea::read(const Data& data) { shares = data.flag("shares", shares); }

void InputField::read(const Data& data) {
    text = data.text("text", text);
    hint = data.text("hint", hint);
    // Counts letters, not bytes. It limits what is typed; a text from the data isn't shortened.
    longest = data.whole("longest", longest);
}

ObjectRef ScrollList::addRow(Name name) {
    ObjectRef row = pattern.empty() ? createObject(name, object()) : create(pattern, object());
    row->rename(name);
    return row;
}

void ScrollList::clearRows() {
    // Removes all children, also those that addRow() didn't make.
    for (Object& row : object().children()) row.destroy();
    position = 0;
}

void ScrollList::scrollTo(ObjectRef row) {
    Ref<Widget> widget = row ? row->get<Widget>() : nullptr;
    if (!widget) return;
    float room = UiParts::of(object()).size().y / UiParts::of(object()).unit, top = UiParts::rowTop(*this, *row);
    // Moves no further than needed to show the row, with three gaps below it. With room 400, gap 8
    // and a row of 80 at 600, the position may be 304 to 600: 0 becomes 304, 700 becomes 600, and
    // 350 stays. If the row is too tall for the room, its top wins.
    position = std::min(std::max(position, top + widget->extent.y - room + gap * 3), top);
    UiParts::clamp(*this);
}

void ScrollList::read(const Data& data) {
    gap = data.number("gap", gap);
    pattern = data.text("pattern", pattern);
}

namespace {
std::string languageNow;
}
void ui::setLanguage(const std::string& language) {
    languageNow = language;
    letters::preferChinese(language == "zh");
}
const std::string& ui::language() { return languageNow.empty() ? device::language() : languageNow; }

// Pages count from 1, and `pages` must be at least 1 for the range to hold: on page 3 of 3,
// turning by 1 stays on 3.
void Grid::turn(int by) { page = std::clamp(page + by, 1, pages); }

void Grid::read(const Data& data) {
    page = data.whole("page", page);
    pages = data.whole("pages", pages);
    columns = std::max(1, data.whole("columns", columns));
    corner = data.pair("corner", corner);
    at = data.pair("at", at);
    cell = data.pair("cell", cell);
    gap = data.number("gap", gap);
    closes = data.flag("closes", closes);
}

void Steps::read(const Data& data) {
    count = data.whole("count", count);
    now = data.whole("now", now);
    showsPast = data.flag("showsPast", showsPast);
    words = data.field("words").texts();
    // The words go before "count": two words make two bars, whatever number the data gives.
    if (!words.empty()) count = int(words.size());
}
