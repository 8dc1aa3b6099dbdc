/*
 * Builds meshes of hair from a style read from data. The constructor of `HairStyle` turns names
 * and numbers into rows of strands, tails and buns with the help of the tables `fringes` and
 * `knots`. `makeHair` then lays a cap over the skull and adds these parts, at three levels of
 * detail. They share the geometry of `Scalp`, which turns an angle and a way from the crown into a
 * point and keeps hanging hair out of the body. `hairBelowHat` exchanges a finished mesh for a
 * copy pressed flat under a hat, and back again.
 */
#include "costume/hair.h"

#include <map>

#include "costume/garments.h"
#include "engine/files/data.h"

using enum Bone;

namespace {
// Flips x, so that a positive x in the table of knots lies on the same side as a positive angle in
// `Scalp::direction`.
constexpr vec3 toLeft{-1, 1, 1};

/// Places strands of hair around the skull, and keeps them off the shoulders and the back. Lengths are in head heights.
struct Scalp {
    const Measures& m;
    // The radius that turns a way along the head into an angle: 0.754 head heights are 0.754 /
    // 0.48 = 1.57 radians, a quarter turn down from the crown.
    static constexpr float reach = 0.48f;
    vec3 middle() const { return {0, m.chin + 0.555f * m.head, -0.03f * m.head}; }
    static vec3 direction(float around, float down) {
        float a = glm::radians(around), d = glm::radians(down);
        return {-std::sin(d) * std::sin(a), std::cos(d), std::sin(d) * std::cos(a)};
    }
    vec3 surface(float around, float down, float lift) const {
        return middle() + direction(around, down) * (vec3(0.452f, 0.500f, 0.478f) + lift) * m.head;
    }
    /// A point on a strand. `travelled` is its way from the crown: along the head, then straight down.
    vec3 point(float around, float travelled, float lift, bool inFront) const {
        float a = glm::radians(around);
        // The angle from the crown at which hair stops following the skull: 92 degrees within
        // about 72 degrees of the front, 97 at the side and 112 at the back.
        float leaves = std::cos(a) > 0.3f ? 92.f : glm::mix(112.f, 97.f, std::abs(std::sin(a)));
        // What exceeds that angle is turned back into a length. At the back a way of 1.2 makes 143
        // degrees, 31 more than 112, so the last 0.26 head heights hang straight down.
        float down = glm::degrees(travelled / reach), fallen = glm::radians(std::max(0.f, down - leaves)) * reach;
        vec3 p = surface(around, std::min(down, leaves), lift);
        p.y -= fallen * m.head;
        p.x *= 1 - 0.16f * glm::smoothstep(0.f, 0.45f, fallen);  // the hair lies closer to the neck
        // The push outwards is 0.045 head heights at the ear and fades quickly: 67% of it is left
        // at a distance of 0.1, and 3% at 0.3.
        const vec2 fromEar((p.y - m.chin) / m.head - 0.38f, p.z / m.head + 0.02f);
        // Hair covers the ears.
        p.x += std::copysign(0.045f * m.head * std::exp(-40 * glm::dot(fromEar, fromEar)), p.x);
        // Has to come last, because it goes by the final height and x of the point.
        return clear(p, inFront);
    }
    // The edges of `below` run from high to low: it's 0 above the chin and 1 below the shoulders.
    // Hair on the head therefore stays in place, and hanging hair is moved in front of the chest
    // or behind the back, but never closer to the body.
    vec3 clear(vec3 p, bool inFront) const {
        float below = glm::smoothstep(m.chin + 0.02f, m.shoulder - 0.02f, p.y);
        // Hair that falls down the back is thicker, so that it's more than an edge when seen from the side.
        float thick = 0.030f * std::max(0.f, 1 - std::abs(p.x) / (0.42f * m.head));
        float wanted = inFront ? std::max(p.z, m.depth * 1.30f) : std::min(p.z, -m.depth * 1.42f - 0.014f - thick);
        p.z = glm::mix(p.z, wanted, below);
        return p;
    }
};

Grip hairGrip(const Measures& m, float y) {  // long hair swings with the bone `hairTail`
    float loose = std::clamp((m.chin + 0.15f * m.head - y) / (m.head * 0.8f), 0.f, 1.f);
    return grip(head, hairTail, 1 - loose);
}

/// How far down the cap of hair reaches at this angle, in degrees from the crown.
float hairline(const HairStyle& style, float around) {
    // At 90 degrees both branches give `style.side`, so the hairline doesn't jump there. `front`
    // holds fully within 44 degrees of the front, and `back` from 128 degrees on.
    float c = std::cos(glm::radians(around));
    return c > 0 ? glm::mix(style.side, style.front, glm::smoothstep(0.05f, 0.72f, c))
                 : glm::mix(style.side, style.back, glm::smoothstep(0.0f, 0.62f, -c));
}

Paint hairPaint() { return Making::paint(colour::hair, Surface::hair, 0); }

void addCap(Making& o, const Scalp& scalp, const HairStyle& style) {
    int columns = sidesFor(18, o.detail), rows = o.detail == 0 ? 6 : 4;
    Sheet sheet(rows, columns, true);
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            float around = float(column) * 360.f / float(columns), down = 1 - float(row) / float(rows - 1);
            vec3 p = scalp.surface(around, hairline(style, around) * down, 0.014f * (1 - down * down));
            sheet.at(row, column) = makePoint(p, {0, (p.y - o.m.chin) / o.m.head, 0}, grip(head), hairPaint());
            // All points of the last row meet at the crown, where collapsed triangles would give
            // no useful normal. The direction from the middle works there too.
            sheet.at(row, column).normal = normalized(p - scalp.middle());
        }
    sheet.addTo(o.mesh);
}

