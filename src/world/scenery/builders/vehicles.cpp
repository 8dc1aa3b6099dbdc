// Bodies of cars, boats and other things with an outline. Wheels and rotors are separate objects.
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/mesh.h"

namespace {
/// A corner of an outline seen from the right: forward, up, and half the width at this point.
using Corner = vec3;

/// Adds a solid from its outline. Corners run anticlockwise as seen from the right, and all of them are visible from
/// the first one.
void slab(Mesh& mesh, const std::vector<Corner>& outline, Paint paint) {
    auto right = [](Corner c) { return vec3(c.z, c.y, c.x); };
    auto left = [](Corner c) { return vec3(-c.z, c.y, c.x); };
    for (size_t i = 0; i < outline.size(); i++) {
        Corner a = outline[i], b = outline[(i + 1) % outline.size()];
        mesh.quad(right(a), left(a), left(b), right(b), paint);
        if (i == 0 || i + 1 == outline.size()) continue;
        mesh.quad(right(outline[0]), right(a), right(b), right(b), paint);
        mesh.quad(left(outline[0]), left(b), left(a), left(a), paint);
    }
}

/// {"mesh": "slab", "outline": [[forward, up, half width], ...], "colour": "red"}
const MeshBuilder slabBuilder("slab", [](Mesh& mesh, const Data& data) {
    std::vector<Corner> outline;
    for (const Data& corner : data.field("outline").list()) outline.push_back(corner.asTriple());
    if (outline.size() < 3) return data.complain("an outline has three corners and more");
    slab(mesh, outline, {readColour(data.field("colour"), 0xFAF6EE), Surface::smooth});
});

struct Car {
    Mesh& mesh;
    Paint paint;
    float raised;  ///< height of the body above that of a low car
    Paint dark{0x2E3550, Surface::smooth}, glass{0x6F8FA6, Surface::smooth}, metal{0xB9C2CA, Surface::smooth};

    void part(std::vector<Corner> outline, Paint colour) const {
        for (Corner& c : outline) c.y += raised;
        slab(mesh, outline, colour);
    }
    void block(vec3 foot, vec3 size, Paint colour) const { mesh.box(foot + vec3(0, raised, 0), size, colour); }

