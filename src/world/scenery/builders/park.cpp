// Rides of the amusement park.
#include "engine/files/data.h"
#include "engine/render/mesh.h"

namespace {
vec3 round(float degrees, float radius, float y = 0) {
    float a = glm::radians(degrees);
    return {std::sin(a) * radius, y, std::cos(a) * radius};
}

/// Rims and spokes about local z; the gondolas hang on arms of their own, between the rims.
const MeshBuilder wheel("Ferris wheel", [](Mesh& mesh, const Data&) {
    const uint32_t colours[] = {0xE8574A, 0xFFC45A, 0x3FA39B, 0x4F86C6};
    const Paint white{0xFAF6EE, Surface::smooth};
    auto on = [](int k, float radius, float z) {
        float a = float(k) * 0.2617994f;  // 15 degrees
        return vec3(std::sin(a) * radius, std::cos(a) * radius, z);
    };
    constexpr float side = 1.35f;
    for (float z : {-side, side}) {
        for (int k = 0; k < 24; k++) {
            mesh.bar(on(k, 12, z), on(k + 1, 12, z), 0.14f, 0.14f, {colours[k / 2 % 4], Surface::smooth}, 5);
            // One shade all round: from afar, lit and dark edges of thin bars would break into dots.
            const size_t first = mesh.vertices.size();
            mesh.bar(on(k, 9, z), on(k + 1, 9, z), 0.09f, 0.09f, white, 4);
            if (k % 2 == 0) mesh.bar(on(k, 0.5f, z), on(k, 12, z), 0.09f, 0.09f, white, 4);
            for (size_t v = first; v < mesh.vertices.size(); v++) mesh.vertices[v].normal = {0, 0, z > 0 ? 1.f : -1.f};
        }
        mesh.disc({0, 0, z * 1.13f}, {0, 0, z}, 1.5f, {0xE8574A, Surface::smooth}, 16);
        mesh.disc({0, 0, z * 1.14f}, {0, 0, z}, 1.1f, {0xFFE2A8, Surface::lamp}, 16);
    }
    for (int k = 0; k < 24; k++) {
        mesh.bar(on(k, 12, -side), on(k, 12, side), 0.05f, 0.05f, white, 4);
        mesh.ball(on(k, 12.25f, 0), vec3(0.14f), {0xFFE2A8, Surface::lamp}, 5);
    }
    mesh.bar({0, 0, -2.4f}, {0, 0, 2.4f}, 0.4f, 0.4f, {0x8E9AA6}, 10, true);
});
/// Two pairs of legs under an axle that lies along x, 14.6 m up.
const MeshBuilder legs("Ferris wheel legs", [](Mesh& mesh, const Data&) {
    const Paint paint{0xFAF6EE, Surface::smooth};
    for (float x : {-2.2f, 2.2f})
        for (float z : {-6.5f, 6.5f}) {
            mesh.bar({x, 0, z}, {x, 14.6f, 0}, 0.32f, 0.24f, paint, 8);
            mesh.box({x, 0, z}, {1.3f, 0.5f, 1.3f}, {0xBFB9B0});
        }
    for (float x : {-2.2f, 2.2f}) mesh.bar({x, 6, -3.85f}, {x, 6, 3.85f}, 0.12f, 0.12f, paint, 6);
});

const MeshBuilder carousel("carousel", [](Mesh& mesh, const Data&) {
    const Paint gold{0xD9A441, Surface::smooth};
    mesh.bar({0, 0, 0}, {0, 0.4f, 0}, 5, 5, {0xF2A0B5}, 20, true);
    mesh.bar({0, 0.4f, 0}, {0, 4, 0}, 0.9f, 0.9f, {0xFFC45A, Surface::stripes}, 12);
    for (int k = 0; k < 20; k++)
        for (vec4 ring : {vec4(4, 5.3f, 4.5f, 5.3f), vec4(4.5f, 5.3f, 6.6f, 0.3f), vec4(6.6f, 0.3f, 7.2f, 0.05f)})
            mesh.quad(round(float(k) * 18, ring.y, ring.x), round(float(k) * 18 + 18, ring.y, ring.x),
                      round(float(k) * 18 + 18, ring.w, ring.z), round(float(k) * 18, ring.w, ring.z),
                      {k % 2 ? 0xE8574Au : 0xFAF6EEu, Surface::smooth});
    mesh.disc({0, 4, 0}, {0, -1, 0}, 5.3f, {0xF6EAD0, Surface::smooth}, 20);
    const uint32_t coats[] = {0xFAF6EE, 0xC99762, 0xF2A0B5, 0x8E9AA6};
    for (int k = 0; k < 12; k++) {
        vec3 at = round(float(k) * 30, 3.9f, 1.2f + (k % 3) * 0.25f);
        mesh.ball(round(float(k) * 30 + 15, 5.32f, 4.25f), vec3(0.13f), {0xFFE2A8, Surface::lamp}, 6);
        mesh.bar({at.x, 0.4f, at.z}, {at.x, 4, at.z}, 0.04f, 0.04f, gold, 5);
        mat4 old = mesh.at;  // a horse that runs round
        mesh.at = old * glm::translate(mat4(1), at) * glm::mat4_cast(yaw(float(k) * 30 + 90));
        const Paint coat{coats[k % 4], Surface::smooth};
        mesh.ball({0, 0, 0}, {0.22f, 0.26f, 0.55f}, coat, 8);
        mesh.bar({0, 0.1f, 0.4f}, {0, 0.6f, 0.7f}, 0.15f, 0.1f, coat, 6);
        mesh.ball({0, 0.62f, 0.85f}, {0.1f, 0.12f, 0.22f}, coat, 7);
        for (float x : {-0.12f, 0.12f})
            for (float z : {-0.35f, 0.35f}) mesh.bar({x, -0.1f, z}, {x, -0.65f, z + 0.15f}, 0.06f, 0.04f, coat, 5);
        mesh.box({0, 0.22f, -0.05f}, {0.3f, 0.08f, 0.4f}, {0xE8574A});
        mesh.bar({0, 0.1f, -0.5f}, {0, -0.3f, -0.8f}, 0.08f, 0.02f, {0x8A5B3C, Surface::smooth}, 4);
        mesh.at = old;
    }
});

const MeshBuilder teaCups("tea cups", [](Mesh& mesh, const Data&) {
    mesh.bar({0, 0, 0}, {0, 0.25f, 0}, 4.5f, 4.5f, {0x8CC7C8}, 20, true);
    mesh.lathe({0, 0.25f, 0}, {{0, 0.5f}, {0.5f, 0.95f}, {1.1f, 0.9f}, {1.4f, 0.4f}, {1.6f, 0.1f}},
               {0xFAF6EE, Surface::smooth}, 14);
    mesh.bar({0.8f, 0.75f, 0}, {1.5f, 1.3f, 0}, 0.16f, 0.1f, {0xFAF6EE, Surface::smooth}, 6);
    const uint32_t colours[] = {0xE8574A, 0xFFC45A, 0xF2A0B5, 0x4F86C6, 0x8B74B8, 0x5FA36A};
    for (int k = 0; k < 6; k++) {
        vec3 at = round(float(k) * 60, 3, 0.25f);
        const Paint cup{colours[k], Surface::smooth};
        mesh.lathe(at, {{0, 0.5f}, {0.3f, 0.95f}, {0.95f, 1.1f}}, cup, 14);
        mesh.lathe(at, {{0.95f, 1.1f}, {0.9f, 1.0f}, {0.35f, 0.8f}, {0.32f, 0}}, {0xFAF6EE, Surface::smooth}, 14);
        mesh.bar(at + vec3(0, 0.3f, 0), at + vec3(0, 0.8f, 0), 0.06f, 0.06f, {0x8E9AA6}, 5);
        mesh.disc(at + vec3(0, 0.8f, 0), {0, 1, 0}, 0.35f, {0xFFE2A8, Surface::smooth}, 12);
    }
});
}  // namespace