struct Strand {
    float around, length, width, tone;
};

/// A point on a strand. `along` is 0 at the root and 1 at the tip. `across` goes from -1 to 1, and the middle is
/// raised.
Vertex strandPoint(const Scalp& scalp, const StrandRow& row, const Strand& strand, float along, float across,
                   int detail) {
    // Coarse levels cut corners, so they keep farther away from the face.
    static constexpr float spare[3] = {0, 0.012f, 0.035f};
    const Measures& m = scalp.m;
    // The angle of the root becomes a way, to which the length is added. For the fringe `even` the
    // tip is at 0.10 + 0.64 = 0.74, about 88 degrees, so it still lies on the head.
    float bend = along * along, travelled = glm::radians(row.root) * Scalp::reach + strand.length * along;
    float half = strand.width * 0.5f * (0.75f + 0.85f * along) * std::pow(1 - bend, 0.75f);
    // The same width spans a larger angle near the crown, so it's divided by the radius of the
    // head at that height. The lower limit of 0.30 stops a root at the crown from wrapping around
    // the head, and 1.57 keeps the full radius for hair that hangs.
    float headRadius = std::max(0.30f, std::sin(std::min(travelled / Scalp::reach, 1.57f))) * 0.455f;
    float around =
        strand.around + (row.sweep + 9 * (strand.tone - 0.5f)) * bend + glm::degrees(across * half / headRadius);
    // Thin at root, edges and tip.
    float thick = (across == 0 || detail == 2 ? 1.f : 0.2f) * (1 - bend) * std::min(1.f, along * 5);
    // At the tip `thick` is 0, which leaves half the lift of the row plus the curl: 0.0225 - 0.02
    // = 0.0025 for `even`. The coarsest level has no middle column, so there the edges get the
    // full thickness.
    float lift = row.lift * (0.5f * along + thick) + row.curl * bend + spare[detail];
    // Goes by the angle of the root and not by the swept one, so that a strand falls as a whole
    // either in front of the shoulders or behind them.
    vec3 p = scalp.point(around, travelled, lift, std::cos(glm::radians(strand.around)) > 0.15f);
    return makePoint(p, {across, (p.y - m.chin) / m.head, strand.tone}, hairGrip(m, p.y), hairPaint());
}

