/*
 * Lays out the level ground as a list of rectangles in which later ones win, and derives from it
 * the colliders, the visible mesh, the road markings and the lanes that keep walkers off the
 * streets. `Ground::read` collects areas, road strips and squares in that order, then copies them
 * to `patches`, with the floors of buildings on top. `patches` is shared by the whole program and
 * replaced on each read; `surfaceAt` searches it from the end. The mesh is carved from the same
 * slabs as the colliders, so both have the same holes.
 */
#include "world/scenery/ground.h"

#include <map>

#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/nav/nav_area.h"
#include "engine/physics/physics.h"
#include "engine/render/colours.h"
#include "engine/render/renderer.h"
#include "engine/render/shapes.h"
#include "engine/scene/scene.h"
#include "world/scenery/builders/carving.h"
#include "world/scenery/builders/plan_words.h"

namespace {
ComponentType<Ground> ground("Ground");

constexpr float thick = 0.35f, stripes = 3.2f;  ///< width of a pedestrian crossing

// The vec4 holds x0, z0, x1, z1, so its y and w are z coordinates. Height is ignored, and a point
// exactly on an edge is outside.
struct Area {
    vec4 rect;  ///< edges of the area: x0, z0, x1, z1
    int look;
    bool holds(vec3 p) const { return p.x > rect.x && p.x < rect.z && p.z > rect.y && p.z < rect.w; }
};

struct Roads {
    float width = 7.6f, pavement = 3;
    std::vector<std::pair<vec2, vec2>> lines;
    std::vector<vec2> crossings;
    // Widens a street by `half` on all sides, its ends included, whichever end comes first: from
    // (0, 0) to (100, 0) with 3.8 gives -3.8, -3.8, 103.8, 3.8.
    vec4 strip(size_t i, float half) const {
        vec2 low = glm::min(lines[i].first, lines[i].second) - half,
             high = glm::max(lines[i].first, lines[i].second) + half;
        return {low.x, low.y, high.x, high.y};
    }
    /// The number of streets on which a point lies.
    int over(vec2 p, float more = 0) const {
        int count = 0;
        for (size_t i = 0; i < lines.size(); i++) count += Area{strip(i, width / 2 + more), 0}.holds({p.x, 0, p.y});
        return count;
    }
};

struct Patch {
    Area area;
    Surface surface;
};
std::vector<Patch> patches;  ///< later ones cover earlier ones

/// Adds road markings: dashes along the middle, and pedestrian crossings.
void addMarkings(Mesh& mesh, const Roads& roads) {
    const Paint white{0xFAF6EE, Surface::smooth};
    // Lifts the paint 12 mm above the ground at height 0, so that the two don't flicker.
    constexpr float above = 0.012f;
    auto nearCrossing = [&](vec2 p) {
        return std::any_of(roads.crossings.begin(), roads.crossings.end(),
                           [&](vec2 c) { return glm::distance(c, p) < 4; });
    };
    for (auto [a, b] : roads.lines) {
        // Swapping the two parts gives the direction across a street that runs along x or z. The
        // sign doesn't matter, as `aside` is only used through glm::abs.
        const vec2 along = glm::normalize(b - a), aside(along.y, along.x);
        auto dash = [&](vec2 middle, float length, float width) {
            vec2 half = glm::abs(along) * length / 2.f + glm::abs(aside) * width / 2.f;
            mesh.ground(middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y, above, white);
        };
        for (float t = 2.5f; t < glm::distance(a, b) - 1; t += 5) {
            vec2 p = a + along * t;
            // The street itself counts as one, so a count of two means another street within 2 m,
            // and the dash is left out at the junction.
            if (roads.over(p, 2) < 2 && !nearCrossing(p)) dash(p, 2.4f, 0.14f);
        }
        for (vec2 c : roads.crossings) {
            // `reach` is how far the crossing lies beside the middle line, `past` how far along it
            // from the street's midpoint. For a street from (0, 0) to (40, 0) and a crossing at
            // (10, 0.4) they add up to 0.4 and 10, within the limits of 1 and 20.
            vec2 reach = glm::abs(c - a) * glm::abs(aside), past = glm::abs(c - (a + b) / 2.f) * glm::abs(along);
            if (reach.x + reach.y > 1 || past.x + past.y > glm::distance(a, b) / 2) continue;
            // Steps across the street while each stripe runs along it. A width of 7.6 gives 8
            // stripes, from -3.3 to 3.35.
            for (float s = -roads.width / 2 + 0.5f; s < roads.width / 2; s += 0.95f)
                dash(c + glm::abs(aside) * s, stripes, 0.48f);
        }
    }
}

/// The kinds of ground by name.
struct Kinds {
    std::vector<Paint> looks;
    // Maps a name to its index in `looks`, which is what Area::look holds. std::less<> lets `find`
    // take a string_view without making a string.
    std::map<std::string, int, std::less<>> numbers;

