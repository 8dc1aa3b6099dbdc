/*
 * Collects a frame's rectangles as corners, four to a quad, and groups them into batches by kind
 * and texture. Boxes, letters, tails, pictures and keys all pass through `quad`, which applies the
 * current shift, clip and opacity before it stores anything. These settings, and the choice
 * between screen and plane, stay in force until changed, so callers set them before adding.
 * `begin` has to come first in a frame: it empties the lists, resets the settings and stores the
 * window size by which positions are divided.
 */
#include "engine/ui/quads.h"

#include "engine/input/input.h"

void Quads::begin(vec2 window) {
    corners_.clear(), batches_.clear();
    window_ = window;
    clipLow = vec2(-1e6f), clipHigh = vec2(1e6f), shift = vec2(0);
    opacity = 1;
    onScreen();
}

void Quads::onPlane(const mat4& toClip) { plane_ = toClip, flat_ = false; }
void Quads::onScreen() { flat_ = true; }

void Quads::quad(vec2 low, vec2 high, vec2 atLow, vec2 atHigh, Corner like, Kind kind, int texture) {
    low += shift, high += shift;
    vec2 from = glm::max(low, clipLow), to = glm::min(high, clipHigh);
    // Also returns for a quad without width or height, which keeps the division below from
    // dividing by zero. Clipping cuts the inner coordinates in proportion: a quad from 0 to 100
    // with coordinates 0 to 1, cut at 25, starts at 0.25.
    if (from.x >= to.x || from.y >= to.y || opacity <= 0) return;
    vec2 scale = (atHigh - atLow) / (high - low);
    vec2 a = atLow + (from - low) * scale, b = atHigh - (high - to) * scale;
    for (Rgba* colour : {&like.top, &like.low, &like.edge, &like.lip}) *colour = faded(*colour, opacity);
    // Only neighbours in the drawing order share a batch, so later quads still cover earlier ones.
    if (batches_.empty() || batches_.back().kind != kind || batches_.back().texture != texture)
        batches_.push_back({kind, texture, corners_.size(), corners_.size()});
    for (int i = 0; i < 4; i++) {
        bool right = i == 1 || i == 2, up = i > 1;
        vec2 point(right ? to.x : from.x, up ? to.y : from.y);
        like.position = flat_ ? vec4(point / window_ * 2.f - 1.f, 0, 1) : plane_ * vec4(point, 0, 1);
        like.at = {right ? b.x : a.x, up ? b.y : a.y};
        corners_.push_back(like);
    }
    batches_.back().to = corners_.size();
}

void Quads::add(vec2 low, vec2 high, const Box& look) {
    vec2 half = (high - low) * 0.5f;
    float most = std::min(half.x, half.y), radius = std::min(look.radius, most);
    float lowRadius = look.lowRadius < 0 ? radius : std::min(look.lowRadius, most);
    Corner like{.position = {}, .at = {}};
    // The sign of the edge width carries whether it is dashed.
    like.box = vec4(half, radius, look.dashed ? -look.edge : look.edge);
    like.more = {look.lip, look.blur, lowRadius};
    like.top = look.top, like.low = look.low, like.edge = look.edgeColour, like.lip = look.lipColour;
    const Kind kind = look.blur > 0 ? shadow : box;
    // A rim leaves out the middle: half a size of (100, 40), no blur and a rim of 11 give a
    // `whole` of (101, 41) and an `inner` of (90, 30). The four strips below meet without
    // overlapping, so translucent colours aren't blended twice. A rim too thick for a hole gives
    // one quad.
    vec2 whole = half + look.blur + 1.f, middle = (low + high) * 0.5f, inner = whole - (look.blur + look.rim);
    auto part = [&](vec2 from, vec2 to) { quad(middle + from, middle + to, from, to, like, kind); };
    if (look.rim <= 0 || inner.x <= 0 || inner.y <= 0) return part(-whole, whole);
    part({-whole.x, inner.y}, whole);
    part(-whole, {whole.x, -inner.y});
    part({-whole.x, -inner.y}, {-inner.x, inner.y});
    part({inner.x, -inner.y}, {whole.x, inner.y});
}

