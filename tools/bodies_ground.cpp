/*
 * Samples random walking routes and prints where they hang more than 0.2 m above the ground. Pairs
 * of random points become paths, the paths are cut into short steps, and rays cast downwards
 * measure each step. Steps that are too high gather in one list, which is then grouped into
 * patches, so that one gap gives one line of output.
 */
#include "bodies_ground.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"

namespace {
struct Spot {
    vec3 at;
    float up;
    bool told = false;
};

/// Height of a point above the ground that supports a body.
float heightOver(vec3 at) {
    // Rays start half a metre up, so ground slightly above the point still counts and gives a
    // negative height. A hit after 0.9 m means 0.4 m of air; without a hit the result stays 2.5.
    constexpr float knee = 0.5f, deepest = 2.5f, seam = 0.02f;
    float height = deepest;
    for (float aside : {0.f, seam, -seam})  // a ray may pass between two boxes
        if (const Hit ground = castRay(at + vec3(aside, knee, aside), {0, -1, 0}, deepest, seesStandard | seesItems))
            height = std::min(height, ground.distance - knee);
    return height;
}

/// Removes all spots that are connected by steps of 1.2 m, and returns the highest of them.
Spot takePatch(std::vector<Spot>& spots, size_t first, size_t& count) {
    constexpr float step = 1.2f;
    // `patch` grows while the loop walks it, so neighbours of neighbours join too. `told` is set
    // on adding, which keeps a spot from entering twice.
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
    constexpr int ways = 4000;
    constexpr float each = 0.2f, tooHigh = 0.2f, reach = 60;
    constexpr vec3 low(-150, 0, -200), high(100, 0, 160);
    std::vector<Spot> spots;
    long all = 0;
    for (int i = 0; i < ways; i++) {
        vec3 from, to;
        const vec3 around(randomFloat(low.x, high.x), 0, randomFloat(low.z, high.z));
        if (!nav::randomPoint(around, reach, from) || !nav::canReach(start, from) || !nav::randomPoint(from, reach, to))
            continue;
        const std::vector<vec3> corners = nav::findPath(from, to).corners;
        for (size_t k = 1; k < corners.size(); k++) {
            // A stretch of 0.9 m gives int(4.5) + 1 = 5 steps of 0.18 m. The added one keeps the
            // divisor above zero when two corners coincide.
            const int steps = int(glm::distance(corners[k - 1], corners[k]) / each) + 1;
            for (int step = 0; step < steps; step++, all++) {
                const vec3 at = glm::mix(corners[k - 1], corners[k], float(step) / float(steps));
                if (const float up = heightOver(at); up > tooHigh) spots.push_back({at, up});
            }
        }
    }
    std::printf("%ld steps, %zu in the air\n", all, spots.size());
    for (size_t i = 0; i < spots.size(); i++) {
        size_t count = 0;
        if (spots[i].told) continue;
        const Spot worst = takePatch(spots, i, count);
        std::printf("%3zu steps, up to %.2f m at (%.1f %.1f %.1f)\n", count, double(worst.up), double(worst.at.x),
                    double(worst.at.y), double(worst.at.z));
    }
}
