// Meshes of the sea, the country beyond the town, and things on the beach.
#include "engine/files/data.h"
#include "engine/render/mesh.h"
#include "world/scenery/builders/plan_words.h"

namespace {

/// The sea, from the waterline (z = 0) to the horizon.
const MeshBuilder sea("sea", [](Mesh& mesh, const Data&) {
    mesh.quad({900, 0, 0}, {-900, 0, 0}, {-900, 0, -1400}, {900, 0, -1400}, {0x1A7FA6, Surface::sea});
});

/// A ridge from `from` to `to`, to be seen from the middle of the map.
void ridge(Mesh& mesh, vec3 from, vec3 to, float height, uint32_t rgb, Chance chance) {
    const int parts = 30;
    const float phase = chance(0, 6);
    // Points from the middle of the map to the middle of the ridge, so that the slope leans away
    // from the viewer. Ends at x = -330 with z = -190 and 420 give about (-57, 0, 20). The two
    // ends must not cancel out, or there would be no direction.
    const vec3 back = normalized(vec3((from + to).x, 0, (from + to).z)) * 60.f;
    const auto rise = [](vec3 at) { return glm::smoothstep(-200.f, -50.f, at.z); };  // lower towards the sea
    float last = height * 0.4f * rise(from);
    for (int k = 0; k < parts; k++) {
        vec3 a = blend(from, to, float(k) / parts), b = blend(from, to, float(k + 1) / parts);
        float t = float(k);
        // Two waves of about 17 and 8 parts and a little chance keep this between 0.14 and 1.02
        // times `height`, before `rise` lowers it.
        float high =
            height *
            (0.55f + 0.25f * std::sin(t * 0.37f + phase) + 0.16f * std::sin(t * 0.83f + phase * 2) + chance(0, 0.06f)) *
            rise(b);
        size_t first = mesh.vertices.size();
        mesh.quad(a, b, b + back + vec3(0, high, 0), a + back + vec3(0, last, 0), {rgb, Surface::forest});
        vec3 normal = normalized(vec3(0, 0.6f, 0) - normalized(back) * 0.8f);
        // Smooth, without facets.
        for (size_t v = first; v < mesh.vertices.size(); v++) mesh.vertices[v].normal = normal;
        // The next part starts at the height where this one ends, so the crest has no steps.
        last = high;
    }
}

/// An island: wooded hills on a base of rock.
void island(Mesh& mesh, vec3 middle, float radius, float height) {
    // x and z shift a hill by shares of the radius. y is its share of the height and also sets its
    // width: with radius 52 and height 30, the second hill is 18.6 high and its foot has a radius
    // of 42.
    for (vec3 hill : {vec3(0, 1, 0), vec3(0.8f, 0.62f, 0.3f), vec3(-0.9f, 0.45f, 0.1f)}) {
        const vec3 foot = middle + radius * vec3(hill.x, 0, hill.z);
        const float r = radius * (0.5f + 0.5f * hill.y), h = height * hill.y;
        // The rock begins 2 metres below the foot. The woods take over at 2.5 with the same
        // radius, so no gap shows.
        mesh.lathe(foot, {{-2, r}, {2.5f, r * 0.97f}}, {0xB9AB98, Surface::smooth}, 14);
        mesh.lathe(foot, {{2.5f, r * 0.97f}, {h * 0.6f, r * 0.72f}, {h * 0.92f, r * 0.35f}, {h, 0.1f}},
                   {0x5F8F5C, Surface::forest}, 14);
    }
}

void sailingBoat(Mesh& mesh, vec3 at, float tall, uint32_t hull) {
    const Paint white{0xFAF6EE, Surface::smooth};
    mesh.box(at - vec3(0, 0.5f, 0), {tall * 0.55f, 1.6f, 2}, {hull, Surface::smooth}, white);
    const vec3 top = at + vec3(0.3f, tall, 0), foot = at + vec3(0, 1.8f, 0), aft(tall * 0.36f, 0, 0);
    const size_t sails = mesh.vertices.size();
    for (float side : {-1.f, 1.f}) {  // visible from both sides
        const vec3 off(0, 0, side * 0.05f), a = foot + off, b = foot + aft + off, c = foot - aft * 0.7f + off;
        const vec3 up = top + off, down = up - vec3(0, tall * 0.15f, 0);
        // The last two corners coincide, which makes triangles. Their order is reversed for the
        // other side, so that each sheet faces outwards.
        side > 0 ? mesh.quad(b, a, up, up, white) : mesh.quad(a, b, up, up, white);
        side > 0 ? mesh.quad(a, c, down, down, white) : mesh.quad(c, a, down, down, white);
    }
    for (size_t v = sails; v < mesh.vertices.size(); v++)
        mesh.vertices[v].normal = {0, 1, 0};  // as if the sun shone through
}

const MeshBuilder farCountry("far country", [](Mesh& mesh, const Data&) {
    const Paint meadow{0x7DAA5C, Surface::grass};
    // The three pieces leave out the middle, x from -170 to 180 and z from -201 to 300.
    mesh.ground(-900, -201, -170, 900, -0.02f, meadow);
    mesh.ground(180, -201, 900, 900, -0.02f, meadow);
    mesh.ground(-170, 300, 180, 900, -0.02f, meadow);
    // The ridges start at -2, below the ground at -0.02, so that their feet are hidden. The
    // highest ones stand behind lower ones and show above them.
    ridge(mesh, {-330, -2, -190}, {-330, -2, 420}, 46, 0x6E9B62, Chance(3));
    ridge(mesh, {-360, -2, 400}, {640, -2, 400}, 62, 0x6E9B62, Chance(5));
    ridge(mesh, {-520, -2, 520}, {800, -2, 560}, 120, 0x5F8F70, Chance(11));
    ridge(mesh, {700, -2, 520}, {700, -2, -190}, 50, 0x6E9B62, Chance(17));
    ridge(mesh, {-700, -2, -160}, {-620, -2, 520}, 110, 0x5F8F70, Chance(23));
    island(mesh, {-210, -0.3f, -640}, 52, 30);
    island(mesh, {150, -0.3f, -720}, 70, 36);
    sailingBoat(mesh, {-95, -0.3f, -505}, 15, 0xE8574A);
    sailingBoat(mesh, {-20, -0.3f, -560}, 17, 0x4F86C6);
    sailingBoat(mesh, {60, -0.3f, -510}, 13, 0x3FA39B);
});

/// Nine leaves that hang from the top of a palm.
const MeshBuilder palmLeaves("palm leaves", [](Mesh& mesh, const Data&) {
    Chance chance(5);
    for (int k = 0; k < 9; k++) {
        // 0.698 is 40 degrees, so nine leaves go round once.
        float turn = float(k) * 0.698f + chance(-0.15f, 0.15f), lift = chance(0.2f, 0.7f);
        vec3 out(std::cos(turn), 0, std::sin(turn)), aside(-out.z, 0, out.x);
        vec3 last(0), lastSide(0);
        for (int part = 1; part <= 4; part++) {
            float t = float(part) / 4;
            // Rises first and then droops: with a lift of 0.5, the leaf is at 0.18 after a quarter
            // and at -0.9 at its tip.
            vec3 next = out * (2.5f * t) + vec3(0, lift * std::sin(t * 2.2f) - 1.3f * t * t, 0);
            // Half the width: 0.32 after a quarter, 0.44 in the middle and 0.08 at the tip. The
            // limit keeps the angle below pi, beyond which the sine is negative.
            vec3 side = aside * (0.42f * std::sin(std::min(1.f, t * 1.05f) * 3.0f) + 0.02f);
            Paint green{mixColours(0x5E9A4E, 0x93BF55, t), Surface::smooth};
            mesh.quad(last - lastSide, last + lastSide, next + side, next - side, green);
            mesh.quad(last + lastSide, last - lastSide, next - side, next + side, green);
            last = next, lastSide = side;
        }
    }
});

/// A sunflower, taller than a person. The flower faces south and slightly up.
void sunflower(Mesh& mesh, vec3 foot, float height, float turn) {
    const mat4 old = mesh.at;
    // What follows is placed relative to the foot. `old` has to be put back at the end, or the
    // next shapes would be moved and turned as well.
    mesh.at = old * glm::translate(mat4(1), foot) * glm::mat4_cast(yaw(turn));
    const Paint stalk{0x5E8F3E, Surface::smooth}, seeds{0x6E4630, Surface::smooth}, sepals{0x7FAE4A, Surface::smooth};
    mesh.bar({0, 0, 0}, {0, height, 0}, 0.022f, 0.016f, stalk, 3);
    for (int k = 0; k < 6; k++) {  // broad leaves with hanging tips
        const quat way = yaw(137.5f * float(k));
        const float low = height * (0.22f + 0.11f * float(k)), long_ = 0.40f - 0.035f * float(k);
        auto at = [&](float aside, float up, float out) {
            return vec3(0, low, 0) + way * (vec3(aside, up, out) * long_);
        };
        const vec3 stem = at(0, 0, 0), left = at(-0.38f, 0.20f, 0.45f), tip = at(0, -0.12f, 1),
                   right = at(0.38f, 0.20f, 0.45f);
        const Paint leaf{k % 2 ? 0x6FA548u : 0x83B653u, Surface::smooth};
        mesh.quad(stem, right, tip, left, leaf);
        mesh.quad(stem, left, tip, right, leaf);
    }
    // `aside` and `up` span the plane of the flower. `up` comes out as (0, -0.94, -0.33).
    const vec3 ahead = normalized(vec3(0, 0.35f, -1)), aside(1, 0, 0), up = normalized(glm::cross(ahead, aside));
    const vec3 middle = vec3(0, height, 0) + ahead * 0.05f;
    constexpr int petals = 13;
    for (int k = 0; k < petals; k++) {
        // `by` is a share of the angle between two petals. The sides at -0.52 and 0.52 reach just
        // past the half, so that neighbours overlap.
        auto at = [&](float by, float out, float forward) {
            const float a = (float(k) + by) * 6.2831853f / petals;
            return middle + (aside * std::cos(a) + up * std::sin(a)) * out + ahead * forward;
        };
        const vec3 root = at(0, 0.09f, 0), one = at(-0.52f, 0.18f, 0.012f), tip = at(0, 0.29f, -0.02f),
                   other = at(0.52f, 0.18f, 0.012f);
        const Paint petal{k % 2 ? 0xFFD23Fu : 0xF7BE2Bu, Surface::smooth};
        const size_t first = mesh.vertices.size();
        mesh.quad(root, one, tip, other, petal);
        mesh.quad(root, other, tip, one, petal);
        // Petals are as bright from behind, as light shines through them.
        for (size_t i = first; i < mesh.vertices.size(); i++)
            mesh.vertices[i].normal = normalized(mesh.vertices[i].normal * 0.3f + vec3(0, 1, 0));
    }
    // Wider than the 0.09 at which the petals begin, so it covers their roots. The next disc lies
    // 4 mm further ahead, so that the two don't flicker.
    mesh.disc(middle + ahead * 0.02f, ahead, 0.125f, seeds, 10);
    mesh.disc(middle + ahead * 0.024f, ahead, 0.06f, {0x8A5E3C, Surface::smooth}, 8);
    mesh.disc(middle - ahead * 0.02f, -ahead, 0.13f, sepals, 8);
    mesh.at = old;
}

/// A group of five sunflowers.
const MeshBuilder sunflowers("sunflowers", [](Mesh& mesh, const Data&) {
    Chance chance(11);
    for (vec2 at : {vec2(-0.9f, 0.5f), vec2(0.5f, 1), vec2(0.3f, -0.5f), vec2(-0.5f, -1.1f), vec2(1, -1.2f)})
        sunflower(mesh, {at.x, 0, at.y}, chance(1.35f, 1.95f), chance(-16, 16));
});

const MeshBuilder slideTower("slide tower", [](Mesh& mesh, const Data&) {
    const Paint white{0xFAF6EE}, deck{0xC99762, Surface::boards};
    // The top of the deck is at 4.2, the height at which the chutes begin.
    mesh.box({0, 3.9f, 0}, {4, 0.3f, 10}, white, deck);
    for (float x : {-1.8f, 1.8f})
        for (float z : {-4.8f, 4.8f})  // leaves the way from the stairs to the slides free
            mesh.box({x, 0, z}, {0.3f, 6.4f, 0.3f}, white);
    mesh.box({0, 6.4f, 0}, {4.8f, 0.2f, 10.8f}, {0x3FA39B}, {0xE8574A});
    for (float z : {-5.f, 5.f}) mesh.box({0, 5.1f, z}, {4, 0.08f, 0.08f}, white);
});

/// One of the three chutes from the tower towards +x, which end in the pool.
struct Chute {
    float z, sway;
    uint32_t rgb;
    // Falls from 4.2 with two waves that fade out, and sways once to each side. Point 7 of 14 lies
    // at x = 8.3 and height 2.1. The limit keeps the end 5 cm above 0.
    vec3 middle(int k) const {
        float t = float(k) / parts;
        float y = 4.2f * (1 - t) + 0.25f * std::sin(t * 12.57f) * (1 - t);
        return vec3(1.6f + t * 13.4f, std::max(y, 0.05f), z + sway * std::sin(t * 6.28f));
    }
    static constexpr int parts = 14;
};
// The outer chutes sway outwards first. On the way back their middle comes no nearer than 1.4 to
// that of the central one, so at half a metre to each side they don't touch it.
constexpr Chute chutes[] = {{2.5f, 1.1f, 0xFFC45A}, {0, 0, 0xE8574A}, {-2.5f, -1.1f, 0x4F86C6}};
constexpr vec3 chuteSide(0, 0, 0.5f);

// The second quad has the reverse order of corners and a darker colour, for the back.
void addBothSides(Mesh& mesh, uint32_t rgb, vec3 p, vec3 q, vec3 r, vec3 s) {
    mesh.quad(p, q, r, s, {rgb, Surface::smooth});
    mesh.quad(q, p, s, r, {mixColours(rgb, 0x2E3550, 0.25f), Surface::smooth});
}

const MeshBuilder waterSlides("water slides", [](Mesh& mesh, const Data&) {
    for (const Chute& c : chutes)
        for (int k = 0; k < Chute::parts; k++) {
            const vec3 a = c.middle(k), b = c.middle(k + 1), side = chuteSide;
            addBothSides(mesh, c.rgb, a - side, b - side, b + side, a + side);
            if (k % 4 == 2)
                mesh.bar({a.x, 0, a.z}, a - vec3(0, 0.05f, 0), 0.08f, 0.08f, {0xFAF6EE, Surface::smooth}, 5);
        }
});

/// The rims of the chutes. They are a mesh of their own without shadows: such narrow shadows would look jagged.
const MeshBuilder slideRims("slide rims", [](Mesh& mesh, const Data&) {
    for (const Chute& c : chutes)
        for (int k = 0; k < Chute::parts; k++) {
            const vec3 a = c.middle(k), b = c.middle(k + 1), side = chuteSide;
            const vec3 left(0, 0.45f, 0.1f), right(0, 0.45f, -0.1f);
            // The rims start at the edges of the bottom in `waterSlides`. Both meshes must use the
            // same points, or gaps would open between them.
            addBothSides(mesh, c.rgb, a + side, b + side, b + side + left, a + side + left);
            // Runs from b to a, so that the brighter side faces inwards here too.
            addBothSides(mesh, c.rgb, b - side, a - side, a - side + right, b - side + right);
        }
});
}  // namespace
