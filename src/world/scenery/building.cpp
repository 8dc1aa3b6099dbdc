/*
 * Turns the description of a building into colliders, one body mesh, door leaves and window panes,
 * and answers which room a place is in. A `Plan` reads the data and cuts rooms, doors and windows,
 * in this order, out of solid blocks; the order of the cuts numbers the spaces, and paints are
 * looked up by that number. `builtFrom` keeps the result, so buildings that share data share the
 * work. `Building::read` then creates the objects and enters the building in `houses`, which the
 * queries at the end search.
 */
#include "world/scenery/building.h"

#include <map>

#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/nav/nav_area.h"
#include "engine/physics/physics.h"
#include "engine/render/colours.h"
#include "engine/render/renderer.h"
#include "engine/render/shapes.h"
#include "engine/render/signs.h"
#include "engine/scene/scene.h"
#include "world/scenery/builders/carving.h"
#include "world/scenery/builders/plan_words.h"

namespace {
ComponentType<Building> building("Building");
// Entries can become empty: `isHomeAt` skips those, and `indoorsAt` removes them.
std::vector<Ref<Building>> houses;  ///< all buildings in the scene

struct Rect {
    float x0 = 0, z0 = 0, x1 = 0, z1 = 0;
    // 0 stands for the common height `Plan::high`. Such a block also gets ledges, while one with
    // its own height gets none.
    float top = 0;  ///< height of a block that differs from the others
};
// Takes four numbers for the edges and, if there is a fifth, the height of the block.
Rect readOutline(const Data& data) {
    const vec4 edge = readRect(data);
    std::vector<Data> numbers = data.list();
    return {edge.x, edge.y, edge.z, edge.w, numbers.size() == 5 ? numbers[4].asNumber() : 0};
}

/// Colours that can differ between buildings of the same model: "Renderer": {"colours": {"walls": ...}}
enum : uint8_t { wallColour = 1, roofColour = 2, footColour = 3 };

/// Paint of the surfaces round a space.
struct Finish {
    // `dado` starts as a copy of the default walls and doesn't follow later changes of `walls`. It
    // shows only where `dadoHeight` is above 0.
    Paint walls{0xFFF8EA, Surface::smooth}, dado = walls, floor{0xD9AE78, Surface::boards},
                                            ceiling{0xFFFDF6, Surface::smooth};
    float dadoHeight = 0;  ///< 0: the walls have one colour
    bool open = false;     ///< no ceiling, and visible from outside
    bool lamps = true;
};
// Replaces just the fields that the data gives and keeps the rest of `finish`. In this way a room
// inherits what "inside" sets for the whole building.
Finish readFinish(const Data& data, Finish finish) {
    finish.walls.rgb = readColour(data.field("walls"), finish.walls.rgb);
    finish.walls.surface = readSurface(data.field("wallSurface"), finish.walls.surface);
    // A dado colour brings its own surface and height. This has to come before "dadoHeight" and
    // "dadoSurface" are read, so that those can overrule it. A room can drop an inherited dado
    // with "dadoHeight": 0.
    if (Data dado = data.field("dado"); dado.present()) {
        finish.dado = {readColour(dado, 0), Surface::boards};
        finish.dadoHeight = 0.85f;
    }
    finish.dadoHeight = data.number("dadoHeight", finish.dadoHeight);
    finish.dado.surface = readSurface(data.field("dadoSurface"), finish.dado.surface);
    finish.floor.rgb = readColour(data.field("floor"), finish.floor.rgb);
    finish.floor.surface = readSurface(data.field("floorSurface"), finish.floor.surface);
    finish.ceiling.rgb = readColour(data.field("ceiling"), finish.ceiling.rgb);
    finish.open = data.flag("open", finish.open);
    finish.lamps = data.flag("lamps", finish.lamps);
    return finish;
}

struct Room {
    Rect rect;
    float y = 0, height = 3;
    Finish finish;
    std::string windows;
    // Lower and upper edge of the windows, measured from the floor of the room.
    float sill = 0.9f, head = 2.6f;
    Box box() const { return {{rect.x0, y, rect.z0}, {rect.x1, y + height, rect.z1}}; }
};
struct Door {
    vec2 at{0};
    bool alongX = true;
    float width = 1, height = 2.1f, y = 0;
    std::string kind;
    std::string plate;  ///< text of the sign above the door
    vec3 plateOut{0};   ///< side to which the sign sticks out
    // The hole that the door cuts. It reaches 0.35 to both sides of `at`, so a door 1 wide makes a
    // hole 1 by 0.7 that passes through a wall up to 0.7 thick if `at` is in its middle.
    Box box() const {
        float half = width / 2, deep = 0.35f;
        vec3 reach = alongX ? vec3(half, 0, deep) : vec3(deep, 0, half), foot(at.x, y, at.y);
        return {foot - reach, foot + reach + vec3(0, height, 0)};
    }
};
/// A hole in an outer wall. `out` points to the outside.
struct Window {
    Box hole;
    vec3 out, face;  ///< `face`: middle of the hole on the outside of the wall
    float width, height;
    std::string name = "win";  ///< name of the pane
};
// North is +z and east is +x. A letter other than n, s and e counts as west, as it does in
// `edgeOf`.
vec3 wayOut(char side) {
    const float positive = side == 'n' || side == 'e' ? 1 : -1;
    return side == 'n' || side == 's' ? vec3(0, 0, positive) : vec3(positive, 0, 0);
}

Room readRoom(const Data& one, const Finish& usual) {
    Room room;
    room.rect = readOutline(one.field("rect"));
    room.y = one.number("y", 0);
    room.height = one.number("height", 3);
    room.finish = readFinish(one, usual);
    room.windows = one.text("windows");
    room.sill = one.number("sill", room.sill);
    // The usual head stays 0.2 below the ceiling: a room 2.5 high gets 2.3, one 3 high keeps 2.6.
    // A head given in the data is taken as it is.
    room.head = one.number("head", std::min(room.head, room.height - 0.2f));
    // Asking for the field marks it as read, or the next line would complain about it.
    one.has("name");  // read by `roomAt`
    one.complainAboutRest("a room");
    return room;
}
Door readDoor(const Data& one) {
    Door door;
    door.at = one.pair("at");
    door.alongX = one.text("along", "x") == "x";
    door.width = one.number("width", 1);
    door.height = one.number("height", door.height);
    door.y = one.number("y", 0);
    door.kind = one.text("kind");
    // The key is the side and the value the text, as in {"n": "Office"}. With several sides the
    // last one wins, since a door holds one plate.
    for (auto& [side, text] : one.field("plate").fields()) {
        door.plate = text.asText();
        door.plateOut = wayOut(side[0]);
    }
    one.complainAboutRest("a door");
    return door;
}
Window readWindow(const Data& one) {
    const vec2 at = one.pair("at"), size = one.pair("size");
    // `aside` runs along the wall. It is used for sizes, so its sign is removed.
    const vec3 out = wayOut(one.text("side", "n")[0]), aside = glm::abs(vec3(out.z, 0, out.x));
    // "y" is the lower edge and `face` the middle: with "y" 1 and a height of 1.4 the middle is at
    // 1.7.
    const vec3 face(at.x, one.number("y", 1) + size.y / 2, at.y);
    // "at" lies on the outer face, so the hole goes 0.35 into the wall and as far out of it. A
    // thicker wall wouldn't be cut through.
    const vec3 reach = aside * (size.x / 2) + vec3(0, size.y / 2, 0) + glm::abs(out) * 0.35f;
    const Window window{{face - reach, face + reach}, out, face, size.x, size.y, one.text("name", "win")};
    one.complainAboutRest("a window");
    return window;
}

/// The description of a building from its file, and the block from which it is cut.
struct Plan {
    std::vector<Rect> blocks;
    float low = 0, high = 3;
    Paint walls{0xF2E8D5}, foot, top{0xBFB9B0}, trim{0xFAF6EE};
    // The default lies far below any usual wall, so without a foot the whole outside gets the
    // paint `walls`.
    float footHeight = -1000;  ///< height up to which the walls have the colour `foot`
    std::vector<float> ledges;
    std::vector<Room> rooms;
    std::vector<Door> doors;
    std::vector<Window> windows;
    Carving carving;
    // Runs in step with the cuts in `carving`: a cut without its entry here would shift the paint
    // of the spaces after it.
    std::vector<Finish> finishes;  ///< by the number of the space

