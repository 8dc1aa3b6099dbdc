/*
 * Turns plan data into solid stretches of fence with openings at the gates, and one mesh for the
 * look. A table gives each kind its default size and a function that draws a straight stretch
 * along +z. `Fence::read` picks the kind, cuts each segment of the line at the gates that lie on
 * it, and hands what remains to `piece`, which makes a child object with a collider and then draws
 * into the shared mesh. `mesh.at` must be set before each drawing, since it moves the shape to its
 * place in the fence's own space.
 */
#include "world/scenery/fence.h"

#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/nav/nav_area.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "world/scenery/builders/plan_words.h"

namespace {
ComponentType<Fence> fence("Fence");

constexpr uint32_t white = 0xFAF6EE, brick = 0xB8705A, ink = 0x2E3550, teal = 0x3FA39B, wood = 0xC99762;

// `height` is a default that the data can override. `thick` is the depth of the collider, not of
// what is drawn: the posts of a rail are 0.07 m deep, but its collider is 0.15 m.
struct Kind {
    const char* name;
    float height, thick;
    float opaque;                                           ///< height below which nobody sees through
    void (*build)(Mesh& mesh, float length, float height);  ///< along +z, from 0 to `length`
    uint32_t post;                                          ///< colour of the posts beside a gate; 0 none
};

void bars(Mesh& mesh, float length, float low, float high, Paint paint, float every,
          std::initializer_list<float> rails) {
    // Rounds to the nearest number of spans and stretches them to fit, so that a post stands at
    // both ends: 5 m with a post every 2 m gives 3 spans of 1.67 m and 4 posts. The minimum of one
    // span prevents a division by zero on short pieces.
    const int count = std::max(1, int(length / every + 0.5f));
    for (int k = 0; k <= count; k++)
        mesh.box({0, low, length * float(k) / float(count)}, {0.07f, high - low, 0.07f}, paint, paint, false);
    for (float y : rails) mesh.box({0, y, length / 2}, {0.05f, 0.06f, length}, paint);
}

// The rail must stay second, because kindNamed falls back on kinds[1].
const Kind kinds[] = {
    {"school", 1.9f, 0.4f, 0.97f,
     [](Mesh& mesh, float length, float height) {
         mesh.box({0, 0, length / 2}, {0.36f, 0.85f, length}, {brick, Surface::tiles}, {white});
         mesh.box({0, 0.85f, length / 2}, {0.5f, 0.12f, length}, {white});
         // The bars start where the 0.85 m of bricks and the 0.12 m of coping end, at 0.97 m,
         // which is also the opaque height of this kind.
         bars(mesh, length, 0.97f, height, {ink, Surface::smooth}, 1.6f, {1.1f, 1.45f, height - 0.06f});
     },
     brick},
    {"rail", 1.1f, 0.15f, 0,
     [](Mesh& mesh, float length, float height) {
         bars(mesh, length, 0, height, {white, Surface::smooth}, 2, {height / 2, height - 0.06f});
     },
     0},
    {"iron", 1.6f, 0.15f, 0,
     [](Mesh& mesh, float length, float height) {
         bars(mesh, length, 0, height, {ink, Surface::smooth}, 0.5f, {0.2f, height - 0.2f});
     },
     white},
    {"hedge", 1.5f, 0.8f, 1.5f,
     [](Mesh& mesh, float length, float height) {
         mesh.box({0, 0, length / 2}, {0.24f, height * 0.6f, length}, {0x5C9450, Surface::grass});
         // The seed is the length in millimetres, so that a hedge gets the same leaves whenever it
         // is built with the same length.
         Chance chance(uint32_t(length * 1000));
         const int count = std::max(1, int(length / (height * 0.3f)));
         for (int k = 0; k < count; k++)
             for (float side : {-1.f, 0.f, 1.f}) {  // leaves on both sides and on top
                 const float up = side == 0 ? chance(0.68f, 0.78f) : chance(0.25f, 0.6f);
                 mesh.card({side * 0.3f, height * up, length * (float(k) + chance(0.2f, 0.8f)) / float(count)},
                           normalized({side, 0.7f, 0}), height * chance(0.32f, 0.4f), chance(0, 6.28f),
                           {mixColours(0x4F8A4B, 0x7FB04F, up), Surface::cards});
             }
     },
     0},
    {"net", 8, 0.5f, 0,
     [](Mesh& mesh, float length, float height) {
         const int count = std::max(1, int(length / 6 + 0.5f));
         for (int k = 0; k <= count; k++) {
             float z = length * float(k) / float(count);
             mesh.bar({0, 0, z}, {0, height, z}, 0.08f, 0.06f, {teal, Surface::smooth}, 5);
         }
         // The extra 0.1 m keeps rounding from dropping the top wire: at a height of 8 m the wires
         // lie at 1.3, 2.64, 3.98, 5.32, 6.66 and 8 m.
         for (float y = 1.3f; y < height + 0.1f; y += 1.34f)
             mesh.bar({0, y, 0}, {0, y, length}, 0.02f, 0.02f, {teal, Surface::smooth}, 3);
     },
     0},
    {"boards", 1.8f, 0.12f, 1.8f,
     [](Mesh& mesh, float length, float height) {
         mesh.box({0, 0.1f, length / 2}, {0.05f, height - 0.1f, length}, {wood, Surface::boards});
         bars(mesh, length, 0, height + 0.05f, {0x8A5B3C, Surface::smooth}, 2.4f, {height - 0.04f});
     },
     0},
};

const Kind& kindNamed(const Data& data) {
    std::string name = data.text("kind", "rail");
    for (const Kind& kind : kinds)
        if (name == kind.name) return kind;
    data.complain("there is no fence called " + name);
    return kinds[1];
}

}  // namespace

