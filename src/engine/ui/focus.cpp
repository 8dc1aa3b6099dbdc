// Gamepad and arrow keys: one widget has the focus, and a direction leads to the nearest one there.
#include "engine/input/input.h"
#include "engine/ui/parts.h"

namespace {
bool byKeys = false;     ///< arrow keys chose last
bool stickRests = true;  ///< since the window opened: the thumb that walked there chooses nothing
ObjectRef front;         ///< the window of the last frame, or all that lies below windows
double frontSince = -1;

/// In play the pads belong to the game, until Menu lends them to the buttons on the screen's edge.
struct {
    ObjectRef panel;       ///< that has these buttons, while they have the pads
    bool isUsed = false;   ///< one was pressed last: whoever then pushes the stick walks on
    double askedFor = -1;  ///< when Menu was pressed while there were none to choose: the game may show them now
} tools;

Ref<Widget> panelWidget(ObjectRef panel) { return panel ? panel->get<Widget>() : nullptr; }

struct Candidate {
    ObjectRef object;
    Place place;
};

/// What can have the focus in a panel. Rows of a list that are scrolled away count: the list follows.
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
        Ref<Widget> widget = panel.isOn() ? panel.get<Widget>() : nullptr;  // most are closed
        if (!widget || (!widget->hasFocus && tools.panel != &panel)) continue;
        if (!candidates(panel).empty()) top = panel;
    }
    return top;
}

/// The topmost panel beside which the game goes on, and the pads play it; or the next one below another such panel.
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

/// Line by line, from the left.
float readingOrder(const Place& place) { return place.low.x - place.high.y * 4; }

ObjectRef firstOf(ObjectRef panel, const std::vector<Candidate>& all) {
    Ref<Widget> widget = panelWidget(panel);
    const Candidate* best = nullptr;
    float least = 0;
    for (const Candidate& one : all) {
        if (widget && !widget->firstFocus.empty() && one.object->name() == widget->firstFocus) return one.object;
        Ref<Button> button = one.object->get<Button>();
        bool turnsPages = button && button->opens;  // what stands on the page comes first
        float rank = readingOrder(one.place) + (turnsPages ? 1e6f : 0);
        if (!best || rank < least) best = &one, least = rank;
    }
    return best ? best->object : nullptr;
}

/// Where the focus is now: where it was moved to, or at the window's beginning.
ObjectRef current(ObjectRef panel, const std::vector<Candidate>& all) {
    const ObjectRef& kept = UiParts::focusOf(*panelWidget(panel));
    for (const Candidate& one : all)
        if (one.object == kept) return kept;
    return firstOf(panel, all);  // not remembered: more may come
}

float gap(float low, float high, float otherLow, float otherHigh) {
    return std::max(0.f, std::max(otherLow - high, low - otherHigh));
}

/// A list with nothing to choose is read on when no widget lies that way; by how much of what it shows.
void readOn(Object& object, float down) {
    if (!object.isOn()) return;
    if (Ref<ScrollList> list = object.get<ScrollList>(); list && candidates(&object).empty()) {
        list->position += down * UiParts::of(object).size().y / UiParts::of(object).unit;
        return UiParts::clamp(*list);
    }
    for (Object& child : object.children()) readOn(child, down);
}

/// Before a window for which the game rests, the right stick reads on, too, and nobody looks round behind it.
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
        // What overlaps in the pressed direction lies beside, not ahead.
        float room = way.x != 0 ? gap(here.low.x, here.high.x, one.place.low.x, one.place.high.x)
                                : gap(here.low.y, here.high.y, one.place.low.y, one.place.high.y);
        float aside = way.x != 0 ? gap(here.low.y, here.high.y, one.place.low.y, one.place.high.y)
                                 : gap(here.low.x, here.high.x, one.place.low.x, one.place.high.x);
        if (ahead <= 1 || (room <= 0 && ahead < glm::length(to) * 0.7f)) continue;
        float offset = std::abs(way.x != 0 ? to.y : to.x);
        float cost = room + offset * 0.3f + (aside > 0 ? 1e5f + aside * 3 : 0);  // straight ahead comes first
        if (cost < least) least = cost, best = one.object;
    }
    if (best)
        ui::setFocus(best);
    else if (way.y != 0)
        readOn(*panel, -way.y * 0.75f);
}

