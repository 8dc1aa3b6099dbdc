// Lines painted on the ground: courts, fields and bases.
#include "engine/files/data.h"
#include "engine/render/mesh.h"

namespace {
// Lays flat strips and boxes on the ground at fixed x and z for the sports grounds. Each marking
// goes through `line`: `frame` calls it for four edges and `circle` for a run of chords, while the
// two builders supply the coordinates. Everything painted shares one height just over the ground,
// so crossing white lines merge.
constexpr float above = 0.013f;
const Paint white{0xFAF6EE, Surface::smooth};

/// A line of this width between two points on the ground.
void line(Mesh& mesh, vec2 a, vec2 b, float width = 0.1f, Paint paint = white) {
    // `along` is half a width long, and both ends are pushed out by it, so lines that meet at a
    // corner fill it. With width 0.1, a line from x = 0 to 1 covers -0.05 to 1.05. The points must
    // differ, or normalize divides by zero.
    vec2 along = glm::normalize(b - a) * width / 2.f, aside(-along.y, along.x);
    a -= along, b += along;
    auto at = [](vec2 p) { return vec3(p.x, above, p.y); };
    mesh.quad(at(a + aside), at(a - aside), at(b - aside), at(b + aside), paint);
}
void frame(Mesh& mesh, float x0, float z0, float x1, float z1, float width = 0.1f) {
    line(mesh, {x0, z0}, {x1, z0}, width);
    line(mesh, {x0, z1}, {x1, z1}, width);
    line(mesh, {x0, z0}, {x0, z1}, width);
    line(mesh, {x1, z0}, {x1, z1}, width);
}
void circle(Mesh& mesh, vec2 middle, float radius, float from = 0, float to = 360, float width = 0.1f) {
    // One chord for 15 degrees: 24 for a full circle, 12 for a half, and at least 4 for short
    // arcs.
    const int parts = std::max(4, int((to - from) / 15));
    auto on = [&](int k) {
        float a = glm::radians(from + (to - from) * float(k) / float(parts));
        return middle + vec2(std::sin(a), std::cos(a)) * radius;
    };
    for (int k = 0; k < parts; k++) line(mesh, on(k), on(k + 1), width);
}

const MeshBuilder fieldLines("field lines", [](Mesh& mesh, const Data&) {
    // tennis
    frame(mesh, -109, -77, -98, -53);
    frame(mesh, -107.6f, -71.4f, -99.4f, -58.6f);
    // The inner frame has these side lines only between its ends, so they are drawn again over the
    // full length.
    line(mesh, {-107.6f, -77}, {-107.6f, -53});
    line(mesh, {-99.4f, -77}, {-99.4f, -53});
    line(mesh, {-103.5f, -71.4f}, {-103.5f, -58.6f});
    // soccer
    frame(mesh, -88, -78, -51, -53, 0.13f);
    line(mesh, {-69.5f, -78}, {-69.5f, -53}, 0.13f);
    circle(mesh, {-69.5f, -65.5f}, 4.5f, 0, 360, 0.13f);
    frame(mesh, -88, -71.5f, -82, -59.5f, 0.13f);
    frame(mesh, -57, -71.5f, -51, -59.5f, 0.13f);
    // basketball
    frame(mesh, -87, -42.5f, -65, -28.5f);
    line(mesh, {-76, -42.5f}, {-76, -28.5f});
    circle(mesh, {-76, -35.5f}, 1.8f);
    for (float s : {-1.f, 1.f}) {
        frame(mesh, -76 + s * 11, -37.5f, -76 + s * 6.4f, -33.5f);
        // Angles start at +z and grow towards +x, so 180 to 360 bulges to -x. Both arcs thus open
        // towards the middle line.
        circle(mesh, {-76 + s * 9.6f, -35.5f}, 5.4f, s > 0 ? 180.f : 0.f, s > 0 ? 360.f : 180.f);
    }
});

/// The baseball field: grass, foul lines and bases.
const MeshBuilder ballPark("ball park", [](Mesh& mesh, const Data&) {
    const vec2 plate(-62, -105);
    auto away = [&](float yawDegrees, float reach) {
        float a = glm::radians(yawDegrees);
        return plate + vec2(std::sin(a), std::cos(a)) * reach;
    };
    line(mesh, plate, away(205, 45), 0.12f);
    line(mesh, plate, away(295, 45), 0.12f);
    const Paint lawn{0x78AC58, Surface::grass};
    // 3 mm below the paint, because the foul lines run along the lawn's edges and would flicker at
    // equal height.
    auto at = [](vec2 p) { return vec3(p.x, above - 0.003f, p.y); };
    for (int k = 0; k < 9; k++)  // the outfield
        mesh.quad(at(away(205 + float(k) * 10, 28)), at(away(205 + float(k) * 10, 45)),
                  at(away(215 + float(k) * 10, 45)), at(away(215 + float(k) * 10, 28)), lawn);
    for (float yaw : {205.f, 295.f}) {
        vec2 base = away(yaw, 19.4f);
        mesh.box({base.x, 0, base.y}, {0.45f, 0.08f, 0.45f}, white);
    }
    // The corner of the square opposite the plate: halfway between 205 and 295 degrees, at 19.4 *
    // sqrt(2) = 27.4.
    vec2 second = away(250, 27.4f);
    mesh.box({second.x, 0, second.y}, {0.45f, 0.08f, 0.45f}, white);
    mesh.box({plate.x, 0, plate.y}, {0.43f, 0.03f, 0.43f}, white);
    frame(mesh, plate.x - 0.6f, plate.y + 0.5f, plate.x + 1, plate.y + 1.7f, 0.08f);
    frame(mesh, plate.x - 0.6f, plate.y - 1.7f, plate.x + 1, plate.y - 0.5f, 0.08f);
});
}  // namespace
