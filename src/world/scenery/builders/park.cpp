// Meshes of the rides in the amusement park.
#include "engine/files/data.h"
#include "engine/render/mesh.h"

namespace {
// Builds the rides from bars, balls, discs, quads and lathed profiles, all added to the mesh that
// is passed in. Rides on a round floor are laid out with this function, which measures degrees
// from +z towards +x about the y axis; the wheel has its own version about z. The wheel and its
// legs are separate meshes that share only matching dimensions. The horse is modelled at the
// origin, so the carousel must set `mesh.at` before each one and restore it afterwards.
vec3 round(float degrees, float radius, float y = 0) {
    float a = glm::radians(degrees);
    return {std::sin(a) * radius, y, std::cos(a) * radius};
}

/// The Ferris wheel: rims and spokes, turning about local z. The cabins hang between the rims on arms of their own.
const MeshBuilder wheel("Ferris wheel", [](Mesh& mesh, const Data&) {
    const uint32_t colours[] = {0xE8574A, 0xFFC45A, 0x3FA39B, 0x4F86C6};
    const Paint white{0xFAF6EE, Surface::smooth};
    // Step 0 is at the top and steps go towards +x. Step 24 comes back to the top, which closes
    // the rims.
    auto on = [](int k, float radius, float z) {
        float a = float(k) * 0.2617994f;  // 15 degrees
        return vec3(std::sin(a) * radius, std::cos(a) * radius, z);
    };
    constexpr float side = 1.35f;
    for (float z : {-side, side}) {
        for (int k = 0; k < 24; k++) {
            // Two segments for each colour: 24 segments make 12 pairs, three rounds of the four
            // colours, so the pattern meets itself without a seam.
            mesh.bar(on(k, 12, z), on(k + 1, 12, z), 0.14f, 0.14f, {colours[k / 2 % 4], Surface::smooth}, 5);
            // One shade for the whole bar: lit and dark edges of thin bars would flicker from afar.
            const size_t first = mesh.vertices.size();
            mesh.bar(on(k, 9, z), on(k + 1, 9, z), 0.09f, 0.09f, white, 4);
            // A spoke on every second step, from the hub to the outer rim. It must stay after
            // `first` is taken to get the flat shade too.
            if (k % 2 == 0) mesh.bar(on(k, 0.5f, z), on(k, 12, z), 0.09f, 0.09f, white, 4);
            // Touches only vertices added since `first`, so the coloured rim keeps its round
            // shading. The normals point away from the middle of the wheel.
            for (size_t v = first; v < mesh.vertices.size(); v++) mesh.vertices[v].normal = {0, 0, z > 0 ? 1.f : -1.f};
        }
        mesh.disc({0, 0, z * 1.13f}, {0, 0, z}, 1.5f, {0xE8574A, Surface::smooth}, 16);
        // 1.35 * 1.14 is 1.539 against 1.526 for the red disc, so the lamp lies about 13 mm in
        // front of it. The sign of z turns both outwards.
        mesh.disc({0, 0, z * 1.14f}, {0, 0, z}, 1.1f, {0xFFE2A8, Surface::lamp}, 16);
    }
    for (int k = 0; k < 24; k++) {
        mesh.bar(on(k, 12, -side), on(k, 12, side), 0.05f, 0.05f, white, 4);
        // The rim's outside is at 12.14 and the lamp starts at 12.11, so it sits slightly sunk
        // into the rim.
        mesh.ball(on(k, 12.25f, 0), vec3(0.14f), {0xFFE2A8, Surface::lamp}, 5);
    }
    // Reaches 0.2 past the leg tops, which stand at 2.2 on either side. Keep the two in step.
    mesh.bar({0, 0, -2.4f}, {0, 0, 2.4f}, 0.4f, 0.4f, {0x8E9AA6}, 10, true);
});
/// Two pairs of legs under the axle, which lies along x at a height of 14.6 m.
const MeshBuilder legs("Ferris wheel legs", [](Mesh& mesh, const Data&) {
    const Paint paint{0xFAF6EE, Surface::smooth};
    for (float x : {-2.2f, 2.2f})
        for (float z : {-6.5f, 6.5f}) {
            // The feet are 6.5 from the middle and the tops meet at the axle. At 14.6 high, the
            // wheel with its lamps, about 12.4 in radius, clears the ground by some 2.2 m.
            mesh.bar({x, 0, z}, {x, 14.6f, 0}, 0.32f, 0.24f, paint, 8);
            mesh.box({x, 0, z}, {1.3f, 0.5f, 1.3f}, {0xBFB9B0});
        }
    // At height 6 a leg has come in to 6.5 * (1 - 6 / 14.6) = 3.83, so a brace of 3.85 ends inside
    // the legs.
    for (float x : {-2.2f, 2.2f}) mesh.bar({x, 6, -3.85f}, {x, 6, 3.85f}, 0.12f, 0.12f, paint, 6);
});

/// A horse of the carousel, galloping towards +z, with its feet 0.7 m below the origin.
void addHorse(Mesh& mesh, Paint coat, Paint mane, Paint saddle) {
    const Paint gold{0xD9A441, Surface::smooth};
    mesh.ball({0, 0, 0}, {0.2f, 0.23f, 0.5f}, coat, 10);
    mesh.ball({0, 0.04f, -0.32f}, {0.21f, 0.24f, 0.26f}, coat, 10);
    mesh.ball({0, 0.06f, 0.34f}, {0.18f, 0.24f, 0.24f}, coat, 10);
    mesh.bar({0, 0.1f, 0.38f}, {0, 0.66f, 0.62f}, 0.19f, 0.1f, coat, 9);
    mesh.ball({0, 0.68f, 0.66f}, {0.1f, 0.13f, 0.14f}, coat, 9);
    mesh.bar({0, 0.68f, 0.68f}, {0, 0.47f, 0.98f}, 0.1f, 0.06f, coat, 8);
    mesh.ball({0, 0.465f, 0.985f}, {0.062f, 0.068f, 0.068f}, coat, 8);
    for (int k = 0; k < 6; k++) {  // the mane, from top to bottom
        // t runs from 0 to 1. Each ball is 0.112 lower than the last and reaches 0.12 up and down,
        // so they overlap into one crest.
        const float t = float(k) / 5;
        mesh.ball({0, 0.82f - t * 0.56f, 0.62f - t * 0.36f}, {0.045f, 0.12f, 0.1f}, mane, 7);
    }
    mesh.bar({0, 0.16f, -0.52f}, {0, 0.08f, -0.76f}, 0.05f, 0.09f, mane, 6);
    // Starts where the bar before it ends, with the same radius, so the tail bends without a step.
    mesh.bar({0, 0.08f, -0.76f}, {0, -0.42f, -0.9f}, 0.09f, 0.015f, mane, 6);
    for (float side : {-1.f, 1.f}) {
        mesh.bar({side * 0.05f, 0.76f, 0.62f}, {side * 0.065f, 0.93f, 0.61f}, 0.035f, 0.004f, coat, 5);
        mesh.ball({side * 0.088f, 0.67f, 0.74f}, vec3(0.018f), {0x2B2D42, Surface::smooth}, 6);
        mesh.bar({side * 0.075f, 0.5f, 0.9f}, {side * 0.13f, 0.3f, 0.12f}, 0.012f, 0.012f, gold, 4);
        auto leg = [&](vec3 hip, vec3 knee, vec3 foot) {
            mesh.bar(hip, knee, 0.09f, 0.055f, coat, 7);
            // Slightly thicker than both bars that meet here, so it hides the joint.
            mesh.ball(knee, vec3(0.056f), coat, 6);
            mesh.bar(knee, foot, 0.052f, 0.036f, coat, 6);
            // The hoof carries the shin on by a fifth of its length, so it follows whatever
            // direction the leg has.
            mesh.bar(foot, foot + (foot - knee) * 0.2f, 0.045f, 0.06f, gold, 7, true);
        };
        // Sets the left and right legs apart in the gallop: with `side` 1 the front knee is at z =
        // 0.73 and y = -0.13, with -1 at 0.59 and -0.27.
        const float x = side * 0.11f, ahead = side * 0.07f;
        leg({x, -0.06f, 0.36f}, {x, -0.2f + ahead, 0.66f + ahead}, {x, -0.46f + ahead, 0.54f + ahead});
        leg({x, -0.06f, -0.36f}, {x, -0.34f, -0.42f + ahead}, {x, -0.56f, -0.7f + ahead});
    }
    mesh.ball({0, 0.01f, -0.02f}, {0.215f, 0.245f, 0.2f}, mane, 10);  // the cloth under the saddle
    mesh.ball({0, 0.2f, -0.02f}, {0.16f, 0.09f, 0.22f}, saddle, 9);
    mesh.ball({0, 0.27f, -0.2f}, {0.14f, 0.08f, 0.06f}, saddle, 8);
}

const MeshBuilder carousel("carousel", [](Mesh& mesh, const Data&) {
    const Paint gold{0xD9A441, Surface::smooth};
    mesh.bar({0, 0, 0}, {0, 0.4f, 0}, 5, 5, {0xF2A0B5}, 20, true);
    mesh.bar({0, 0.4f, 0}, {0, 4, 0}, 0.9f, 0.9f, {0xFFC45A, Surface::stripes}, 12);
    // Each ring holds height and radius of its lower edge, then of its upper edge: an upright
    // band, the cone and the tip. With 20 sectors, an even number, the two colours also alternate
    // where the circle closes.
    for (int k = 0; k < 20; k++)
        for (vec4 ring : {vec4(4, 5.3f, 4.5f, 5.3f), vec4(4.5f, 5.3f, 6.6f, 0.3f), vec4(6.6f, 0.3f, 7.2f, 0.05f)})
            mesh.quad(round(float(k) * 18, ring.y, ring.x), round(float(k) * 18 + 18, ring.y, ring.x),
                      round(float(k) * 18 + 18, ring.w, ring.z), round(float(k) * 18, ring.w, ring.z),
                      {k % 2 ? 0xE8574Au : 0xFAF6EEu, Surface::smooth});
    mesh.disc({0, 4, 0}, {0, -1, 0}, 5.3f, {0xF6EAD0, Surface::smooth}, 20);
    const uint32_t coats[] = {0xFAF6EE, 0xC99762, 0xF2A0B5, 0x8E9AA6}, saddles[] = {0xE8574A, 0x4F86C6, 0x3FA39B};
    for (int k = 0; k < 12; k++) {
        // Heights repeat every three horses: 1.2, 1.45 and 1.7.
        vec3 at = round(float(k) * 30, 3.9f, 1.2f + (k % 3) * 0.25f);
        mesh.ball(round(float(k) * 30 + 15, 5.32f, 4.25f), vec3(0.13f), {0xFFE2A8, Surface::lamp}, 6);
        // Built before `mesh.at` changes, because the pole is placed in the carousel's own
        // coordinates.
        mesh.bar({at.x, 0.4f, at.z}, {at.x, 4, at.z}, 0.04f, 0.04f, gold, 5);
        mat4 old = mesh.at;  // this horse follows the circle
        // Turns the horse about its own origin first, then moves it out. The extra 90 degrees
        // point it along the circle instead of outwards.
        mesh.at = old * glm::translate(mat4(1), at) * glm::mat4_cast(yaw(float(k) * 30 + 90));
        // Four coats and three saddles pair up differently on all 12 horses. Only the white coat
        // gets a gold mane, as a white one would not show.
        addHorse(mesh, {coats[k % 4], Surface::smooth}, {k % 4 ? 0xFAF6EEu : 0xD9A441u, Surface::smooth},
                 {saddles[k % 3], Surface::smooth});
        // Without this the next lamp, pole and horse would be placed relative to this horse.
        mesh.at = old;
    }
});

/// The handle of a cup or a pot, of this `size`, at distance `out` from the middle and angle `degrees`.
void addHandle(Mesh& mesh, vec3 foot, float degrees, float out, vec2 size, Paint paint) {
    const vec3 side = round(degrees, 1);
    vec3 last = foot + side * out + vec3(0, size.y, 0);
    // Shares of `size`, outwards and up, from the top down. For the pot, the first point is 0.85 +
    // 0.7 * 0.5 = 1.2 out. The last is slightly negative, to end inside the wall.
    for (vec2 next : {vec2(0.7f, 1.05f), vec2(1, 0.8f), vec2(0.95f, 0.4f), vec2(0.6f, 0.1f), vec2(-0.1f, 0)}) {
        const vec3 to = foot + side * (out + next.x * size.x) + vec3(0, next.y * size.y, 0);
        mesh.bar(last, to, 0.06f, 0.06f, paint, 7);
        mesh.ball(to, vec3(0.06f), paint, 7);
        last = to;
    }
}

const MeshBuilder teaCups("tea cups", [](Mesh& mesh, const Data&) {
    const Paint china{0xFAF6EE, Surface::smooth}, red{0xE8574A, Surface::smooth};
    mesh.bar({0, 0, 0}, {0, 0.25f, 0}, 4.5f, 4.5f, {0x8CC7C8}, 28, true);
    // The pot in the middle.
    mesh.lathe({0, 0.25f, 0}, {{0, 0.5f}, {0.2f, 0.8f}, {0.5f, 0.95f}, {0.9f, 0.92f}, {1.2f, 0.7f}, {1.3f, 0.5f}},
               china, 18);
    // The lid starts at 1.53 with radius 0.56; the pot ends at 1.55 with 0.5, so the lid covers
    // its rim.
    mesh.lathe({0, 1.53f, 0}, {{0, 0.56f}, {0.06f, 0.56f}, {0.2f, 0.36f}, {0.27f, 0.05f}}, red, 16);
    mesh.ball({0, 1.87f, 0}, vec3(0.11f), red, 9);
    mesh.bar({0.75f, 0.7f, 0}, {1.25f, 1.05f, 0}, 0.2f, 0.13f, china, 9);
    mesh.bar({1.25f, 1.05f, 0}, {1.5f, 1.55f, 0}, 0.13f, 0.09f, china, 9);
    // 270 degrees is -x, opposite the spout.
    addHandle(mesh, {0, 0.7f, 0}, 270, 0.85f, {0.5f, 0.6f}, red);
    const uint32_t colours[] = {0xE8574A, 0xFFC45A, 0xF2A0B5, 0x4F86C6, 0x8B74B8, 0x5FA36A};
    for (int k = 0; k < 6; k++) {
        // Cups 60 degrees apart at radius 3 are also 3 from each other. Saucers of radius 1.36
        // leave 0.28 between them and stay within the floor's 4.5.
        vec3 at = round(float(k) * 60, 3, 0.25f);
        const Paint cup{colours[k], Surface::smooth};
        mesh.lathe(at, {{0, 1.1f}, {0.09f, 1.36f}, {0.05f, 1.1f}, {0.04f, 0.4f}}, china, 20);  // the saucer
        mesh.lathe(at, {{0.05f, 0.5f}, {0.18f, 0.8f}, {0.4f, 0.98f}, {0.95f, 1.1f}}, cup, 20);
        // A band about 13 mm outside the cup's wall, so that it does not flicker against it.
        mesh.lathe(at, {{0.66f, 1.05f}, {0.78f, 1.076f}}, china, 20);
        // The inside, from the rim down to radius 0, which closes the cup's floor at 0.32.
        mesh.lathe(at, {{0.95f, 1.1f}, {0.9f, 1.0f}, {0.35f, 0.8f}, {0.32f, 0}}, china, 20);
        addHandle(mesh, at + vec3(0, 0.36f, 0), float(k) * 60 + 50, 1, {0.36f, 0.44f}, cup);
        // The table's post starts just below the cup's floor, so no gap shows.
        mesh.bar(at + vec3(0, 0.3f, 0), at + vec3(0, 0.8f, 0), 0.06f, 0.06f, {0x8E9AA6}, 5);
        mesh.disc(at + vec3(0, 0.8f, 0), {0, 1, 0}, 0.35f, {0xFFE2A8, Surface::smooth}, 12);
    }
});
}  // namespace
