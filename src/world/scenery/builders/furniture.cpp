// Furniture with many parts: bookshelves and a grand piano.
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/render/mesh.h"

namespace {
/// The books on the five boards of a shelf, with their spines to -z. "seed" selects which books.
const MeshBuilder books("books", [](Mesh& mesh, const Data& data) {
    constexpr uint32_t bindings[] = {0x8A4038, 0x3F5F86, 0x64845A, 0xC9A050, 0xE9DFC8,
                                     0x66527F, 0x46807E, 0x34405E, 0xB0614A};
    // All sizes and colours come from this one source in order, so an added or moved draw changes
    // every later book.
    Chance chance{uint32_t(data.whole("seed", 1)) * 7919};
    for (int row = 0; row < 5; row++) {
        // Boards are 0.38 m apart and books at most 0.31 m high, so they fit. Each row ends at a
        // different place.
        const float board = 0.1f + float(row) * 0.38f, end = chance(0.44f, 0.6f);
        float x = -0.56f;
        // Starts a book only with more than 0.09 m left, so the thickest, 0.1 m, passes `end` by
        // less than 0.01 m. The -1 matches no binding.
        for (int last = -1; x < end - 0.09f;) {
            int binding = int(chance(0, 8.99f));
            // Neighbours never share a colour: a repeat takes the next one, and 8 wraps to 0.
            if (binding == last) binding = (binding + 1) % 9;
            last = binding;
            const Paint paint{bindings[binding], Surface::smooth};
            const float thick = chance(0.06f, 0.1f), high = chance(0.2f, 0.31f);
            mesh.box({x + thick / 2, board, -0.15f}, {thick - 0.006f, high, chance(0.04f, 0.07f)}, paint, paint, false);
            x += thick;
        }
    }
});

/// A grand piano. The player sits at -z, and the keys are 0.77 m high.
const MeshBuilder piano("grand piano", [](Mesh& mesh, const Data&) {
    const Paint black{0x2B2D42, Surface::smooth}, gold{0xD9A441, Surface::smooth}, ivory{0xFAF6EE, Surface::smooth};
    // Outline of the case from above. The keyboard closes it.
    constexpr vec2 outline[] = {{-0.75f, -0.7f}, {-0.75f, 0.5f},  {-0.7f, 0.68f},  {-0.55f, 0.78f},
                                {-0.35f, 0.78f}, {-0.15f, 0.68f}, {0, 0.45f},      {0.15f, 0.22f},
                                {0.4f, 0.08f},   {0.62f, -0.05f}, {0.74f, -0.25f}, {0.75f, -0.7f}};
    constexpr int corners = int(std::size(outline));
    // The plates fan out from here. The outline bends inwards at its waist, so this point must
    // keep a straight view of every edge.
    const vec2 middle(-0.2f, -0.15f);
    auto plate = [&](auto place, Paint paint, bool up) {
        for (int k = 0; k < corners; k++) {
            const vec3 a = place(outline[k]), b = place(outline[(k + 1) % corners]);
            // A triangle, made as a quad with its last corner repeated. Swapping a and b turns the
            // face over.
            mesh.quad(place(middle), up ? b : a, up ? a : b, up ? a : b, paint);
        }
    };
    auto level = [&](float y, float size = 1) {
        // `y` and `size` are copied because the returned function outlives this call.
        return [=, &middle](vec2 p) {
            p = middle + (p - middle) * size;
            return vec3(p.x, y, p.y);
        };
    };
    auto raised = [](float y) {  // the lid, with its hinges along the straight side
        return [=](vec2 p) {
            const float across = p.x + 0.75f;
            // 0.85 and 0.53 are about the cosine and sine of 32 degrees, so the lid keeps its
            // width: the far edge, 1.5 across, rises 0.795. The limit on z cuts the lid off behind
            // the music stand.
            return vec3(-0.75f + across * 0.85f, y + across * 0.53f, std::max(p.y, -0.38f));
        };
    };
    for (int k = 0; k < corners; k++) {
        const vec2 a = outline[k], b = outline[(k + 1) % corners];
        mesh.quad({b.x, 0.62f, b.y}, {a.x, 0.62f, a.y}, {a.x, 0.94f, a.y}, {b.x, 0.94f, b.y}, black);
        // The lid's rim. Its 0.95 and 0.03 must match the two raised plates below, or a gap opens.
        const vec3 low = raised(0.95f)(a), next = raised(0.95f)(b), up(0, 0.03f, 0);
        mesh.quad(next, low, low + up, next + up, black);
    }
    plate(level(0.62f), black, false);
    plate(level(0.94f), black, true);
    plate(level(0.945f, 0.92f), gold, true);
    plate(raised(0.98f), black, true);
    plate(raised(0.95f), black, false);
    mesh.bar({0.62f, 0.94f, -0.2f}, {0.35f, 1.53f, -0.2f}, 0.012f, 0.012f, black, 5);
    mesh.box({0, 0.94f, -0.5f}, {0.7f, 0.22f, 0.02f}, black);

    mesh.box({0, 0.66f, -0.84f}, {1.5f, 0.08f, 0.28f}, black);
    mesh.box({0, 0.74f, -0.82f}, {1.36f, 0.03f, 0.2f}, ivory);
    for (float x : {-0.715f, 0.715f}) mesh.box({x, 0.74f, -0.84f}, {0.07f, 0.1f, 0.28f}, black);
    // The white keys are one slab, 1.36 / 35 = 0.0389 for each key. A black key sits on the joint
    // after a white one, except after the third and seventh of each octave.
    for (int key = 0; key < 35; key++)
        if (key % 7 != 2 && key % 7 != 6)
            mesh.box({-0.68f + float(key + 1) * 0.0389f, 0.77f, -0.78f}, {0.02f, 0.012f, 0.11f}, black, black, false);

    for (vec2 leg : {vec2(-0.64f, -0.6f), vec2(0.64f, -0.6f), vec2(-0.45f, 0.55f)})
        mesh.bar({leg.x, 0, leg.y}, {leg.x, 0.62f, leg.y}, 0.035f, 0.065f, black, 8);
    mesh.box({0, 0.08f, -0.5f}, {0.2f, 0.54f, 0.04f}, black);
    for (float x : {-0.06f, 0.f, 0.06f}) mesh.box({x, 0.06f, -0.57f}, {0.03f, 0.015f, 0.14f}, gold);
});
}  // namespace
