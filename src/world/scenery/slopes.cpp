#include "world/scenery/slopes.h"

#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/nav/nav_area.h"
#include "engine/physics/physics.h"
#include "engine/render/colours.h"
#include "engine/render/renderer.h"
#include "engine/render/shapes.h"
#include "engine/scene/scene.h"
#include "world/scenery/builders/plan_words.h"

namespace {
ComponentType<Stairs> stairs("Stairs");
ComponentType<Basin> basin("Basin");
ComponentType<Hill> hill("Hill");
ComponentType<Shore> shore("Shore");
ComponentType<SolidMesh> solidMesh("SolidMesh");

/// Reads pairs of z and height.
std::vector<vec2> readProfile(const Data& data) {
    std::vector<vec2> profile = readPairs(data.field("profile"));
    if (profile.size() < 2) data.complain("a profile is needed: [[z, height], [z, height], ...]");
    return profile;
}

void addBox(Object& object, vec3 low, vec3 high) {
    object.add<Collider>()->setShape(Collider::Shape::box, high - low, (low + high) / 2.f);
}

/// Adds steps from `a` up to `b`. The slope on which people walk runs through the middles of the steps.
void addSteps(Mesh& mesh, vec3 a, vec3 b, float width, Paint paint, bool solid) {
    const vec3 along = vec3(b.x - a.x, 0, b.z - a.z);
    const float length = glm::length(along), rise = b.y - a.y;
    const int count = std::max(1, int(rise / 0.17f + 0.5f));
    const mat4 old = mesh.at;
    mesh.at = old * glm::translate(mat4(1), a) * glm::mat4_cast(yaw(yawOf(along)));
    for (int k = 0; k < count; k++) {
        float top = rise * (float(k) + 0.5f) / float(count), deep = length / float(count);
        float foot = solid ? 0 : std::max(0.f, top - 2 * rise / float(count) - 0.04f);
        mesh.box({0, foot, deep * (float(k) + 0.5f)}, {width, top - foot, deep}, paint);
    }
    mesh.at = old;
}
}  // namespace

void addRamp(Object& object, vec3 a, vec3 b, float width) {
    constexpr float thick = 0.3f;
    ObjectRef ramp = createObject("ramp", object);
    const vec3 along = b - a;
    const quat turn = lookRotation(along, quat(1, 0, 0, 0));
    ramp->setLocalPose((a + b) / 2.f - turn * vec3(0, thick / 2, 0), turn);
    ramp->add<Collider>()->setShape(Collider::Shape::box, {width, thick, glm::length(along)}, vec3(0));
}

/// Adds a rail that people can't pass, but the camera can.
static void addRail(Object& object, vec3 a, vec3 b) {
    constexpr float high = 0.98f;
    ObjectRef rail = createObject("rail", object);
    rail->setLayer(Layer::item);
    rail->setLocalPose((a + b + vec3(0, high, 0)) / 2.f, lookRotation(b - a, quat(1, 0, 0, 0)));
    rail->add<Collider>()->setShape(Collider::Shape::box, {0.06f, high, glm::length(b - a)});
    // The upper end of the rail leans back. A post keeps people from walking up there.
    ObjectRef post = createObject("post", object);
    post->setLayer(Layer::item);
    post->setLocalPose((a.y > b.y ? a : b) + vec3(0, high / 2, 0), quat(1, 0, 0, 0));
    post->add<Collider>()->setShape(Collider::Shape::box, {0.06f, high, 0.5f});
}

/// Fills the space below solid steps with boxes, so that neither people nor the camera get in.
static void fillBelow(Object& object, float rise, float length, float width) {
    constexpr float highest = 0.35f, under = 0.05f;  // of a box; the slope's thickness closes the remaining gap
    const int count = std::max(1, int(std::ceil(rise / highest)));
    const float high = rise / float(count), deep = length / float(count);
    for (int k = 1; k < count; k++)
        addBox(object, {-width / 2, 0, deep * float(k)}, {width / 2, high * float(k) - under, deep * float(k + 1)});
}

