// The hill round the ski slope: wooded flanks, an uneven ridge behind the top station, rocks among the trees, and
// flowering bushes where it is too steep for both.
// The slope itself is a `Hill`; this meets it at its edges, and leaves the streets and the hot spring at its foot free.
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/shapes.h"
#include "world/scenery/builders/plan_words.h"

namespace {
/// Edges of the ski slope by x and z, and its height.
constexpr float west = -118, east = -58, foot = 150, top = 262, back = 285, high = 42;

float distanceFromSlope(float x, float z) {
    return glm::distance(vec2(x, z), glm::clamp(vec2(x, z), vec2(west, foot), vec2(east, back)));
}

/// Width of the hill's flank there, from the slope to the plain: narrow beside the houses, wide behind them.
float reachAt(float x, float z) {
    const float inWest = 1.2f + std::clamp(z - 168, 0.f, 115.f) * 0.75f;
    const float inEast = 4.5f + std::clamp(z - 184, 0.f, 100.f) * 1.05f;
    return blend(inWest, inEast, std::clamp((x - west) / (east - west), 0.f, 1.f));
}

float heightAt(float x, float z) {
    const float d = distanceFromSlope(x, z), away = std::min(d / reachAt(x, z), 1.f);
    const float slope = 0.3f + (high - 0.3f) * std::clamp((z - foot) / (top - foot), 0.f, 1.f);
    float more = 3.2f * std::sin(x * 0.13f + z * 0.05f) + 2.2f * std::sin(z * 0.17f - x * 0.07f);
    for (vec4 peak : {vec4(-146, 284, 19, 26), vec4(-96, 322, 21, 30), vec4(-38, 300, 13, 24), vec4(-4, 318, 17, 26)})
        more += peak.z * std::exp(-glm::dot(vec2(x, z) - vec2(peak), vec2(x, z) - vec2(peak)) / (peak.w * peak.w));
    const float fall = 1 - away * away * (3 - 2 * away);
    return slope * fall + more * std::min(d / 16, 1.f) * std::min(1.f, (1 - away) * 3) * slope / high;
}

vec3 onHill(float x, float z) { return {x, heightAt(x, z), z}; }

vec3 slopeAt(float x, float z) {
    return normalized(vec3(heightAt(x - 1, z) - heightAt(x + 1, z), 2, heightAt(x, z - 1) - heightAt(x, z + 1)));
}

/// Smallest y of the ground's normal on which trees stand.
constexpr float steep = 0.68f;

/// Calls `put` with the place of each tree, bush or rock and a random source of its own.
template <class Put>
void scatter(float every, uint32_t seed, Put put) {
    Chance chance(seed);
    for (float z = foot + 4; z < 335; z += every)
        for (float x = -200; x < 60; x += every) {
            const float px = x + chance(-0.42f, 0.42f) * every, pz = z + chance(-0.42f, 0.42f) * every;
            Chance own(uint32_t(int(px * 97 + pz * 389)));
            if (distanceFromSlope(px, pz) > 2.5f && heightAt(px, pz) > 1) put(onHill(px, pz), own);
        }
}

template <class Put>
void forEachTree(Put put) {
    scatter(7, 3, [&](vec3 at, Chance& own) {
        if (slopeAt(at.x, at.z).y > steep) put(at, own);
    });
}

const MeshBuilder hillside("hillside", [](Mesh& mesh, const Data&) {
    std::vector<float> xs{-122, -119.2f, west, east, -56, -53.6f}, zs{foot - 1, back};
    for (float x = -128; x > -212; x -= 7) xs.push_back(x);
    for (float x = -48; x < 64; x += 7) xs.push_back(x);
    for (float z = foot; z < back - 3; z += 7) zs.push_back(z);
    for (float z = back + 7; z < 400; z += 9) zs.push_back(z);
    std::sort(xs.begin(), xs.end());
    std::sort(zs.begin(), zs.end());
    for (size_t r = 0; r + 1 < zs.size(); r++)
        for (size_t c = 0; c + 1 < xs.size(); c++) {
            const vec3 a = onHill(xs[c], zs[r]), b = onHill(xs[c + 1], zs[r]), d = onHill(xs[c], zs[r + 1]),
                       e = onHill(xs[c + 1], zs[r + 1]);
            if (a.x >= west && e.x <= east && e.z <= back) continue;
            if (std::max({a.y, b.y, d.y, e.y}) < 0.05f) continue;
            const size_t first = mesh.vertices.size();
            mesh.quad(a, b, e, d, {0, Surface::grass});
            // Smooth normals, and a darker colour where it is steep.
            for (size_t v = first; v < mesh.vertices.size(); v++) {
                Vertex& corner = mesh.vertices[v];
                corner.normal = slopeAt(corner.position.x, corner.position.z);
                const uint32_t rgb = mixColours(0x6B9450, 0x7DAA5C, glm::smoothstep(0.5f, 0.74f, corner.normal.y));
                corner.red = uint8_t(rgb >> 16), corner.green = uint8_t(rgb >> 8), corner.blue = uint8_t(rgb);
            }
        }
    scatter(17, 5, [&](vec3 at, Chance& own) {
        if (slopeAt(at.x, at.z).y < steep) return;
        const float size = own(0.7f, 2.4f);
        mesh.ball(at - vec3(0, 0.3f * size, 0), vec3(size * own(0.9f, 1.3f), size, size), {0x9C958E, Surface::earth},
                  7);
    });
    forEachTree([&](vec3 at, Chance&) {  // solid trunks
        mesh.bar(at - vec3(0, 0.5f, 0), at + vec3(0, 3, 0), 0.24f, 0.16f, {0x6B4A3A, Surface::smooth}, 4);
    });
});

const MeshBuilder hillWood("hill wood", [](Mesh& mesh, const Data&) {
    forEachTree([&](vec3 at, Chance& own) {
        const float size = own(0.85f, 1.5f), hue = own(0, 1);
        auto crown = [&](float up, vec3 radii, int cards, Paint light, Paint shade) {
            mesh.at = glm::translate(mat4(1), at + vec3(0, up * size, 0)) * glm::mat4_cast(yaw(hue * 360));
            addCrown(mesh, radii * size, cards, light, shade);
        };
        if (own(0, 1) < 0.4f)
            return crown(3.9f, {2.1f, 1.9f, 2.1f}, 13, {mixColours(0x86B552, 0xA2C95C, hue)}, {0x3F7A48});
        const Paint needles{mixColours(0x5E8F56, 0x6FA05A, hue)}, deep{0x2C5A4A};
        crown(2.2f, {1.5f, 0.7f, 1.5f}, 7, needles, deep);
        crown(3.6f, {1.1f, 0.8f, 1.1f}, 5, needles, deep);
        crown(5, {0.6f, 0.9f, 0.6f}, 4, needles, deep);
    });
    scatter(3.4f, 11, [&](vec3 at, Chance& own) {
        const vec3 out = slopeAt(at.x, at.z);
        if (out.y > steep + 0.04f || out.z > 0.2f) return;  // only the southern side, which the town sees
        const float size = own(0.8f, 1.5f), kind = own(0, 1);
        mesh.at = glm::translate(mat4(1), at + out * (0.3f * size));
        const uint32_t light = kind < 0.2f   ? colour("pink")
                               : kind < 0.3f ? colour("white")
                                             : mixColours(0x7FAE50, 0xA2C95C, own(0, 1));
        addCrown(mesh, vec3(1.4f, 0.9f, 1.4f) * size, 8, {light}, {0x3F7A48});
    });
    mesh.at = mat4(1);
});
}  // namespace
