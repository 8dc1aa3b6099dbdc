/*
 * Turns a widget's look, place and state into boxes added to a Quads list. looks::draw() switches
 * on the look, adds its boxes from back to front and returns the colours for text and icons on
 * top; the button looks share button(), which picks one style from the state. Sizes are written in
 * u and become pixels through place.unit, either in Pen::box() or by hand where out.add() is
 * called directly. Nothing is kept between calls, so the picture follows from the arguments and
 * the order of the adds alone.
 */
#include "engine/ui/looks.h"

namespace {
// These are 0xRRGGBB without opacity; solid() takes the opacity as its second argument where it is
// not full.
constexpr uint32_t board = 0x17463B, boardTop = 0x23604F, boardEdge = 0x0D2F27, paper = 0xFCFEFB, paperLow = 0xE9F1EC,
                   line = 0x7A9488, ink = 0x14302A, inkSoft = 0x486259, inkOff = 0x5B6F67, yellow = 0xFFD23F;
const Inks onPaper{ink, inkSoft, boardTop, false}, onBoard{0xFFFFFF, 0xD3EADF, 0xFFFFFF, true};

struct Pen {
    Quads& out;
    const Place& place;

    // Takes the look by value, so scaling it to pixels leaves the caller's numbers alone. `grow`
    // widens the box on every side, and a negative one shrinks it. With a unit of 2, radius 20 and
    // grow 4, the box reaches 8 pixels further out and its radius is (20 + 4) * 2 = 48.
    void box(Box look, float grow = 0, vec2 shift = vec2(0)) const {
        float u = place.unit;
        // Rounded corners grow with the box and so stay parallel to those of the box inside;
        // square corners stay square.
        float around = look.radius > 0 ? grow : 0;
        look.radius = (look.radius + around) * u, look.rim *= u, look.edge *= u, look.lip *= u, look.blur *= u;
        // A negative lowRadius means that none was given, so it must not be scaled. `grow` is not
        // added to it.
        if (look.lowRadius >= 0) look.lowRadius *= u;
        out.add(place.low + (shift - grow) * u, place.high + (shift + grow) * u, look);
    }
    // Must be called before the box that casts the shadow, since later boxes lie on top. y points
    // up, so `down` is a negative shift.
    void shadow(float radius, float blur, float down, float opacity) const {
        Rgba dark = solid(boardEdge, opacity);
        float rim = radius < 100 ? radius + down : 0;
        box({.top = dark, .low = dark, .radius = radius, .blur = blur, .rim = rim}, 0, {0, -down});
    }
};

// The order of the tests is the order of precedence: focus beats every other state, and pressed
// only varies the style within a branch until the last two.
Inks button(const Pen& pen, const ButtonState& state, bool main, bool ghost) {
    constexpr float radius = 20;
    // An unusable button in focus skips this and is drawn like any focused one, so the player can
    // still see where the focus is.
    if (!state.usable && !state.focus) {
        Rgba fill = solid(0xE6EDE9);
        pen.box({.top = fill, .low = fill, .radius = radius, .edge = 2, .edgeColour = solid(line), .dashed = true});
        return {inkOff, inkOff, inkOff, false};
    }
    if (state.focus) {
        pen.shadow(radius, 14, 4, 0.4f);
        Rgba white = solid(0xFFFFFF);
        // Lies under the yellow box and 4 u beyond it, which leaves a white rim.
        pen.box({.top = white, .low = white, .radius = radius}, 4);
        pen.box({.top = solid(state.pressed ? yellow : 0xFFE07A),
                 .low = solid(yellow),
                 .radius = radius,
                 .edge = 4,
                 .edgeColour = solid(ink),
                 .lip = state.pressed ? -4.f : 5.f,
                 .lipColour = solid(0xEAA900)});
        return {ink, ink, ink, false};
    }
    // A chosen ghost button passes both this test and the next, and ends up as a paper button
    // below.
    if (ghost && !state.chosen) {
        Rgba fill = solid(0xFFFFFF, state.pressed ? 0.3f : 0.11f);
        pen.box({.top = fill, .low = fill, .radius = radius, .edge = 2, .edgeColour = solid(0xFFFFFF, 0.45f)});
        return onBoard;
    }
    if (main || (state.chosen && !ghost)) {
        bool down = state.pressed;
        pen.box({.top = solid(down ? 0x1F5E4D : 0x2F7D67),
                 .low = solid(0x1F5E4D),
                 .radius = radius,
                 .edge = 2,
                 .edgeColour = solid(boardEdge),
                 .lip = down ? -4.f : 5.f,
                 .lipColour = solid(0x123F34)});
        return {0xFFFFFF, 0xD9F0E6, 0xFFFFFF, true};
    }
    if (state.pressed) {
        Rgba fill = solid(0xCFE0D6);
        pen.box({.top = fill,
                 .low = fill,
                 .radius = radius,
                 .edge = 2,
                 .edgeColour = solid(line),
                 .lip = -4,
                 .lipColour = solid(0xB2C9BC)});
        return onPaper;
    }
    pen.box({.top = solid(0xFFFFFF),
             .low = solid(0xF1F7F3),
             .radius = radius,
             .edge = 2,
             .edgeColour = solid(line),
             .lip = 5,
             .lipColour = solid(0xC7D8CE)});
    return onPaper;
}
}  // namespace

