// Names and balloons over heads, and writing on boards.
#include "engine/ui/labels.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras.h"
#include "engine/render/colours.h"
#include "engine/render/effects.h"
#include "engine/render/painting.h"
#include "engine/ui/looks.h"
#include "engine/ui/paint.h"

namespace {
const ComponentType<Label> type("Label");
std::vector<Ref<Label>> all;
Quads quads;
}  // namespace

std::vector<labels::Face> labels::faces;

/// What was laid out last.
struct LabelText {
    std::string text;
    float size = 0;
    letters::Layout layout;
};

namespace {
/// A label as one camera sees it.
struct Shown {
    Label* label;
    const letters::Layout* text = nullptr;
    vec2 low{0}, high{0};  ///< pixels, y upwards
    float ahead = 0, opacity = 1;
    float head = 0;       ///< where it belongs to, from the left
    bool speaks = false;  ///< a name with a balloon over it
    bool balloon() const { return label->back == Label::Back::balloon; }
    bool meets(const Shown& other) const {
        return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y && other.low.y < high.y;
    }
};
}  // namespace

struct LabelParts {
    static bool isHidden(const Camera& camera, vec3 at) {
        const vec3 from = camera.drawnFrom(at);
        return from == at || lineBlocked(from, at);
    }
    /// Walls hide a label, but no answer: who gives it may stand behind an open door. One ray in eight frames is enough
    /// for each.
    static float seen(Label& label, const Camera& camera, size_t number) {
        if (label.alwaysInFront) return 1;
        bool fresh = label.seen_ < 0;
        if (fresh || (size_t(frameNumber()) + number) % 8 == 0)
            label.hidden_ = !label.comesFirst && isHidden(camera, label.object().position());
        if (fresh) label.seen_ = label.hidden_ ? 0 : 1;
        label.seen_ = moveTowards(label.seen_, label.hidden_ || label.crowded_ ? 0.f : 1.f, 0.12f);
        return label.seen_;
    }
    static const letters::Layout& lay(Label& label, float size, float width) {
        if (!label.laid_) label.laid_ = std::make_shared<LabelText>();
        LabelText& last = *label.laid_;
        if (last.size != size || last.text != label.text()) {
            letters::Style style{.size = size, .smallest = size, .bold = true};
            last = {label.text(), size, letters::lay(label.text(), style, vec2(width, 1e5f))};
        }
        return last.layout;
    }
    static bool isCrowded(const Label& label) { return label.crowded_; }
    static void setCrowded(Label& label, bool on) { label.crowded_ = on; }
};

