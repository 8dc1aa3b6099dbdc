// Names and balloons over heads, and writing on boards.
#include "engine/ui/labels.h"
#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras.h"
#include "engine/render/colours.h"
#include "engine/render/effects.h"
#include "engine/render/painting.h"
#include "engine/render/screen.h"
#include "engine/ui/looks.h"
#include "engine/ui/paint.h"

namespace {
const ComponentType<Label> type("Label");
std::vector<Ref<Label>> all;
Quads quads;
}  // namespace

std::vector<labels::Face> labels::faces;

namespace {
/// Pixels that a metre has one metre ahead.
float pixelsOfMetre(const Camera& camera) {
    return screen::size().y * camera.viewport.w / 2 / std::tan(glm::radians(camera.fieldOfView) / 2);
}
}  // namespace

std::vector<Place> labels::facesIn(const Camera& camera) {
    std::vector<Place> seen;
    for (const Face& face : faces) {
        const vec3 at = camera.toScreen(face.at);
        if (at.z < camera.nearest) continue;
        const vec2 middle(at.x, screen::size().y - at.y), half(face.radius * pixelsOfMetre(camera) / at.z);
        seen.push_back({.low = middle - half, .high = middle + half});
    }
    return seen;
}

std::vector<Place> labels::boards() {
    std::vector<Place> all;
    walkWidgets([&](const Object& object, const Place& place) {
        const Ref<Widget> widget = object.get<Widget>();
        if (!widget || UiParts::idle(*widget)) return;
        using Look = Widget::Look;
        if (widget->look == Look::board || widget->look == Look::window || widget->look == Look::pad)
            all.push_back(place);
    });
    return all;
}

/// What was laid out last.
struct LabelText {
    std::string text;
    float size = 0;
    letters::Layout layout;
};

namespace {
/// How words look over heads; in u.
struct Manner {
    Widget::Look look;
    float largest, widest;  ///< letters, and lines
};
constexpr float betweenClockAndIcons = 252;  // nine Japanese letters of the largest size
constexpr Manner manners[] = {
    {Widget::Look::none, 60, 360}, {Widget::Look::label, 24, 360}, {Widget::Look::balloon, 28, betweenClockAndIcons}};
Manner mannerOf(const Label& label) { return manners[size_t(label.back)]; }

/// A label as one camera sees it, at its place in the picture.
struct Shown : Place {
    Label* label = nullptr;
    const letters::Layout* text = nullptr;
    float ahead = 0, opacity = 1;
    float head = 0;       ///< where it belongs to, from the left
    bool speaks = false;  ///< a name with a balloon over it
    bool isFree = true;   ///< a name that no board hides
    bool isBalloon() const { return label->back == Label::Back::balloon; }
    bool isWanted() const { return !isBalloon() && label->alwaysInFront; }
    /// What somebody answers the player.
    bool isHeard() const { return isBalloon() && label->comesFirst; }
};

/// Removes the line breaks at the end, which would make an empty line in a balloon.
std::string withoutEmptyEnd(const std::string& text) { return text.substr(0, text.find_last_not_of('\n') + 1); }
}  // namespace

struct LabelParts {
    static bool isHidden(const Camera& camera, vec3 at) {
        const vec3 from = camera.drawnFrom(at);
        return from == at || lineBlocked(from, at);
    }
    /// Walls hide a label, but no answer: who gives it may stand behind an open door. One ray in eight frames is enough
    /// for each.
    static float seen(Label& label, const Camera& camera, size_t number) {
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
            const bool flows = label.back == Label::Back::balloon;
            letters::Style style{.size = size, .smallest = size, .bold = true, .flows = flows};
            const std::string shown = flows ? withoutEmptyEnd(label.text()) : label.text();
            last = {label.text(), size, letters::lay(shown, style, vec2(width, 1e5f))};
        }
        return last.layout;
    }
    static bool& crowded(Label& label) { return label.crowded_; }
};

