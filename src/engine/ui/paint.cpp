/*
 * Walks the tree of objects below the canvas and adds to a Quads list what each of them shows.
 * ui::paint() runs a whole pass, paintAll() starts one walk for each panel, and
 * WidgetPainter::object() draws a widget, then its text, field and steps, then its children.
 * Colours, state and inner room travel down in an On that is copied for each object. Opacity, clip
 * and shift live in the shared Quads, so whoever changes them has to put them back.
 */
#include "engine/ui/paint.h"

#include "engine/input/input.h"
#include "engine/render/textures.h"
#include "engine/ui/looks.h"

namespace {
constexpr float iconSize = 38, iconGap = 12;  // u

// Serves one pass. The focus is read once in the constructor, so all widgets of a pass agree on
// it.
class WidgetPainter {
public:
    explicit WidgetPainter(Quads& out) : out_(out), focus_(ui::focused()) {}

    /// What a widget passes on to the widgets that stand on it.
    struct On {
        Inks inks;
        ButtonState state;
        Widget::Look look = Widget::Look::none;
        Place room;             ///< the inside of the nearest widget, without the edge of its look
        std::string_view icon;  ///< an icon that stands before the caption
        // Follows from `state`. A widget that is no button, field or pointer area leaves the state
        // as it came, so what stands inside a locked button counts as locked too.
        bool locked = false;
    };

    // `on` is a copy: draw() changes it for this object and those below, but not for its
    // neighbours. draw() has to run before the text, which needs the new colours and room.
    void object(const Object& object, const Place& place, On on) {
        if (!place.shown) return;
        float opacity = out_.opacity;
        vec2 clipLow = out_.clipLow, clipHigh = out_.clipHigh;
        Ref<Widget> widget = object.get<Widget>();
        Ref<Picture> picture = object.get<Picture>();
        // A picture that does not run hides only the look. Text and children are still painted,
        // with the colours and room of the widget further up.
        bool visible = !picture || picture->runs();
        if (widget) {
            // Opacities multiply down the tree: 0.5 inside 0.5 gives 0.25.
            out_.opacity *= widget->opacity * (UiParts::idle(*widget) ? 0 : 1);
            if (visible) draw(object, *widget, picture, place, on);
        }
        if (Ref<Text> text = object.get<Text>(); text && text->runs()) paintText(*text, on, on.room);
        if (Ref<InputField> field = object.get<InputField>()) paintField(*field, on);
        if (Ref<Steps> steps = object.get<Steps>(); steps && steps->words.empty())
            looks::steps(out_, place, steps->count, steps->now, steps->showsPast, on.inks, on.state.focus);
        children(object, place, on);
        // Needed after children(), which narrows the clip for a list and opens it wide for a
        // scroll bar.
        out_.opacity = opacity, out_.clipLow = clipLow, out_.clipHigh = clipHigh;
    }