void Quads::add(const letters::Spot& spot, vec2 pen, Rgba colour) {
    if (!spot.width) return;
    // Whole pixels keep the letter's texels in line with the screen. Rows of the texture run
    // downwards, so the low edge gets the larger y further down.
    vec2 low = glm::round(pen) + vec2(spot.left, spot.top - spot.height), size(spot.width, spot.height);
    Corner like{.position = {}, .at = {}, .box = vec4(0), .more = vec3(0)};
    like.top = like.low = like.edge = like.lip = colour;
    vec2 upper(spot.x, spot.y);
    quad(low, low + size, upper + vec2(0, size.y), upper + vec2(size.x, 0), like, letter);
}

void Quads::addTail(vec2 low, vec2 high, float lean, Rgba fill, float edge, Rgba edgeColour) {
    vec2 half = (high - low) * 0.5f;
    Corner like{.position = {}, .at = {}, .box = vec4(half, 0, edge), .more = vec3(0)};
    like.top = like.low = like.lip = fill, like.edge = edgeColour;
    const size_t first = corners_.size();
    quad(low - vec2(1, 0), high + vec2(1, 0), -half - vec2(1, 0), half + vec2(1, 0), like, tail);
    // The last component is 0 because this is a direction, which the plane's translation must not
    // move. If `quad` clipped everything away, the loop finds no corners from `first` on and
    // leaves earlier quads alone.
    const vec4 aside = flat_ ? vec4(lean / window_.x * 2, 0, 0, 0) : plane_ * vec4(lean, 0, 0, 0);
    // Shifts the two lower corners.
    for (size_t i = first; i < corners_.size() && i < first + 2; i++) corners_[i].position += aside;
}

void Quads::addPicture(vec2 low, vec2 high, int texture, Rgba colour, float radius) {
    Corner like{.position = {}, .at = {}, .box = vec4((high - low) * 0.5f, radius, 0), .more = vec3(0)};
    like.top = like.low = like.edge = like.lip = colour;
    quad(low, high, {0, 0}, {1, 1}, like, picture, texture);
}

void Quads::text(const letters::Layout& layout, vec2 from, Rgba colour) {
    // Letters are fetched in whole pixel sizes, though the marks keep the positions of the exact
    // font size.
    int pixels = std::max(1, int(std::lround(layout.font)));
    for (const letters::Mark& mark : layout.marks) {
        vec2 at(from.x + mark.x, from.y - mark.y);
        if (mark.key)
            key(mark.letter, at, layout.badge);
        else
            add(letters::letter(mark.face, mark.letter, pixels), at, colour);
    }
}

void Quads::icon(std::string_view name, vec2 middle, float height, Rgba colour) {
    int pixels = std::clamp(int(std::lround(height)), 1, 1000);
    letters::Spot spot = letters::icon(name, pixels);
    add(spot, middle - vec2(spot.width, spot.height) * 0.5f, colour);
}

void Quads::key(char32_t letter, vec2 middle, float diameter) {
    constexpr Rgba ink = 0x14302AFF;
    Rgba fill = letter == 'A'   ? 0x8BE8BBFF
                : letter == 'B' ? 0xFF9FAEFF
                : letter == 'X' ? 0x8FD3FFFF
                : letter == 'Y' ? 0xFFD23FFF
                                : 0xFFFFFFFF;
    bool round = letter != 'L' && letter != 'R';
    vec2 half(diameter / 2);
    float edge = std::max(1.5f, diameter * 0.055f);
    add(middle - half, middle + half,
        {.top = fill, .low = fill, .radius = diameter * (round ? 0.5f : 0.27f), .edge = edge, .edgeColour = ink});
    // Comes after the colour and shape are chosen, as those go by the letter passed in and not by
    // the one shown.
    letter = input::letterOf(letter);
    letters::Face face{true, false};
    // A diameter of 40 gives a letter size of 26. The pen starts half the letter's advance to the
    // left of the middle and about 9.5 pixels below it.
    float size = std::round(diameter * 0.66f);
    vec2 pen = middle - vec2(letters::advance(face, letter) * size / 2, size * 0.365f);
    add(letters::letter(face, letter, int(size)), pen, ink);
}