// The box comes first, so that the tail covers its lower edge where the two meet.
void looks::balloon(Quads& out, const Place& place, float x) {
    // Half the width is the upper limit, so the clamp below gets a lower bound that is not above
    // the upper one. A balloon 60 u wide has a corner of 30 u and its tail in the middle.
    const float u = place.unit, corner = std::min(40 * u, place.size().x / 2);
    const vec2 root(std::clamp(x, place.low.x + corner, place.high.x - corner), place.low.y + 3.5f * u);
    Pen{out, place}.box(
        {.top = solid(0xFFFFFF), .low = solid(0xFFFFFF), .radius = 22, .edge = 3, .edgeColour = solid(ink)});
    // What the root could not follow becomes lean, up to 24 u. With unit 1 and a place from 100 to
    // 300, x = 130 puts the root at 140 with a lean of -10; x = 90 gives -24.
    const float lean = std::clamp(x - root.x, -24 * u, 24 * u);
    // The root lies 3.5 u above the balloon's lower side and the tail is 19 u high, so it reaches
    // 15.5 u below the place.
    out.addTail(root - vec2(15, 19) * u, root + vec2(15, 0) * u, lean, solid(0xFFFFFF), 3 * u, solid(ink));
}

// `under` holds the colours of the surface below. Looks without a surface of their own hand it
// back, so text on them keeps matching what is really behind it.
Inks looks::draw(Quads& out, Widget::Look look, const Place& place, const Inks& under, const ButtonState& state,
                 uint32_t tint) {
    using Look = Widget::Look;
    Pen pen{out, place};
    switch (look) {
        case Look::none:
        case Look::icon:
            return under;
        // Ignores the place: the box is far larger than a screen, in pixels, so the widget may
        // have any size.
        case Look::dim: {
            Rgba dark = solid(boardEdge, 0.5f);
            out.add(vec2(-10000), vec2(10000), {.top = dark, .low = dark});
            return under;
        }
        case Look::cover:
            out.add(vec2(-10000), vec2(10000), {.top = solid(board), .low = solid(board)});
            return onBoard;
        case Look::window:
            pen.shadow(28, 24, 8, 0.4f);
            // Grown by 3 u, the board shows as a rim around the head and the paper.
            pen.box({.top = solid(board), .low = solid(board), .radius = 28, .rim = 32}, 3);
            // The head's colour shines through at the upper corners.
            out.add({place.low.x, place.high.y - 76 * place.unit}, place.high,
                    {.top = solid(boardTop), .low = solid(boardTop), .radius = 28 * place.unit, .lowRadius = 0});
            // The paper begins 72 u below the top while the head reaches down 76 u, so the two
            // overlap by 4 u and no gap can open between them. Only its lower corners are round,
            // like those of the board.
            out.add(place.low, {place.high.x, place.high.y - 72 * place.unit},
                    {.top = solid(paper), .low = solid(paperLow), .radius = 0, .lowRadius = 28 * place.unit});
            return onPaper;
        case Look::head:
            pen.box({.top = solid(boardTop), .low = solid(board), .radius = 28, .lowRadius = 0});
            return onBoard;
        case Look::button:
        case Look::mainButton:
        case Look::ghostButton:
            return button(pen, state, look == Look::mainButton, look == Look::ghostButton);
        case Look::board:
            pen.shadow(20, 8, 3, 0.33f);
            // In focus a board looks like a focused button, drawn over the shadow above. Whether
            // it is usable makes no difference otherwise.
            if (state.focus) return button(pen, state, false, false);
            pen.box({.top = solid(state.pressed ? board : boardTop, 0.95f), .low = solid(board, 0.97f), .radius = 20});
            return onBoard;
        case Look::row:
            pen.box({.top = solid(0xFFFFFF),
                     .low = solid(0xFFFFFF),
                     .radius = 20,
                     .edge = 2,
                     .edgeColour = solid(0xD3E0D9)});
            return onPaper;
        case Look::field:
            // Has to come before the field itself, which covers all of it but a rim of 4 u.
            if (state.focus) pen.box({.top = solid(yellow), .low = solid(yellow), .radius = 20}, 4);
            pen.box({.top = solid(0xFFFFFF),
                     .low = solid(0xFFFFFF),
                     .radius = 20,
                     .edge = 3,
                     .edgeColour = solid(boardTop),
                     .lip = -4,
                     .lipColour = solid(0xDFEAE4)});
            return onPaper;
        case Look::balloon:
            // The middle is where the tail's root goes anyway, so this tail never leans.
            balloon(out, place, place.middle().x);
            return onPaper;
        case Look::stick:
            pen.box({.radius = 1000, .edge = 2, .edgeColour = solid(boardEdge, 0.4f)}, 2);
            pen.box({.top = solid(board, 0.35f),
                     .low = solid(board, 0.35f),
                     .radius = 1000,
                     .edge = 4,
                     .edgeColour = solid(0xFFFFFF, 0.85f)});
            return onBoard;
        case Look::knob:
            pen.shadow(1000, 8, 4, 0.53f);
            pen.box({.top = solid(0xFFFFFF),
                     .low = solid(0xDBE8E1),
                     .radius = 1000,
                     .lip = 5,
                     .lipColour = solid(0xB5CABF)});
            return onPaper;
        case Look::pad: {
            // A pad clearly wider than high gets corners of 24 u: 130 by 100 does, 110 by 100 does
            // not. `tint` colours only the edge.
            float radius = place.size().x > place.size().y * 1.2f ? 24 : 1000;
            pen.box({.radius = radius, .edge = 2, .edgeColour = solid(boardEdge, 0.6f)}, 2);
            pen.box({.top = solid(board, 0.77f),
                     .low = solid(board, 0.77f),
                     .radius = radius,
                     .edge = 5,
                     .edgeColour = solid(tint)});
            return onBoard;
        }
        case Look::chip:
            pen.box({.top = solid(yellow), .low = solid(yellow), .radius = 12});
            return {ink, ink, ink, false};
        case Look::phone:
            pen.shadow(56, 40, 16, 0.67f);
            pen.box({.top = solid(0xDFE9E4), .low = solid(0xDFE9E4), .radius = 56, .rim = 64}, 4);
            pen.box({.top = solid(0x10201C), .low = solid(0x10201C), .radius = 56, .rim = 64});
            // A negative grow leaves 14 u of the dark body visible all round, and the radius
            // shrinks along with it to 58 - 14 = 44 u.
            pen.box({.top = solid(paper), .low = solid(paperLow), .radius = 58}, -14);
            return onPaper;
        case Look::rail:
            pen.box({.top = solid(boardTop), .low = solid(board), .radius = 44});
            // Covers the right half with square corners, so the rail is round only on its left
            // side.
            out.add({place.middle().x, place.low.y}, place.high, {.top = solid(boardTop), .low = solid(board)});
            return onBoard;
        case Look::label:
            pen.box({.top = solid(board, 0.88f), .low = solid(board, 0.88f), .radius = 12});
            return onBoard;
        case Look::scope:
        case Look::finder: {
            // One box whose edge is wider than the screen; what is left open is the view.
            bool round = look == Look::scope;
            // Half the size of the opening, in pixels. On a place of 1600 by 900 the scope's is
            // 414 both ways; with unit 1 the finder's is 730 by 390.
            vec2 half = round ? vec2(place.size().y * 0.46f) : place.size() * 0.5f - vec2(70, 60) * place.unit;
            float edge = place.size().x, radius = round ? half.y : 28 * place.unit;
            Rgba dark = round ? solid(0x08120F) : solid(0x10201C, 0.85f);
            // The edge fills the box from its outer side inwards, so box and radius are both
            // larger than the opening by exactly `edge`. For the scope above that is 414 + 1600 =
            // 2014 pixels from the middle.
            out.add(place.middle() - half - edge, place.middle() + half + edge,
                    {.radius = radius + edge, .edge = edge, .edgeColour = dark});
            return onBoard;
        }
        case Look::swatch:
            if (state.focus) pen.box({.top = solid(yellow), .low = solid(yellow), .radius = 16}, 6);
            pen.box({.top = solid(tint),
                     .low = solid(tint),
                     .radius = 16,
                     .edge = state.focus ? 4.f : 2.f,
                     .edgeColour = solid(ink, state.focus ? 1 : 0.4f)});
            return onPaper;
    }
    return under;
}