void Fence::read(const Data& data) {
    const Kind& kind = kindNamed(data);
    opaque = kind.opaque;
    const float height = data.number("height", kind.height);
    const bool trigger = data.flag("trigger");
    constexpr float sky = 60;
    const float high = trigger ? sky : height;  // triggers also notice people who fly over
    struct Gate {
        vec3 at;
        float width;
    };
    std::vector<Gate> gates;
    for (const Data& one : data.field("gates").list()) {
        gates.push_back({readPoint(one.field("at")), one.number("width", 2)});
        one.has("name");
    }
    std::vector<vec3> line;
    for (const Data& point : data.field("line").list()) line.push_back(readPoint(point));

    Mesh mesh;
    // Builds the stretch from a to b. Those shorter than 0.1 m are skipped, which also catches the
    // empty ones that gates leave behind. The child object sits at the middle, where its box is
    // centred, while the drawing starts at a, since the build functions run from 0 to `length`.
    // The collider comes first, so it exists even if nothing is drawn.
    auto piece = [&](vec3 a, vec3 b) {
        const float length = glm::distance(a, b);
        if (length < 0.1f) return;
        ObjectRef part = createObject(object().name(), object());
        part->setLayer(object().layer());
        part->setLocalPose((a + b) / 2.f, yaw(yawOf(b - a)));
        auto wall = part->add<Collider>();
        wall->setShape(Collider::Shape::box, {kind.thick, high, length}, {0, high / 2, 0});
        if (trigger) wall->setTrigger(true);
        if (drawsNothing()) return;
        mesh.at = glm::translate(mat4(1), a) * glm::mat4_cast(yaw(yawOf(b - a)));
        kind.build(mesh, length, height);
    };
    for (size_t i = 0; i + 1 < line.size(); i++) {
        const vec3 a = line[i], b = line[i + 1], along = normalized(b - a);
        const float length = glm::distance(a, b);
        std::vector<std::pair<float, float>> open;  // gaps in the fence
        for (const Gate& gate : gates) {
            // Projects the gate on the segment; it counts if it is at most 0.5 m beside it and
            // between its ends. On a segment from x = 0 to 10, a gate at x = 4 with a width of 2
            // opens the gap from 3 to 5.
            float at = glm::dot(gate.at - a, along);
            if (glm::distance(a + along * at, gate.at) > 0.5f || at < 0 || at > length) continue;
            open.push_back({at - gate.width / 2, at + gate.width / 2});
            if (!kind.post) continue;
            for (float side : {-1.f, 1.f}) {
                // The centre is 0.3 m outside the gap, so a small post, 0.6 m wide, just touches
                // its edge. Large posts are 1 m wide and reach 0.2 m into it: an 8 m gate has 7.6
                // m between them.
                mesh.at = glm::translate(mat4(1), a + along * (at + side * (gate.width / 2 + 0.3f)));
                const bool large = gate.width > 5;
                const float wide = large ? 1.0f : 0.6f, high = height + (large ? 0.6f : 0.2f);
                mesh.box({0, 0, 0}, {wide, high, wide}, {kind.post, Surface::tiles}, {white});
                mesh.box({0, high, 0}, {wide + 0.24f, 0.16f, wide + 0.24f}, {white});
                if (large) mesh.box({0, high + 0.16f, 0}, {0.4f, 0.3f, 0.4f}, {0xFFF0D0, Surface::lamp});
                // The camera can pass through the post.
                ObjectRef post = createObject("gatepost", object());
                post->setLayer(Layer::item);
                post->setLocalPose(vec3(mesh.at[3]), yaw(0));
                post->add<NavShape>()->use = nav::Use::solid;
                post->add<Collider>()->setShape(Collider::Shape::box, {wide, high, wide}, {0, high / 2, 0});
            }
        }
        // The walk below goes from a to b and needs the gaps in order of their start. With one gap
        // from 3 to 5 on 10 m it builds 0 to 3, then 5 to 10. If a gap starts before the last one
        // ended, std::max makes the piece between them empty.
        std::sort(open.begin(), open.end());
        float from = 0;
        for (auto [start, end] : open) {
            piece(a + along * from, a + along * std::max(from, start));
            from = end;
        }
        piece(a + along * from, b);
    }
    if (mesh.triangles()) object().getOrAdd<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
}
