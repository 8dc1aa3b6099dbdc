/*
 * Turns shapes written as data into vertices of a mesh. `addShapes` works out where a shape and
 * its repeated copies stand, puts that place into `mesh.at` and calls `addOne`, which reads the
 * paint, finds the form and has it built around the shape's own origin. `mesh.at` is state that
 * these steps share, so whoever changes it puts it back. A shape with a mistake is reported, and
 * the loop goes on to the next one.
 */
#include "engine/render/shapes.h"

#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/signs.h"

void addCrown(Mesh& mesh, vec3 radii, int cards, Paint light, Paint shade) {
    // The seed is fixed, so a crown built again from the same arguments looks the same.
    Chance chance(7);
    light.surface = shade.surface = Surface::cards;
    // Leaves get a mix of both colours. Flowers don't: a mix of pink and green would look like mud.
    auto reddish = [](uint32_t rgb) { return (rgb >> 16 & 255) > (rgb >> 8 & 255); };
    // One colour has more red than green and the other doesn't: 0xF0A0B0 with 0x407030 are
    // flowers, two greens are not. Grey counts as not reddish.
    const bool flowers = reddish(light.rgb) != reddish(shade.rgb);
    // Four times the cards halve their size, so the area they cover together stays the same. With
    // a largest radius of 1, 20 cards have size 0.75 and 80 have 0.375. Below four cards the size
    // no longer grows, and zero cards don't divide by zero.
    float size = 1.5f * std::max({radii.x, radii.y, radii.z}) / std::sqrt(float(std::max(cards, 4)) / 5.f);
    for (int k = 0; k < cards; k++) {  // spreads the leaves evenly over an ellipsoid, along a spiral
        // Equal steps in height cut a sphere into bands of equal area, and the turn is the golden
        // angle in radians, so neighbours don't line up. The half keeps `y` off the poles: 40
        // cards go from 0.975 to -0.975.
        float y = 1 - 2 * (float(k) + 0.5f) / float(cards), turn = float(k) * 2.399963f, r = std::sqrt(1 - y * y);
        vec3 out = vec3(std::cos(turn) * r, y, std::sin(turn) * r);
        // About 0 at the top, 0.45 halfway down and 0.9 at the bottom, with some chance added; the
        // clamp keeps it a valid share for mixing.
        float deep = std::clamp(0.45f - 0.45f * y + chance(-0.12f, 0.12f), 0.f, 1.f);
        // The whole paint comes from the nearer colour, palette number included; the mixing below
        // replaces only its `rgb`.
        Paint paint = deep < 0.5f ? light : shade;
        if (!flowers) paint.rgb = mixColours(light.rgb, shade.rgb, deep);
        // The middles of the cards lie inside the ellipsoid, since the cards themselves reach
        // outwards. The normals lean upwards, so that the crown is lit more from above.
        mesh.card(out * radii * chance(0.62f, 0.86f), normalized(out + vec3(0, 0.35f, 0)), size * chance(0.85f, 1.15f),
                  chance(0, 6.28f), paint);
    }
}

