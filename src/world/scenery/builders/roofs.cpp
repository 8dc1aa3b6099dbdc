// Striped cloth on round frames: parasols, tents, and roofs of stalls.
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/mesh.h"
#include "world/scenery/builders/plan_words.h"

namespace {
/// "profile": [[height, radius], ...] from the bottom up; "colour", alternating with white; "sides". The cloth has an
/// underside.
const MeshBuilder striped("striped roof", [](Mesh& mesh, const Data& data) {
    const uint32_t rgb = readColour(data.field("colour"), 0xE8574A);
    const int sides = data.whole("sides", 12);
    const std::vector<vec2> profile = readPairs(data.field("profile"));
    for (int k = 0; k < sides; k++)
        for (size_t i = 0; i + 1 < profile.size(); i++) {
            auto on = [&](int side, size_t step) {
                float a = float(side) * 6.2831853f / float(sides);
                return vec3(std::sin(a) * profile[step].y, profile[step].x, std::cos(a) * profile[step].y);
            };
            const uint32_t own = k % 2 ? rgb : 0xFAF6EE;
            vec3 a = on(k, i), b = on(k + 1, i), c = on(k + 1, i + 1), d = on(k, i + 1);
            mesh.quad(a, b, c, d, {own, Surface::smooth});
            mesh.quad(b, a, d, c, {mixColours(own, 0x806050, 0.35f), Surface::smooth});
        }
});
}  // namespace
