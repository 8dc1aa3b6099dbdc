// Where widgets lie on the screen.
#include "engine/render/screen.h"
#include "engine/ui/parts.h"

namespace {
/// True for looks that cover the whole screen, also behind a phone's notch.
bool coversScreen(Widget::Look look) {
    using Look = Widget::Look;
    return look == Look::dim || look == Look::cover || look == Look::scope || look == Look::finder;
}
}  // namespace

ObjectRef UiParts::root() {
    static ObjectRef kept;
    if (!kept || !kept->isActive()) kept = find("/Canvas");
    return kept;
}

Place UiParts::canvas() {
    vec2 window = screen::size();
    vec4 safe = screen::safeArea();
    Place all;
    all.low = {safe.x, safe.w};
    all.high = {window.x - safe.z, window.y - safe.y};
    // The narrower direction decides, so 1280 by 720 u fit: 2400 by 1080 pixels give min(1.875,
    // 1.5) = 1.5. The lower bound keeps the unit above zero, since other methods divide by it.
    all.unit = std::max(0.01f, std::min(all.size().x / 1280, all.size().y / 720));
    return all;
}

// Sums the heights and gaps of the rows before this one that are on: rows of 60 and 40 u with a
// gap of 10 put the third at 120. walkWidgets keeps the same sum as it goes, so both must change
// together.
float UiParts::rowTop(const ScrollList& list, const Object& row) {
    float down = 0;
    for (Object& child : list.object().children()) {
        if (&child == &row) break;
        if (Ref<Widget> widget = child.get<Widget>(); widget && child.isOn()) down += widget->extent.y + list.gap;
    }
    return down;
}

float UiParts::rowsHeight(const ScrollList& list) {
    float down = 0;
    for (Object& child : list.object().children())
        if (Ref<Widget> widget = child.get<Widget>(); widget && child.isOn()) down += widget->extent.y + list.gap;
    // Takes off the gap after the last row; an empty list would otherwise give minus one gap.
    return std::max(0.f, down - list.gap);
}

void UiParts::clamp(ScrollList& list) {
    Place place = of(list.object());
    list.position = std::clamp(list.position, 0.f, std::max(0.f, rowsHeight(list) - place.size().y / place.unit));
}

vec4 UiParts::padding(Widget::Look look) {
    switch (look) {
        case Widget::Look::button:
        case Widget::Look::mainButton:
            return {18, 8, 18, 13};
        case Widget::Look::ghostButton:
            return {14, 8, 12, 8};
        case Widget::Look::board:
            return {20, 11, 20, 13};
        case Widget::Look::field:
        case Widget::Look::balloon:
            return {20, 10, 20, 11};
        case Widget::Look::head:
            return {28, 0, 28, 0};
        case Widget::Look::label:
        case Widget::Look::chip:
            return {12, 3, 12, 4};
        case Widget::Look::row:
            return {18, 8, 18, 8};
        default:
            return vec4(0);
    }
}

