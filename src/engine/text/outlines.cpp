/*
 * Turns icons stored as vector paths into pixels in the shared atlas. The icon list is read once;
 * for each name and height that is asked for, a pen turns every path into a FreeType outline,
 * whose area and edge are drawn one after the other onto a canvas of 8-bit coverage. The finished
 * canvas is copied into the atlas and its spot is remembered, so a second request draws nothing.
 * Remembered spots hold only as long as the atlas round they came from, so they must be forgotten
 * when the atlas begins anew.
 */
#include "engine/text/outlines.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <cctype>
#include <cstdlib>
#include <map>
#include <type_traits>
#include <unordered_map>

#include "engine/files/data.h"
#include "engine/text/atlas.h"

namespace letters {
namespace {
/// One line of an icon, as SVG writes paths: "M4 6.5h16".
struct Stroke {
    std::string path;
    float width = 2.2f;  ///< 0 for an area without an edge
    // With `cut`, area and edge erase what earlier strokes drew, so the order of the list matters.
    bool filled = false, cut = false;
};
struct Icon {
    // The part of the drawing plane that is shown, in the path's own units: its upper left corner
    // and its extent.
    vec2 from{0}, size{24, 24};
    std::vector<Stroke> strokes;
};

const std::map<std::string, Icon, std::less<>>& icons() {
    // Never freed, so references to icons stay valid until the program ends.
    static auto* all = [] {
        auto* read = new std::map<std::string, Icon, std::less<>>;
        for (auto& [name, data] : Data::load("ui/icons.json").fields()) {
            Icon& icon = (*read)[name];
            icon.from = data.pair("from", icon.from);
            icon.size = data.pair("size", icon.size);
            for (const Data& line : data.field("lines").list())
                icon.strokes.push_back(
                    {line.text("path"), line.number("width", 2.2f), line.flag("filled"), line.flag("cut")});
        }
        return read;
    }();
    return *all;
}

// These types differ between versions of FreeType.
using Tag = std::remove_pointer_t<decltype(FT_Outline::tags)>;
using End = std::remove_pointer_t<decltype(FT_Outline::contours)>;
using Count = decltype(FT_Outline::n_points);

/// Follows a path and gives its corners and curves, in pixels with y upwards, to FreeType.
class Pen {
public:
    Pen(const Icon& icon, float scale) : icon_(icon), scale_(scale) {}

    // A command letter stays in force until the next one, so "h4 4" draws two lines. "M4 6.5h16"
    // starts at (4, 6.5) and draws to (20, 6.5).
    void draw(const std::string& path) {
        const char* at = path.c_str();
        char command = 'M';
        while (true) {
            while (std::isspace(uint8_t(*at)) || *at == ',') at++;
            if (!*at) break;
            if (std::isalpha(uint8_t(*at))) command = *at++;
            step(command, at);
            // Further pairs after a move are lines: "M0 0 5 5" draws from (0, 0) to (5, 5).
            if (command == 'M') command = 'L';
            if (command == 'm') command = 'l';
        }
        end(false);
    }