void Stairs::read(const Data& data) {
    const float width = data.number("width", 2), length = data.number("length", 2), rise = data.number("rise", 1);
    const bool turns = data.flag("turns");
    const Paint paint{readColour(data.field("colour"), 0xD8CDBC), readSurface(data.field("surface"))};
    const Paint rail{0x8E9AA6, Surface::smooth};
    Mesh mesh;
    if (!turns) {
        addRamp(object(), vec3(0), {0, rise, length}, width);
        fillBelow(object(), rise, length, width);
        if (!drawsNothing()) addSteps(mesh, vec3(0), {0, rise, length}, width, paint, true);
    } else {
        const float landing = 1.4f, half = rise / 2, run = length - landing, lane = width / 4;
        const float flight = width / 2 - 0.06f;
        addRamp(object(), {-lane, 0, 0}, {-lane, half, run}, flight);
        addRamp(object(), {lane, half, run}, {lane, rise, 0}, flight);
        addBox(object(), {-width / 2, half - 0.25f, run}, {width / 2, half, length});
        // People turn from one flight into the other at both ends.
        const float low = 1.4f / run, high = 1 - 0.4f / run;
        addRail(object(), {-0.03f, half * low, run * low}, {-0.03f, half * high, run * high});
        addRail(object(), {0.03f, rise - half * high, run * high}, {0.03f, rise - half * low, run * low});
        if (!drawsNothing()) {
            addSteps(mesh, {-lane, 0, 0}, {-lane, half, run}, flight, paint, false);
            addSteps(mesh, {lane, half, run}, {lane, rise, 0}, flight, paint, false);
            mesh.box({0, half - 0.25f, run + landing / 2}, {width, 0.25f, landing}, paint);
            for (float up : {0.f, 0.9f}) {
                mesh.bar({-0.03f, up + 0.08f, 0.1f}, {-0.03f, half + up + 0.08f, run}, 0.03f, 0.03f, rail, 5);
                mesh.bar({0.03f, half + up + 0.08f, run}, {0.03f, rise + up + 0.08f, 0.1f}, 0.03f, 0.03f, rail, 5);
            }
            const Paint wood{0xC99762, Surface::smooth};  // handrails along the walls
            const float wall = width / 2 - 0.06f;
            mesh.bar({-wall, 0.9f, 0.1f}, {-wall, half + 0.9f, run}, 0.028f, 0.028f, wood, 6, true);
            mesh.bar({wall, half + 0.9f, run}, {wall, rise + 0.9f, 0.1f}, 0.028f, 0.028f, wood, 6, true);
            for (int k = 0; k <= 5; k++) {
                float t = float(k) / 5, z = 0.1f + (run - 0.1f) * t;
                mesh.bar({-0.03f, half * t, z}, {-0.03f, half * t + 0.98f, z}, 0.018f, 0.018f, rail, 4);
                mesh.bar({0.03f, rise - half * t, z}, {0.03f, rise - half * t + 0.98f, z}, 0.018f, 0.018f, rail, 4);
            }
        }
    }
    if (mesh.triangles()) object().getOrAdd<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
}