    explicit Plan(const Data& data);
    void addWindows(const Room& room);
};

// The order matters. Blocks come before the cuts, and rooms are cut before doors and windows
// because `addFaces` finds a room by its space number. Doors and the windows from the file are
// known before `addWindows` runs, so that the automatic windows can keep clear of them.
Plan::Plan(const Data& data) {
    for (const Data& block : data.field("blocks").list()) blocks.push_back(readOutline(block));
    low = data.number("from", -0.3f);
    high = data.number("to", 3);
    walls = {readColour(data.field("walls"), walls.rgb), readSurface(data.field("wallSurface"), Surface::plain)};
    if (Data colour = data.field("foot"); colour.present()) {
        foot = {readColour(colour, 0), readSurface(data.field("footSurface"), Surface::tiles)};
        foot.palette = footColour;
        footHeight = data.number("footHeight", 0.9f);
    }
    top.rgb = readColour(data.field("top"), top.rgb);
    trim.rgb = readColour(data.field("trim"), trim.rgb);
    walls.palette = wallColour;
    for (const Data& ledge : data.field("ledges").list()) ledges.push_back(ledge.asNumber());

    // All blocks start at `low`, while a block's own top replaces `high`.
    for (const Rect& b : blocks) carving.addBlock({{b.x0, low, b.z0}, {b.x1, b.top ? b.top : high, b.z1}});
    // A face gets one paint, chosen by its middle. Dividing at this height keeps a face from
    // spanning both foot and wall. The dado of a room is divided for the same reason.
    if (foot.rgb != 0xFFFFFF) carving.divideAt(footHeight);
    // Fills the numbers below the first space, so that a space number can be used as the index
    // without subtracting.
    finishes.resize(Carving::firstSpace);
    const Finish usual = readFinish(data.field("inside"), {});
    for (const Data& one : data.field("rooms").list()) {
        const Room& room = rooms.emplace_back(readRoom(one, usual));
        carving.cut(room.box());
        if (room.finish.dadoHeight > 0) carving.divideAt(room.y + room.finish.dadoHeight);
        finishes.push_back(room.finish);
    }
    // The paint inside openings. The sides of a doorway look like the trim, and its floor like the
    // usual floor.
    Finish way = usual;
    way.walls = trim;
    // Must be 0, even if "inside" has a dado: for a space with a dado `addFaces` looks up a room,
    // and an opening has none.
    way.dadoHeight = 0;
    for (const Data& one : data.field("doors").list()) {
        carving.cut(doors.emplace_back(readDoor(one)).box());
        finishes.push_back(way);
    }
    for (const Data& one : data.field("windows").list()) windows.push_back(readWindow(one));
    for (const Room& room : rooms) addWindows(room);
    // Changed after the doors have taken their copies, so the trim covers the bottom of window
    // openings but not the floor of doorways.
    way.floor = trim;
    for (const Window& window : windows) {
        carving.cut(window.hole);
        finishes.push_back(way);
    }
}

/// The edge of a rectangle on this side.
float edgeOf(const Rect& r, char side) {
    if (side == 'n') return r.z1;
    if (side == 's') return r.z0;
    return side == 'e' ? r.x1 : r.x0;
}

// Divides the chosen walls of a room into equal bays and puts a window in the middle of each,
// unless something is in the way. The results join `windows`, so rooms handled later keep clear of
// them too.
void Plan::addWindows(const Room& room) {
    for (char side : room.windows) {
        const bool alongX = side == 'n' || side == 's';
        const Rect& r = room.rect;
        const float inner = edgeOf(r, side);
        float outer = inner;  // the outer face of the block behind this wall
        for (const Rect& b : blocks) {
            const float edge = edgeOf(b, side);
            // Compares the position of the edges on this one axis, and the last block that fits
            // wins. A room ending at 4.7 in a block ending at 5 gets 5. If no block is near, the
            // wall counts as having no thickness.
            if (std::abs(edge - inner) < 0.7f) outer = edge;
        }
        const float from = alongX ? r.x0 : r.z0, to = alongX ? r.x1 : r.z1;
        // Rounds to the nearest number of bays about 2.9 wide. A wall of 10 gives 3 bays of 3.33.
        const int count = std::max(1, int((to - from) / 2.9f + 0.5f));
        // The pier between windows is 0.6, or a quarter of a narrow bay: a bay of 3.33 has a
        // window of 2.73, a bay of 2 has one of 1.5.
        const float bay = (to - from) / float(count), width = bay - std::min(0.6f, bay / 4);
        const vec3 out = wayOut(side);
        for (int k = 0; k < count; k++) {
            const float middle = from + (float(k) + 0.5f) * bay;
            // The hole goes 0.02 past both faces of the wall, so that no thin skin is left by
            // rounding.
            vec3 a = alongX ? vec3(middle - width / 2, 0, std::min(inner, outer) - 0.02f)
                            : vec3(std::min(inner, outer) - 0.02f, 0, middle - width / 2);
            vec3 b = alongX ? vec3(middle + width / 2, 0, std::max(inner, outer) + 0.02f)
                            : vec3(std::max(inner, outer) + 0.02f, 0, middle + width / 2);
            a.y = room.y + room.sill, b.y = room.y + room.head;
            // Asks for 0.2 of wall to the sides, but nothing above or below: a window may sit
            // directly over a door.
            auto inTheWay = [&](const Box& d) {
                return d.low.x < b.x + 0.2f && d.high.x > a.x - 0.2f && d.low.z < b.z + 0.2f && d.high.z > a.z - 0.2f &&
                       d.low.y < b.y && d.high.y > a.y;
            };
            // A bay that is blocked stays empty. The other windows keep their places and aren't
            // moved together.
            if (std::any_of(doors.begin(), doors.end(), [&](const Door& door) { return inTheWay(door.box()); }) ||
                std::any_of(windows.begin(), windows.end(), [&](const Window& w) { return inTheWay(w.hole); }))
                continue;
            vec3 face = alongX ? vec3(middle, (a.y + b.y) / 2, outer) : vec3(outer, (a.y + b.y) / 2, middle);
            windows.push_back({{a, b}, out, face, width, b.y - a.y});
        }
    }
}

/// Adds walls, floors and ceilings, each with the paint of the space in front of it.
void addFaces(Mesh& mesh, const Plan& plan) {
    // The paints in use. `look` fills this while `faces` runs, and the loop below reads it by the
    // number stored in a face.
    std::vector<Paint> looks;
    // Equal paints must get equal numbers, so that the number alone tells whether two faces look
    // the same.
    auto numberOf = [&](Paint paint) {
        for (size_t i = 0; i < looks.size(); i++)
            if (looks[i].rgb == paint.rgb && looks[i].surface == paint.surface && looks[i].palette == paint.palette)
                return int(i);
        looks.push_back(paint);
        return int(looks.size()) - 1;
    };
    // Chooses the paint for a face from the space in front of it. `axis` is the direction of its
    // normal, with 1 for y, and `side` the sign.
    auto look = [&](int16_t space, int axis, float side, vec3 middle) {
        if (space == Carving::outside) {
            // Outside, a face that looks up is the top of a block. One that looks down has no
            // paint, and -1 must not reach the loop below, where the number is an index.
            if (axis == 1) return side > 0 ? numberOf(plan.top) : -1;
            return numberOf(middle.y < plan.footHeight ? plan.foot : plan.walls);
        }
        const Finish& finish = plan.finishes[size_t(space)];
        // A face that looks up is the floor of the space, one that looks down its ceiling.
        if (axis == 1) return numberOf(side > 0 ? finish.floor : finish.ceiling);
        if (finish.dadoHeight > 0) {
            // Works because rooms are cut first: the first space is `rooms[0]`. Doors and windows
            // never get here, as their dado height is 0.
            const Room& room = plan.rooms[size_t(space - Carving::firstSpace)];
            if (middle.y < room.y + finish.dadoHeight) return numberOf(finish.dado);
        }
        return numberOf(finish.walls);
    };
    for (const Carving::Face& f : plan.carving.faces(look)) {
        // Overlap, so that no light shines through the joints between long and short faces.
        constexpr float seam = 0.002f;
        // The middle stays and the size grows, so a face 3 wide becomes 3.004 and overlaps its
        // neighbours by 0.002 on both sides.
        vec3 normal(0), size = f.high - f.low + 2 * seam, middle = (f.low + f.high) / 2.f;
        normal[f.axis] = f.side;
        Paint paint = looks[size_t(f.look)];
        if (f.axis == 1)
            mesh.board(middle, normal, {0, 0, 1}, size.x, size.z, paint);
        else
            mesh.board(middle, normal, {0, 1, 0}, f.axis == 0 ? size.z : size.x, size.y, paint);
    }
}

/// Adds a slab to the outside of a wall. Its top and bottom faces get normals that point outwards, or the light of the
/// rooms behind would fall on them.
void addSill(Mesh& mesh, vec3 foot, vec3 size, vec3 out, Paint paint) {
    // Vertices from here on belong to the new box. Those before it must keep their normals.
    const size_t first = mesh.vertices.size();
    mesh.box(foot, size, paint);
    for (size_t v = first; v < mesh.vertices.size(); v++)
        if (vec3& normal = mesh.vertices[v].normal; std::abs(glm::dot(normal, normalized(out))) < 0.5f)
            normal = normalized(normal * 0.5f + out);
}

void addWindowFrames(Mesh& mesh, const Plan& plan) {
    const Paint frame{plan.trim.rgb, Surface::smooth};
    for (const Window& w : plan.windows) {
        const vec3 aside = glm::abs(vec3(w.out.z, 0, w.out.x)), up(0, 1, 0), deep = glm::abs(w.out);
        const vec3 foot = w.face - up * (w.height / 2);
        // The sill covers the edge of the wall.
        addSill(mesh, foot - up * 0.1f, aside * (w.width + 0.24f) + up * 0.11f + deep * 0.3f, w.out, plan.trim);
        // Rounds to panes about 1.5 wide: a window of 2.73 gets 2 panes and so 3 uprights.
        const int panes = std::max(1, int(w.width / 1.5f + 0.5f));
        const vec3 inside = foot - w.out * 0.09f;
        for (int k = 0; k <= panes; k++) {
            // An upright is 0.06 wide. Taking this off the width keeps the outer two within the
            // hole.
            float along = (float(k) / float(panes) - 0.5f) * (w.width - 0.06f);
            mesh.box(inside + aside * along, (aside + deep) * 0.06f + up * w.height, frame, frame, false);
        }
        mesh.box(inside + up * (w.height * 0.72f), aside * w.width + (up + deep) * 0.05f, frame);
    }
}

/// Adds door frames, and the signs above the doors.
void addDoorFrames(Mesh& mesh, const Plan& plan) {
    for (const Door& door : plan.doors) {
        // Closes the gaps round the leaves.
        if (door.kind == "sliding" || door.kind == "door" || door.kind == "double") {
            const Paint wood{door.kind == "double" ? plan.trim.rgb : 0xB98A5E, Surface::smooth};
            const vec3 along = door.alongX ? vec3(1, 0, 0) : vec3(0, 0, 1), through = vec3(1, 0, 1) - along;
            const vec3 foot(door.at.x, door.y, door.at.y);
            // The posts stand centred on the edges of the opening, so half of their 0.12 covers
            // the gap beside the leaf and the other half lies in the wall.
            for (float side : {-0.5f, 0.5f})
                mesh.box(foot + along * side * door.width, (along * 0.12f + through * 0.24f) + vec3(0, door.height, 0),
                         wood);
            mesh.box(foot + vec3(0, door.height - 0.06f, 0),
                     along * (door.width + 0.12f) + through * 0.24f + vec3(0, 0.12f, 0), wood);
            // The threshold closes the gap below the leaves.
            mesh.box(foot, along * door.width + through * 0.24f + vec3(0, 0.018f, 0), wood);
        }
        if (door.plate.empty()) continue;
        const vec3 out = door.plateOut, along = glm::abs(vec3(out.z, 0, out.x));
        // The plate sticks out at right angles to the wall, beside the opening and above it. It is
        // 0.86 long and starts 0.19 from `at`, since its middle is 0.62 out.
        const vec3 foot =
            vec3(door.at.x, door.y + door.height + 0.14f, door.at.y) + out * 0.62f + along * (door.width / 2 + 0.1f);
        mesh.box(foot, along * 0.04f + glm::abs(out) * 0.86f + vec3(0, 0.34f, 0), {plan.trim.rgb, Surface::smooth});
        // One sign on each side of the board, so that it can be read from both directions along
        // the wall.
        for (float side : {1.f, -1.f})
            addSign(mesh, foot + along * side * 0.025f + vec3(0, 0.17f, 0), along * side, 0.82f, 0.3f, door.plate,
                    {0x4D6A94, Surface::sign});
    }
}

void addLedges(Mesh& mesh, const Plan& plan) {
    for (float y : plan.ledges)
        for (const Rect& b : plan.blocks) {
            // A block with its own height is left out, whatever the height of the ledge.
            if (b.top) continue;
            const vec3 middle((b.x0 + b.x1) / 2, y, (b.z0 + b.z1) / 2);
            const float wide = b.x1 - b.x0 + 0.2f, deep = b.z1 - b.z0 + 0.2f;
            for (float s : {-0.5f, 0.5f}) {
                // For a block 10 deep `deep` is 10.2 and the slab is centred at 5.05. It runs from
                // 4.98 to 5.12, sunk a little into the wall so that no gap shows.
                addSill(mesh, middle + vec3(0, 0, s * (deep - 0.1f)), {wide, 0.22f, 0.14f}, {0, 0, 2 * s}, plan.trim);
                addSill(mesh, middle + vec3(s * (wide - 0.1f), 0, 0), {0.14f, 0.22f, deep}, {2 * s, 0, 0}, plan.trim);
            }
        }
}

/// Adds rows of lamps under the ceilings.
void addLamps(Mesh& mesh, const Plan& plan) {
    for (const Room& room : plan.rooms) {
        const Rect& r = room.rect;
        const float wide = r.x1 - r.x0, deep = r.z1 - r.z0;
        // Floors under 6 in area, such as cupboards, stay without a lamp.
        if (room.finish.open || !room.finish.lamps || wide * deep < 6) continue;
        // Rounds down, but gives at least one. A room of 8 by 5 gets 2 columns and 1 row, with
        // lamps 2 and 6 from its edge.
        const int columns = std::max(1, int(wide / 3.6f)), rows = std::max(1, int(deep / 3.6f));
        // The long side of a lamp follows the long side of the room.
        const vec3 size = wide > deep ? vec3(1.3f, 0.07f, 0.24f) : vec3(0.24f, 0.07f, 1.3f);
        // A lamp is 0.07 high and starts 0.08 below the ceiling. The 0.01 between them keeps the
        // two surfaces from flickering.
        for (int i = 0; i < columns; i++)
            for (int j = 0; j < rows; j++)
                mesh.box({r.x0 + wide * (float(i) + 0.5f) / float(columns), room.y + room.height - 0.08f,
                          r.z0 + deep * (float(j) + 0.5f) / float(rows)},
                         size, {0xFAF6EE, Surface::lamp});
    }
}

/// Adds painted windows to storeys without rooms.
void addPainted(Mesh& mesh, const Plan& plan, const Data& row) {
    const float y = row.number("y"), height = row.number("height", 1.4f);
    for (const Rect& b : plan.blocks)
        for (char side : row.text("sides")) {
            const bool alongX = side == 'n' || side == 's';
            const float length = alongX ? b.x1 - b.x0 : b.z1 - b.z0, face = edgeOf(b, side);
            const vec3 out = wayOut(side);
            // Rounds down: a wall of 10 gets 3 windows, spread evenly. A short wall still gets
            // one.
            const int count = std::max(1, int(length / 3.2f));
            for (int k = 0; k < count; k++) {
                const float along = (alongX ? b.x0 : b.z0) + length * (float(k) + 0.5f) / float(count);
                const vec3 at = alongX ? vec3(along, y, face) : vec3(face, y, along),
                           aside = glm::abs(vec3(out.z, 0, out.x));
                mesh.board(at + out * 0.03f + vec3(0, height / 2, 0), out, {0, 1, 0}, 1.7f, height,
                           {plan.trim.rgb, Surface::windows});
                // "y" is the lower edge of the window, and the top of this slab ends exactly
                // there.
                addSill(mesh, at - vec3(0, 0.12f, 0), aside * 1.95f + glm::abs(out) * 0.3f + vec3(0, 0.12f, 0), out,
                        plan.trim);
                addSill(mesh, at + vec3(0, height, 0), aside * 1.95f + glm::abs(out) * 0.2f + vec3(0, 0.1f, 0), out,
                        plan.trim);
            }
        }
}

/// Adds a gable roof: tiles on two slopes.
void addRoof(Mesh& mesh, const Plan& plan, const Data& roof) {
    const Paint tiles{readColour(roof.field("colour"), 0xB9584A), readSurface(roof.field("surface"), Surface::roof),
                      roofColour};
    const bool alongX = roof.text("ridge", "x") == "x";
    const float rise = roof.number("rise", 2), over = roof.number("eaves", 0.5f);
    for (const Rect& b : plan.blocks) {
        // The code below treats the ridge as running along x. Where it runs along z, `mesh.at`
        // turns the whole roof, and the old value is put back before the next block.
        const mat4 old = mesh.at;
        vec3 middle((b.x0 + b.x1) / 2, plan.high, (b.z0 + b.z1) / 2);
        float length = alongX ? b.x1 - b.x0 : b.z1 - b.z0, half = (alongX ? b.z1 - b.z0 : b.x1 - b.x0) / 2;
        mesh.at = old * glm::translate(mat4(1), middle) * glm::mat4_cast(yaw(alongX ? 0.f : 90.f));
        // `drop` continues the slope past the wall: with a half width of 4, a rise of 2 and eaves
        // of 0.5 the edge hangs 0.25 below the top of the wall.
        const float e = length / 2, drop = -over * rise / half, out = half + over, side = e + 0.25f;
        for (float s : {-1.f, 1.f}) {
            // `s` flips both x and z, which is a half turn and not a mirror image. The corners
            // therefore keep their order, and both slopes face outwards.
            const vec3 a(side * s, drop, out * s), c(-side * s, drop, out * s);  // left and right, seen from outside
            const vec3 top(-side * s, rise, 0), top2(side * s, rise, 0), thick(0, 0.16f, 0);
            mesh.quad(a + thick, c + thick, top + thick, top2 + thick, tiles);
            // The same slope with its corners in reverse order, so that it faces down.
            mesh.quad(c, a, top2, top, {plan.trim.rgb, Surface::smooth});  // visible from below
            mesh.quad(a, c, c + thick, a + thick, plan.trim);
            vec3 wall(e * s, 0, 0);
            vec3 front = wall + vec3(0, 0, half), back = wall - vec3(0, 0, half), peak = wall + vec3(0, rise, 0);
            // Here `s` changes x alone, so the order of the corners has to be swapped by hand to
            // make both gable ends face outwards.
            if (s > 0)
                mesh.quad(back, front, peak, peak, plan.walls);
            else
                mesh.quad(front, back, peak, peak, plan.walls);
        }
        mesh.box({0, rise + 0.05f, 0}, {length + 0.6f, 0.2f, 0.3f}, {tiles.rgb, Surface::smooth, roofColour});
        mesh.at = old;
    }
}

/// Collects roofs, porches and slabs for the collider on which people land, and which the camera can't pass.
void addCovers(Mesh& mesh, const Plan& plan, const Data& data) {
    // This mesh is never drawn: `builtFrom` takes just its positions and indices, so paints don't
    // matter here.
    if (Data roof = data.field("roof"); roof.present()) addRoof(mesh, plan, roof);
    for (const Data& shape : data.field("shapes").list()) {
        const vec3 size = shape.triple("box"), at = shape.triple("at");
        // Low or narrow things are no cover: both horizontal sides have to be above 1.2, and the
        // bottom above 1.8.
        const bool overHeads = at.y > 1.8f && std::min(size.x, size.z) > 1.2f;
        // A shape that is repeated or turned is left out, because a single upright box at "at"
        // wouldn't match what is drawn.
        if (overHeads && !shape.has("repeat") && !shape.has("turn")) mesh.box(at, size, {});
    }
}

/// The mesh of a window pane. From outside it shows sky and curtains; from inside it is invisible and lets sunlight in.
/// Panes of the same size share a mesh.
MeshRef pane(const Window& window, Paint paint) {
    // Created once and never deleted, so the meshes stay for the rest of the program.
    static auto* known = new std::map<std::tuple<int, int, uint32_t, Surface>, MeshRef>;
    // Sizes are cut to hundredths: widths of 1.231 and 1.238 both give 123 and use the mesh of
    // whichever came first. A new key starts with an empty reference, which is filled below.
    MeshRef& mesh = (*known)[{int(window.width * 100), int(window.height * 100), paint.rgb, paint.surface}];
    if (mesh) return mesh;
    Mesh glass;
    constexpr float rim = 0.02f;  // overlap with the wall, so that no dark gap shows beside the glass
    glass.board({0, 0, 0}, {0, 0, 1}, {0, 1, 0}, window.width + rim, window.height + rim, paint);
    return mesh = meshes::keep(std::move(glass));
}

/// The parts that all buildings from the same data share.
struct Built {
    std::vector<Box> boxes;
    std::vector<Door> doors;
    std::vector<vec3> covers;
    // Indices into `covers`, for the collider's mesh.
    std::vector<uint32_t> coverCorners;
    std::vector<Window> windows;
    Paint glass;
    MeshRef body;
};
const Built& builtFrom(const Data& data) {
    static auto* known = new std::map<const Data::Json*, Built>;
    // The key is the address of the data, not its content. It must therefore stay in place as long
    // as buildings are made from it. Equal text at two addresses is built twice.
    auto [found, fresh] = known->try_emplace(&data.json());
    // A map doesn't move its entries when others are added, so callers can hold on to this
    // reference.
    Built& built = found->second;
    if (!fresh) return built;
    const Plan plan(data);
    built.boxes = plan.carving.boxes();
    built.doors = plan.doors;
    built.windows = plan.windows;
    built.glass = {plan.trim.rgb, Surface::windows};
    if (data.text("panes") == "clear") built.glass = {0xBFE0EA, Surface::glass};
    Mesh covers, body;
    addCovers(covers, plan, data);
    for (const Vertex& v : covers.vertices) built.covers.push_back(v.position);
    built.coverCorners = covers.indices;
    // The order gives the numbers `wallColour`, `roofColour` and `footColour`, counted from 1.
    body.colours = {"walls", "roof", "foot"};
    // Boxes, doors, windows and covers are complete by now. Without drawing, the body stays an
    // empty mesh, and collisions work as usual.
    if (drawsNothing()) {
        built.body = meshes::keep(std::move(body));
        return built;
    }
    addFaces(body, plan);
    addWindowFrames(body, plan);
    addDoorFrames(body, plan);
    addLedges(body, plan);
    addLamps(body, plan);
    if (Data roof = data.field("roof"); roof.present()) addRoof(body, plan, roof);
    for (const Data& row : data.field("painted").list()) addPainted(body, plan, row);
    if (Data more = data.field("shapes"); more.present()) addShapes(body, more);
    built.body = meshes::keep(std::move(body));
    return built;
}
}  // namespace

