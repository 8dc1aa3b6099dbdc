// Houses and streets of the suburb. Hundreds of them are visible at once, so each has few faces.
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/mesh.h"
#include "world/scenery/builders/plan_words.h"

namespace {
constexpr uint32_t trim = 0xFAF6EE;
// Positions in the list `mesh.colours`, counted from 1. Both must keep the same order.
enum : uint8_t { wallColour = 1, roofColour = 2 };

/// Walls with a row of windows on each storey. The front faces +z.
void storeys(Mesh& mesh, vec2 size, int count, float height, Paint walls) {
    const float top = height * float(count), x = size.x / 2, z = size.y / 2;
    mesh.box({0, 0, 0}, {size.x, top, size.y}, walls);
    for (int k = 0; k < count; k++)
        for (float side : {1.f, -1.f}) {
            // With a storey of 2.7 the middle is at 1.51 and the window is 1.24 high, so it spans
            // 0.89 to 2.13 above the floor.
            const float y = height * (float(k) + 0.56f);
            mesh.board({0, y, side * (z + 0.03f)}, {0, 0, side}, {0, 1, 0}, size.x - 1.4f, height * 0.46f,
                       {trim, Surface::windows});
            // The side walls have no windows on the ground floor unless the building has more than
            // three storeys.
            if (count > 3 || k > 0)
                mesh.board({side * (x + 0.03f), y, 0}, {side, 0, 0}, {0, 1, 0}, size.y - 2, height * 0.46f,
                           {trim, Surface::windows});
        }
}

/// A house. "size": [7, 6], "storeys": 2, "roof": "gable", "hip" or "flat". The colours "walls" and "roof" can be
/// changed.
const MeshBuilder house("suburb house", [](Mesh& mesh, const Data& data) {
    mesh.colours = {"walls", "roof"};
    const vec2 size = data.pair("size", {7, 6});
    const int count = data.whole("storeys", 2);
    const std::string roof = data.text("roof", "gable");
    const Paint walls{readColour(data.field("walls"), 0xE9E0D0), Surface::plain, wallColour};
    // "roof" in the data is the shape, so the starting colour is read from "tiles".
    const Paint tiles{readColour(data.field("tiles"), 0x7A8090), Surface::roof, roofColour};
    constexpr float height = 2.7f;
    const float x = size.x / 2, z = size.y / 2, top = height * float(count);
    storeys(mesh, size, count, height, walls);
    mesh.board({-x * 0.45f, 1.05f, z + 0.05f}, {0, 0, 1}, {0, 1, 0}, 1, 2.1f, {0x8A5B3C, Surface::boards});
    mesh.box({-x * 0.45f, 2.3f, z + 0.5f}, {1.8f, 0.14f, 1}, tiles);
    if (data.flag("balcony")) {
        mesh.box({x * 0.35f, height, z + 0.5f}, {size.x * 0.5f, 0.14f, 1}, {trim});
        mesh.box({x * 0.35f, height + 0.14f, z + 0.97f}, {size.x * 0.5f, 0.8f, 0.06f}, {trim});
    }
    if (roof == "flat") {
        mesh.box({0, top, 0}, {size.x + 0.3f, 0.4f, size.y + 0.3f}, {trim}, {0xBFB9B0});
        return;
    }
    // A hip roof has a shorter ridge: a house 7 wide loses 2.1 at each end, which leaves 2.8. The
    // negative value of a gable roof lets the ridge stick out 0.1 past the walls.
    const float over = 0.5f, rise = size.y * 0.34f, in = roof == "hip" ? size.x * 0.3f : -0.1f;
    const vec3 left(-x + in, top + rise, 0), right(x - in, top + rise, 0);
    // The eaves reach out 0.5 and hang 0.15 below the top of the walls. With the default size the
    // slope still passes 0.16 above the edge of the wall, so the wall doesn't poke through the
    // tiles.
    const float ex = x + over, ez = z + over, low = top - 0.15f;
    mesh.quad({ex, low, ez}, {-ex, low, ez}, left, right, tiles);
    mesh.quad({-ex, low, -ez}, {ex, low, -ez}, right, left, tiles);
    if (roof == "hip") {
        // Repeating the last corner turns the quad into a triangle.
        mesh.quad({ex, low, -ez}, {ex, low, ez}, right, right, tiles);
        mesh.quad({-ex, low, ez}, {-ex, low, -ez}, left, left, tiles);
    } else {
        // The gable ends continue the walls in the same plane and paint, and start at `top`, not
        // at the lower eaves.
        mesh.quad({x, top, -z}, {x, top, z}, {x, top + rise, 0}, {x, top + rise, 0}, walls);
        mesh.quad({-x, top, z}, {-x, top, -z}, {-x, top + rise, 0}, {-x, top + rise, 0}, walls);
    }
});

/// An office building. "storeys": 5, "size": [15, 9], "sign": colour of the shop on the ground floor.
const MeshBuilder offices("suburb offices", [](Mesh& mesh, const Data& data) {
    mesh.colours = {"walls"};
    const vec2 size = data.pair("size", {15, 9});
    const int count = data.whole("storeys", 5);
    constexpr float height = 3.2f;
    const uint32_t sign = readColour(data.field("sign"), 0x3FA39B);
    const Paint walls{readColour(data.field("walls"), 0xDCE3E4), Surface::plain, wallColour};
    storeys(mesh, size, count, height, walls);
    for (float side : {1.f, -1.f}) {
        // At 0.06 from the wall it lies in front of the windows at 0.03, and it is wider than they
        // are, so it hides those of the ground floor.
        mesh.board({0, 1.4f, side * (size.y / 2 + 0.06f)}, {0, 0, side}, {0, 1, 0}, size.x - 1, 2.8f,
                   {sign, Surface::shopfront});
        mesh.box({0, 2.95f, side * (size.y / 2 + 0.3f)}, {size.x - 0.6f, 0.5f, 0.6f}, {sign});
    }
    const float top = height * float(count);
    mesh.box({0, top, 0}, {size.x + 0.3f, 0.7f, size.y + 0.3f}, {trim}, {0xBFB9B0});
    mesh.box({size.x * 0.25f, top + 0.7f, 0}, {3, 2.2f, 3}, walls);
});

/// A street along z with this "length", or a crossing with "arms" towards some of "nesw". Painted on the ground.
const MeshBuilder street("suburb street", [](Mesh& mesh, const Data& data) {
    constexpr float half = 3.8f, pavement = 3, reach = 15;
    const Paint asphalt{0x777A86, Surface::asphalt}, walk{0xCBBFAE, Surface::tiles}, white{trim, Surface::smooth};
    const float length = data.number("length", 0);
    const std::string arms = data.text("arms");
    auto strip = [&](float from, float to) {  // along z
        mesh.ground(-half, from, half, to, 0.03f, asphalt);
        mesh.ground(-half - pavement, from, -half, to, 0.05f, walk);
        mesh.ground(half, from, half + pavement, to, 0.05f, walk);
        // A length of 20 puts dashes at -8.7, -3.7, 1.3 and 6.3. The last one ends 1.3 before the
        // end, so the rhythm of 5 goes on in a second street of 20 laid behind this one.
        for (float z = from + 1.3f; z < to - 1.2f; z += 5) mesh.ground(-0.07f, z, 0.07f, z + 2.4f, 0.045f, white);
    };
    // A length wins over "arms".
    if (length > 0) return strip(-length / 2, length / 2);
    const mat4 old = mesh.at;
    for (size_t k = 0; k < 4; k++) {
        // The side is drawn as if it lay towards +z, and k quarter turns bring it to its place.
        // Starting from `old` keeps the turns from adding up.
        mesh.at = old * glm::mat4_cast(yaw(90.f * float(k)));
        if (arms.find("nesw"[k]) != arms.npos)
            strip(half + pavement, reach);
        else
            mesh.ground(-half - pavement, half, half + pavement, half + pavement, 0.05f, walk);
        mesh.ground(half, half, half + pavement, half + pavement, 0.05f, walk);
    }
    mesh.at = old;
    mesh.ground(-half, -half, half, half, 0.03f, asphalt);
    for (size_t k = 0; k < 4; k++) {
        mesh.at = old * glm::mat4_cast(yaw(90.f * float(k)));
        // An arm starts at half + pavement = 6.8, but the middle square ends at 3.8. This closes
        // the gap between them.
        if (arms.find("nesw"[k]) != arms.npos) mesh.ground(-half, half, half, half + pavement, 0.03f, asphalt);
    }
    mesh.at = old;
});
}  // namespace