void Basin::read(const Data& data) {
    const vec2 size = data.pair("size", vec2(4)), depth = data.pair("depth", vec2(0.5f));
    const float water = data.number("water", -0.2f), steps = data.number("steps"), bank = data.number("bank");
    const uint32_t tint = readColour(data.field("colour"), 0xCFE6F2);
    const Paint tiles{tint, readSurface(data.field("surface"), Surface::tiles)};
    const Paint surface{readColour(data.field("waterColour"), 0x6CC4DC), Surface::water};
    const Paint rim{readColour(data.field("rim"), 0xFAF6EE)};
    const float x = size.x / 2, z = size.y / 2, low = -std::max(depth.x, depth.y) - 0.3f, wall = 0.3f;
    addBox(object(), {-x - wall, low, -z - wall}, {-x, -0.35f, z + wall});
    addBox(object(), {x, low, -z - wall}, {x + wall, -0.35f, z + wall});
    addBox(object(), {-x, low, -z - wall}, {x, -0.35f, -z});
    addBox(object(), {-x, low, z}, {x, -0.35f, z + wall});
    auto bathers = object().add<NavArea>();  // keeps people's paths out of the water
    bathers->size = {size.x, -low, size.y};
    bathers->centre = {0, low / 2 - 0.05f, 0};
    addRamp(object(), {0, -depth.y, z}, {0, -depth.x, -z + steps}, size.x);
    if (steps > 0) addRamp(object(), {0, -depth.x, -z + steps}, {0, 0, -z}, size.x);
    if (bank > 0)
        for (float side : {-1.f, 1.f}) {
            addRamp(object(), {side * (x - bank), -depth.x, 0}, {side * x, 0, 0}, size.y);
            addRamp(object(), {0, -depth.x, side * (z - bank)}, {0, 0, side * z}, size.x);
        }
    if (drawsNothing()) return;
    Mesh mesh, top;
    const vec3 a(-x, 0, -z), b(x, 0, -z), c(x, 0, z), d(-x, 0, z);
    const vec3 a1(-x + bank, -depth.x, -z + bank), b1(x - bank, -depth.x, -z + bank);
    const vec3 c1(x - bank, -depth.y, z - bank), d1(-x + bank, -depth.y, z - bank);
    mesh.quad(b1, a1, a, b, tiles);  // the near side, seen from inside
    mesh.quad(d1, c1, c, d, tiles);
    mesh.quad(a1, d1, d, a, tiles);
    mesh.quad(c1, b1, b, c, tiles);
    mesh.quad(a1, b1, c1, d1, tiles);
    if (steps > 0) addSteps(mesh, {0, -depth.x, -z + steps}, {0, 0, -z}, size.x, tiles, true);
    for (float side : {-1.f, 1.f}) {
        mesh.box({side * (x + 0.12f), 0, 0}, {0.24f, 0.03f, size.y + 0.48f}, rim);
        mesh.box({0, 0, side * (z + 0.12f)}, {size.x, 0.03f, 0.24f}, rim);
    }
    object().getOrAdd<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
    top.ground(-x, -z, x, z, water, surface);
    auto mirror = createObject("water", object())->add<Renderer>();
    mirror->castsShadow = false;
    mirror->setMesh(meshes::keep(std::move(top)));
}

/// Adds boxes right below a hill's mesh: small things would sink through the thin mesh. The steep sides of gullies have
/// none.
static void addFirmGround(Object& hill, const std::vector<vec3>& points, size_t columns) {
    constexpr vec3 below{0, 0.002f, 0};  // rays hit the hill's mesh first
    const ObjectRef firm = createObject("firm ground", hill);
    firm->add<NavShape>();
    for (size_t i = 0; i + columns + 1 < points.size(); i++) {
        if (i % columns == columns - 1) continue;
        const vec3 &a = points[i], &b = points[i + 1], &c = points[i + columns], &d = points[i + columns + 1];
        if (std::abs(a.y - b.y) + std::abs(c.y - d.y) > 0.01f) continue;
        addRamp(*firm, (a + b) / 2.f - below, (c + d) / 2.f - below, b.x - a.x);
    }
}