    void children(const Object& object, const Place& place, const On& on) {
        Ref<ScrollList> list = object.get<ScrollList>();
        if (list) {
            // A focused row's rim may reach beyond the list.
            out_.clipLow = glm::max(out_.clipLow, place.low - vec2(10, 4) * place.unit);
            // Taking the maximum and minimum cuts the list's area with the clip already set, so a
            // list never shows outside what surrounds it.
            out_.clipHigh = glm::min(out_.clipHigh, place.high + vec2(10, 4) * place.unit);
        }
        // How far down the list the next row starts, in u. Rows 60 u high with a gap of 8 u start
        // at 0, 68 and 136. Children that are off are skipped earlier and take no room.
        float down = 0;
        ObjectRef late;  // the focused one is drawn over its neighbours
        for (Object& child : object.children()) {
            if (!child.isOn()) continue;
            Place inside = UiParts::within(place, child, list ? down : -1);
            // Must come after the row's place is found and before the test for rows out of sight;
            // otherwise the rows after a skipped one would move up.
            if (Ref<Widget> widget = list ? child.get<Widget>() : nullptr) down += widget->extent.y + list->gap;
            if (list && (inside.high.y < out_.clipLow.y || inside.low.y > out_.clipHigh.y)) continue;
            if (focus_ == &child)
                late = focus_;
            else
                this->object(child, inside, on);
        }
        // The place found in the loop is gone by now, so it is asked for again.
        if (late) this->object(*late, UiParts::of(*late), on);
        if (!list) return;
        float rows = UiParts::rowsHeight(*list) * place.unit, room = place.size().y;
        // One pixel of tolerance, so that rounding alone brings up no scroll bar.
        if (rows <= room + 1) return;
        // The bar stands up to 22 u right of the list, beyond the 10 u that the list's clip
        // allows. object() restores the clip afterwards.
        out_.clipLow = vec2(-1e6f), out_.clipHigh = vec2(1e6f);
        // The position is in u, `rows` and `room` in pixels. With unit 1, 1000 of rows, 400 of
        // room and position 300, the bar runs from 0.3 to 0.7.
        float from = list->position * place.unit / rows;
        if (from + room / rows < 0.995f) {  // there are more rows below
            // An Rgba has its opacity in the lowest byte. Clearing that gives the same colour
            // unseen, so the strip fades into paper towards the bottom of the list.
            Rgba paper = 0xE9F1ECFF;
            out_.add(place.low - vec2(4 * place.unit), {place.high.x + 4 * place.unit, place.low.y + 32 * place.unit},
                     {.top = paper & ~255u, .low = paper, .radius = 0, .lowRadius = 16 * place.unit});
        }
        looks::scrollBar(out_, place, from, std::min(1.f, from + room / rows));
    }

private:
    // Draws the widget's own look and rewrites `on` for everything that stands on it.
    void draw(const Object& object, const Widget& widget, const Ref<Picture>& picture, const Place& place, On& on) {
        if (Ref<Button> button = object.get<Button>()) {
            bool flash = timeNow() - UiParts::pressedAt(*button) < 0.07;  // a short tap is seen too
            on.state = {button->pressed() || flash, focus_ == &object, button->usable, isChosen(*button)};
        } else if (Ref<InputField> field = object.get<InputField>()) {
            // The members not named take their defaults, so a field counts as usable even inside a
            // locked widget.
            on.state = {.focus = focus_ == &object || field->focused()};
        } else if (Ref<PointerArea> area = object.get<PointerArea>()) {
            on.state = {.pressed = area->pressed()};
        }
        // The picture's opacity holds for the look, the texture and the picture's icon. It is
        // taken back before the widget's icon, the text and the children.
        float before = out_.opacity;
        if (picture) out_.opacity *= picture->opacity;
        uint32_t tint = picture ? picture->rgb : 0xFFFFFF;
        on.inks = looks::draw(out_, widget.look, place, on.inks, on.state, tint);
        const bool fromFile = picture && !picture->file.empty();
        // Asked for at each painting. A picture without a file keeps the texture it already has,
        // and that is drawn as well.
        if (fromFile) picture->texture = textures::load(picture->file);
        if (picture && picture->texture)
            out_.addPicture(place.low, place.high, picture->texture, solid(tint), fromFile ? 12 * place.unit : 0);
        on.room = place.inner(UiParts::padding(widget.look));
        if (picture && !picture->icon.empty())
            out_.icon(picture->icon, on.room.middle(), iconHeight(widget.look, place), solid(tint));
        out_.opacity = before;

        on.look = widget.look;
        // Moves the contents down with a pressed key, whose lip looks::draw() turns from 5 to -4
        // u. Ghost buttons have no lip, so theirs stay.
        if (on.state.pressed && isKey(widget.look)) on.room.low.y -= 4 * place.unit, on.room.high.y -= 4 * place.unit;
        on.locked = !on.state.usable;
        on.icon = widget.icon;
        // Without a caption the icon stands alone in the middle and is used up here. Otherwise it
        // stays in `on` for paintText() to place beside the words.
        if (!widget.icon.empty() && !hasCaption(object)) {
            out_.icon(widget.icon, on.room.middle(), iconHeight(widget.look, place), solid(on.inks.icon));
            on.icon = {};
        }
    }

