// Finds visible things that people can walk through because their model has no Collider. Flowers, flags and stools may
// stay so: tools/look hollow
#include <cstdio>
#include <map>

#include "character/everybody.h"
#include "days/players_life.h"
#include "engine/nav/navigation.h"
#include "engine/render/renderer.h"

namespace {
/// Finds the ground below a point between knee and face height, if a body has room there.
bool standsBelow(vec3 point, vec3& ground) {
    constexpr float knee = 0.35f, face = 1.45f, body = 0.28f;
    if (!nav::nearest(point - vec3(0, (knee + face) / 2, 0), (face - knee) / 2, ground)) return false;
    const float high = point.y - ground.y;
    return flatDistance(ground, point) < 0.05f && high > knee && high < face &&
           touchingSphere(point, body, seesStandard | seesItems, false).empty();
}

/// Calls `look` with points on all triangles, no farther apart than an elbow is wide.
template <class F>
void eachPoint(const Mesh& mesh, const Object& at, F&& look) {
    for (const std::shared_ptr<const Mesh>& room : mesh.rooms) eachPoint(*room, at, look);
    for (size_t i = 0; mesh.rooms.empty() && i + 2 < mesh.indices.size(); i += 3) {
        const Vertex& first = mesh.vertices[mesh.indices[i]];
        if (first.surface >= Surface::marking && first.surface != Surface::cards) continue;
        const vec3 a = at.toWorld(first.position), b = at.toWorld(mesh.vertices[mesh.indices[i + 1]].position) - a,
                   c = at.toWorld(mesh.vertices[mesh.indices[i + 2]].position) - a;
        const int steps = std::clamp(int(std::max(glm::length(b), glm::length(c)) / 0.4f) + 1, 1, 12);
        for (int u = 0; u < steps; u++)
            for (int v = 0; u + v < steps; v++)
                look(a + (b * (float(u) + 0.3f) + c * (float(v) + 0.3f)) / float(steps));
    }
}

/// From how many of eight sides the player can walk into the middle of it.
int waysInto(Character& player, vec3 place) {
    int ways = 0;
    for (float turn = 0; turn < 360; turn += 45) {
        const vec3 from = place + yaw(turn) * vec3(0, 0, 1.3f);
        player.object().setPosition(from + vec3(0, 0.03f, 0));
        if (!player.cc->fits(player.cc->height)) continue;
        for (int i = 0; i < 26; i++) player.cc->move((place - from) / 26.f - vec3(0, 0.03f, 0));
        ways += flatDistance(player.object().position(), place) < 0.12f;
    }
    return ways;
}
}  // namespace

TEST_CASE("what one walks through") {
    Life life;
    std::map<std::string, std::pair<int, vec3>> all;
    for (const Ref<Renderer>& one : everyOf<Renderer>()) {
        if (!one->mesh() || !one->visible() || one->object().getAbove<Character>()) continue;
        std::string name;
        for (ObjectRef part = one->object(); part; part = part->parent()) name = part->name().text() + "/" + name;
        eachPoint(*one->mesh(), one->object(), [&](vec3 point) {
            if (vec3 ground; standsBelow(point, ground)) all[name].first++, all[name].second = ground;
        });
    }
    for (const auto& [name, found] : all)
        if (const int ways = waysInto(life.player(), found.second))
            std::printf("%6d points, from %d sides: %s (%.1f %.1f %.1f)\n", found.first, ways, name.c_str(),
                        double(found.second.x), double(found.second.y), double(found.second.z));
}