void addStrand(Making& o, const Scalp& scalp, const StrandRow& row, const Strand& strand) {
    static constexpr int segments[3] = {5, 3, 2};
    int rows = segments[o.detail] + 1, columns = o.detail == 2 ? 2 : 3;
    // Puts more points near the root, where the head is round.
    float crowding = std::clamp(0.8f + 0.28f * strand.length, 1.f, 1.5f);
    // The crowding is an exponent: a length of 2 gives 1.36, which moves the second of six rows
    // from 0.2 to 0.11.
    Sheet sheet(rows, columns, false);
    for (int i = 0; i < rows; i++)
        for (int column = 0; column < columns; column++) {
            float across = float(column) * 2 / float(columns - 1) - 1;
            sheet.at(i, column) =
                strandPoint(scalp, row, strand, std::pow(float(i) / float(rows - 1), crowding), -across, o.detail);
        }
    sheet.findNormals();
    for (auto& v : sheet.points) {  // half the normal of the strand, half that of the whole head
        vec3 round = v.position - scalp.middle();
        round.y = std::max(round.y, 0.f);
        v.normal = normalized(v.normal + 1.2f * normalized(round));
    }
    sheet.addTo(o.mesh);
}

void addStrands(Making& o, const Scalp& scalp, const StrandRow& row) {
    // The coarsest level leaves out every second strand and doubles the width of the others, so
    // that the hair stays closed. Rows of one or two strands keep them all, or a whole side could
    // go missing.
    int step = o.detail == 2 && row.count > 2 ? 2 : 1;
    for (int i = 0; i < row.count; i += step) {
        float place = row.count == 1 ? 0 : float(i) / float(row.count - 1);
        float uneven = std::sin(float(i) * 2.4f + row.from);  // small, regular differences, which look combed
        // `framing` counts fully at both ends of the row and not at all in its middle. With 0.14
        // the outermost strands of `even` grow from 0.64 to about 0.73, and a negative value
        // shortens them.
        float length = row.length * (1 + row.ragged * uneven + row.framing * std::pow(2 * place - 1, 2.f));
        float width = row.width * float(step) * (1 + 0.12f * uneven);
        addStrand(o, scalp, row, {glm::mix(row.from, row.to, place), length, width, 0.5f + 0.5f * uneven});
    }
}

/// A tail of hair. It leaves the head in its own direction and then hangs down.
void addTail(Making& o, const Scalp& scalp, const Tail& tail) {
    float h = o.m.head;
    vec3 root = scalp.middle() + tail.root * toLeft * h, start = normalized(tail.start * toLeft);
    int rings = tail.braided ? 12 : 8;
    std::vector<Ring> path;
    for (int i = 0; i < rings; i++) {
        // `fall` begins flat, so the tail first follows `start` and bends down later. At the tip
        // it's 1: the tail ends 0.92 of its length below the root and 0.24 of it out along
        // `start`.
        float s = float(i) / float(rings - 1), fall = s * s * (1.6f - 0.6f * s);
        vec3 p = root + (start * (s - 0.62f * s * s) * 0.62f - vec3(0, fall * 0.92f, 0)) * tail.length * h;
        const float strand = i % 2 ? 1.12f : 0.78f;  // a braid is thicker and thinner in turns
        const float bulge = tail.braided ? strand * (1 - 0.45f * s) : std::sin(std::min(1.f, 0.25f + s * 1.1f) * 2.6f);
        float r = std::max(0.004f, tail.width * h * bulge * (i + 1 == rings ? 0.12f : 1.f));
        // Tails that start sideways and forwards, such as `low twins`, come to lie in front of the
        // shoulders, the others behind them.
        path.push_back({scalp.clear(p, std::abs(start.x) > 0.5f && start.z > 0), r, r * 0.8f, r * 0.8f,
                        grip(head, hairTail, std::max(0.f, 1 - s * 1.5f))});
    }
    size_t first = addTube(o, path, {8, hairPaint(), {0, 0.1f, -1}});
    // Runs to the end of the vertices, so it has to come before the hair tie is added, which would
    // lose its own paint otherwise.
    for (size_t i = first; i < o.mesh.vertices.size(); i++)  // without the highlight that runs around the crown
        o.mesh.vertices[i].paint = {0, -2, 0.5f, 0};
    if (o.detail > 1) return;
    float r = tail.width * h * 0.62f;
    vec3 out = start * 0.035f * h;
    addTube(o,
            {{root - out, r * 0.7f, r * 0.7f, r * 0.7f, grip(head)},
             {root + out * 0.4f, r, r, r, grip(head)},
             {root + out * 2.f, r * 0.6f, r * 0.6f, r * 0.6f, grip(head)}},
            {7, Making::paint(colour::tie, Surface::plain, 0), {0, 0.1f, -1}});
}

