#include "bodies_ground.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"

namespace {
struct Spot {
    vec3 at;
    float up;
    bool told = false;
};

/// From a place of the walking mesh down to what carries a body.
float heightOver(vec3 at) {
    constexpr float knee = 0.5f, deepest = 2.5f, seam = 0.02f;
    float height = deepest;
    for (float aside : {0.f, seam, -seam})  // two boxes may meet right there
        if (const Hit ground = castRay(at + vec3(aside, knee, aside), {0, -1, 0}, deepest, seesStandard | seesItems))
            height = std::min(height, ground.distance - knee);
    return height;
}

/// All spots that are a step from each other, and the worst of them.
Spot takePatch(std::vector<Spot>& spots, size_t first, size_t& count) {
    constexpr float step = 1.2f;
    std::vector<size_t> patch{first};
    spots[first].told = true;
    Spot worst = spots[first];
    for (size_t next = 0; next < patch.size(); next++) {
        const Spot here = spots[patch[next]];
        if (here.up > worst.up) worst = here;
        for (size_t i = 0; i < spots.size(); i++)
            if (!spots[i].told && glm::distance(spots[i].at, here.at) < step) {
                spots[i].told = true;
                patch.push_back(i);
            }
    }
    count = patch.size();
    return worst;
}
}  // namespace

void findAirWalks(vec3 start) {
    constexpr vec3 low(-170, -1.5f, -210), high(120, 13, 175);
    constexpr float each = 0.5f, storey = 1.2f, tooHigh = 0.2f;
    std::vector<Spot> spots;
    for (float x = low.x; x < high.x; x += each)
        for (float z = low.z; z < high.z; z += each)
            for (float y = low.y; y < high.y; y += storey) {
                vec3 on;
                if (!nav::nearest({x, y, z}, storey / 2 + 0.02f, on) || flatDistance(on, {x, y, z}) > 0.02f) continue;
                if (const float up = heightOver(on); up > tooHigh) spots.push_back({on, up});
            }
    for (size_t i = 0; i < spots.size(); i++) {
        size_t count = 0;
        if (spots[i].told) continue;
        const Spot worst = takePatch(spots, i, count);
        if (nav::canReach(start, worst.at))
            std::printf("%3zu spots, %.2f m up at (%.1f %.1f %.1f)\n", count, double(worst.up), double(worst.at.x),
                        double(worst.at.y), double(worst.at.z));
    }
}