namespace {
vec2 taken(const Label& label, float u) {
    Widget::Look look = label.back == Label::Back::balloon ? Widget::Look::balloon : Widget::Look::label;
    vec4 edge = UiParts::padding(look) * u;
    return label.back == Label::Back::none ? vec2(0) : vec2(edge.x + edge.z, edge.y + edge.w);
}

std::vector<Shown> shown;  ///< those of the camera at hand
std::vector<Place> faces;  ///< that it sees

void look(const Camera& camera, vec2 window, float u) {
    shown.clear();
    faces.clear();
    float perMetre = window.y * camera.viewport.w / 2 / std::tan(glm::radians(camera.fieldOfView) / 2);
    for (const labels::Face& face : labels::faces) {
        const vec3 at = camera.toScreen(face.at);
        if (at.z < camera.nearest) continue;
        const vec2 middle(at.x, window.y - at.y), half(face.radius * perMetre / at.z);
        faces.push_back({.low = middle - half, .high = middle + half});
    }
    for (size_t i = 0; i < all.size(); i++) {
        Label* label = all[i].get();
        if (!label || !label->facesViewer || label->text().empty() || label->opacity <= 0) continue;
        if (!UiParts::root() && label->back != Label::Back::balloon) continue;
        vec3 at = camera.toScreen(label->object().position());
        if (at.z < 0.2f || at.z > label->farthest) continue;
        const bool isAnswer = label->comesFirst && label->back == Label::Back::balloon;
        if (!isAnswer && !camera.seesPoint(label->object().position())) continue;
        float near = std::clamp((label->farthest - at.z) / (label->farthest * 0.15f), 0.f, 1.f);
        Shown one{.label = label, .ahead = at.z};
        one.opacity = label->opacity * near * LabelParts::seen(*label, camera, i);
        if (one.opacity <= 0.01f && !LabelParts::isCrowded(*label)) continue;
        float most = (label->back == Label::Back::none ? 60 : label->back == Label::Back::balloon ? 28 : 24) * u;
        float size = std::round(std::clamp(label->height * perMetre / at.z, 20 * u, most) / (2 * u)) * 2 * u;
        const float widest = label->back == Label::Back::balloon ? 250 : 360;  // words fit between clock and icons
        one.text = &LabelParts::lay(*label, size, widest * u);
        vec2 whole = one.text->size + taken(*label, u);
        one.head = at.x;
        if (isAnswer) {  // who stands half outside the picture is heard, too
            at.x = std::clamp(at.x, whole.x / 2, std::max(whole.x / 2, window.x - whole.x / 2));
            at.y = std::clamp(at.y, 0.f, window.y);
        }
        one.low = vec2(at.x - whole.x / 2, window.y - at.y), one.high = one.low + whole;
        shown.push_back(one);
    }
    std::sort(shown.begin(), shown.end(), [](const Shown& a, const Shown& b) {
        return a.label->comesFirst != b.label->comesFirst ? a.label->comesFirst : a.ahead < b.ahead;
    });
}

/// The boards of the game lie over all labels.
const std::vector<Place>& boardsOfGame() {
    static std::vector<Place> boards;
    static long lookedAt = -100;
    if (frameNumber() - lookedAt > 10) {
        lookedAt = frameNumber();
        boards.clear();
        walkWidgets([](const Object& object, const Place& place) {
            Ref<Widget> widget = object.get<Widget>();
            if (widget && (widget->look == Widget::Look::board || widget->look == Widget::Look::window ||
                           widget->look == Widget::Look::pad))
                boards.push_back(place);
        });
    }
    return boards;
}

bool liesBelow(const Shown& label, const Place& board) {
    return label.low.x < board.high.x && label.high.x > board.low.x && label.low.y < board.high.y &&
           label.high.y > board.low.y;
}

bool hidesFace(const Shown& label) {
    return std::any_of(faces.begin(), faces.end(), [&](const Place& face) { return liesBelow(label, face); });
}

/// One that is half below a board moves aside; false for one that can't.
bool giveWayToBoards(Shown& label, float u) {
    for (const Place& board : boardsOfGame()) {
        if (!liesBelow(label, board)) continue;
        const float right = board.high.x + 6 * u - label.low.x, left = label.high.x - board.low.x + 6 * u;
        if (std::min(left, right) > (label.high.x - label.low.x) * 0.6f) return false;
        const float aside = right < left ? right : -left;
        label.low.x += aside, label.high.x += aside;
    }
    return true;
}

/// The name over the same head.
Shown* speakerOf(const Shown& balloon) {
    const ObjectRef head = balloon.label->object().parent();
    for (Shown& one : shown)
        if (head && !one.balloon() && one.label->object().parent() == head) return &one;
    return nullptr;
}

/// Whom the player speaks to is heard: the words go to the nearest place that no board hides, and where they hide no
/// face. Names make room.
void findPlace(size_t number, float u) {
    Shown& label = shown[number];
    const float gap = 6 * u, tail = 18 * u;
    std::vector<Place> taken = boardsOfGame();
    for (const Place& face : faces) taken.push_back(face), taken.back().high.y += tail;
    std::vector<float> aside{0}, up{0};
    for (const Place& one : taken) {
        aside.push_back(one.high.x + gap - label.low.x), aside.push_back(one.low.x - gap - label.high.x);
        up.push_back(one.high.y + gap - label.low.y), up.push_back(one.low.y - gap - label.high.y);
    }
    const Shown from = label;
    float least = 1e9f;
    for (float x : aside)
        for (float y : up) {
            Shown there = from;
            there.low += vec2(x, y), there.high += vec2(x, y);
            const float way = std::hypot(x, y);
            const bool isInPicture = there.low.x >= quads.clipLow.x && there.high.x <= quads.clipHigh.x &&
                                     there.low.y >= quads.clipLow.y && there.high.y <= quads.clipHigh.y;
            if (way >= least || (way > 0 && !isInPicture)) continue;
            if (std::any_of(taken.begin(), taken.end(), [&](const Place& one) { return liesBelow(there, one); }))
                continue;
            least = way;
            label = there;
        }
    // Right above another's name it would seem to be that one's.
    Shown withTail = label;
    withTail.low.y -= tail + gap;
    const Shown* speaker = speakerOf(label);
    for (Shown& other : shown)
        if (!other.balloon() && other.meets(&other == speaker ? label : withTail))
            LabelParts::setCrowded(*other.label, true);
    LabelParts::setCrowded(*label.label, false);
}

/// A name of which the upper edge of the picture leaves half a line. One that has gone comes back when it is whole.
bool isCutOff(const Shown& label, float u) {
    const float spare = LabelParts::isCrowded(*label.label) ? 0 : 8 * u;
    return !label.balloon() && label.high.y > quads.clipHigh.y + spare;
}

/// Names stay where they are, and a farther one gives way, or one that is silent: a balloon over another's name would
/// seem to be that one's.
void arrangeNames(float u) {
    for (const Shown& one : shown)
        if (Shown* speaker = one.balloon() ? speakerOf(one) : nullptr) speaker->speaks = true;
    for (bool speaking : {true, false}) {
        for (size_t i = 0; i < shown.size(); i++) {
            Shown& one = shown[i];
            if (one.balloon() ? speaking : one.speaks != speaking) continue;
            const bool isHeard = one.balloon() && one.label->comesFirst;
            const Shown before = one;
            const bool isFree = giveWayToBoards(one, u);
            if (isHeard && !isFree) one = before;  // it hangs from them
            bool crowded = !isHeard && (isCutOff(one, u) || !isFree || (!one.balloon() && hidesFace(one)));
            for (size_t k = 0; k < shown.size() && !one.balloon() && !crowded; k++) {
                const Shown& other = shown[k];
                const bool first = other.speaks == speaking ? k < i : other.speaks;
                crowded = first && !other.balloon() && !LabelParts::isCrowded(*other.label) && one.meets(other);
            }
            LabelParts::setCrowded(*one.label, crowded);
        }
    }
}

/// Balloons rise until they cover neither a name nor a nearer balloon.
void arrange(float u) {
    arrangeNames(u);
    for (size_t i = 0; i < shown.size(); i++) {
        if (!shown[i].balloon()) continue;
        if (LabelParts::isCrowded(*shown[i].label)) continue;
        const float tail = 18 * u, from = shown[i].low.y;
        shown[i].high.y += tail;
        Shown* speaker = speakerOf(shown[i]);
        const bool isOwn = shown[i].label->isOwn;
        const bool nameless = speaker && !isOwn && LabelParts::isCrowded(*speaker->label);
        bool misleads = false;
        for (int tries = 0, moved = 1; moved && tries < 6; tries++) {
            moved = 0;
            for (size_t k = 0; k < shown.size(); k++) {
                if (k == i || (k > i && shown[k].balloon()) || LabelParts::isCrowded(*shown[k].label)) continue;
                if (!shown[i].meets(shown[k])) continue;
                if (shown[i].label->comesFirst && !shown[k].balloon() && &shown[k] != speaker) {
                    LabelParts::setCrowded(*shown[k].label, true);
                    continue;
                }
                float up = shown[k].high.y - shown[i].low.y;
                shown[i].low.y += up, shown[i].high.y += up;
                misleads = misleads || (nameless && !shown[k].balloon());
                moved = 1;
            }
        }
        shown[i].low.y += tail;
        // At the upper edge of the picture it takes its speaker's place.
        if (const float over = shown[i].high.y + 4 * u - quads.clipHigh.y; over > 0) {
            shown[i].low.y -= over, shown[i].high.y -= over;
            if (speaker && speaker->meets(shown[i])) LabelParts::setCrowded(*speaker->label, true);
            for (size_t k = 0; k < shown.size(); k++)
                if (k != i && (k < i || !shown[k].balloon()) && !LabelParts::isCrowded(*shown[k].label) &&
                    shown[i].meets(shown[k]))
                    LabelParts::setCrowded(*shown[i].label, true);
        }
        // One that would float far above its speaker, or before the clock, isn't read, and over another's name it would
        // seem to be that one's: it waits.
        const float risen = shown[i].low.y - from, height = shown[i].high.y - shown[i].low.y;
        const float x = shown[i].low.x;
        if (shown[i].label->comesFirst)
            findPlace(i, u);
        else if (misleads || risen > (isOwn ? 4 : 2.2f) * height || !giveWayToBoards(shown[i], u) ||
                 (shown[i].low.x != x && !isOwn) || (!isOwn && hidesFace(shown[i])))
            LabelParts::setCrowded(*shown[i].label, true);
    }
}

void paint(const Shown& one, float u) {
    quads.opacity = one.opacity;
    Place place{.low = one.low, .high = one.high, .unit = u};
    uint32_t rgb = one.label->rgb;
    vec2 corner(one.low.x + (one.high.x - one.low.x - one.text->size.x) / 2, 0);
    if (one.label->back == Label::Back::none) {
        corner.y = one.high.y;
        for (vec2 by : {vec2(-2, 0), vec2(2, 0), vec2(0, -2), vec2(0, 2)})  // never text straight on the world
            quads.text(*one.text, corner + by * u, solid(0x0D2F27, 0.8f));
    } else {
        const Widget::Look look = one.balloon() ? Widget::Look::balloon : Widget::Look::label;
        if (one.balloon())
            looks::balloon(quads, place, one.head);
        else
            looks::draw(quads, look, place, {}, {}, 0xFFFFFF);
        corner.y = one.high.y - UiParts::padding(look).y * u;
        if (one.balloon() && rgb == 0xFFFFFF) rgb = 0x14302A;
    }
    quads.text(*one.text, corner, solid(rgb));
}

void drawFloating(int width, int height) {
    std::erase_if(all, [](const Ref<Label>& label) { return !label; });
    if (all.empty() || (!UiParts::root() && !Label::balloonsStay)) return;  // names go with the other widgets
    vec2 window(width, height);
    float u = UiParts::canvas().unit;
    quads.begin(window);
    for (const Ref<Camera>& camera : cameras()) {
        if (!camera || camera->texture) continue;
        vec4 part = camera->viewport;
        quads.clipLow = vec2(part.x, part.y) * window, quads.clipHigh = quads.clipLow + vec2(part.z, part.w) * window;
        look(*camera, window, u);
        arrange(u);
        for (size_t i = shown.size(); i-- > 0;)
            if (!LabelParts::isCrowded(*shown[i].label)) paint(shown[i], u);
    }
    glDisable(GL_DEPTH_TEST);
    ui::draw(quads);
    glEnable(GL_DEPTH_TEST);
}

void drawOnBoards(const View& view) {
    constexpr float pixels = 48;
    quads.begin(vec2(1));
    for (const Ref<Label>& label : all) {
        if (!label || label->facesViewer || label->text().empty()) continue;
        const Object& object = label->object();
        vec3 from = object.position() - view.eye;
        if (glm::length(from) > label->farthest * 2 || glm::dot(from, object.forward()) <= 0) continue;
        if (!view.sees(object.position(), label->height * 20)) continue;
        const letters::Layout& text = LabelParts::lay(*label, pixels, 1e5f);
        quads.onPlane(view.matrix * object.matrix() * glm::scale(mat4(1), vec3(label->height / pixels)));
        quads.opacity = label->opacity;
        quads.text(text, vec2(-text.size.x, text.size.y) * 0.5f, solid(label->rgb));
    }
    ui::draw(quads);
    glEnable(GL_BLEND);
}

const Painter floating{{.name = "labels", .order = 50, .blended = drawOnBoards, .over = drawFloating}};
}  // namespace

void Label::setText(const std::string& text) { text_ = text; }

void Label::onSwitched(bool runs) {
    std::erase_if(all, [&](const Ref<Label>& label) { return !label || label == this; });
    seen_ = -1;
    if (runs) all.push_back(this);
}

void Label::read(const Data& data) {
    text_ = data.text("text", text_);
    height = data.number("height", height);
    rgb = readColour(data.field("rgb"), rgb);
    std::string word = data.text("back");
    if (!word.empty()) back = word == "board" ? Back::board : word == "balloon" ? Back::balloon : Back::none;
    farthest = data.number("farthest", farthest);
    opacity = data.number("opacity", opacity);
    facesViewer = data.flag("facesViewer", facesViewer);
    alwaysInFront = data.flag("alwaysInFront", alwaysInFront);
}