    // `tags` runs parallel to `points`, and `closed` to `ends`, which holds the index of each
    // contour's last point. FreeType outlines borrow these arrays, so the pen must outlive them.
    std::vector<FT_Vector> points;
    std::vector<Tag> tags;
    std::vector<End> ends;
    std::vector<bool> closed;

private:
    static float number(const char*& at) {
        while (std::isspace(uint8_t(*at)) || *at == ',') at++;
        // strtof would read "1.2.3" right, but also "1e5" and "inf", which no icon holds.
        char* end;
        float value = std::strtof(at, &end);
        // A character that can't be read is stepped over and counts as 0; the end of the text is
        // never passed.
        at = end == at ? at + (*at != 0) : end;
        return value;
    }
    vec2 pair(const char*& at, bool relative) {
        // Two declarators are evaluated in order, x first. As arguments of one call their order
        // would be open.
        float x = number(at), y = number(at);
        return vec2(x, y) + (relative ? now_ : vec2(0));
    }
    void add(vec2 point, Tag tag) {
        vec2 pixel = (point - icon_.from) * scale_;
        float height = icon_.size.y * scale_;
        // FreeType counts in 64ths of a pixel. With 24 units on 48 pixels, (4, 6.5) becomes (8,
        // 13), then (8, 35) with y upwards, stored as (512, 2240).
        points.push_back({FT_Pos(pixel.x * 64), FT_Pos((height - pixel.y) * 64)});
        tags.push_back(tag);
    }
    void line(vec2 to) {
        add(to, FT_CURVE_TAG_ON);
        now_ = to;
    }
    void curve(vec2 a, vec2 b, vec2 to) {
        add(a, FT_CURVE_TAG_CUBIC), add(b, FT_CURVE_TAG_CUBIC), add(to, FT_CURVE_TAG_ON);
        now_ = to, handle_ = b;
    }
    void end(bool close) {
        // Does nothing unless points were added since the last contour, so a move or the end of
        // the path right after Z leaves no empty contour.
        if (points.size() > (ends.empty() ? 0 : size_t(ends.back()) + 1)) {
            ends.push_back(End(points.size() - 1));
            closed.push_back(close);
        }
    }
    void arc(vec2 radii, float tilt, bool large, bool sweep, vec2 to) {
        // From two end points to a centre and two angles, then pieces of at most a quarter turn.
        float turn = glm::radians(tilt), c = std::cos(turn), s = std::sin(turn);
        // `p` is half the chord, turned into the ellipse's own axes.
        vec2 half = (now_ - to) * 0.5f, p(c * half.x + s * half.y, -s * half.x + c * half.y);
        float grow = p.x * p.x / (radii.x * radii.x) + p.y * p.y / (radii.y * radii.y);
        // Radii too short for the chord grow until they just reach: radius 1 over a chord of 4
        // becomes 2.
        if (grow > 1) radii *= std::sqrt(grow);
        float a = radii.x * radii.x, b = radii.y * radii.y, q = a * p.y * p.y + b * p.x * p.x;
        // Two ellipses pass through both ends, and the flags choose the centre. Rounding may push
        // the root's argument just below 0, hence the maximum; `q` is 0 if both ends coincide.
        float k = q > 0 ? std::sqrt(std::max(0.f, (a * b - q) / q)) * (large == sweep ? -1.f : 1.f) : 0;
        vec2 m(k * radii.x * p.y / radii.y, -k * radii.y * p.x / radii.x);
        vec2 middle = vec2(c * m.x - s * m.y, s * m.x + c * m.y) + (now_ + to) * 0.5f;
        float from = std::atan2((p.y - m.y) / radii.y, (p.x - m.x) / radii.x);
        float angle = std::atan2((-p.y - m.y) / radii.y, (-p.x - m.x) / radii.x) - from;
        // The difference of two angles may run the wrong way round: from 170° to -170° is -340°,
        // which becomes 20° for a sweep.
        if (sweep && angle < 0) angle += 2 * float(M_PI);
        if (!sweep && angle > 0) angle -= 2 * float(M_PI);
        // The small deduction keeps an exact quarter turn from becoming two pieces through
        // rounding. For a quarter, `reach` is about 0.552 of the radius.
        int pieces = std::max(1, int(std::ceil(std::abs(angle) / float(M_PI_2) - 0.001f)));
        float each = angle / float(pieces), reach = 4 / 3.f * std::tan(each / 4);
        auto onRing = [&](float x, float y) {
            return middle + vec2(c * radii.x * x - s * radii.y * y, s * radii.x * x + c * radii.y * y);
        };
        for (int i = 0; i < pieces; i++, from += each) {
            float x0 = std::cos(from), y0 = std::sin(from), x1 = std::cos(from + each), y1 = std::sin(from + each);
            // The last piece ends exactly at `to`, so that rounding doesn't shift the commands
            // that follow.
            vec2 last = i + 1 == pieces ? to : onRing(x1, y1);
            curve(onRing(x0 - reach * y0, y0 + reach * x0), onRing(x1 + reach * y1, y1 - reach * x1), last);
        }
    }
    void step(char command, const char*& at) {
        bool relative = std::islower(uint8_t(command));
        vec2 a, b;
        switch (std::toupper(uint8_t(command))) {
            case 'M':
                a = pair(at, relative);
                end(false);
                now_ = start_ = a;
                add(a, FT_CURVE_TAG_ON);
                return;
            case 'L':
                return line(pair(at, relative));
            case 'H':
                a = vec2(number(at), 0);
                return line({a.x + (relative ? now_.x : 0), now_.y});
            case 'V':
                a = vec2(0, number(at));
                return line({now_.x, a.y + (relative ? now_.y : 0)});
            case 'C':
                a = pair(at, relative), b = pair(at, relative);
                return curve(a, b, pair(at, relative));
            case 'S':
                a = now_ * 2.f - handle_, b = pair(at, relative);
                return curve(a, b, pair(at, relative));
            case 'Q': {
                a = pair(at, relative), b = pair(at, relative);
                // The same curve with cubic handles, two thirds of the way to the control point:
                // (0, 0), (3, 3), (6, 0) gets the handles (2, 2) and (4, 2).
                return curve(now_ + (a - now_) * (2 / 3.f), b + (a - b) * (2 / 3.f), b);
            }
            case 'A': {
                vec2 radii(number(at));
                radii.y = number(at);
                float tilt = number(at);
                bool large = flag(at), sweep = flag(at);
                return arc(radii, tilt, large, sweep, pair(at, relative));
            }
            case 'Z':
                end(true);
                // A relative move after Z counts from the contour's start.
                now_ = start_;
                return;
            default:
                number(at);
        }
    }
    /// Flags may stand without a blank after them: "0 019.5".
    static bool flag(const char*& at) {
        while (std::isspace(uint8_t(*at)) || *at == ',') at++;
        // Takes a single character, where `number` would read "019.5" as one value.
        return *at && *at++ == '1';
    }