namespace {
/// A rectangle: its size, a point of the screen, and which point of the rectangle lies there, 0..1.
struct Laid {
    vec2 size, anchor, pivot;
};

/// True if an open window hides this panel.
bool isHiddenBySister(const Object& panel) {
    for (Object& other : panel.parent()->children())
        if (Ref<Widget> window = other.isOn() ? other.get<Widget>() : nullptr)
            for (const std::string& hidden : window->hides)
                if (panel.name() == hidden) return true;
    return false;
}

/// Places a widget above or below another one. If the other one isn't shown, the widget takes its place.
void keepBeside(Laid& laid, const Place& parent, float unit, const Widget& widget, Object& above) {
    // Replaces only the anchor's height. At unit 1.5, with the other widget from 300 to 340,
    // `above` gives 355 and `below` gives 285. If the other is gone they give 300 and 340, so a
    // pivot on the bottom or top edge puts the widget exactly where it was.
    const std::string& name = widget.above.empty() ? widget.below : widget.above;
    if (name.empty()) return;
    ObjectRef other = above.findPath(name, true);
    if (const ObjectRef group = above.parent(); !other && group) other = group->childNamed(name);
    if (!other) return;
    // This can lead back into keepBeside for the other widget, so names must not form a circle.
    const Place there = other->parent() == &above ? UiParts::within(parent, *other) : UiParts::of(*other);
    const bool gone = !other->isOn() || !there.shown;
    const float gap = gone ? 0 : 10 * unit;
    if (widget.above.empty())
        laid.anchor.y = (gone ? there.high.y : there.low.y) - gap;
    else
        laid.anchor.y = (gone ? there.low.y : there.high.y) + gap;
}

/// Places a widget in its cell. If the grid `closes`, widgets move up into the cells of those that are off.
Laid inCell(const Grid& grid, const Place& parent, float unit, const Widget& widget, Object& above) {
    int cell = widget.cell;
    // Each widget of the same page that is off and has a lower cell number moves this one up by
    // one: with cell 1 off, cell 3 becomes 2.
    if (grid.closes)
        for (Object& other : above.children())
            if (Ref<Widget> gone = other.isOn() ? nullptr : other.get<Widget>())
                cell -= gone->page == widget.page && gone->cell >= 0 && gone->cell < widget.cell;
    // With 3 columns, cell 5 lies in column 2 of row 1. Rows count downwards but the window's y
    // upwards, hence the minus sign below.
    const vec2 number(cell % grid.columns, cell / grid.columns);
    const vec2 corner = grid.at + number * (grid.cell + grid.gap), shift(widget.object().localPosition());
    const vec2 at = parent.low + parent.size() * grid.corner + (vec2(corner.x, -corner.y) + shift) * unit;
    const float own = unit * widget.object().localSize().x;
    return {grid.cell * own, at + vec2(0.5f, -0.5f) * grid.cell * unit, vec2(0.5f)};  // it is scaled about its middle
}
}  // namespace

Place UiParts::within(const Place& parent, const Object& object, float rowTop) {
    Place place = parent;
    Ref<Widget> found = object.get<Widget>();
    if (!found) return place;
    const Widget& widget = *found;
    Object* above = object.parent().get();

    const bool isPanel = above && !above->parent() && above->name() == "Canvas";
    const float unit = place.unit;
    const vec3 own = object.localSize(), shift = object.localPosition();
    // From here on place.unit includes the widget's own scale, which its extent, padding and
    // children use, while `unit` stays the parent's for offsets, margins and gaps.
    place.unit *= own.x;
    place.shown = place.unit > 0 && own.y > 0 && !(isPanel && isHiddenBySister(object));

    // With a parent of 1280 by 720 at 0, unit 1, corner and pivot (1, 0), offset (-20, 20) and
    // extent (200, 60), the anchor is (1260, 20) and the rectangle runs from (1060, 20) to (1260,
    // 80).
    Laid laid{widget.extent * place.unit,
              parent.low + parent.size() * widget.corner + (widget.offset + vec2(shift)) * unit, widget.pivot};
    // The extent acts as a margin here: half of 1280 pixels with an extent of 40 gives 600 at unit
    // 1.
    if (widget.stretchX) laid.size.x = parent.size().x * widget.share.x - widget.extent.x * unit;
    if (widget.stretchY) laid.size.y = parent.size().y * widget.share.y - widget.extent.y * unit;
    if (above) {
        keepBeside(laid, parent, unit, widget, *above);
    }
    if (Ref<Grid> grid = above ? above->get<Grid>() : nullptr) {
        // Page 0 shows on all pages, a positive number on that page alone, a negative one on all
        // but that page: -2 shows while the grid is on 1 or 3.
        const bool isOnPage = widget.page < 0 ? grid->page != -widget.page : grid->page == widget.page;
        if (widget.page && !isOnPage) place.shown = false;
        if (widget.cell >= 0) laid = inCell(*grid, parent, unit, widget, *above);
    }
    if (Ref<ScrollList> list = above ? above->get<ScrollList>() : nullptr) {
        // A row 120 u down in a list scrolled by 50 begins 70 u below the top, or 105 pixels at
        // unit 1.5. This replaces the corner, offset and cell worked out before.
        const float down = (rowTop >= 0 ? rowTop : UiParts::rowTop(*list, object)) - list->position;
        laid = {{parent.size().x, laid.size.y}, {parent.low.x, parent.high.y - down * unit}, {0, 1}};
    }
    if (widget.hugs) {
        // The size so far is the most the widget may take, and it shrinks to its text plus
        // padding. This must come before the low corner is set, as the pivot is a share of the
        // final size.
        Ref<Text> text = object.getBelow<Text>();
        if (!text || text->text().empty()) {
            place.shown = false;
        } else {
            const vec4 edge = padding(widget.look) * place.unit;
            const vec2 taken(edge.x + edge.z, edge.y + edge.w);
            laid.size = glm::min(laid.size, lay(*text, laid.size - taken, place.unit).size + taken);
        }
    }
    place.low = laid.anchor - laid.pivot * laid.size;
    place.high = place.low + laid.size;
    if (coversScreen(widget.look)) {
        place.low = vec2(0);
        place.high = screen::size();
    }
    if (object.get<ScrollList>()) {
        // Narrows the clip of the parent, so a list within a list shows only where both do. With
        // nothing left, walkWidgets skips its rows.
        place.clipLow = glm::max(place.clipLow, place.low);
        place.clipHigh = glm::min(place.clipHigh, place.high);
        if (glm::any(glm::greaterThanEqual(place.clipLow, place.clipHigh))) place.shown = false;
    }
    return place;
}

