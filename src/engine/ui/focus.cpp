// Gamepad and arrow keys: one widget has the focus, and a direction moves the focus to the nearest widget there.
#include "engine/input/input.h"
#include "engine/ui/parts.h"

namespace {
bool byKeys = false;  ///< keys were last used to choose, so the focus is shown
/// The stick was let go since the window opened; a thumb that was still walking chooses nothing.
bool stickRests = true;
ObjectRef front;  ///< the window on top in the last frame, or the canvas if none was open
double frontSince = -1;

/// The tools are the buttons that the player can use while the game goes on: on the edge of the screen, or in a window
/// beside the game. The gamepad plays the game until the player presses Menu. Then it chooses among the tools.
struct {
    ObjectRef panel;      ///< the panel with the tools, while the gamepad chooses among them
    bool isUsed = false;  ///< a tool was pressed last: if the player then pushes the stick, they walk on
    /// When Menu was pressed while there were no tools: the game may be about to show them.
    double askedFor = -1;
} tools;

Ref<Widget> panelWidget(ObjectRef panel) { return panel ? panel->get<Widget>() : nullptr; }

struct Candidate {
    ObjectRef object;
    Place place;
};

/// The widgets of a panel that can have the focus. Rows that are scrolled out of view count, because the list follows.
std::vector<Candidate> candidates(ObjectRef panel) {
    std::vector<Candidate> found;
    if (!panel || !panel->isActive()) return found;
    walkWidgets(*panel, UiParts::of(*panel), [&](const Object& object, const Place& place) {
        if (UiParts::takesFocus(object)) found.push_back({ObjectRef(const_cast<Object*>(&object)), place});
    });
    return found;
}

/// The window that a gamepad works in: the topmost panel with something to choose.
ObjectRef window() {
    ObjectRef canvas = UiParts::root(), top;
    if (!canvas) return nullptr;
    for (Object& panel : canvas->children()) {
        // Skips closed panels first, because most are closed.
        Ref<Widget> widget = panel.isOn() ? panel.get<Widget>() : nullptr;
        if (!widget || (!widget->hasFocus && tools.panel != &panel)) continue;
        if (!candidates(panel).empty()) top = panel;
    }
    return top;
}

/// The topmost panel with tools: the game goes on beside it. With `above`, the next one below that panel.
ObjectRef playPanel(ObjectRef above = nullptr) {
    ObjectRef canvas = UiParts::root(), top;
    if (!canvas) return nullptr;
    for (Object& panel : canvas->children()) {
        if (above == &panel) break;
        if (Ref<Widget> widget = panel.get<Widget>(); widget && !widget->hasFocus && !candidates(panel).empty())
            top = panel;
    }
    return top;
}

/// Sorts widgets line by line, each line from the left.
float readingOrder(const Place& place) { return place.low.x - place.high.y * 4; }

ObjectRef firstOf(ObjectRef panel, const std::vector<Candidate>& all) {
    Ref<Widget> widget = panelWidget(panel);
    const Candidate* best = nullptr;
    float least = 0;
    for (const Candidate& one : all) {
        if (widget && !widget->firstFocus.empty() && one.object->name() == widget->firstFocus) return one.object;
        Ref<Button> button = one.object->get<Button>();
        bool turnsPages = button && button->opens;  // what stands on the page comes before it
        float rank = readingOrder(one.place) + (turnsPages ? 1e6f : 0);
        if (!best || rank < least) best = &one, least = rank;
    }
    return best ? best->object : nullptr;
}

/// The widget in focus: where the focus was moved, or the first one of the window.
ObjectRef current(ObjectRef panel, const std::vector<Candidate>& all) {
    const ObjectRef& kept = UiParts::focusOf(*panelWidget(panel));
    for (const Candidate& one : all)
        if (one.object == kept) return kept;
    return firstOf(panel, all);  // the focus isn't stored, because more widgets may come
}

float gap(float low, float high, float otherLow, float otherHigh) {
    return std::max(0.f, std::max(otherLow - high, low - otherHigh));
}

/// Scrolls a list that has nothing to choose, for when no widget lies in the direction pressed. `down` is a share of
/// the height that it shows.
void readOn(Object& object, float down) {
    if (!object.isOn()) return;
    if (Ref<ScrollList> list = object.get<ScrollList>(); list && candidates(&object).empty()) {
        list->position += down * UiParts::of(object).size().y / UiParts::of(object).unit;
        return UiParts::clamp(*list);
    }
    for (Object& child : object.children()) readOn(child, down);
}

/// Before a window that pauses the game, the right stick scrolls the text, too. The camera then doesn't get the stick.
void readByStick(Object& panel) {
    constexpr float aFrame = 0.03f;
    if (const float up = input::axis("right y"); up != 0) readOn(panel, -up * aFrame);
    input::takeStick("right");
}

void moveFocus(ObjectRef panel, vec2 way) {
    std::vector<Candidate> all = candidates(panel);
    ObjectRef from = current(panel, all), best;
    if (!from) return;
    Place here = UiParts::of(*from);
    float least = 1e9f;
    for (const Candidate& one : all) {
        if (one.object == from) continue;
        vec2 to = one.place.middle() - here.middle();
        float ahead = glm::dot(to, way);
        // A widget that overlaps in the pressed direction lies beside this one, not ahead.
        float room = way.x != 0 ? gap(here.low.x, here.high.x, one.place.low.x, one.place.high.x)
                                : gap(here.low.y, here.high.y, one.place.low.y, one.place.high.y);
        float aside = way.x != 0 ? gap(here.low.y, here.high.y, one.place.low.y, one.place.high.y)
                                 : gap(here.low.x, here.high.x, one.place.low.x, one.place.high.x);
        if (ahead <= 1 || (room <= 0 && ahead < glm::length(to) * 0.7f)) continue;
        float offset = std::abs(way.x != 0 ? to.y : to.x);
        float cost = room + offset * 0.3f + (aside > 0 ? 1e5f + aside * 3 : 0);  // widgets straight ahead come first
        if (cost < least) least = cost, best = one.object;
    }
    if (best)
        ui::setFocus(best);
    else if (way.y != 0)
        readOn(*panel, -way.y * 0.75f);
}

constexpr struct {
    const char* name;  ///< of the arrow key, and of the button on the gamepad's cross
    vec2 way;
} arrows[] = {{"left", {-1, 0}}, {"right", {1, 0}}, {"up", {0, 1}}, {"down", {0, -1}}};

bool pointsAnywhere() {
    for (const auto& arrow : arrows)
        if (input::padDown(arrow.name) || input::keyDown(arrow.name)) return true;
    return input::axis("left x") != 0 || input::axis("left y") != 0;
}

vec2 heldCross() {
    vec2 held(0);
    for (const auto& arrow : arrows)
        if (input::padDown(arrow.name)) held = arrow.way;
    return held;
}

/// Direction of the left stick, as the nearest of the same four ways.
vec2 heldStick() {
    const vec2 stick(input::axis("left x"), input::axis("left y")), far = glm::abs(stick);
    if (std::max(far.x, far.y) < 0.5f) return vec2(0);
    return far.x > far.y ? vec2(std::copysign(1, stick.x), 0) : vec2(0, std::copysign(1, stick.y));
}

/// The step that arrow keys, the cross or the stick ask for in this frame. Holding one of them repeats the step.
vec2 step() {
    vec2 pressed(0);
    for (const auto& [name, way] : arrows) {
        if (input::padPressed(name)) pressed = way;
        if (stickRests ? input::keyTyped(name) : input::keyPressed(name)) pressed = way, byKeys = true;
    }
    if (pressed != vec2(0) || !stickRests) return pressed;
    constexpr int patience = 24, pause = 7;  // frames
    static vec2 before(0);
    static int frames = 0;
    const vec2 cross = heldCross(), held = cross == vec2(0) ? heldStick() : cross;
    byKeys |= held != vec2(0) && input::lastUsed() == input::Device::keys;
    if (held == before) return ++frames > patience && frames % pause == 0 ? held : vec2(0);
    before = held;
    frames = 0;
    return cross == vec2(0) ? held : vec2(0);  // the cross has had its step when it was pressed
}

void pressFocused(ObjectRef object) {
    if (!object) return;
    if (Ref<InputField> field = object->get<InputField>()) return field->focus();
    if (Ref<Button> button = object->get<Button>()) {
        UiParts::press(*button, true);
        UiParts::press(*button, false);  // this shows the press for a moment
        button->click();
    }
}

/// The button of a panel that leads back, if it is on show.
Ref<Button> backButton(ObjectRef panel) {
    const std::string& path = panelWidget(panel)->back;
    ObjectRef back = path.empty() ? nullptr : panel->findPath(path);
    return back && back->isActive() ? back->get<Button>() : nullptr;
}

/// Presses what was chosen in a window, if anything was.
void pressIn(ObjectRef panel, ObjectRef chosen) {
    const Ref<Button> wayOut = backButton(panel);
    const bool leaves = chosen && wayOut && &wayOut->object() == chosen;
    // The next visit doesn't begin at the button that leads back, nor at one that is rarely pressed twice.
    if (leaves || (chosen && chosen->get<Widget>()->once)) UiParts::focusOf(*panelWidget(panel)) = nullptr;
    const ObjectRef open = playPanel();
    pressFocused(chosen);
    if (playPanel() != open) tools.panel = nullptr;  // it opened a window beside which the game goes on
    byKeys |= !chosen;                               // nothing was pressed; from now on the focus is shown
    tools.isUsed = tools.panel && tools.panel == panel;
}

/// Hides buttons from the game that a window has answered, also their release.
void takeButtons(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons)
        if (input::padPressed(button)) input::takePad(button);
}