    const Icon& icon_;
    float scale_;
    vec2 now_{0}, start_{0}, handle_{0};
};

struct Canvas {
    int width, height;
    std::vector<uint8_t> pixels;
};

void fill(Canvas& canvas, FT_Outline& outline, bool cut) {
    // A layer of its own lets coverage be combined without overflow: 100 over 200 gives 222, and
    // cutting 100 out of 200 leaves 121.
    std::vector<uint8_t> layer(canvas.pixels.size());
    FT_Bitmap bitmap{};
    bitmap.rows = unsigned(canvas.height), bitmap.width = unsigned(canvas.width), bitmap.pitch = canvas.width;
    bitmap.buffer = layer.data(), bitmap.num_grays = 256, bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    // Without even-odd filling, parts of an outline that overlap in the same direction stay
    // filled.
    outline.flags &= ~FT_OUTLINE_EVEN_ODD_FILL;
    FT_Outline_Get_Bitmap(freetype(), &outline, &bitmap);
    for (size_t i = 0; i < layer.size(); i++) {
        int have = canvas.pixels[i], add = layer[i];
        canvas.pixels[i] = uint8_t(cut ? have * (255 - add) / 255 : have + add - have * add / 255);
    }
}

void stroke(Canvas& canvas, FT_Outline& outline, const std::vector<bool>& closed, float width, bool cut) {
    FT_Stroker stroker;
    if (FT_Stroker_New(freetype(), &stroker)) return;
    // The stroker wants the radius in 64ths of a pixel, so half the width times 64.
    FT_Stroker_Set(stroker, FT_Fixed(width * 32), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // FT_Stroker_ParseOutline takes all contours for closed or all for open, so each goes alone.
    for (int i = 0, first = 0; i < outline.n_contours; first = outline.contours[i] + 1, i++) {
        int count = outline.contours[i] + 1 - first;
        // Indices start anew in each contour: with ends 3 and 7, the second has 4 points and its
        // last is 3.
        End last = End(count - 1);
        FT_Outline one{1, Count(count), outline.points + first, outline.tags + first, &last, 0};
        FT_Stroker_Rewind(stroker);
        FT_Stroker_ParseOutline(stroker, &one, !closed[size_t(i)]);
        FT_UInt points = 0, contours = 0;
        FT_Stroker_GetCounts(stroker, &points, &contours);
        FT_Outline drawn;
        if (FT_Outline_New(freetype(), points, FT_Int(contours), &drawn)) continue;
        // FT_Stroker_Export appends behind the points already counted, and a new outline counts
        // its whole capacity.
        drawn.n_points = 0, drawn.n_contours = 0;
        FT_Stroker_Export(stroker, &drawn);
        fill(canvas, drawn, cut);
        FT_Outline_Done(freetype(), &drawn);
    }
    FT_Stroker_Done(stroker);
}

std::map<std::pair<std::string, int>, Spot, std::less<>>& drawnIcons() {
    static std::map<std::pair<std::string, int>, Spot, std::less<>> all;
    return all;
}
}  // namespace

// Spots point into an atlas whose contents have been replaced. The paths themselves stay loaded,
// so icons can be drawn again on demand.
void forgetIcons() { drawnIcons().clear(); }

Spot icon(std::string_view name, int pixels) {
    auto found = icons().find(name);
    // An unknown name gives an empty spot, which isn't remembered.
    if (found == icons().end() || !freetype()) return {};
    std::pair key(std::string(name), pixels);
    if (auto drawn = drawnIcons().find(key); drawn != drawnIcons().end()) return drawn->second;

    const Icon& icon = found->second;
    float scale = float(pixels) / icon.size.y;
    // The height is exact and the width rounds up: 20 by 24 units at 27 pixels take 23 columns.
    Canvas canvas{int(std::ceil(icon.size.x * scale)), pixels, {}};
    canvas.pixels.resize(size_t(canvas.width * canvas.height));
    for (const Stroke& line : icon.strokes) {
        Pen pen(icon, scale);
        pen.draw(line.path);
        FT_Outline outline{Count(pen.ends.size()), Count(pen.points.size()), pen.points.data(),
                           pen.tags.data(),        pen.ends.data(),          0};
        // The area comes first, so the edge lies over it.
        if (line.filled) fill(canvas, outline, line.cut);
        if (line.width > 0) stroke(canvas, outline, pen.closed, line.width * scale, line.cut);
    }
    Spot spot = keep(canvas.pixels.data(), canvas.width, canvas.height, canvas.width);
    // As high as the icon itself, so its lower edge stands on the line.
    spot.top = int16_t(pixels);
    // Stored only after `keep`, so the entry remains even if the table is emptied during that
    // call.
    drawnIcons()[key] = spot;
    return spot;
}
}  // namespace letters