// Draws `count` equal cells and marks the one at index `now`, counted from 0. An index outside the
// range marks none.
void looks::steps(Quads& out, const Place& place, int count, int now, bool past, const Inks& inks, bool focus) {
    if (count < 1) return;
    // There is one gap less than there are cells, hence the gap added before dividing. With unit
    // 1, a width of 196 and 5 cells, each is (196 + 4) / 5 - 4 = 36 wide, and the last ends at 4 *
    // 40 + 36 = 196.
    float gap = 4 * place.unit, wide = (place.size().x + gap) / float(count) - gap;
    // `past` matters only on a board, where the cells before `now` are then brighter than those
    // after it. Focus matters only off the board, where the ground is yellow.
    auto fillOf = [&](int i) {
        if (inks.onBoard) return i == now ? solid(yellow) : solid(0xFFFFFF, past && i < now ? 0.63f : 0.26f);
        if (focus) return solid(i == now ? ink : 0xB98C14);
        return solid(i == now ? boardTop : 0xB9CDC3);
    };
    for (int i = 0; i < count; i++) {
        vec2 low(place.low.x + float(i) * (wide + gap), place.low.y);
        const Rgba fill = fillOf(i);
        out.add(low, {low.x + wide, place.high.y}, {.top = fill, .low = fill, .radius = 4 * place.unit});
    }
}

// `from` and `to` are shares of the whole list, 0 at its top and 1 at its end. The bar stands
// outside the place, 12 to 22 u right of it, so the caller must not clip it away.
void looks::scrollBar(Quads& out, const Place& place, float from, float to) {
    float u = place.unit, high = place.size().y;
    vec2 low(place.high.x + 12 * u, place.low.y), top(place.high.x + 22 * u, place.high.y);
    out.add(low, top, {.top = solid(0xC7D8CE), .low = solid(0xC7D8CE), .radius = 5 * u});
    // Shares count downwards while y points up, so `to` gives the lower side. At a height of 400,
    // 0.25 to 0.75 covers 100 to 300 pixels below the top.
    out.add({low.x, top.y - high * to}, {top.x, top.y - high * from},
            {.top = solid(boardTop), .low = solid(boardTop), .radius = 5 * u});
}