bool isOpen(ObjectRef panel) { return panel && panel->isActive(); }

/// The button whose caption has an (A), as in "(A)Yes". Players with keys who see no focus go by that.
ObjectRef captionedA(ObjectRef panel) {
    for (const Candidate& one : candidates(panel))
        if (Ref<Text> text = one.object->getBelow<Text>(); text && text->text().starts_with("(A)")) return one.object;
    return nullptr;
}

/// Sorts the widgets of the current page before those that all pages share.
float orderOnPage(const Candidate& one) {
    const Ref<Widget> widget = panelWidget(one.object);
    return readingOrder(one.place) + (widget && widget->page != 0 ? 0 : 1e6f);
}

/// Moves the focus if its widget is gone, to the widget that is now nearest to its place. After a turn of the page it
/// goes to the first one, or a press too many would choose something unread.
void stayNear(ObjectRef panel, ObjectRef from, vec2 place, bool isOtherPage) {
    const std::vector<Candidate> all = candidates(panel);
    auto isFrom = [&](const Candidate& one) { return one.object == from; };
    if (all.empty() || (from && std::any_of(all.begin(), all.end(), isFrom))) return;
    auto away = [&](const Candidate& one) {
        return isOtherPage ? orderOnPage(one) : glm::distance(one.place.middle(), place);
    };
    ui::setFocus(std::min_element(all.begin(), all.end(), [&](auto& a, auto& b) { return away(a) < away(b); })->object);
}