    explicit Kinds(const Data& data) {
        for (auto& [name, kind] : data.fields()) {
            numbers[name] = int(looks.size());
            looks.push_back({readColour(kind.field("colour"), 0), readSurface(kind.field("surface"))});
        }
    }
    int numberOf(const Data& where, std::string_view name) const {
        const auto found = numbers.find(name);
        if (found != numbers.end()) return found->second;
        where.complain("there is no kind of ground called " + std::string(name));
        // An unknown name is reported and gets the first kind that was read.
        return 0;
    }
};

Roads readRoads(const Data& street) {
    Roads roads;
    roads.width = street.number("width", roads.width);
    roads.pavement = street.number("pavement", roads.pavement);
    for (const Data& line : street.field("lines").list()) {
        const std::vector<Data> ends = line.list();
        if (ends.size() == 2)
            roads.lines.push_back({readPair(ends[0]), readPair(ends[1])});
        else
            line.complain("a street is [[x, z], [x, z]]");
    }
    for (const Data& one : street.field("crossings").list()) roads.crossings.push_back(readPair(one));
    return roads;
}

/// Keeps people off a street in the navigation mesh, except at pedestrian crossings.
void keepOff(Object& ground, const Roads& roads, size_t line) {
    constexpr float toes = 0.5f;
    const vec4 strip = roads.strip(line, roads.width / 2 + toes);
    // Index of the longer side, 0 for x and 1 for z. Adding 2 gives the far edge on the same axis,
    // which is how addLane replaces both ends.
    const int along = strip.z - strip.x > strip.w - strip.y ? 0 : 1;
    auto addLane = [&](float from, float to) {
        vec4 lane = strip;
        lane[along] = from;
        lane[along + 2] = to;
        auto area = createObject("street", ground)->add<NavArea>();
        area->centre = {(lane.x + lane.z) / 2, 0, (lane.y + lane.w) / 2};
        area->size = {lane.z - lane.x, 1, lane.w - lane.y};
    };
    std::vector<float> gaps;
    // A crossing only opens a gap if it lies on exactly one street; in a junction it would open a
    // way into the other street's lanes.
    for (vec2 c : roads.crossings)
        if (Area{strip, 0}.holds({c.x, 0, c.y}) && roads.over(c) == 1) gaps.push_back(c[along]);
    std::sort(gaps.begin(), gaps.end());
    float from = strip[along];
    // Needs the gaps sorted, as `from` moves along the street. With a strip from -4.3 to 104.3 and
    // a crossing at 30, the lanes are -4.3 to 28.4 and 31.6 to 104.3.
    for (float gap : gaps) {
        addLane(from, gap - stripes / 2);
        from = gap + stripes / 2;
    }
    addLane(from, strip[along + 2]);
}

Box slab(vec4 rect) { return {{rect.x, -thick, rect.y}, {rect.z, 0, rect.w}}; }

/// The visible top of the ground. The last area that covers a place determines its look.
Mesh surfaceOf(const Carving& carving, const std::vector<Area>& areas, const std::vector<Paint>& looks) {
    // Gives -1 to sides and undersides, and to places no area holds. The loop below uses `look` as
    // an index, so it relies on `faces` leaving those out.
    auto look = [&](int16_t, int axis, float side, vec3 middle) {
        if (axis != 1 || side < 0) return -1;
        for (size_t i = areas.size(); i-- > 0;)
            if (areas[i].holds(middle)) return areas[i].look;
        return -1;
    };
    Mesh mesh;
    for (const Carving::Face& f : carving.faces(look))
        mesh.ground(f.low.x, f.low.z, f.high.x, f.high.z, 0, looks[size_t(f.look)]);
    return mesh;
}
}  // namespace

Surface Ground::surfaceAt(vec3 place) {
    // Runs backwards, so the last patch that holds the place decides. Floors were added last and
    // win over the ground around them.
    for (size_t i = patches.size(); i-- > 0;)
        if (patches[i].area.holds(place)) return patches[i].surface;
    return Surface::sand;  // the shore, and places nobody reaches
}

void Ground::read(const Data& data) {
    const Kinds kinds(data.field("kinds"));
    std::vector<Area> areas;
    const auto readAreas = [&](const Data& list) {
        for (const Data& one : list.list()) {
            areas.push_back({readRect(one.field("rect")), kinds.numberOf(one, one.text("kind"))});
            one.has("name");
            one.complainAboutRest("an area");
        }
    };
    readAreas(data.field("areas"));
    Roads roads;
    if (const Data street = data.field("roads"); street.present()) {
        roads = readRoads(street);
        for (size_t i = 0; i < roads.lines.size(); i++) keepOff(object(), roads, i);
        // The kinds are the outer loop on purpose: all pavements come before all kerbs and
        // streets, so no pavement covers another street at a junction. With a width of 7.6 and a
        // pavement of 3 the strips reach 6.8, 4 and 3.8 m from the middle, which leaves 0.2 m of
        // kerb in sight.
        for (auto [more, kind] : {std::pair{roads.pavement, "pavement"}, {0.2f, "kerb"}, {0.f, "street"}})
            for (size_t i = 0; i < roads.lines.size(); i++)
                areas.push_back({roads.strip(i, roads.width / 2 + more), kinds.numberOf(street, kind)});
    }
    readAreas(data.field("squares"));
    std::vector<vec4> floors;
    for (const Data& floor : data.field("floors").list()) floors.push_back(readRect(floor));

    patches.clear();
    for (const Area& a : areas) patches.push_back({a, kinds.looks[size_t(a.look)].surface});
    for (vec4 floor : floors) patches.push_back({{floor, 0}, Surface::boards});

    Carving carving;
    for (const Area& a : areas) carving.addBlock(slab(a.rect));
    for (const Data& hole : data.field("holes").list()) carving.cut(slab(readRect(hole)));
    for (const Box& box : carving.boxes())
        object().add<Collider>()->setShape(Collider::Shape::box, box.high - box.low, (box.low + box.high) / 2.f);
    if (drawsNothing()) return;

    // The floors are cut only after the colliders were made from the carving. Cut earlier, they
    // would be holes to fall through and not just places left undrawn.
    for (vec4 floor : floors) carving.cut(slab(floor));
    Mesh mesh = surfaceOf(carving, areas, kinds.looks);
    addMarkings(mesh, roads);
    object().getOrAdd<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
}