    static float iconHeight(Widget::Look look, const Place& place) {
        bool plain = look == Widget::Look::none || look == Widget::Look::icon;
        // Looks without a surface give the icon their full height. On others it gets 0.52 of the
        // shorter side: 31.2 on a widget of 100 by 60.
        return plain ? place.size().y : std::min(place.size().x, place.size().y) * 0.52f;
    }

    static bool isKey(Widget::Look look) { return look == Widget::Look::button || look == Widget::Look::mainButton; }

    static bool isChosen(const Button& button) {
        // A button that opens a page counts as chosen while the grid above it shows that page.
        Ref<Grid> grid = button.opens ? button.object().getAbove<Grid>() : nullptr;
        return button.chosen || (grid && grid->page == button.opens);
    }

    static bool hasCaption(const Object& object) {
        // The object's own text decides, even if it is empty. Otherwise the first child that is
        // on, has a text and is no widget itself decides; deeper ones are not looked at.
        if (Ref<Text> own = object.get<Text>()) return !own->text().empty();
        for (Object& child : object.children())
            if (Ref<Text> text = child.isOn() && !child.get<Widget>() ? child.get<Text>() : nullptr)
                return !text->text().empty();
        return false;
    }

    /// How much of the free width lies to the left of a line.
    static float leftOf(const Text& text, float free) {
        if (text.align == Text::Align::left) return 0;
        return text.align == Text::Align::right ? free : free / 2;
    }

    /// Removes the badge "A" from a text. A gamepad's A presses the widget in focus, so no other button shows that key.
    static letters::Layout withoutA(letters::Layout laid) {
        constexpr float gap = 0.32f;  // behind the badge, in sizes of the text
        // The layout keeps its old size, so moving the rest by half of what the badge took centres
        // it there. With a badge of 30 and a font of 28 that is (30 + 0.32 * 28) / 2 = 19.48.
        if (std::erase_if(laid.marks, [](const letters::Mark& mark) { return mark.key && mark.letter == 'A'; }))
            for (letters::Mark& mark : laid.marks) mark.x -= (laid.badge + gap * laid.font) / 2;
        return laid;
    }

    void line(const Text& text, const letters::Layout& laid, const Place& room, Rgba colour) {
        vec2 free = room.size() - laid.size;
        const float x = leftOf(text, free.x);
        float y = text.fromTop ? 0 : free.y / 2;
        const float below = out_.clipLow.y;
        if (text.fromTop) out_.clipLow.y = std::max(below, room.low.y);  // cuts off lines without room
        // Text hangs from its upper left corner. If it is higher than the room, free.y is
        // negative, and centred text sticks out equally above and below.
        out_.text(laid, {room.low.x + x, room.high.y - y}, colour);
        out_.clipLow.y = below;
    }

    /// Draws the letter of a pad. Players with keys see the letter of their key instead.
    void padLetter(const Text& text, const Place& room, Rgba colour) {
        letters::Face face{true, false};
        // Only the first character counts. paintText() has already returned for an empty text, so
        // there is one.
        char32_t letter = input::letterOf(char32_t(text.text()[0]));
        // Whole pixels, so that the letter fetched by int(size) and the offset worked out from
        // `size` agree.
        float size = std::round(text.size * room.unit);
        vec2 pen = room.middle() - vec2(letters::advance(face, letter) / 2, 0.365f) * size;
        out_.add(letters::letter(face, letter, int(size)), pen, colour);
    }

