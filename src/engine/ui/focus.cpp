// Gamepad and arrow keys: one widget has the focus, and a direction leads to the nearest one there.
#include "engine/input/input.h"
#include "engine/ui/parts.h"

namespace {
bool byKeys = false;    ///< arrow keys chose last
ObjectRef toolsOf;      ///< the play panel whose buttons the gamepad's Menu has opened
bool toolUsed = false;  ///< one of them, last: whoever then pushes the stick walks on
double askedFor = -1;   ///< when Menu was pressed while there were none to choose: the game may show them now
int heldFor = 0;        ///< frames a stick has pointed somewhere
vec2 heldWay{0};
bool stickRests = true;  ///< since the window opened: the thumb that walked there chooses nothing
ObjectRef front;         ///< the window of the last frame, or all that lies below windows
double frontSince = -1;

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
        if (!widget || (!widget->hasFocus && toolsOf != &panel)) continue;
        if (!candidates(panel).empty()) top = panel;
    }
    return top;
}

/// The panel whose pads play the game, while it is on show.
ObjectRef playPanel() {
    ObjectRef canvas = UiParts::root();
    if (!canvas) return nullptr;
    for (Object& panel : canvas->children())
        if (Ref<Widget> widget = panel.get<Widget>(); widget && !widget->hasFocus && !candidates(panel).empty())
            return panel;
    return nullptr;
}