namespace {
/// True for plates, cups and pots, which need an inner side because one looks into them from above.
bool isOpenBowl(const std::vector<vec2>& profile) {
    // A step is a height (`x`) and a radius (`y`), and the last one is taken for the rim. A belly
    // of 0.1 with a rim of 0.07 is open; with a rim of 0.05 it counts as a vase, whose inside
    // stays unbuilt.
    constexpr float largest = 0.25f, neck = 0.6f;
    if (profile.size() < 2) return false;
    float widest = 0;
    for (const vec2& step : profile) {
        // A profile that comes down again after its highest step doesn't end at a rim.
        if (step.x > profile.back().x) return false;
        widest = std::max(widest, step.y);
    }
    return widest < largest && profile.back().y > widest * neck && profile.back().x > profile.front().x;
}

/// The profile of a bowl's inner side: down along the same wall, to a bottom that lies a little above the foot.
std::vector<vec2> insideOf(const std::vector<vec2>& profile) {
    std::vector<vec2> inside(profile.rbegin(), profile.rend());
    // Raises the bottom by 6 mm, or by 30% of the depth if that is less, so that it stays below
    // the rim even in a flat plate. [0, 0.04], [0.08, 0.07] becomes [0.08, 0.07], [0.006, 0.04],
    // [0.006, 0].
    inside.back().x += std::min(0.006f, (inside.front().x - inside.back().x) * 0.3f);
    inside.push_back({inside.back().x, 0});
    return inside;
}

// Data can only choose a surface that has a line in this table; the spelling must match exactly.
constexpr std::pair<const char*, Surface> surfaceNames[] = {
    {"plain", Surface::plain},
    {"smooth", Surface::smooth},
    {"windows", Surface::windows},
    {"shopfront", Surface::shopfront},
    {"tiles", Surface::tiles},
    {"boards", Surface::boards},
    {"asphalt", Surface::asphalt},
    {"grass", Surface::grass},
    {"earth", Surface::earth},
    {"sand", Surface::sand},
    {"sea", Surface::sea},
    {"water", Surface::water},
    {"snow", Surface::snow},
    {"roof", Surface::roof},
    {"stripes", Surface::stripes},
    {"sign", Surface::sign},
    {"lamp", Surface::lamp},
    {"chalk", Surface::chalk},
    {"lockers", Surface::lockers},
    {"drinks", Surface::drinks},
    {"forest", Surface::forest},
    {"court", Surface::court},
    {"glass", Surface::glass},
    {"marking", Surface::marking},
    {"fallen", Surface::fallen},
    {"cards", Surface::cards},
    {"halo", Surface::halo},
    {"beam", Surface::beam},
    // people
    {"skin", Surface::skin},
    {"hair", Surface::hair},
    {"thin", Surface::thin},
    {"shoe", Surface::shoe},
    {"blazer", Surface::blazer},
    {"shirt", Surface::shirt},
    {"cardigan", Surface::cardigan},
    {"sailor", Surface::sailor},
    {"track", Surface::track},
    {"sleeve", Surface::sleeve},
    {"skirt", Surface::skirt},
    {"trackLeg", Surface::trackLeg},
    {"apron", Surface::apron},
    {"robe", Surface::robe},
    {"knit", Surface::knit},
};

/// The colour of a shape. Named colours go into the palette while there is room, so that they can be replaced.
Paint paintOf(Mesh& mesh, const Data& colourWord, Paint otherwise) {
    if (!colourWord.present()) return otherwise;
    Paint paint = otherwise;
    paint.rgb = readColour(colourWord, otherwise.rgb);
    std::string name = colourWord.asText();
    auto known = std::find(mesh.colours.begin(), mesh.colours.end(), name);
    // Palette numbers begin at 1, and 0 means that the colour can't be replaced. With one colour
    // known, a new name gets 2; a ninth name gets 0 and keeps just its `rgb`. The number is worked
    // out before `push_back`, which may invalidate `known`.
    paint.palette =
        known == mesh.colours.end() && mesh.colours.size() >= 8 ? 0 : uint8_t(known - mesh.colours.begin() + 1);
    if (known == mesh.colours.end() && paint.palette) mesh.colours.push_back(name);
    return paint;
}

void addWall(Mesh& mesh, const Data& line, float height, float thick, Paint paint, Paint top) {
    std::vector<Data> points = line.list();
    auto point = [](const Data& data) {
        std::vector<Data> two = data.list();
        if (two.size() != 2) data.complain("a point of a wall is [x, z]");
        // After the report a bad point becomes the origin, so the wall can still be built.
        return two.size() == 2 ? vec3(two[0].asNumber(), 0, two[1].asNumber()) : vec3(0);
    };
    // Written with `i + 1` because `size() - 1` would wrap around for an empty list. Fewer than
    // two points give no wall.
    for (size_t i = 0; i + 1 < points.size(); i++) {
        vec3 a = point(points[i]), b = point(points[i + 1]);
        mat4 old = mesh.at;
        mesh.at = mesh.at * glm::translate(mat4(1), (a + b) / 2.f) * glm::mat4_cast(yaw(yawOf(b - a)));
        // Each stretch is longer by one thickness, half at either end, which fills the corners.
        // From [0, 0] to [3, 0] with 0.2 the box is 3.2 long.
        mesh.box(vec3(0), {thick, height, glm::distance(a, b) + thick}, paint, top);
        mesh.at = old;
    }
}

// Builds one shape at `mesh.at`. The first form found in the order of the tests wins, and a
// mistake in its numbers leaves before anything is added.
void addOne(Mesh& mesh, const Data& shape) {
    Paint paint = paintOf(mesh, shape.field("colour"), {colour("white")});
    paint.surface = readSurface(shape.field("surface"));
    // 0 stands for "not said"; the round forms then use their own defaults.
    int sides = shape.whole("sides", 0);
    auto facing = [&](vec3 otherwise) { return normalized(shape.triple("facing", otherwise)); };
    // The upright axis can't serve as "up" for a board that lies flat, because it would be
    // parallel to the normal.
    auto upFor = [](vec3 normal) { return std::abs(normal.y) > 0.9f ? vec3(0, 0, 1) : vec3(0, 1, 0); };

    if (shape.has("box")) {
        Paint top = paintOf(mesh, shape.field("top"), paint);
        // Passing the surface of the sides matters: without it, a box with no "topSurface" would
        // get a plain top.
        top.surface = readSurface(shape.field("topSurface"), paint.surface);
        mesh.box(vec3(0), shape.triple("box"), paint, top);
    } else if (shape.has("bar")) {
        std::vector<Data> ends = shape.field("bar").list(), radii = shape.field("radius").list();
        if (ends.size() != 2) return shape.complain("a bar goes from one point to another: [[x, y, z], [x, y, z]]");
        // A single radius holds for both ends; two make the bar taper.
        float a = radii.empty() ? 0.05f : radii[0].asNumber(), b = radii.size() > 1 ? radii[1].asNumber() : a;
        mesh.bar(ends[0].asTriple(), ends[1].asTriple(), a, b, paint, sides ? sides : 6, shape.flag("closed"));
    } else if (shape.has("ball")) {
        mesh.ball(vec3(0), shape.triple("ball"), paint, sides ? sides : 12);
    } else if (shape.has("disc")) {
        mesh.disc(vec3(0), facing({0, 1, 0}), shape.number("disc"), paint, sides ? sides : 20);
    } else if (shape.has("lathe")) {
        std::vector<vec2> profile;
        for (const Data& step : shape.field("lathe").list()) {
            std::vector<Data> two = step.list();
            if (two.size() != 2) return step.complain("a step of a lathe is [height, radius]");
            profile.push_back({two[0].asNumber(), two[1].asNumber()});
        }
        mesh.lathe(vec3(0), profile, paint, sides ? sides : 12);
        // The inner side has as many sides as the outer one, so that both meet at the rim.
        if (paint.surface != Surface::glass && isOpenBowl(profile))
            mesh.lathe(vec3(0), insideOf(profile), paint, sides ? sides : 12);
    } else if (shape.has("board")) {
        vec2 size = shape.pair("board");
        vec3 normal = facing({0, 0, -1});
        mesh.board(vec3(0), normal, upFor(normal), size.x, size.y, paint);
    } else if (shape.has("quad")) {
        std::vector<Data> corners = shape.field("quad").list();
        if (corners.size() != 4) return shape.complain("a quad has four corners");
        mesh.quad(corners[0].asTriple(), corners[1].asTriple(), corners[2].asTriple(), corners[3].asTriple(), paint);
    } else if (shape.has("ground")) {
        std::vector<Data> edge = shape.field("ground").list();
        if (edge.size() != 4) return shape.complain("ground is [x0, z0, x1, z1]");
        mesh.ground(edge[0].asNumber(), edge[1].asNumber(), edge[2].asNumber(), edge[3].asNumber(), 0, paint);
    } else if (shape.has("wall")) {
        Paint top = paintOf(mesh, shape.field("top"), paint);
        top.surface = readSurface(shape.field("topSurface"), paint.surface);
        addWall(mesh, shape.field("wall"), shape.number("height", 2.4f), shape.number("thick", 0.2f), paint, top);
    } else if (shape.has("crown")) {
        // Without a "shade", the crown's own colour is darkened towards a deep green.
        Paint shade = paintOf(mesh, shape.field("shade"), {mixColours(paint.rgb, 0x204030, 0.45f)});
        addCrown(mesh, shape.triple("crown"), shape.whole("cards", 40), paint, shade);
    } else if (shape.has("sign")) {
        vec2 size = shape.pair("sign");
        vec3 normal = facing({0, 0, -1});
        addSign(mesh, vec3(0), normal, size.x, size.y, shape.text("text"), paint);
    } else if (shape.has("mesh")) {
        std::string name = shape.text("mesh");
        if (!meshes::has(name)) return shape.complain("there is no mesh " + name);
        // This is a copy, because the vertices are changed below and the builder's mesh must stay
        // as it is.
        Mesh other = *meshes::get(name, shape);
        for (Vertex& v : other.vertices) {
            v.position = vec3(mesh.at * vec4(v.position, 1));
            // The upper 3x3 part turns the normal without moving it. That is right for turns and
            // even scaling, but uneven scaling would need the inverse transpose.
            v.normal = normalized(glm::mat3(mesh.at) * v.normal);
            // The numbers point into the other mesh's list of colours and would pick wrong names
            // from this one's.
            v.palette = 0;
        }
        return mesh.append(other);  // its fields are up to the builder
    } else {
        return shape.complain(
            "this shape has no form: box, bar, ball, disc, lathe, board, quad, ground, wall, crown, sign or mesh");
    }
    // Comes last, when the fields of the chosen form have been read.
    shape.complainAboutRest("a shape");
}
}  // namespace