constexpr struct {
    const char* name;  ///< of the arrow key, and of the cross's side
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

/// The nearest of the same four ways.
vec2 heldStick() {
    const vec2 stick(input::axis("left x"), input::axis("left y")), far = glm::abs(stick);
    if (std::max(far.x, far.y) < 0.5f) return vec2(0);
    return far.x > far.y ? vec2(std::copysign(1, stick.x), 0) : vec2(0, std::copysign(1, stick.y));
}

/// The step that arrow keys, the cross or the stick ask for in this frame. What is held repeats it.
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
    return cross == vec2(0) ? held : vec2(0);  // the cross was answered when it was pressed
}

void pressFocused(ObjectRef object) {
    if (!object) return;
    if (Ref<InputField> field = object->get<InputField>()) return field->focus();
    if (Ref<Button> button = object->get<Button>()) {
        UiParts::press(*button, true);
        UiParts::press(*button, false);  // seen for a moment
        button->click();
    }
}

/// The button that leads back, if it is there.
Ref<Button> backButton(ObjectRef panel) {
    const std::string& path = panelWidget(panel)->back;
    ObjectRef back = path.empty() ? nullptr : panel->findPath(path);
    return back && back->isActive() ? back->get<Button>() : nullptr;
}

/// Presses what was chosen in a window, if anything was.
void pressIn(ObjectRef panel, ObjectRef chosen) {
    const Ref<Button> wayOut = backButton(panel);
    const bool leaves = chosen && wayOut && &wayOut->object() == chosen;
    // The next visit begins neither at the way out nor at what one doesn't want twice.
    if (leaves || (chosen && chosen->get<Widget>()->once)) UiParts::focusOf(*panelWidget(panel)) = nullptr;
    const ObjectRef open = playPanel();
    pressFocused(chosen);
    if (playPanel() != open) tools.panel = nullptr;  // the game goes on beside a new window
    byKeys |= !chosen;                               // the next press sees what it does
    tools.isUsed = tools.panel && tools.panel == panel;
}

/// The game hears nothing of a button that a window has answered, not even its release.
void takeButtons(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons)
        if (input::padPressed(button)) input::takePad(button);
}

bool isOpen(ObjectRef panel) { return panel && panel->isActive(); }

/// Who plays with keys and sees no focus goes by the captions: "(A)Yes".
ObjectRef captionedA(ObjectRef panel) {
    for (const Candidate& one : candidates(panel))
        if (Ref<Text> text = one.object->getBelow<Text>(); text && text->text().starts_with("(A)")) return one.object;
    return nullptr;
}

/// The places of a page come before what all pages share.
float orderOnPage(const Candidate& one) {
    const Ref<Widget> widget = panelWidget(one.object);
    return readingOrder(one.place) + (widget && widget->page != 0 ? 0 : 1e6f);
}

/// Where a row has gone, the focus goes to what stands in its place now; on another page to the first place, or one
/// press too many would choose what one hasn't read yet.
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

/// Nothing was chosen after all: next time they begin at the first one.
void leaveTools() {
    if (Ref<Widget> panel = panelWidget(tools.panel)) UiParts::focusOf(*panel) = nullptr;
    tools.panel = nullptr;
}

/// Whoever has used a tool and pushes the stick walks on. With keys the arrows choose, so those for walking always do.
void walkOn() {
    if (!tools.panel || (input::axis("left x") == 0 && input::axis("left y") == 0)) return;
    if (tools.isUsed)
        tools.panel = nullptr;
    else if (stickRests && input::lastUsed() == input::Device::keys)
        leaveTools();
}

/// False where nothing leads back.
bool goBack(ObjectRef panel) {
    if (tools.panel != panel) return pressBack(panel);
    leaveTools();
    return true;
}

/// In play the pads belong to the game; Menu lends them to a window beside which the game goes on, then to the tools on
/// the screen's edge, or leads back from what is held before the eyes. True when it was for that: it means nothing else
/// then.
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
    // The tools have done their part when a window opens, and are left when a finger comes.
    if (now != root() || !input::fingers().empty()) tools.panel = nullptr;
    input::arrowsLook(!open);
    if (now == front) return;
    const bool first = !std::exchange(front, now);  // nobody was playing before
    frontSince = first ? -1 : timeNow();
    if (first || now == root()) return;
    stickRests = false;
    byKeys |= input::lastUsed() == input::Device::keys;  // it is answered the way it was opened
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
