/*
 * Builds each basic shape round the origin and counts triangles that face inwards or whose normal
 * disagrees with their winding. Either fault would make a surface vanish or be lit from the wrong
 * side.
 */
#include "engine/render/mesh.h"

#include <doctest/doctest.h>

TEST_CASE("the surfaces of every basic shape face outwards") {
    // A triangle's corners run anticlockwise as seen from where its normal points: in left-handed space that is
    // cross(c - a, b - a).
    struct {
        const char* name;
        void (*build)(Mesh&);
    } shapes[] = {
        {"box", [](Mesh& m) { m.box({0, -0.5f, 0}, vec3(1), {}); }},
        {"ball", [](Mesh& m) { m.ball({0, 0, 0}, {1, 2, 1}, {}); }},
        {"bar", [](Mesh& m) { m.bar({0, -1, 0}, {0.1f, 1, 0}, 0.3f, 0.2f, {}, 6, true); }},
        {"level bar", [](Mesh& m) { m.bar({-1, 0, 0.1f}, {1, 0, 0}, 0.3f, 0.2f, {}, 6, true); }},
        {"lathe", [](Mesh& m) { m.lathe({0, -1, 0}, {{0, 0.5f}, {1, 1}, {2, 0.4f}}, {}); }},
    };
    for (auto& shape : shapes) {
        Mesh mesh;
        shape.build(mesh);
        int wrong = 0;
        for (size_t i = 0; i < mesh.indices.size(); i += 3) {
            const Vertex &a = mesh.vertices[mesh.indices[i]], &b = mesh.vertices[mesh.indices[i + 1]],
                         &c = mesh.vertices[mesh.indices[i + 2]];
            vec3 facing = glm::cross(c.position - a.position, b.position - a.position);
            vec3 middle = (a.position + b.position + c.position) / 3.f;
            // The origin lies inside each shape, so the vector from it to a triangle's middle
            // points outwards. A triangle without area gives a zero cross product and counts as
            // wrong too, because the comparison includes 0.
            if (glm::dot(facing, middle) <= 0 || glm::dot(a.normal, facing) <= 0) wrong++;
        }
        CAPTURE(shape.name);
        CHECK(wrong == 0);
    }
}