void Building::read(const Data& data) {
    const Built& built = builtFrom(data);
    for (const char* word :  // marks these fields as read: the first building of this kind has read them
         {"blocks", "from", "to", "walls", "wallSurface", "foot", "footSurface", "footHeight", "top", "trim", "inside",
          "rooms", "doors", "windows", "panes", "roof", "shapes", "ledges", "painted"})
        data.has(word);
    // One collider for each solid box that is left after the cuts, so people can walk through the
    // openings.
    for (const Box& box : built.boxes)
        object().add<Collider>()->setShape(Collider::Shape::box, box.high - box.low, (box.low + box.high) / 2.f);
    if (!built.covers.empty()) {
        ObjectRef covers = createObject("covers", object());
        covers->add<NavShape>();  // keeps people's paths off the roofs
        covers->add<Collider>()->setMesh(built.covers, built.coverCorners);
    }
    for (const Door& door : built.doors) {
        // A door of these kinds is just a hole.
        if (door.kind.empty() || door.kind == "open") continue;
        ObjectRef leaf = create("doors/" + door.kind, object());
        // The leaf is scaled from a model taken as 1 wide and 2.1 high: a height of 2.52 gives a
        // factor of 1.2.
        leaf->setLocalPose({door.at.x, door.y, door.at.y}, yaw(door.alongX ? 0.f : 90.f),
                           {door.width, door.height / 2.1f, 1});
    }
    houses.emplace_back(this);
    isHome = data.flag("home");
    // The rooms are read again here, as the kept parts don't hold them. A room without its own
    // floor surface gets the one from "inside", or boards.
    const Surface usual = readSurface(data.field("inside").field("floorSurface"), Surface::boards);
    for (const Data& one : data.field("rooms").list()) {
        const vec4 rect = readRect(one.field("rect"));
        const float floor = one.number("y", 0);
        rooms.push_back({one.text("name"),
                         {rect.x, floor, rect.y},
                         {rect.z, floor + one.number("height", 3), rect.w},
                         readSurface(one.field("floorSurface"), usual)});
    }
    // A ball round all rooms, with which `roomAt` rejects distant places quickly. Rooms that fill
    // 10 by 3 by 8 have a diagonal of 13.15, so the reach is 6.58 + 0.5 = 7.08.
    if (!rooms.empty()) {
        constexpr float margin = 0.5f;
        vec3 low = rooms[0].low, high = rooms[0].high;
        for (const Room& room : rooms) low = glm::min(low, room.low), high = glm::max(high, room.high);
        middle_ = (low + high) / 2.f;
        reach_ = glm::distance(low, high) / 2 + margin;
    }
    if (built.body) object().getOrAdd<Renderer>()->setMesh(built.body);
    for (const Window& window : built.windows) {
        ObjectRef glass = createObject(window.name, object());
        // The pane sits 0.003 outside the wall, so that its overlapping rim isn't in the same
        // plane.
        glass->setLocalPose(window.face + window.out * 0.003f, yaw(yawOf(window.out)));
        glass->add<Collider>()->setShape(Collider::Shape::box, {window.width, window.height, 0.05f});
        // The pane has its collider by now, so it stops things even where nothing is drawn.
        if (drawsNothing()) continue;
        auto renderer = glass->add<Renderer>();
        renderer->castsShadow = false;
        renderer->setMesh(pane(window, built.glass));
    }
}

