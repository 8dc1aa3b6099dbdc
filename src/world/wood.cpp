/*
 * Plants trees in a rectangle read from data. They stand on a grid, each shifted, turned and
 * scaled by numbers seeded from the rectangle's corner, so the wood looks the same at each start.
 */
#include "world/wood.h"

#include "engine/files/data.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<Wood> wood("Wood");
}

void Wood::read(const Data& data) {
    std::vector<float> edge;
    for (const Data& value : data.field("rect").list()) edge.push_back(value.asNumber());
    if (edge.size() != 4) return data.complain("a wood needs a rect: [x0, z0, x1, z1]");
    std::vector<std::string> models;
    for (const Data& name : data.field("models").list()) models.push_back(name.asText());
    if (models.empty()) return data.complain("a wood needs models of trees");
    std::vector<vec3> clear;
    for (const Data& place : data.field("clear").list()) clear.push_back(place.asTriple());
    // At least 1, since a step of 0 or less would keep the loops below from ending.
    const float every = std::max(1.f, data.number("every", 6));
    uint32_t seed = uint32_t(int(edge[0] * 31 + edge[1] * 17)) + 7;
    auto chance = [&](float low, float high) {
        // The product wraps at 32 bits. The upper 24 bits divided by 2^24 give a fraction from 0
        // to just under 1.
        seed = seed * 1664525u + 1013904223u;
        return low + (high - low) * float(seed >> 8) / 16777216.f;
    };
    for (float z = edge[1] + every / 2; z < edge[3]; z += every)
        for (float x = edge[0] + every / 2; x < edge[2]; x += every) {
            vec3 at(x + chance(-0.4f, 0.4f) * every, 0, z + chance(-0.4f, 0.4f) * every);
            const float turn = chance(0, 360), scale = chance(0.8f, 1.25f);
            // The 0.01 keeps the index in range: with 3 models the highest draw is 2.99, which
            // becomes 2.
            const auto& model = models[size_t(chance(0, float(models.size()) - 0.01f))];
            at.x = std::clamp(at.x, edge[0] + 0.5f, edge[2] - 0.5f);
            at.z = std::clamp(at.z, edge[1] + 0.5f, edge[3] - 0.5f);
            // A clearing is x, z and radius, so c.y is compared with at.z. The test comes after
            // all draws, so a new clearing doesn't change the other trees.
            if (std::any_of(clear.begin(), clear.end(),
                            [&](vec3 c) { return std::hypot(c.x - at.x, c.y - at.z) < c.z; }))
                continue;
            create(model, object())->setLocalPose(at, yaw(turn), vec3(scale));
        }
}