void Hill::read(const Data& data) {
    const vec2 width = data.pair("x");
    const std::vector<vec2> profile = readProfile(data);
    if (profile.size() < 2) return;
    const vec2 piste = piste_ = data.pair("piste", width);
    struct Gully {
        vec2 x, z;
        float depth;
    };
    std::vector<Gully> gullies;
    for (const Data& one : data.field("gullies").list())
        gullies.push_back({one.pair("x"), one.pair("z"), one.number("depth", 4)});
    const Paint cover{readColour(data.field("colour"), 0xF4F8FF), readSurface(data.field("surface"), Surface::snow)};
    const Paint meadow{0x7DAA5C, Surface::grass};

    // Grid lines at all bends of the ground, and some between.
    std::vector<float> xs{width.x, width.y}, zs;
    for (const Gully& g : gullies) xs.insert(xs.end(), {g.x.x, g.x.x + 1.2f, g.x.y - 1.2f, g.x.y});
    for (vec2 p : profile) zs.push_back(p.x);
    for (const Gully& g : gullies) zs.insert(zs.end(), {g.z.x, g.z.x + 2, g.z.y - 2, g.z.y});
    for (float z = profile.front().x; z < profile.back().x; z += 14) zs.push_back(z);
    for (auto* line : {&xs, &zs}) {
        std::sort(line->begin(), line->end());
        line->erase(std::unique(line->begin(), line->end(), [](float a, float b) { return b - a < 0.5f; }),
                    line->end());
    }
    auto heightAt = [&](float x, float z) {
        float height = profile.back().y;
        for (size_t i = 0; i + 1 < profile.size(); i++)
            if (z <= profile[i + 1].x) {
                float t = (z - profile[i].x) / (profile[i + 1].x - profile[i].x);
                height = blend(profile[i].y, profile[i + 1].y, t);
                break;
            }
        for (const Gully& g : gullies) {
            float inX = std::min(x - g.x.x, g.x.y - x) / 1.2f, inZ = std::min(z - g.z.x, g.z.y - z) / 2;
            if (inX > 0 && inZ > 0) height -= g.depth * std::min({inX, inZ, 1.f, (height - 0.1f) / g.depth});
        }
        return height;
    };
    Mesh mesh;
    const size_t columns = xs.size();
    std::vector<vec3> points;
    for (float z : zs)
        for (float x : xs) points.push_back({x, heightAt(x, z), z});
    for (size_t r = 0; r + 1 < zs.size(); r++)
        for (size_t c = 0; c + 1 < columns; c++) {
            size_t i = r * columns + c;
            const bool skied = points[i].x >= piste.x && points[i + 1].x <= piste.y;
            mesh.quad(points[i], points[i + 1], points[i + 1 + columns], points[i + columns], skied ? cover : meadow);
        }
    std::vector<vec3> solid;
    for (const Vertex& v : mesh.vertices) solid.push_back(v.position);
    object().add<Collider>()->setMesh(std::move(solid), mesh.indices);
    addFirmGround(object(), points, columns);
    if (drawsNothing()) return;
    object().getOrAdd<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
}

float Hill::downhill(vec3 from) const {
    constexpr float ahead = 34;                    // metres to a point far down the slope
    const float side = (piste_.y - piste_.x) / 3;  // keeps clear of the edges, where trees may stand
    const vec3 at = object().toLocal(from);
    return yawOf(object().toWorld({std::clamp(at.x, piste_.x + side, piste_.y - side), at.y, at.z - ahead}) - from);
}

void Shore::read(const Data& data) {
    const std::vector<vec2> profile = readProfile(data);
    const vec2 width = data.pair("x");
    Mesh mesh;
    for (size_t i = 0; i + 1 < profile.size(); i++) {
        const float middle = (width.x + width.y) / 2;
        const vec3 high(middle, profile[i].y, profile[i].x), low(middle, profile[i + 1].y, profile[i + 1].x);
        addRamp(object(), low, high, width.y - width.x);
        const vec3 half((width.y - width.x) / 2, 0, 0);
        mesh.quad(low - half, low + half, high + half, high - half, {0xF0DDB0, Surface::sand});
    }
    if (!drawsNothing()) object().getOrAdd<Renderer>()->setMesh(meshes::keep(std::move(mesh)));
}

void SolidMesh::read(const Data& data) {
    const MeshRef mesh = meshes::get(data.text("mesh"), data);
    if (!mesh) return;
    std::vector<vec3> points;
    for (const Vertex& v : mesh->vertices) points.push_back(v.position);
    object().add<Collider>()->setMesh(std::move(points), mesh->indices);
}
