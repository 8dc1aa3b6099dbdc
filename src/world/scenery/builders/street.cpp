// Small things of the streets.
#include "engine/files/data.h"
#include "engine/render/mesh.h"
#include "world/scenery/builders/plan_words.h"

namespace {

/// Posts with three wires between them. Fields: "from", "to", "every".
const MeshBuilder wires("wires", [](Mesh& mesh, const Data& data) {
    const vec3 from = readPoint(data.field("from")), to = readPoint(data.field("to"));
    // The 0.01 keeps rounding from losing a span: 100 apart with "every" 25 gives 4.01, so 4 spans
    // and 5 posts. A remainder widens the spans: 60 apart gives 2 spans of 30. Points closer than
    // "every" still get one span.
    const int count = std::max(1, int(glm::distance(from, to) / data.number("every", 25) + 0.01f));
    const vec3 along = normalized(to - from), aside(along.z, 0, -along.x);
    const Paint post{0x8F8A86, Surface::smooth}, wire{0x2E3550, Surface::smooth};
    for (int k = 0; k <= count; k++) {
        vec3 at = blend(from, to, float(k) / float(count));
        mesh.bar(at, at + vec3(0, 8, 0), 0.15f, 0.1f, post, 6);
        mesh.bar(at + vec3(0, 7.3f, 0) - aside * 0.9f, at + vec3(0, 7.3f, 0) + aside * 0.9f, 0.05f, 0.05f, post, 4);
        // Posts 1, 4, 7 and so on, counted from 0, carry this extra piece.
        if (k % 3 == 1)
            mesh.bar(at + aside * 0.35f + vec3(0, 5.6f, 0), at + aside * 0.35f + vec3(0, 6.5f, 0), 0.22f, 0.22f, post,
                     8, true);
        // There is one post more than there are spans, so the last post has no wires leading on.
        if (k == count) break;
        const vec3 next = blend(from, to, float(k + 1) / float(count));
        for (float side : {-0.8f, 0.f, 0.8f}) {
            vec3 last = at + aside * side + vec3(0, 7.4f, 0);
            for (int part = 1; part <= 5; part++) {
                float t = float(part) / 5;
                // The sag is zero at t = 0 and t = 1, so the wire is back at 7.4 when it meets the
                // next post. At t = 0.4 and 0.6 it is 2.4 * 0.24 = 0.58, the lowest points drawn.
                vec3 here = blend(at, next, t) + aside * side + vec3(0, 7.4f - 2.4f * t * (1 - t), 0);
                mesh.bar(last, here, 0.014f, 0.014f, wire, 3);
                last = here;
            }
        }
    }
});

// Draws in its own coordinates, with the front wheel towards +x, by changing `mesh.at`. The old
// value is put back at the end, or the next bicycle would be placed relative to this one.
void bicycle(Mesh& mesh, vec3 at, uint32_t rgb) {
    const mat4 old = mesh.at;
    mesh.at = old * glm::translate(mat4(1), at) * glm::mat4_cast(euler(5, 90, 0));
    const Paint ink{0x2E3550, Surface::smooth}, frame{rgb, Surface::smooth}, metal{0x8E9AA6, Surface::smooth};
    const mat4 upright = mesh.at;
    for (float x : {-0.52f, 0.52f}) {
        mesh.at = upright * glm::translate(mat4(1), vec3(x, 0.33f, 0));
        // Four bars through the hub, 45 degrees apart, look like eight spokes.
        for (int spoke = 0; spoke < 4; spoke++) {
            const vec3 end = 0.31f * vec3(std::cos(float(spoke) * 0.7854f), std::sin(float(spoke) * 0.7854f), 0);
            mesh.bar(-end, end, 0.004f, 0.004f, metal, 3);
        }
        // This turn is for the tyre alone, so the spokes come before it. The profile repeats its
        // first point to close the ring.
        mesh.at = mesh.at * glm::mat4_cast(euler(90, 0, 0));
        mesh.lathe({0, 0, 0},
                   {{-0.012f, 0.305f}, {-0.014f, 0.33f}, {0.014f, 0.33f}, {0.012f, 0.305f}, {-0.012f, 0.305f}}, ink,
                   18);
    }
    mesh.at = upright;
    const vec3 pedal(-0.08f, 0.3f, 0), seat(-0.22f, 0.82f, 0), front(0.36f, 0.8f, 0), back(-0.52f, 0.33f, 0),
        fork(0.52f, 0.33f, 0);
    for (auto [a, b] : {std::pair{pedal, seat},
                        {pedal, front},
                        {seat - vec3(0, 0.12f, 0), front},
                        {pedal, back},
                        {back, seat},
                        {fork, front + vec3(-0.03f, 0.16f, 0)}})
        mesh.bar(a, b, 0.02f, 0.02f, frame, 4);
    mesh.bar(front + vec3(-0.05f, 0.18f, -0.24f), front + vec3(-0.05f, 0.18f, 0.24f), 0.014f, 0.014f, metal, 4);
    mesh.box(seat, {0.26f, 0.06f, 0.14f}, {0x8A5B3C});
    mesh.box(front + vec3(0.19f, -0.04f, 0), {0.24f, 0.19f, 0.3f}, {0xC9A878});
    mesh.at = old;
}
const MeshBuilder bicycles("bicycles", [](Mesh& mesh, const Data&) {
    const uint32_t colours[] = {0xE8574A, 0x3FA39B, 0x4F86C6, 0xFFC45A, 0x8E9AA6, 0xF2A0B5};
    // Places 0.72 apart from -1.8 to 1.8. The count must match the list of colours.
    for (int k = 0; k < 6; k++) bicycle(mesh, {-1.8f + float(k) * 0.72f, 0, 0}, colours[k]);
    mesh.bar({-2.2f, 0.35f, 0.7f}, {2.2f, 0.35f, 0.7f}, 0.03f, 0.03f, {0x8E9AA6, Surface::smooth}, 5);
});
}  // namespace