void addBun(Making& o, const Scalp& scalp, const Bun& bun) {
    float h = o.m.head, r = bun.radius * h;
    vec3 centre = scalp.middle() + bun.at * toLeft * h, axis = normalized(bun.at * toLeft + vec3(0, 0.05f, 0));
    std::vector<Ring> rings;
    for (float t : {-0.95f, -0.6f, 0.f, 0.55f, 0.85f, 1.f}) {
        float wide = std::sqrt(1 - t * t) * r;
        rings.push_back({centre + axis * t * r * 0.8f, wide, wide, wide, grip(head)});
    }
    // This direction mustn't be parallel to the axis. The axis of `top bun` has a y of 0.96, so z
    // is used there.
    size_t first = addTube(o, rings, {9, hairPaint(), std::abs(axis.y) > 0.8f ? vec3(0, 0, 1) : vec3(0, 1, 0)});
    for (size_t i = first; i < o.mesh.vertices.size(); i++) {
        Vertex& v = o.mesh.vertices[i];
        v.paint = {0, -2, 0.5f, 0};
        v.normal = normalized(v.position - centre);
    }
}

/// A single lock that stands up from the crown. It's round, so that it can be seen from every side.
void addAntenna(Making& o, const Scalp& scalp) {
    const float h = o.m.head;
    std::vector<Ring> path;
    // The root at a height of 0.47 is inside the skull, which reaches up to 0.50, so no gap shows.
    // The lock is highest at about 0.63 of its way and then bends down.
    for (float t : {0.f, 0.2f, 0.4f, 0.6f, 0.8f, 1.f}) {
        const vec3 at(0.30f * t, 0.47f + 0.17f * std::sin(t * 2.5f), 0.02f + 0.10f * t);
        const float r = (0.004f + 0.028f * std::pow(1 - t, 0.6f)) * h;
        path.push_back({scalp.middle() + at * toLeft * h, r, r, r, grip(head)});
    }
    const size_t first = addTube(o, path, {5, hairPaint()});
    for (size_t i = first; i < o.mesh.vertices.size(); i++) o.mesh.vertices[i].paint = {0, -2, 0.5f, 0};
}

void addAnimalEars(Making& o, const Scalp& scalp) {
    for (float side : {-1.f, 1.f}) {
        float h = o.m.head;
        vec3 foot = scalp.middle() + vec3(side * 0.27f, 0.38f, 0.02f) * h,
             tip = foot + vec3(side * 0.13f, 0.34f, -0.03f) * h;
        auto ring = [&](float t, float wide) {
            return Ring{glm::mix(foot, tip, t), wide * h, 0.03f * h, 0.05f * h * (1 - t), grip(head)};
        };
        size_t first =
            addTube(o, {ring(0, 0.15f), ring(0.45f, 0.12f), ring(0.8f, 0.055f), ring(1, 0.004f)}, {6, hairPaint()});
        for (size_t i = first; i < o.mesh.vertices.size(); i++) o.mesh.vertices[i].paint = {0, -2, 0.5f, 0};
    }
}