void turnPage(ObjectRef panel, int by) {
    if (Ref<Grid> grid = panel->getBelow<Grid>()) grid->turn(by);
}

bool pressBack(ObjectRef panel) {
    Ref<Button> button = backButton(panel);
    if (button) button->click();
    return bool(button);
}

/// Gives the gamepad back to the game. Next time, the tools begin at the first one.
void leaveTools() {
    if (Ref<Widget> panel = panelWidget(tools.panel)) UiParts::focusOf(*panel) = nullptr;
    tools.panel = nullptr;
}

/// After a tool was used, pushing the stick gives the gamepad back to the game. With a keyboard the arrow keys choose,
/// so the keys for walking always do that.
void walkOn() {
    if (!tools.panel || (input::axis("left x") == 0 && input::axis("left y") == 0)) return;
    if (tools.isUsed)
        tools.panel = nullptr;
    else if (stickRests && input::lastUsed() == input::Device::keys)
        leaveTools();
}

/// Leaves the tools, or presses the button that leads back. False if there is none.
bool goBack(ObjectRef panel) {
    if (tools.panel != panel) return pressBack(panel);
    leaveTools();
    return true;
}

/// Handles Menu in play. It gives the gamepad to the topmost panel with tools, then to the next one below, and at last
/// back to the game. Or it puts away what is held before the eyes. True if Menu was used for that, and means nothing
/// else.
bool openTools() {
    const bool escape = input::keyPressed("escape"), menu = ui::pressesMenu();
    if (tools.panel && (menu || candidates(tools.panel).empty())) {
        const ObjectRef next = menu ? playPanel(tools.panel) : nullptr;
        leaveTools();
        tools.panel = next, tools.isUsed = false;
        return menu;
    }
    constexpr double soon = 0.2;
    const bool isAsked = tools.askedFor >= 0 && timeNow() < tools.askedFor + soon;
    if ((!menu && !isAsked) || window()) return false;
    ObjectRef panel = playPanel();
    if (!panel) {
        if (menu) tools.askedFor = timeNow();
        return false;
    }
    tools.askedFor = -1;
    input::takePad("start");
    if (pressBack(panel)) return true;
    tools.panel = panel;
    tools.isUsed = false;
    byKeys = menu ? escape : input::lastUsed() == input::Device::keys;
    stickRests = false;
    return true;
}
}  // namespace