    void columns(const letters::Layout& laid, const Place& room, Rgba colour) {
        // At least 1, so that a layout without marks does not divide by zero. In a room 300 wide,
        // 6 marks get 50 each, and a letter 20 wide starts 15 into its column.
        float wide = room.size().x / float(std::max<size_t>(1, laid.marks.size())), x = room.low.x;
        for (const letters::Mark& mark : laid.marks) {
            float letter = letters::advance(mark.face, mark.letter) * laid.font;
            vec2 pen(x + (wide - letter) / 2, room.middle().y + laid.size.y / 2 - mark.y);
            out_.add(letters::letter(mark.face, mark.letter, int(laid.font)), pen, colour);
            x += wide;
        }
    }

    // Takes `room` by value, since lock and icon both cut pieces off it before the text is laid
    // out in what remains.
    void paintText(const Text& text, On& on, Place room) {
        if (text.text().empty()) return;
        if (on.look == Widget::Look::pad) return padLetter(text, room, solid(on.inks.text));
        float u = room.unit;
        // A colour of the text's own comes before `soft`, which only chooses between the two inks
        // of the place.
        uint32_t rgb = text.rgb != Text::byPlace ? text.rgb : text.soft ? on.inks.soft : on.inks.text;
        if (on.locked && !text.splits && !on.icon.empty()) {  // icon and lock together would leave a long word no room
            on.icon = "lock";
        } else if (on.locked && !text.splits) {  // the value of a setting tells why it is locked
            room.high.x -= 38 * u;
            out_.icon("lock", {room.high.x + 20 * u, room.middle().y}, iconSize * u, solid(on.inks.icon));
        }
        // Taken out of `on`, so that texts further down in this object do not draw the icon again.
        std::string_view icon = std::exchange(on.icon, {});
        if (!icon.empty()) room.low.x += (iconSize + iconGap) * u;
        // Null for a text that does not split. If the layout found no split either, the text goes
        // on as an ordinary line.
        if (const LaidText* laid = text.splits ? &UiParts::laySetting(text, room.size(), u) : nullptr;
            laid && laid->split) {
            setting(text, *laid, room, rgb, on);
            if (!icon.empty())
                out_.icon(icon, {room.low.x - (iconSize / 2 + iconGap) * u, room.middle().y}, iconSize * u,
                          solid(on.inks.icon));
            return;
        }
        const letters::Layout& laid = UiParts::lay(text, room.size(), u);
        if (text.spread) return columns(laid, room, solid(rgb));
        // The badge stays if nothing has the focus, if this widget has it, or if the widget does
        // not look like a key.
        const bool isPressedByA = !focus_ || on.state.focus || !isKey(on.look);
        line(text, isPressedByA ? laid : withoutA(laid), room, solid(rgb));
        if (icon.empty()) return;
        // Icon and caption stand together.
        const float x = leftOf(text, room.size().x - laid.size.x);
        // The icon's centre lies 38 / 2 + 12 = 31 u left of the text, which leaves a gap of 12 u
        // between them.
        out_.icon(icon, {room.low.x + x - (iconSize / 2 + iconGap) * u, room.middle().y}, iconSize * u,
                  solid(on.inks.icon));
    }

    // Puts the name on the left and the value on the right. A step of 0 or more raises the value
    // by 9 u and adds a bar of cells below it.
    void setting(const Text& text, const LaidText& laid, const Place& room, uint32_t rgb, const On& on) {
        float u = room.unit, middle = room.middle().y, raised = laid.step >= 0 ? 9 * u : 0;
        out_.text(laid.layout, {room.low.x, middle + laid.layout.size.y / 2}, solid(rgb));
        out_.text(laid.value, {room.high.x - laid.value.size.x, middle + laid.value.size.y / 2 + raised}, solid(rgb));
        if (laid.step < 0) return;
        Place bar = room;
        bar.low = {room.high.x - 110 * u, middle - 26 * u};
        bar.high = {room.high.x, bar.low.y + 8 * u};
        // A layout with a step needs a Steps above its text, for that gives the number of cells.
        looks::steps(out_, bar, text.object().getAbove<Steps>()->count, laid.step, false, on.inks, on.state.focus);
    }