// clang-format off
struct Fringe { const char* name; std::vector<StrandRow> rows; };
// Angles are in degrees, with 0 in front, and a positive sweep turns the tips towards larger
// angles. `parted` leaves 12 degrees free in the middle and sweeps its halves by 26 and -26, away
// from each other.
const std::vector<Fringe> fringes = {
    //            count from to root length width sweep curl  lift  ragged framing
    {"even",    {{9, -54,  54, 12, 0.64f, 0.35f,   3, -0.02f, 0.045f, 0.09f, 0.14f}}},
    {"blunt",   {{11, -56, 56, 12, 0.68f, 0.28f,   0, -0.03f, 0.045f, 0.01f, 0.04f}}},
    {"swept",   {{8, -58,  58, 10, 0.66f, 0.37f,  20, -0.01f, 0.045f, 0.09f, 0.14f}}},
    {"parted",  {{4,   6,  58,  8, 0.78f, 0.36f,  26, -0.01f, 0.050f, 0.06f, 0.10f},
                 {4, -58,  -6,  8, 0.78f, 0.36f, -26, -0.01f, 0.050f, 0.06f, 0.10f}}},
    {"aside",   {{6, -26,  58,  8, 0.80f, 0.38f,  34, -0.01f, 0.050f, 0.07f, 0.06f},
                 {3, -60, -34,  8, 0.72f, 0.34f, -20, -0.01f, 0.050f, 0.06f}}},
    {"one eye", {{6, -56,  30,  8, 0.70f, 0.36f,   8, -0.01f, 0.045f, 0.09f, 0.10f},
                 {3,  28,  58,  8, 1.00f, 0.38f,   4, -0.03f, 0.060f, 0.05f}}},
    {"spiky",   {{8, -58,  58,  6, 0.70f, 0.38f, -14,  0.03f, 0.070f, 0.14f, 0.06f},
                 {6, -150, 150, 0, 0.62f, 0.34f,  24,  0.07f, 0.080f, 0.20f}}},
    {"short",   {{9, -54,  54, 10, 0.57f, 0.34f,   8,  0.02f, 0.050f, 0.12f}}},
    {"back",    {{8, -54,  54,  4, 0.42f, 0.36f,   0,  0.05f, 0.080f, 0.06f}}},
    {"wispy",   {{7, -56,  56, 12, 0.62f, 0.24f,   6,  0.00f, 0.040f, 0.16f, 0.22f}}},
};
struct Knot { const char* name; std::vector<Tail> tails; std::vector<Bun> buns; };
// The order of tails within a knot matters, since `HairStyle::onlyTail` picks one by its number.
const std::vector<Knot> knots = {
    {"high tail",   {{{0, 0.20f, -0.45f}, {0, 0.55f, -0.85f}, 1.45f, 0.19f}}, {}},
    {"top tail",    {{{0, 0.42f, -0.26f}, {0, 0.95f, -0.40f}, 1.60f, 0.18f}}, {}},
    {"low tail",    {{{0, -0.26f, -0.42f}, {0, -0.60f, -0.75f}, 1.30f, 0.15f}}, {}},
    {"twin tails",  {{{0.42f, 0.14f, -0.20f}, {0.95f, 0.30f, -0.1f}, 1.50f, 0.17f}, {{-0.42f, 0.14f, -0.20f}, {-0.95f, 0.30f, -0.1f}, 1.50f, 0.17f}}, {}},
    {"low twins",   {{{0.36f, -0.26f, -0.24f}, {0.7f, -0.35f, 0.15f}, 1.00f, 0.14f}, {{-0.36f, -0.26f, -0.24f}, {-0.7f, -0.35f, 0.15f}, 1.00f, 0.14f}}, {}},
    {"high twins",  {{{0.34f, 0.32f, -0.20f}, {0.9f, 0.75f, -0.2f}, 1.70f, 0.16f}, {{-0.34f, 0.32f, -0.20f}, {-0.9f, 0.75f, -0.2f}, 1.70f, 0.16f}}, {}},
    {"side tail",   {{{0.40f, -0.10f, -0.22f}, {0.8f, -0.1f, 0.15f}, 1.15f, 0.17f}}, {}},
    {"high side",   {{{0.40f, 0.24f, -0.16f}, {0.95f, 0.5f, -0.1f}, 1.35f, 0.18f}}, {}},
    {"braid",       {{{0.30f, -0.28f, -0.26f}, {0.6f, -0.5f, 0.3f}, 1.20f, 0.15f, true}}, {}},
    {"back braid",  {{{0, -0.26f, -0.42f}, {0, -0.60f, -0.75f}, 1.60f, 0.15f, true}}, {}},
    {"two braids",  {{{0.34f, -0.28f, -0.22f}, {0.65f, -0.45f, 0.3f}, 1.10f, 0.13f, true}, {{-0.34f, -0.28f, -0.22f}, {-0.65f, -0.45f, 0.3f}, 1.10f, 0.13f, true}}, {}},
    {"bun",         {}, {{{0, 0.16f, -0.52f}, 0.22f}}},
    {"top bun",     {}, {{{0, 0.52f, -0.16f}, 0.21f}}},
    {"two buns",    {}, {{{0.33f, 0.36f, -0.14f}, 0.17f}, {{-0.33f, 0.36f, -0.14f}, 0.17f}}},
    {"low bun",     {}, {{{0, -0.18f, -0.50f}, 0.19f}}},
};
// clang-format on

