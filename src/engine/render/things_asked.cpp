// Answers questions about things that stand still.
#include "engine/render/renderers.h"
#include "engine/render/stock.h"
#include "engine/render/things.h"
#include "engine/scene/object.h"

using namespace stock;

// Grows an inverted box by each resting thing's bounding sphere, so the result can be wider than
// the meshes. With no such thing, `low` stays at 1e9 and `high` at -1e9.
void things::bounds(vec3& low, vec3& high) {
    low = vec3(1e9f);
    high = vec3(-1e9f);
    for (const Thing& t : all.things)
        if (t.batch && t.radius < 200) {  // not the sea, nor the hills beyond
            low = glm::min(low, t.middle - t.radius);
            high = glm::max(high, t.middle + t.radius);
        }
}

std::vector<things::Pane> things::panes(Surface surface) {
    std::vector<Pane> found;
    for (const Thing& t : all.things) {
        if (!t.batch) continue;
        const Mesh& mesh = *t.mesh;
        const mat4& at = t.renderer->object().matrix();
        for (const Mesh::Part& part : mesh.parts) {
            if (part.surface != surface) continue;
            for (uint32_t i = part.first; i < part.first + part.count; i += 3) {
                auto corner = [&](uint32_t k) {
                    return vec3(at * vec4(mesh.vertices[mesh.indices[i + k]].position, 1));
                };
                vec3 a = corner(0), b = corner(1), c = corner(2);
                // In reversed corner order the cross product points to the side the pane faces,
                // and half its length is the area. For corners (0,0,0), (1,0,0), (0,0,1) it is
                // (0,1,0), so the area is 0.5.
                const vec3 out = glm::cross(c - a, b - a);
                const Vertex& v = mesh.vertices[mesh.indices[i]];
                found.push_back({(a + b + c) / 3.f, normalized(out), glm::length(out) / 2,
                                 uint32_t(v.red << 16 | v.green << 8 | v.blue)});
            }
        }
    }
    return found;
}

float things::floorBelow(vec3 point, float otherwise) {
    // The smallest drop found so far. It shrinks with each hit, so later batches and triangles
    // only count if they lie nearer below the point.
    float best = 4;
    for (const Batch* batch : all.order) {
        if (point.x < batch->low.x || point.z < batch->low.z || point.x > batch->high.x || point.z > batch->high.z ||
            batch->low.y > point.y || batch->high.y < point.y - best)
            continue;
        for (int number : batch->things) {
            const Thing& t = all.things[size_t(number)];
            if (flatDistance(t.middle, point) > t.radius) continue;
            // The drop is measured along the thing's own axes but later taken from the world
            // height, which agrees for things that are upright and unscaled.
            const vec3 eye = t.renderer->object().toLocal(point);
            for (const Mesh::Part& part : t.mesh->parts) {
                if (part.surface != Surface::boards && part.surface != Surface::tiles &&
                    part.surface != Surface::asphalt && part.surface != Surface::court)
                    continue;
                for (uint32_t i = part.first; i < part.first + part.count; i += 3) {
                    auto corner = [&](uint32_t k) { return t.mesh->vertices[t.mesh->indices[i + k]].position; };
                    const vec3 a = corner(0), b = corner(1), c = corner(2);
                    if (std::abs(a.y - b.y) + std::abs(a.y - c.y) > 0.01f || a.y > eye.y || eye.y - a.y > best)
                        continue;
                    auto side = [&](vec3 p, vec3 q) {
                        return (q.x - p.x) * (eye.z - p.z) - (q.z - p.z) * (eye.x - p.x);
                    };
                    // The point is inside if all three signs agree, so either winding works and
                    // edges count. In x and z, corners (0,0), (2,0), (0,2) and point (0.5,0.5)
                    // give 1, 2 and 1.
                    const float u = side(a, b), v = side(b, c), w = side(c, a);
                    if ((u >= 0 && v >= 0 && w >= 0) || (u <= 0 && v <= 0 && w <= 0)) best = eye.y - a.y;
                }
            }
        }
    }
    // With the point at 1.5 and a floor at 0, `best` is 1.5 and the result 0. A drop of exactly 4
    // m still gives `otherwise`.
    return best < 4 ? point.y - best : otherwise;
}

int things::version() { return all.version; }
float things::shore() { return all.shore; }