// Climbs to the root and works back down, as a widget is shown only if all those above it are.
Place UiParts::of(const Object& object) {
    ObjectRef above = object.parent();
    if (!above) return canvas();
    Place parent = of(*above), place = within(parent, object);
    place.shown &= parent.shown;
    return place;
}

namespace {
letters::Style styleOf(const Text& text, float unit) {
    return {.size = text.size * unit,
            .smallest = 20 * unit,
            .bold = text.bold,
            .wraps = text.wraps,
            .flows = text.flows,
            .align = letters::Align(text.align),
            .spacing = text.spacing,
            .lines = text.lines};
}
}  // namespace

/// The layout from last time, emptied if the text, its room or its style has changed.
LaidText& UiParts::laid(const Text& text, vec2 room, const letters::Style& style) {
    if (!text.laid_) text.laid_ = std::make_shared<LaidText>();
    LaidText& last = *text.laid_;
    // The new value also empties both layouts and resets `split` and `step`. Callers hold a
    // reference into this store, so a later call for the same text with another room or style
    // changes what they see.
    if (last.room != room || last.text != text.text() || last.style != style)
        last = {.text = text.text(), .style = style, .room = room};
    return last;
}

const letters::Layout& UiParts::lay(const Text& text, vec2 room, float unit) {
    letters::Style style = styleOf(text, unit);
    LaidText& last = laid(text, room, style);
    if (last.layout.font == 0) last.layout = letters::lay(last.text, style, room);
    return last.layout;
}

const LaidText& UiParts::laySetting(const Text& text, vec2 room, float unit) {
    letters::Style style = styleOf(text, unit);
    LaidText& last = laid(text, room, style);
    std::string name, value;
    // `lay` fills the same store, so for an unchanged text, room and style the first of the two
    // calls decides the layout.
    if (last.layout.font > 0 || !letters::splitCaption(last.text, name, value)) return last;
    style.align = letters::Align::right;
    // The value comes first because the name gets what it leaves: in 400 pixels at unit 1 a value
    // may take 220, and one that takes 90 leaves 296 for the name.
    last.value = letters::lay(value, style, {room.x * 0.55f, room.y});
    style.align = letters::Align::left;
    last.layout = letters::lay(name, style, {room.x - last.value.size.x - 14 * unit, room.y});
    last.split = true;
    Ref<Steps> steps = text.object().getAbove<Steps>();
    // An entry may hold several words between bars. The added bars make only whole words match:
    // "On" is found in "Off|On" but not in "Only".
    for (size_t i = 0; steps && i < steps->words.size(); i++)
        if (("|" + steps->words[i] + "|").find("|" + value + "|") != std::string::npos) last.step = int(i);
    return last;
}

ObjectRef UiParts::panelOf(const Object& object) {
    const Object* panel = &object;
    while (panel->parent() && panel->parent()->parent()) panel = panel->parent().get();
    return ObjectRef(const_cast<Object*>(panel));
}

vec4 Widget::rectangle() const {
    Place place = UiParts::of(object());
    return {place.low, place.high};
}

// Parts scrolled out of a list don't count, as `has` also cuts by the clip.
bool Widget::contains(vec2 windowPoint) const { return UiParts::of(object()).has(windowPoint); }

vec2 Widget::toLocal(vec2 windowPoint) const {
    Place place = UiParts::of(object());
    ObjectRef above = object().parent();
    float unit = place.unit > 0 || !above ? place.unit : UiParts::of(*above).unit;  // a widget of size 0 has no unit
    return (windowPoint - place.middle()) / std::max(unit, 0.01f);
}