template <class List>
const auto* named(const List& list, const std::string& name, const Data& line) {
    for (auto& item : list)
        if (name == item.name) return &item;
    line.complain("there is no hair called " + name);
    return static_cast<decltype(&list[0])>(nullptr);
}
}  // namespace

/// Reads a style such as {"fringe": "even", "sides": 1.1, "back": 1.3, "tips": -0.05, "ragged": 0.1, "full": 1, "knot":
/// "high tail", "tail": [1.2, 1], "antenna": true}. With a `back` of 0 the hair is combed up. `tail` multiplies the
/// length and the width of the knot's tails.
HairStyle::HairStyle(const Data& line) {
    if (line.text("fringe") == "back") front = 77;  // shows the forehead, but covers the skull
    // Replaces the rows, so it has to come before those that are pushed below. After an unknown
    // name the style carries on without a fringe.
    if (auto* fringe = named(fringes, line.text("fringe", "even"), line)) rows = fringe->rows;
    float sides = line.number("sides", 1.12f), behind = line.number("back", 0), tips = line.number("tips", -0.05f);
    float ragged = line.number("ragged", 0.08f), full = line.number("full", 1), wide = 0.40f * full;
    bool boy = line.flag("boy");
    if (boy) {  // short over the ears
        front = std::max(front, 50.f), side = 97;
        for (float s : {-1.f, 1.f}) rows.push_back({3, s * 62, s * 92, 16, 0.74f, 0.36f, 0, -0.02f, 0.045f, 0.06f});
    }
    if (line.flag("hime"))  // side hair cut off at the chin
        for (float s : {-1.f, 1.f}) rows.push_back({3, s * 56, s * 80, 18, sides, 0.24f, 0, -0.04f, 0.055f, 0.01f});
    else if (sides > 0)
        rows.push_back({2, -61, 61, 18, sides, 0.27f, 0, -0.035f, 0.05f, 0});
    if (behind > 0) {
        // A negative framing shortens the outermost strands, by 42% for `boy`, so that the hair is
        // longest at the nape.
        float lift = 0.055f * full, middle = behind > 1.6f ? 0.f : boy ? -0.42f : -0.10f;
        bool longHair = behind > 1.6f;
        int count = longHair ? 13 : 14;
        float from = longHair ? 88.f : boy ? 98.f : behind < 0.9f ? 66.f : 74.f;
        rows.push_back({count, from, 360 - from, 20, behind, wide, 0, tips, lift, ragged, middle});
        if (full > 1.15f)
            rows.push_back({9, 80, 280, 12, behind * 0.62f, wide, 0, tips * 1.6f + 0.03f, lift * 1.4f, ragged});
        // With a `back` of 0.8 the way of a strand is 0.17 + 0.8 = 0.97, about 115 degrees, so it
        // just reaches the edge of the cap. Shorter hair ends higher up, and the cap itself covers
        // the skull down to 145.
        back = behind < 0.8f ? 145 : 115;
    } else {
        rows.push_back({9, 84, 276, 30, 0.62f, 0.38f, 0, 0, 0.02f, 0.04f});  // combed up
        side = 95, back = 150;
    }
    antenna = line.flag("antenna");
    for (const Data& knot : line.field("knot").list()) {
        auto* found = named(knots, knot.asText(), line);
        if (!found) continue;
        vec2 stretch = line.pair("tail", {1, 1});
        // Works on a copy, because the table is shared by all styles and mustn't be stretched.
        for (Tail tail : found->tails) {
            tail.length *= stretch.x;
            tail.width *= stretch.y;
            tails.push_back(tail);
        }
        for (Bun bun : found->buns) buns.push_back({bun.at, bun.radius * stretch.y});
    }
    ears = line.flag("ears");
}