// Leaves `surface` untouched if the name is unknown; `readSurface` relies on that to return its
// default.
bool surfaceNamed(std::string_view name, Surface& surface) {
    for (auto [known, one] : surfaceNames)
        if (name == known) return surface = one, true;
    return false;
}

Surface readSurface(const Data& data, Surface otherwise) {
    if (data.present() && !surfaceNamed(data.asText(), otherwise))
        data.complain("there is no surface " + data.asText());
    return otherwise;
}

void addShapes(Mesh& mesh, const Data& list) {
    for (const Data& shape : list.list()) {
        const mat4 before = mesh.at;
        const mat4 place = glm::translate(mat4(1), shape.triple("at")) * glm::mat4_cast(shape.turn("turn"));
        std::vector<vec3> shifts{vec3(0)};  // several rows make a grid
        for (const Data& row : shape.field("repeat").list()) {
            // The copy is needed because `shifts` grows in the loop below, which would invalidate
            // its iterators. A row of 5 and a row of 3 give 15 places; a count of 1 or less adds
            // none.
            const std::vector<vec3> once = shifts;
            const vec3 step = row.triple("step");
            for (int i = 1; i < row.whole("count", 1); i++)
                for (vec3 shift : once) shifts.push_back(shift + step * float(i));
        }
        for (vec3 shift : shifts) {
            // The shift stands left of `place`, so rows run along the axes of the surroundings and
            // don't turn with the shape.
            mesh.at = before * glm::translate(mat4(1), shift) * place;
            addOne(mesh, shape);
        }
        mesh.at = before;
    }
}