namespace {
/// A place in the coordinates of the building's rooms.
vec3 placeIn(const Building& house, vec3 place) { return house.object().toLocal(place) + vec3(0, 0.1f, 0); }

// `near` widens the room to the sides but not up or down, so a place on the next storey doesn't
// count as near. The limits themselves belong to the room.
bool isIn(const Building::Room& room, vec3 at, float near = 0) {
    const vec3 round(near, 0, near);
    return glm::all(glm::greaterThanEqual(at, room.low - round)) && glm::all(glm::lessThanEqual(at, room.high + round));
}
}  // namespace

// Follows both pointers without a test, so the caller must know that a room was found. The place
// is raised by 0.1 first, so that feet level with the floor, or slightly below it, count as
// inside.
bool Indoors::holds(vec3 place, float near) const { return isIn(*room, placeIn(*house, place), near); }

const Building::Room* Building::roomAt(vec3 place, float near) const {
    // Widening a room by `near` moves its corners by about 1.4 times as much. Twice `near` is
    // enough not to reject them.
    if (glm::distance(object().toWorld(middle_), place) > reach_ + 2 * near) return nullptr;
    const vec3 at = placeIn(*this, place);
    // Where rooms overlap or touch, the first in the file wins.
    for (const Room& room : rooms)
        if (isIn(room, at, near)) return &room;
    return nullptr;
}

bool isHomeAt(vec3 place, float near) {
    return std::ranges::any_of(
        houses, [&](const Ref<Building>& house) { return house && house->isHome && house->roomAt(place, near); });
}

// Finds out whether someone stands on top of a home, by looking for its rooms below.
bool isOnHome(vec3 place) {
    constexpr float highest = 8, step = 1, eaves = 1;
    // Tries 1 to 7 below the place. At 6.2 over a room that ends at 5, the first try gives 5.3
    // with the raise in `placeIn` and misses; the second gives 4.3 and hits.
    for (float down = step; down < highest; down += step)
        if (isHomeAt(place - vec3(0, down, 0), eaves)) return !isHomeAt(place);
    return false;
}

Indoors indoorsAt(vec3 place) {
    // Has to come first, as the loop below uses the references without testing them.
    std::erase_if(houses, [](const Ref<Building>& house) { return !house; });
    for (const Ref<Building>& house : houses)
        if (const Building::Room* room = house->roomAt(place)) return {house.get(), room};
    return {};
}