namespace {
std::vector<Shown> shown;  ///< those of the camera at hand: answers, then the nearer before the farther
std::vector<Place> faces;  ///< that it sees

/// There is no room for it now: it fades, and the others needn't mind it.
bool& crowded(const Shown& one) { return LabelParts::crowded(*one.label); }

void look(const Camera& camera, vec2 window, float u) {
    const float perMetre = pixelsOfMetre(camera);
    faces = labels::facesIn(camera);
    shown.clear();
    for (size_t i = 0; i < all.size(); i++) {
        Label* label = all[i].get();
        if (!label || !label->facesViewer || label->text().empty() || label->opacity <= 0) continue;
        Shown one;
        one.label = label;
        one.unit = u;
        if (!UiParts::root() && !one.isBalloon()) continue;
        vec3 at = camera.toScreen(label->object().position());
        if (at.z < 0.2f || at.z > label->farthest) continue;
        if (!one.isHeard() && !camera.seesPoint(label->object().position())) continue;
        one.ahead = at.z;
        one.head = at.x;
        const float near = std::clamp((label->farthest - at.z) / (label->farthest * 0.15f), 0.f, 1.f);
        one.opacity = label->opacity * near * LabelParts::seen(*label, camera, i);
        if (one.opacity <= 0.01f && !crowded(one)) continue;
        const Manner manner = mannerOf(*label);
        const float size =  // in steps: letters are drawn anew for each
            std::round(std::clamp(label->height * perMetre / at.z, 20 * u, manner.largest * u) / (2 * u)) * 2 * u;
        one.text = &LabelParts::lay(*label, size, manner.widest * u);
        const vec4 edge = UiParts::padding(manner.look) * u;
        const vec2 whole = one.text->size + vec2(edge.x + edge.z, edge.y + edge.w);
        if (one.isHeard()) {  // who stands half outside the picture is heard, too
            at.x = std::clamp(at.x, whole.x / 2, std::max(whole.x / 2, window.x - whole.x / 2));
            at.y = std::clamp(at.y, 0.f, window.y);
        }
        one.low = vec2(at.x - whole.x / 2, window.y - at.y), one.high = one.low + whole;
        shown.push_back(one);
    }
    auto rank = [](const Shown& one) {  // a speech to everybody, which carries farther, comes before an answer to one
        return std::tuple(!one.label->comesFirst, one.isHeard() ? -one.label->farthest : 0, one.ahead);
    };
    std::ranges::sort(shown, {}, rank);
}

/// The boards of the game lie over all labels.
const std::vector<Place>& boardsOfGame() {
    static std::vector<Place> boards;
    static long lookedAt = -100;
    if (std::abs(frameNumber() - lookedAt) > 10) lookedAt = frameNumber(), boards = labels::boards();
    return boards;
}

bool meetsAny(const Place& one, const std::vector<Place>& others) {
    return std::any_of(others.begin(), others.end(), [&](const Place& other) { return one.meets(other); });
}

/// A label that is half below boards moves aside; false for one that can't, or would hang beside its head.
bool giveWayToBoards(Shown& label) {
    const float gap = 6 * label.unit, from = label.low.x;
    for (const Place& board : boardsOfGame()) {
        if (!label.meets(board)) continue;
        const float right = board.high.x + gap - label.low.x, left = label.high.x - board.low.x + gap;
        const float aside = right < left ? right : -left;
        if (std::abs(label.low.x + aside - from) > label.size().x * 0.5f) return false;
        label.move({aside, 0});
    }
    return true;
}

/// The name over the same head.
Shown* speakerOf(const Shown& balloon) {
    const ObjectRef head = balloon.label->object().parent();
    for (Shown& one : shown)
        if (head && !one.isBalloon() && one.label->object().parent() == head) return &one;
    return nullptr;
}

// --- names

/// The upper edge of the picture leaves half a line of the name. One that has gone comes back when it is whole.
bool isCutOff(const Shown& name) { return name.high.y > quads.clipHigh.y + (crowded(name) ? 0 : 8 * name.unit); }

/// True if a name is right over the head of a nearer person, who would seem to have that name.
bool isOverHead(const Shown& name, const Shown& nearer) {
    return &nearer < &name && name.low.x < nearer.head && nearer.head < name.high.x;
}

/// Names stay where they are, and a farther one gives way to a nearer one. Of two names side by side, a
/// silent person's gives way: a balloon above it would seem to come from that person.
void settleName(Shown& name) {
    auto isCovered = [&](const Shown& other) {
        if (other.isBalloon() || crowded(other) || !name.meets(other)) return false;
        if (isOverHead(name, other) || isOverHead(other, name)) return &other < &name;
        return other.speaks == name.speaks ? &other < &name : other.speaks;
    };
    crowded(name) =
        isCutOff(name) || !name.isFree || meetsAny(name, faces) || std::any_of(shown.begin(), shown.end(), isCovered);
}

// --- balloons

/// Farther balloons make room for a nearer one.
bool isInWay(const Shown& other, const Shown& balloon) {
    const bool isFarther = other.isBalloon() && &other >= &balloon;
    return !isFarther && !crowded(other) && balloon.meets(other);
}

/// The player's own words step aside from another's name, as long as they stay over the own head: above that name they
/// would seem to be the other one's.
bool stepAside(Shown& balloon, const Shown& name) {
    const float right = name.high.x - balloon.low.x, left = balloon.high.x - name.low.x;
    const float aside = right < left ? right : -left, middle = (balloon.low.x + balloon.high.x) / 2 + aside;
    if (!balloon.label->isOwn || name.isBalloon() || std::abs(middle - balloon.head) > balloon.size().x * 0.45f)
        return false;
    balloon.move({aside, 0});
    return true;
}

/// A balloon rises until it covers neither a name nor a nearer balloon; other names make room for an answer. False if
/// it now points at another person's name, or its speaker has no name on the screen: it would seem to be the other's.
bool rise(Shown& balloon, const Shown* speaker) {
    const bool isNameless = !speaker || crowded(*speaker);
    const float tail = 15 * balloon.unit;  // half its width
    bool misleads = false, moves = true;
    for (int tries = 0; moves && tries < 6; tries++) {
        moves = false;
        for (const Shown& other : shown) {
            if (!isInWay(other, balloon)) continue;
            if (balloon.isHeard() && !other.isBalloon() && &other != speaker) {
                crowded(other) |= !other.isWanted();
                continue;
            }
            moves = true;
            if (&other != speaker && stepAside(balloon, other)) continue;
            balloon.move({0, other.high.y - balloon.low.y});
            const bool isPointedAt =
                &other != speaker && other.low.x - tail < balloon.head && balloon.head < other.high.x + tail;
            misleads |= !other.isBalloon() && !balloon.label->isOwn && (isNameless || isPointedAt);
        }
    }
    return !misleads;
}

/// At the upper edge of the picture it takes its speaker's place.
void stayInPicture(Shown& balloon, const Shown* speaker) {
    const float over = balloon.high.y + 4 * balloon.unit - quads.clipHigh.y;
    if (over <= 0) return;
    balloon.move({0, -over});
    if (speaker && speaker->meets(balloon)) crowded(*speaker) = true;
    for (const Shown& other : shown)
        if (isInWay(other, balloon)) crowded(balloon) = true;
}

/// An answer, or a wanted name, goes to the nearest place that no board hides, and where it hides no face and no
/// earlier answer. Other names make room.
void findPlace(Shown& answer, float tail) {
    const float gap = 6 * answer.unit;
    std::vector<Place> taken = boardsOfGame();
    for (const Place& face : faces) taken.push_back(face), taken.back().high.y += tail;
    for (const Shown& other : shown)
        if (&other < &answer ? other.isWanted() || other.isHeard() : other.isWanted() && answer.isBalloon()) {
            taken.push_back(other);
            if (other.isBalloon()) taken.back().low.y -= tail;
        }
    std::vector<float> aside{0}, up{0};
    for (const Place& one : taken) {
        aside.push_back(one.high.x + gap - answer.low.x), aside.push_back(one.low.x - gap - answer.high.x);
        up.push_back(one.high.y + gap - answer.low.y), up.push_back(one.low.y - gap - answer.high.y);
    }
    vec2 nearest(0);
    float least = 1e9f;
    for (float x : aside)
        for (float y : up) {
            const float way = std::hypot(x, y);
            Place there = answer;
            there.move({x, y});
            const bool isInPicture = there.low.x >= quads.clipLow.x && there.high.x <= quads.clipHigh.x &&
                                     there.low.y >= quads.clipLow.y && there.high.y <= quads.clipHigh.y;
            if (way >= least || (way > 0 && !isInPicture) || meetsAny(there, taken)) continue;
            least = way;
            nearest = {x, y};
        }
    answer.move(nearest);
    // Right above another person's name the answer would seem to be theirs.
    Place withTail = answer;
    withTail.low.y -= tail + gap;
    const Shown* speaker = speakerOf(answer);
    for (const Shown& other : shown)
        if (!other.isBalloon() && !other.isWanted() && other.meets(&other == speaker ? answer : withTail))
            crowded(other) = true;
    crowded(answer) = false;
}

/// A balloon that would float far above its speaker, or before the clock, isn't read: it waits. The player's own words
/// need not be as near.
void settleBalloon(Shown& balloon) {
    const Shown before = balloon;
    const bool isFree = giveWayToBoards(balloon);
    if (!isFree && balloon.isHeard()) balloon = before;  // it hangs from them
    crowded(balloon) = !isFree && !balloon.isHeard();
    if (crowded(balloon)) return;

    const float tail = 18 * balloon.unit, from = balloon.low.y;
    const Shown* speaker = speakerOf(balloon);
    balloon.high.y += tail;
    const bool isClear = rise(balloon, speaker);
    balloon.low.y += tail;
    stayInPicture(balloon, speaker);
    if (balloon.isHeard()) return findPlace(balloon, tail);

    const bool isOwn = balloon.label->isOwn;
    const float x = balloon.low.x, highest = (isOwn ? 4 : 2.2f) * balloon.size().y;
    const bool isNear = balloon.low.y - from <= highest && giveWayToBoards(balloon) &&
                        (isOwn || (balloon.low.x == x && !meetsAny(balloon, faces)));
    if (!isClear || !isNear) crowded(balloon) = true;
}

/// Names first, those of speakers before all others; then the balloons, round them.
void arrange() {
    for (const Shown& one : shown)
        if (Shown* speaker = one.isBalloon() ? speakerOf(one) : nullptr) speaker->speaks = true;
    for (Shown& one : shown)
        if (!one.isBalloon() && !one.isWanted()) one.isFree = giveWayToBoards(one);
    for (bool speaks : {true, false})
        for (Shown& one : shown)
            if (!one.isBalloon() && one.speaks == speaks) settleName(one);
    for (Shown& one : shown)
        if (one.isWanted()) findPlace(one, 0);
    for (Shown& one : shown)
        if (one.isBalloon()) settleBalloon(one);
}

void paint(const Shown& one) {
    const float u = one.unit;
    quads.opacity = one.opacity;
    const Manner manner = mannerOf(*one.label);
    vec2 corner(one.low.x + (one.size().x - one.text->size.x) / 2, one.high.y - UiParts::padding(manner.look).y * u);
    uint32_t rgb = one.label->rgb;
    if (one.isBalloon()) {
        looks::balloon(quads, one, one.head);
        if (rgb == 0xFFFFFF) rgb = 0x14302A;
    } else if (manner.look != Widget::Look::none) {
        looks::draw(quads, manner.look, one, {}, {}, 0xFFFFFF);
    } else {
        for (vec2 by : {vec2(-2, 0), vec2(2, 0), vec2(0, -2), vec2(0, 2)})  // never text straight on the world
            quads.text(*one.text, corner + by * u, solid(0x0D2F27, 0.8f));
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
        arrange();
        for (size_t i = shown.size(); i-- > 0;)
            if (!crowded(shown[i])) paint(shown[i]);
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
