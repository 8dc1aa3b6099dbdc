#include "world/scenery/wood.h"

#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "world/scenery/builders/plan_words.h"

namespace {
ComponentType<Wood> wood("Wood");
}

void Wood::read(const Data& data) {
    const vec4 edge = readRect(data.field("rect"));
    const std::vector<std::string> models = data.field("models").texts();
    if (models.empty()) return data.complain("a wood needs models of trees");
    std::vector<vec3> clear;
    for (const Data& place : data.field("clear").list()) clear.push_back(place.asTriple());
    const float every = std::max(1.f, data.number("every", 6));
    Chance chance(uint32_t(int(edge.x * 31 + edge.y * 17)) + 7);
    for (float z = edge.y + every / 2; z < edge.w; z += every)
        for (float x = edge.x + every / 2; x < edge.z; x += every) {
            vec3 at(x + chance(-0.4f, 0.4f) * every, 0, z + chance(-0.4f, 0.4f) * every);
            const float turn = chance(0, 360), scale = chance(0.8f, 1.25f);
            const auto& model = models[size_t(chance(0, float(models.size()) - 0.01f))];
            at.x = std::clamp(at.x, edge.x + 0.5f, edge.z - 0.5f);
            at.z = std::clamp(at.z, edge.y + 0.5f, edge.w - 0.5f);
            if (std::any_of(clear.begin(), clear.end(),
                            [&](vec3 c) { return std::hypot(c.x - at.x, c.y - at.z) < c.z; }))
                continue;
            create(model, object())->setLocalPose(at, yaw(turn), vec3(scale));
        }
}