bool ui::pressesMenu() { return input::padPressed("start") || input::keyPressed("escape"); }

bool ui::usesGamepad() {
    if (input::lastUsed() == input::Device::gamepad) return true;
    if (input::lastUsed() != input::Device::keys) byKeys = false;
    return byKeys;
}

bool UiParts::takesFocus(const Object& object) {
    if (Ref<Button> button = object.get<Button>()) return button->runs();
    Ref<InputField> field = object.get<InputField>();
    return field && field->runs();
}

ObjectRef ui::focused() {
    if (!usesGamepad()) return nullptr;
    ObjectRef panel = window();
    return panel ? current(panel, candidates(panel)) : nullptr;
}

void ui::setFocus(ObjectRef widget) {
    if (typing() && !(widget && widget->get<InputField>())) UiParts::stopTyping();
    if (!widget) {
        tools.panel = nullptr;
        return;
    }
    if (Ref<Widget> panel = panelWidget(UiParts::panelOf(*widget))) UiParts::focusOf(*panel) = widget;
    if (Ref<ScrollList> list = widget->getAbove<ScrollList>()) {
        ObjectRef row = widget;
        while (row->parent() != &list->object()) row = row->parent();
        list->scrollTo(row);
    }
}

bool UiParts::toolsOpen() { return bool(tools.panel); }

bool UiParts::isNew() {
    constexpr double moment = 0.25;
    return front && frontSince >= 0 && timeNow() < frontSince + moment;
}

void UiParts::lookForWindow() {
    const ObjectRef open = window(), now = open && open != tools.panel ? open : root();
    // The tools are left when a window opens, or a finger touches the screen.
    if (now != root() || !input::fingers().empty()) tools.panel = nullptr;
    input::arrowsLook(!open);
    if (now == front) return;
    const bool first = !std::exchange(front, now);  // at the start, nobody was playing before
    frontSince = first ? -1 : timeNow();
    if (first || now == root()) return;
    stickRests = false;
    byKeys |= input::lastUsed() == input::Device::keys;  // a window that was opened by keys is answered by keys
}

void UiParts::handleFocus() {
    if (ui::typing()) return;
    stickRests |= !pointsAnywhere();
    const bool isAnswered = openTools();
    walkOn();
    const ObjectRef panel = window();
    if (!panel) {
        if (isNew()) takeButtons({"a", "b"});
        return;
    }
    if (!tools.panel) readByStick(*panel);

    const bool isShown = ui::usesGamepad();
    if (const vec2 way = step(); way != vec2(0) && isShown) moveFocus(panel, way), tools.isUsed = false;
    const bool press = (input::padPressed("a") || input::keyPressed("return")) && !isNew();
    const bool back = (input::padPressed("b") && !isNew()) || (ui::pressesMenu() && !isAnswered);
    const int pages = int(input::padPressed("right shoulder") || input::keyPressed("page down")) -
                      int(input::padPressed("left shoulder") || input::keyPressed("page up"));
    takeButtons({"a", "b", "start", "left shoulder", "right shoulder"});
    if (tools.panel) input::silence(true);

    const ObjectRef focus = (pages || press) && isShown ? current(panel, candidates(panel)) : nullptr;
    const vec2 place = focus ? UiParts::of(*focus).middle() : vec2(0);
    const bool hadFocus = bool(focus);  // a row may go when it is pressed
    if (pages) turnPage(panel, pages);
    if (press) pressIn(panel, isShown ? focus : captionedA(panel));
    if (hadFocus && isOpen(panel) && window() == panel && !ui::typing()) stayNear(panel, focus, place, pages != 0);
    if (back && isOpen(panel) && goBack(panel)) input::takeKey("escape");
}