    /// Bonnet, doors and boot round an open floor, with seats and a steering wheel on the left.
    void tub(bool square) const {
        float nose = square ? 0.74f : 0.60f;
        part({{0.5f, 0.22f, 0.8f},
              {1.85f, 0.22f, 0.77f},
              {1.95f, 0.42f, 0.77f},
              {1.92f, nose, 0.75f},
              {0.5f, 0.76f, 0.8f}},
             paint);
        part({{-1.9f, 0.3f, 0.77f},
              {-1.15f, 0.22f, 0.8f},
              {-1.15f, 0.77f, 0.8f},
              {-1.9f, 0.74f, 0.77f},
              {-1.96f, 0.5f, 0.77f}},
             paint);
        for (float side : {-1.f, 1.f}) {
            block({side * 0.77f, 0.22f, -0.325f}, {0.06f, 0.50f, 1.66f}, paint);
            block({side * 0.805f, 0.60f, -0.75f}, {0.02f, 0.03f, 0.14f}, metal);
            block({side * 0.55f, 0.5f, 1.93f}, {0.3f, 0.13f, 0.06f}, {0xFFF2CC, Surface::lamp});
            block({side * 0.58f, 0.56f, -1.95f}, {0.28f, 0.11f, 0.05f}, {0xE8574A, Surface::lamp});
            block({side * 0.36f, 0.24f, -0.42f}, {0.5f, 0.25f, 0.5f}, dark);
            block({side * 0.36f, 0.3f, -0.74f}, {0.5f, 0.70f, 0.12f}, dark);
            block({side * 0.36f, 1.02f, -0.76f}, {0.24f, 0.14f, 0.08f}, dark);
        }
        block({0, 0.2f, -0.325f}, {1.5f, 0.04f, 1.66f}, dark);
        block({0, 0.24f, 1.92f}, {1.5f, 0.14f, 0.1f}, metal);
        block({0, 0.24f, -1.94f}, {1.5f, 0.14f, 0.1f}, metal);
        block({0, 0.62f, 0.44f}, {1.48f, 0.13f, 0.14f}, dark);
        vec3 hub(-0.36f, 0.76f + raised, 0.06f), up = normalized(vec3(0, 1, -0.45f));
        for (int k = 0; k < 8; k++) {
            auto on = [&](int i) {
                float a = float(i) * 0.785398f;
                return hub + (up * std::cos(a) + vec3(1, 0, 0) * std::sin(a)) * 0.16f;
            };
            mesh.bar(on(k), on(k + 1), 0.014f, 0.014f, dark, 4);
        }
        mesh.bar(hub, hub + vec3(0, -0.06f, 0.34f), 0.05f, 0.02f, dark, 5, true);
    }
    void arches(float radius) const {
        for (float side : {-1.f, 1.f})
            for (float z : {-1.22f, 1.22f})
                mesh.disc({side * 0.806f, 0.3f + raised, z}, {side, 0, 0}, radius, dark, 16);
    }
    void roof(bool closed) const {
        if (closed) part({{-1.5f, 0.76f, 0.76f}, {1, 0.68f, 0.76f}, {0.3f, 1.43f, 0.6f}, {-1.05f, 1.45f, 0.6f}}, glass);
        part({{-1.1f, 1.42f, 0.62f}, {0.36f, 1.40f, 0.62f}, {0.2f, 1.50f, 0.56f}, {-0.95f, 1.52f, 0.56f}}, paint);
        for (float side : {-1.f, 1.f}) {
            auto pillar = [&](vec3 a, vec3 b) {
                mesh.bar(a * vec3(side, 1, 1) + vec3(0, raised, 0), b * vec3(side, 1, 1) + vec3(0, raised, 0), 0.04f,
                         0.034f, paint, 4);
            };
            pillar({0.75f, 0.72f, 0.96f}, {0.59f, 1.44f, 0.28f});
            pillar({0.76f, 0.72f, -0.5f}, {0.6f, 1.44f, -0.42f});
            pillar({0.75f, 0.74f, -1.48f}, {0.59f, 1.44f, -1.02f});
        }
    }
    void windscreen() const {
        for (float side : {-1.f, 1.f})
            mesh.bar({side * 0.72f, 0.73f + raised, 0.62f}, {side * 0.64f, 1.24f + raised, 0.32f}, 0.025f, 0.02f, metal,
                     4);
        mesh.bar({-0.64f, 1.24f + raised, 0.32f}, {0.64f, 1.24f + raised, 0.32f}, 0.022f, 0.022f, metal, 4);
    }
};

/// A car, 3.9 m long. "kind": "saloon" (with "closed" nobody can look in through its windows), "open" or "jeep".
const MeshBuilder car("car", [](Mesh& mesh, const Data& data) {
    std::string kind = data.text("kind");
    bool jeep = kind == "jeep";
    Car car{mesh, {readColour(data.field("colour"), 0xE8574A), Surface::smooth}, jeep ? 0.24f : 0};
    car.tub(jeep);
    car.arches(jeep ? 0.42f : 0.36f);
    if (kind == "saloon") return car.roof(data.flag("closed"));
    car.windscreen();
    if (!jeep) return;
    for (float z : {-0.95f, -1.8f}) {  // the cage, and the spare wheel
        for (float side : {-1.f, 1.f})
            mesh.bar({side * 0.7f, 1.05f, z}, {side * 0.62f, 1.78f, z}, 0.03f, 0.03f, car.dark, 6);
        mesh.bar({-0.62f, 1.78f, z}, {0.62f, 1.78f, z}, 0.03f, 0.03f, car.dark, 6);
    }
    for (float side : {-1.f, 1.f})
        mesh.bar({side * 0.62f, 1.78f, -1.8f}, {side * 0.62f, 1.78f, -0.95f}, 0.03f, 0.03f, car.dark, 6);
    mesh.bar({0, 0.85f, -2.18f}, {0, 0.85f, -1.98f}, 0.36f, 0.36f, car.dark, 14, true);
    mesh.disc({0, 0.85f, -2.185f}, {0, 0, -1}, 0.17f, car.metal, 12);
});
}  // namespace