HairStyle HairStyle::withoutTails() const {
    HairStyle style = *this;
    style.tails.clear();
    return style;
}

HairStyle HairStyle::onlyTail(size_t number) const {
    HairStyle style = *this;
    style.rows.clear();
    style.buns.clear();
    style.ears = style.antenna = style.head = false;
    if (number < tails.size()) style.tails = {tails[number]};
    return style;
}

MeshRef makeHair(const HairStyle& style) {
    // The measures are the default ones, so the mesh doesn't depend on its wearer. `pressed` has
    // to use the same ones to find the same middle.
    return inThreeLevels(Measures(), [&](Making& o) {
        Scalp scalp{o.m};
        if (style.head) addCap(o, scalp, style);
        for (auto& row : style.rows) addStrands(o, scalp, row);
        for (auto& tail : style.tails) addTail(o, scalp, tail);
        for (auto& bun : style.buns) addBun(o, scalp, bun);
        if (style.ears) addAnimalEars(o, scalp);
        if (style.antenna) addAntenna(o, scalp);
    });
}

namespace {
/// A copy of the hair that lies flat on the skull from the brim of a hat upwards.
std::shared_ptr<Mesh> pressed(const Mesh& hair) {
    auto flat = std::make_shared<Mesh>(hair);
    const Measures m;
    const Scalp scalp{m};
    const vec3 size = vec3(0.462f, 0.510f, 0.488f) * m.head;
    for (Vertex& v : flat->vertices) {
        const vec3 out = (v.position - scalp.middle()) / size;
        // `far` is 1 on an ellipsoid slightly larger than the skull, and points inside it stay
        // put. At a height of 0.75 `below` is 0.5, so a point with a `far` of 1.2 moves to 1.1.
        // From 0.82 upwards the hair lies flat.
        const float far = glm::length(out), below = glm::smoothstep(0.68f, 0.82f, (v.position.y - m.chin) / m.head);
        if (far > 1) v.position = scalp.middle() + out / far * glm::mix(far, 1.f, below) * size;
    }
    // The copy still points to the coarser levels of the loose hair. Without this step the hair
    // would stick out of the hat at a distance.
    if (hair.coarser) flat->coarser = pressed(*hair.coarser);
    return flat;
}
}  // namespace

// `flat` leads from loose hair to its pressed copy, and `combed` from the copy back to the loose
// hair. The caller can therefore pass either of them: pressing starts from the loose mesh, is done
// once for each, and taking off the hat returns that very mesh. Null comes back as null.
MeshRef hairBelowHat(const MeshRef& hair, bool wearsHat) {
    static auto* flat = new std::map<MeshRef, MeshRef>;
    static auto* combed = new std::map<MeshRef, MeshRef>;
    auto known = combed->find(hair);
    const MeshRef loose = known == combed->end() ? hair : known->second;
    if (!wearsHat || !loose) return loose;
    MeshRef& below = (*flat)[loose];
    if (!below) combed->emplace(below = pressed(*loose), loose);
    return below;
}