ObjectRef firstOf(ObjectRef panel, const std::vector<Candidate>& all) {
    Ref<Widget> widget = panelWidget(panel);
    const Candidate* best = nullptr;
    float least = 0;
    for (const Candidate& one : all) {
        if (widget && !widget->firstFocus.empty() && one.object->name() == widget->firstFocus) return one.object;
        Ref<Button> button = one.object->get<Button>();
        bool turnsPages = button && button->opens;  // what stands on the page comes first
        float rank = one.place.low.x - one.place.high.y * 4 + (turnsPages ? 1e6f : 0);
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

bool pointsAnywhere() {
    for (const char* name : {"left", "right", "up", "down"})
        if (input::padDown(name) || input::keyDown(name)) return true;
    return input::axis("left x") != 0 || input::axis("left y") != 0;
}

/// Arrow keys, the cross, or a stick, which repeats while it is held.
vec2 direction(bool withStick) {
    vec2 way(0);
    struct {
        const char* name;
        vec2 way;
    } ways[] = {{"left", {-1, 0}}, {"right", {1, 0}}, {"up", {0, 1}}, {"down", {0, -1}}};
    for (auto& [name, to] : ways) {
        if (input::padPressed(name)) way = to;
        if (stickRests ? input::keyTyped(name) : input::keyPressed(name)) way = to, byKeys = true;
    }
    if (way != vec2(0) || !stickRests) return way;
    vec2 held(0);
    if (withStick) held = {input::axis("left x"), input::axis("left y")};
    for (auto& [name, to] : ways)
        if (input::padDown(name)) held = to;
    if (std::max(std::abs(held.x), std::abs(held.y)) < 0.5f) {
        heldFor = 0, heldWay = vec2(0);
        return vec2(0);
    }
    byKeys |= input::lastUsed() == input::Device::keys;
    held = std::abs(held.x) > std::abs(held.y) ? vec2(held.x > 0 ? 1 : -1, 0) : vec2(0, held.y > 0 ? 1 : -1);
    bool cross = input::padDown("left") || input::padDown("right") || input::padDown("up") || input::padDown("down");
    if (held != heldWay) {
        heldWay = held, heldFor = 0;
        return cross ? vec2(0) : held;
    }
    heldFor++;
    return heldFor > 24 && heldFor % 7 == 0 ? held : vec2(0);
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

/// Who plays with keys and sees no focus goes by the captions: "(A)Yes".
ObjectRef captionedA(ObjectRef panel) {
    for (const Candidate& one : candidates(panel))
        if (Ref<Text> text = one.object->getBelow<Text>(); text && text->text().starts_with("(A)")) return one.object;
    return nullptr;
}

/// Where a page was turned, or a row has gone, the focus goes to what stands in its place now.
void stayNear(ObjectRef panel, ObjectRef from, vec2 place) {
    const std::vector<Candidate> all = candidates(panel);
    auto isFrom = [&](const Candidate& one) { return one.object == from; };
    if (all.empty() || (from && std::any_of(all.begin(), all.end(), isFrom))) return;
    auto away = [&](const Candidate& one) { return glm::distance(one.place.middle(), place); };
    ui::setFocus(std::min_element(all.begin(), all.end(), [&](auto& a, auto& b) { return away(a) < away(b); })->object);
}

void turnPage(ObjectRef panel, int by) {
    if (Ref<Grid> grid = panel->getBelow<Grid>()) grid->turn(by);
}

/// The button that leads back, if it is there.
Ref<Button> backButton(ObjectRef panel) {
    const std::string& path = panelWidget(panel)->back;
    ObjectRef back = path.empty() ? nullptr : panel->findPath(path);
    return back && back->isActive() ? back->get<Button>() : nullptr;
}

bool pressBack(ObjectRef panel) {
    Ref<Button> button = backButton(panel);
    if (button) button->click();
    return bool(button);
}

/// Nothing was chosen after all: next time they begin at the first one.
void leaveTools() {
    if (Ref<Widget> panel = panelWidget(toolsOf)) UiParts::focusOf(*panel) = nullptr;
    toolsOf = nullptr;
}

/// Whoever has used a tool and pushes the stick walks on. With keys the arrows choose, so those for walking always do.
void walkOn() {
    if (!toolsOf || (input::axis("left x") == 0 && input::axis("left y") == 0)) return;
    if (toolUsed)
        toolsOf = nullptr;
    else if (stickRests && input::lastUsed() == input::Device::keys)
        leaveTools();
}

/// False where nothing leads back.
bool goBack(ObjectRef panel) {
    if (toolsOf != panel) return pressBack(panel);
    leaveTools();
    return true;
}

/// In play the pads belong to the game; Menu lends them to the tools on the screen's edge, or leads back from what is
/// held before the eyes. True when it was for that: it means nothing else then.
bool openTools() {
    const bool escape = input::keyPressed("escape"), menu = ui::pressesMenu();
    if (toolsOf && (menu || candidates(toolsOf).empty())) {
        leaveTools();
        return menu;
    }
    constexpr double soon = 0.2;
    const bool isAsked = askedFor >= 0 && timeNow() < askedFor + soon;
    if ((!menu && !isAsked) || window()) return false;
    ObjectRef panel = playPanel();
    if (!panel) {
        if (menu) askedFor = timeNow();
        return false;
    }
    askedFor = -1;
    input::takePad("start");
    if (pressBack(panel)) return true;
    toolsOf = panel;
    toolUsed = false;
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
        toolsOf = nullptr;
        return;
    }
    if (Ref<Widget> panel = panelWidget(UiParts::panelOf(*widget))) UiParts::focusOf(*panel) = widget;
    if (Ref<ScrollList> list = widget->getAbove<ScrollList>()) {
        ObjectRef row = widget;
        while (row->parent() != &list->object()) row = row->parent();
        list->scrollTo(row);
    }
}

bool UiParts::toolsOpen() { return bool(toolsOf); }

bool UiParts::isNew() {
    constexpr double moment = 0.25;
    return front && frontSince >= 0 && timeNow() < frontSince + moment;
}

void UiParts::lookForWindow() {
    const ObjectRef open = window(), now = open && open != toolsOf ? open : root();
    // The tools have done their part when a window opens, and are left when a finger comes.
    if (now != root() || !input::fingers().empty()) toolsOf = nullptr;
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
    const bool isMenu = openTools();
    walkOn();
    if (ObjectRef open = window(); open && !toolsOf && !playPanel()) readByStick(*open);
    bool asked = false;
    for (const char* button : {"a", "b", "start", "left shoulder", "right shoulder", "left", "right", "up", "down"})
        asked |= input::padDown(button);
    for (const char* key : {"return", "escape", "left", "right", "up", "down", "page up", "page down"})
        asked |= input::keyDown(key);
    asked |= input::axis("left x") != 0 || input::axis("left y") != 0;
    if (!asked) {
        heldFor = 0, heldWay = vec2(0);
        if (toolsOf) input::silence(true);
        return;
    }
    ObjectRef panel = window();
    if (!panel) {
        for (const char* button : {"a", "b"})
            if (isNew() && input::padPressed(button)) input::takePad(button);
        return;
    }
    bool wasShown = ui::usesGamepad();
    // Beside a window that leaves the game running, the stick goes on walking.
    bool playing = !toolsOf && playPanel();
    if (vec2 way = direction(!playing); way != vec2(0) && wasShown) moveFocus(panel, way), toolUsed = false;
    bool press = (input::padPressed("a") || input::keyPressed("return")) && !isNew();
    bool back = (input::padPressed("b") && !isNew()) || (ui::pressesMenu() && !isMenu);
    int turn = int(input::padPressed("right shoulder") || input::keyPressed("page down")) -
               int(input::padPressed("left shoulder") || input::keyPressed("page up"));
    // The game hears nothing of a button that a window has answered, not even its release.
    for (const char* button : {"a", "b", "start", "left shoulder", "right shoulder"})
        if (input::padPressed(button)) input::takePad(button);
    if (toolsOf) input::silence(true);
    const ObjectRef focus = (turn || press) && wasShown ? current(panel, candidates(panel)) : nullptr;
    const vec2 place = focus ? UiParts::of(*focus).middle() : vec2(0);
    const bool hadFocus = bool(focus);
    if (turn) turnPage(panel, turn);
    if (press) {
        const ObjectRef chosen = wasShown ? focus : captionedA(panel);
        const Ref<Button> wayOut = backButton(panel);
        const bool leaves = chosen && wayOut && &wayOut->object() == chosen;
        // The next visit begins neither at the way out nor at what one doesn't want twice.
        if (leaves || (chosen && chosen->get<Widget>()->once)) UiParts::focusOf(*panelWidget(panel)) = nullptr;
        pressFocused(chosen);
        byKeys |= !chosen;  // the next press sees what it does
        toolUsed = toolsOf && toolsOf == panel;
    }
    if (hadFocus && panel && panel->isActive() && window() == panel && !ui::typing()) stayNear(panel, focus, place);
    if (back && panel && panel->isActive() && goBack(panel)) input::takeKey("escape");
}