    void paintField(const InputField& field, const On& on) {
        bool active = field.focused();
        std::string shown = field.text;
        // The caret is kept apart from the field and may lie beyond a shorter text, where insert()
        // and substr() would throw.
        size_t caret = std::min(UiParts::caret(), shown.size());
        // What is still being composed goes only into this copy; field.text stays unchanged.
        if (active) shown.insert(caret, input::composing());
        bool hint = shown.empty() && !active;
        float u = on.room.unit;
        letters::Style style{.size = 28 * u, .smallest = 28 * u, .wraps = false, .align = letters::Align::left};
        vec2 endless(1e6f);
        letters::Layout laid = letters::lay(hint ? field.hint : shown, style, endless);
        // The bar closes the measured text, so that spaces before the caret have something behind
        // them and count. Its own width is subtracted again.
        float before = letters::lay(shown.substr(0, caret) + input::composing() + "|", style, endless).size.x -
                       letters::lay("|", style, endless).size.x;
        // A long text moves, so that the caret stays in sight.
        float moved = active ? std::max(0.f, before + 6 * u - on.room.size().x) : 0;
        vec2 clipLow = out_.clipLow, clipHigh = out_.clipHigh;
        out_.clipLow = glm::max(clipLow, on.room.low - vec2(2)),
        out_.clipHigh = glm::min(clipHigh, on.room.high + vec2(2));
        // A label above the text takes some of its room.
        float middle = on.room.middle().y - (field.object().childCount() ? 11 * u : 0);
        out_.text(laid, {on.room.low.x - moved, middle + laid.size.y / 2}, solid(hint ? on.inks.soft : on.inks.text));
        // The caret blinks: 0.6 of each second on, 0.4 off.
        if (active && std::fmod(timeNow(), 1.0) < 0.6) {
            float x = on.room.low.x - moved + before + 2 * u;
            Rgba green = solid(0x23604F);
            out_.add({x, middle - 18 * u}, {x + 4 * u, middle + 18 * u}, {.top = green, .low = green});
        }
        // The field's children, such as a label, are painted next and must not be cut to the
        // text's room.
        out_.clipLow = clipLow, out_.clipHigh = clipHigh;
    }

    Quads& out_;
    ObjectRef focus_;
};

void paintAll(Quads& out, const Object& canvas) {
    WidgetPainter painter(out);
    Place whole = UiParts::canvas();
    for (Object& panel : canvas.children()) {
        if (!panel.isOn()) continue;
        // A window fades in and rises; input never waits for that.
        Ref<Widget> widget = panel.get<Widget>();
        // Counted in lengths of 0.16 seconds. Panels without a widget or without `hasFocus` start
        // at 1 and so do not move.
        float age = widget && widget->hasFocus ? float(timeNow() - UiParts::shownAt(*widget)) / 0.16f : 1;
        float late = 1 - std::clamp(age, 0.f, 1.f);
        // Fast at first, then slowing down. Halfway `late` is 0.5 and its cube 0.125, so the
        // window has an opacity of 0.875 and stands 2 u below its place.
        out.opacity = 1 - late * late * late;
        out.shift = {0, -16 * whole.unit * late * late * late};
        WidgetPainter::On on;
        on.room = whole;
        painter.object(panel, UiParts::within(whole, panel), on);
        // The next panel must not inherit this one's fade and shift.
        out.opacity = 1, out.shift = vec2(0);
    }
}
}  // namespace

void ui::paint(Quads& out, vec2 window) {
    ObjectRef canvas = UiParts::root();
    if (!canvas) return out.begin(window);
    // While painting, the atlas of letters may fill up and begin anew, larger if need be. All quads made before are
    // wrong then, so everything is painted again.
    for (int tries = 0, round = -1; tries < 5 && round != letters::atlas().round; tries++) {
        // Read before painting, so that the loop condition notices a new round begun meanwhile.
        // The -1 lets the first pass run, an unchanged round ends the loop, and after five passes
        // the last one stands.
        round = letters::atlas().round;
        out.begin(window);
        paintAll(out, *canvas);
    }
}
