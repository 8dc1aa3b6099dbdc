/*
 * Builds triangle meshes out of simple shapes and prepares them for drawing. The shapes push
 * vertices through `add`, which applies the current `at` and `grip`, and then join them by index.
 * `meshes::get` looks up a registered builder, lets it fill an empty mesh and hands that to
 * `keep`, which sorts the triangles by surface and fineness, measures the mesh and may cut a large
 * one into rooms. The result is constant and is reused for the same name and data.
 */
#include "engine/render/mesh.h"

#include <map>

#include "engine/base/log.h"
#include "engine/files/data.h"

// `rgb` is 0xRRGGBB. The weight is rounded to a byte: 0.5 gives 127.5 + 0.5 = 128, and 1 gives
// 255.
Vertex painted(Paint paint, Grip grip) {
    Vertex v;
    v.red = uint8_t(paint.rgb >> 16);
    v.green = uint8_t(paint.rgb >> 8);
    v.blue = uint8_t(paint.rgb);
    v.surface = paint.surface;
    v.palette = paint.palette;
    v.slot = paint.slot;
    v.boneA = grip.a;
    v.boneB = grip.b;
    v.weightOfA = uint8_t(std::clamp(grip.weightOfA, 0.f, 1.f) * 255 + 0.5f);
    return v;
}

// Adds no triangle, so callers note `vertices.size()` beforehand and count from there. The normal
// only gets the 3x3 part of `at`, because a shift must not change a direction.
void Mesh::add(vec3 position, vec3 normal, vec4 face, Paint paint) {
    Vertex v = painted(paint, grip);
    v.position = vec3(at * vec4(position, 1));
    v.normal = normalized(glm::mat3(at) * normal);
    v.paint = face;
    vertices.push_back(v);
}

// The other vertices are taken as they stand, without `at`. Their indices move up by the number of
// vertices that were here before.
void Mesh::append(const Mesh& other) {
    auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    for (uint32_t i : other.indices) indices.push_back(first + i);
}

void Mesh::bounds(vec3& low, vec3& high) const {
    low = high = vertices.empty() ? vec3(0) : vertices[0].position;
    for (const Vertex& v : vertices) {
        low = glm::min(low, v.position);
        high = glm::max(high, v.position);
    }
}

// The paint of a corner is its place on the quad and the quad's size, measured before `at`: `c` of
// a 2 by 3 quad gets (2, 3, 2, 3).
void Mesh::quad(vec3 a, vec3 b, vec3 c, vec3 d, Paint paint) {
    auto o = uint32_t(vertices.size());
    float w = glm::length(b - a), h = glm::length(d - a);
    vec3 normal = glm::cross(d - a, b - a);
    // If `d` falls on `a`, the first product is zero, and the triangle a, b, c gives the normal.
    if (glm::dot(normal, normal) < 1e-12f) normal = glm::cross(c - a, b - a);
    add(a, normal, {0, 0, w, h}, paint);
    add(b, normal, {w, 0, w, h}, paint);
    add(c, normal, {w, h, w, h}, paint);
    add(d, normal, {0, h, w, h}, paint);
    triangle(o, o + 1, o + 2);
    triangle(o, o + 2, o + 3);
}

// `up` mustn't be parallel to `normal`, or there is no `right`. The corners run so that `quad`
// arrives at the same `normal`.
void Mesh::board(vec3 middle, vec3 normal, vec3 up, float width, float height, Paint paint) {
    vec3 right = normalized(glm::cross(up, -normal)) * (width / 2), high = normalized(up) * (height / 2);
    quad(middle - right - high, middle + right - high, middle + right + high, middle - right + high, paint);
}

void Mesh::box(vec3 foot, vec3 size, Paint sides, Paint top, bool underside) {
    vec3 half = size / 2.f, middle = foot + vec3(0, half.y, 0);
    const vec3 up(0, 1, 0);
    board(middle + vec3(0, 0, half.z), {0, 0, 1}, up, size.x, size.y, sides);
    board(middle - vec3(0, 0, half.z), {0, 0, -1}, up, size.x, size.y, sides);
    board(middle + vec3(half.x, 0, 0), {1, 0, 0}, up, size.z, size.y, sides);
    board(middle - vec3(half.x, 0, 0), {-1, 0, 0}, up, size.z, size.y, sides);
    board(middle + vec3(0, half.y, 0), up, {0, 0, 1}, size.x, size.z, top);
    // A box that stands on the ground, from 1 mm below to 5 cm above, gets no underside. The
    // height counts after `at`, so a box raised by the matrix can have one.
    const float low = (at * vec4(foot, 1)).y;
    if (underside && (low > 0.05f || low < -0.001f))
        board(middle - vec3(0, half.y, 0), -up, {0, 0, 1}, size.x, size.z, sides);
}

// Faces up if x0 < x1 and z0 < z1; swapping one of the pairs turns it over.
void Mesh::ground(float x0, float z0, float x1, float z1, float y, Paint paint) {
    quad({x0, y, z0}, {x1, y, z0}, {x1, y, z1}, {x0, y, z1}, paint);
}

namespace {
/// Values for broad, round faces: a size, and at least a metre to the next edge. So the shader doesn't widen them from
/// afar, and they stay closed.
vec4 broad(float radius, vec2 place = vec2(0)) {
    // For a radius of 0.4, `half` is 1.4. The corner at place (1, 0) gets x = 1.8 on a face 2.8
    // wide, so 1 is left to the edge.
    const float half = radius + 1;
    return {half + place.x * radius, half + place.y * radius, 2 * half, 2 * half};
}

/// A round plate with its first corner along `u`.
void addPlate(Mesh& mesh, vec3 middle, vec3 normal, vec3 u, float radius, Paint paint, int sides) {
    // `u` has to be a unit vector square to `normal`. The triangles fan out from the first corner,
    // so 8 sides make 6.
    vec3 w = glm::cross(-normal, u);
    auto o = uint32_t(mesh.vertices.size());
    for (int k = 0; k < sides; k++) {
        float t = float(k) * 6.2831853f / float(sides);
        vec2 place(std::cos(t), std::sin(t));
        mesh.add(middle + (u * place.x + w * place.y) * radius, normal, broad(radius, place), paint);
    }
    for (uint32_t k = 1; k + 1 < uint32_t(sides); k++) mesh.triangle(o, o + k, o + k + 1);
}
}  // namespace

void Mesh::bar(vec3 a, vec3 b, float radiusA, float radiusB, Paint paint, int sides, bool closed) {
    vec3 along = normalized(b - a);
    // A bar that is nearly upright is crossed with x instead of y, because the product of parallel
    // vectors vanishes.
    vec3 u = normalized(glm::cross(along, std::abs(along.y) > 0.9f ? vec3(1, 0, 0) : vec3(0, 1, 0)));
    vec3 w = glm::cross(along, u);
    auto o = uint32_t(vertices.size());
    const float radius = std::max(radiusA, radiusB);
    // A table's top, or its leg.
    const vec4 face = glm::distance(a, b) < radius ? broad(radius) : vec4(9, 9, 18, 18);
    // Counted from `o`, even vertices lie at `a` and odd ones at `b`. The first pair is repeated
    // at the end: 8 sides make 18 vertices and 16 triangles.
    for (int k = 0; k <= sides; k++) {
        float t = float(k) * 6.2831853f / float(sides);
        vec3 out = u * std::cos(t) + w * std::sin(t);
        add(a + out * radiusA, out, face, paint);
        add(b + out * radiusB, out, face, paint);
    }
    for (uint32_t k = 0; k < uint32_t(sides); k++) {
        triangle(o + 2 * k, o + 2 * k + 1, o + 2 * k + 3);
        triangle(o + 2 * k, o + 2 * k + 3, o + 2 * k + 2);
    }
    // The plates get corners of their own, because their normals differ from the wall's. They
    // start at the same `u`, so the rims meet.
    if (closed) {
        addPlate(*this, a, -along, u, radiusA, paint, sides);
        addPlate(*this, b, along, u, radiusB, paint, sides);
    }
}

void Mesh::disc(vec3 middle, vec3 normal, float radius, Paint paint, int sides) {
    normal = normalized(normal);
    vec3 u = normalized(glm::cross(std::abs(normal.y) > 0.9f ? vec3(0, 0, 1) : vec3(0, 1, 0), -normal));
    addPlate(*this, middle, normal, u, radius, paint, sides);
}

// The rows run from the top pole to the bottom one, and each repeats its first vertex at the end:
// 8 sides make 45 vertices and 48 triangles. No radius may be 0, because the normal of an
// ellipsoid is `out` divided by `radii`.
void Mesh::ball(vec3 middle, vec3 radii, Paint paint, int sides) {
    auto o = uint32_t(vertices.size());
    int rows = std::max(3, sides / 2);
    for (int row = 0; row <= rows; row++)
        for (int k = 0; k <= sides; k++) {
            float down = float(row) * 3.1415927f / float(rows), t = float(k) * 6.2831853f / float(sides);
            vec3 out(std::sin(down) * std::cos(t), std::cos(down), std::sin(down) * std::sin(t));
            add(middle + out * radii, out / radii, {9, 9, 18, 18}, paint);
        }
    auto corner = [&](int row, int k) { return o + uint32_t(row * (sides + 1) + k); };
    for (int row = 0; row < rows; row++)
        for (int k = 0; k < sides; k++) {
            // At a pole the whole row lies in one point, so triangles with two corners there are
            // left out.
            if (row) triangle(corner(row, k), corner(row + 1, k), corner(row, k + 1));
            if (row + 1 < rows) triangle(corner(row, k + 1), corner(row + 1, k), corner(row + 1, k + 1));
        }
}

// The profile runs from the foot upwards; the other way round, the normals point inwards. An end
// stays open unless its radius is 0.
void Mesh::lathe(vec3 foot, const std::vector<vec2>& profile, Paint paint, int sides) {
    auto o = uint32_t(vertices.size());
    for (size_t row = 0; row < profile.size(); row++) {
        vec2 before = profile[row ? row - 1 : 0], after = profile[std::min(row + 1, profile.size() - 1)];
        // The normal stands square on this slope. A cone from radius 1 at height 0 to radius 0 at
        // height 1 has slope (1, -1), so its normal points outwards and up in equal parts.
        vec2 slope = after - before;  // x height, y radius
        for (int k = 0; k <= sides; k++) {
            float t = float(k) * 6.2831853f / float(sides);
            vec3 out(std::cos(t), 0, std::sin(t));
            add(foot + out * profile[row].y + vec3(0, profile[row].x, 0), out * slope.x - vec3(0, slope.y, 0),
                {9, 9, 18, 18}, paint);
        }
    }
    auto corner = [&](size_t row, int k) { return o + uint32_t(row) * uint32_t(sides + 1) + uint32_t(k); };
    for (size_t row = 0; row + 1 < profile.size(); row++)
        for (int k = 0; k < sides; k++) {
            triangle(corner(row + 1, k), corner(row, k), corner(row + 1, k + 1));
            triangle(corner(row + 1, k + 1), corner(row, k), corner(row, k + 1));
        }
}

// All four vertices lie at `middle`, and only their paint tells them apart: the corner as -1 or 1,
// then radius and turn. `finenessOf` and `keep` rely on this layout.
void Mesh::card(vec3 middle, vec3 normal, float radius, float turn, Paint paint) {
    auto o = uint32_t(vertices.size());
    for (vec2 c : {vec2(-1, -1), vec2(1, -1), vec2(1, 1), vec2(-1, 1)})
        add(middle, normal, {c.x, c.y, radius, turn}, paint);
    triangle(o, o + 1, o + 2);
    triangle(o, o + 2, o + 3);
}

namespace {
// Made on first use, so that a mesh can be registered while the globals of other files are still
// being set up.
auto& builders() {
    static auto* all = new std::map<std::string, meshes::Build, std::less<>>;
    return *all;
}
}  // namespace

void meshes::add(std::string_view name, Build build) {
    if (!builders().emplace(name, build).second) logFault("two meshes are called " + std::string(name));
}

bool meshes::has(std::string_view name) { return builders().count(name) > 0; }

/// How fine a triangle is. Narrow triangles are only drawn from nearby. Of a tree's leaves, every third is drawn from
/// afar.
static size_t finenessOf(const Mesh& mesh, const uint32_t* corners) {
    const Vertex& first = mesh.vertices[corners[0]];
    // Both triangles of a card start with its first vertex, so they get the same fineness. Cards
    // that start at vertex 0 or 12 give 3, those at 4 or 8 give 1, and so does a negative turn.
    if (first.surface == Surface::cards) return first.paint.w >= 0 && corners[0] / 4 % 3 == 0 ? 3 : 1;
    vec3 a = first.position, b = mesh.vertices[corners[1]].position, c = mesh.vertices[corners[2]].position;
    float longest = std::max({glm::distance(a, b), glm::distance(b, c), glm::distance(c, a)});
    // Twice the area divided by the longest edge is the height above that edge. Half of a 2 by 0.1
    // board gives about 0.1 and so fineness 1; a triangle without area gives 0.
    float narrow = glm::length(glm::cross(b - a, c - a)) / std::max(longest, 1e-6f);
    return narrow < 0.05f ? 0 : narrow < 0.2f ? 1 : narrow < 0.7f ? 2 : 3;
}

// The middle of a triangle's bounding box chooses its cell of 12.5 by 3.7 by 12.5: (13, 4, -1)
// falls into (1, 1, -1). Vertices shared within a cell stay shared, and those at a border are
// copied into each cell. The mesh keeps its own triangles beside the rooms.
static void cutIntoRooms(Mesh& mesh) {
    std::map<std::array<int, 3>, Mesh> rooms;
    std::map<std::array<int, 3>, std::unordered_map<uint32_t, uint32_t>> known;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        vec3 low(1e9f), high(-1e9f);
        for (size_t k = 0; k < 3; k++) {
            low = glm::min(low, mesh.vertices[mesh.indices[i + k]].position);
            high = glm::max(high, mesh.vertices[mesh.indices[i + k]].position);
        }
        std::array<int, 3> key{1000, 0, 0};  // triangles that are larger than a room stay together
        if (vec3 m = (low + high) / 2.f; glm::distance(low, high) < 25)
            key = {int(std::floor(m.x / 12.5f)), int(std::floor(m.y / 3.7f)), int(std::floor(m.z / 12.5f))};
        Mesh& room = rooms[key];
        uint32_t corners[3];
        for (size_t k = 0; k < 3; k++) {
            uint32_t old = mesh.indices[i + k];
            auto [found, fresh] = known[key].try_emplace(old, uint32_t(room.vertices.size()));
            if (fresh) room.vertices.push_back(mesh.vertices[old]);
            corners[k] = found->second;
        }
        room.triangle(corners[0], corners[1], corners[2]);
    }
    // `keep` may try to cut a large room again. All its triangles then get the same key, so the
    // recursion ends here.
    if (rooms.size() < 2) return;
    for (auto& [key, room] : rooms) {
        if (room.triangles() == mesh.triangles()) return;
        mesh.rooms.push_back(meshes::keep(std::move(room)));
    }
}

MeshRef meshes::keep(Mesh mesh) {
    constexpr size_t kinds = surfaceCount * Mesh::finenesses;
    std::array<uint32_t, kinds + 1> next{};
    std::vector<uint8_t> kind(mesh.indices.size() / 3);
    for (size_t i = 0; i < kind.size(); i++) {
        const uint32_t* corners = &mesh.indices[3 * i];
        kind[i] = uint8_t(size_t(mesh.vertices[corners[0]].surface) * Mesh::finenesses + finenessOf(mesh, corners));
        next[kind[i] + 1u] += 3;
    }
    mesh.parts.clear();
    for (size_t k = 0; k < kinds; k++) {
        // Here `next[k + 1]` is still a count, while `next[k]` is already a start. Counts of 6, 0
        // and 3 give one part from 0 with 6 indices and one from 6 with 3.
        if (next[k + 1])
            mesh.parts.push_back({Surface(k / Mesh::finenesses), uint8_t(k % Mesh::finenesses), next[k], next[k + 1]});
        next[k + 1] += next[k];
    }
    std::vector<uint32_t> sorted(mesh.indices.size());
    for (size_t i = 0; i < kind.size(); i++) {
        // From here on, `next` holds the place for the next triangle of each kind. Triangles of
        // one kind keep their order.
        std::copy_n(&mesh.indices[3 * i], 3, &sorted[next[kind[i]]]);
        next[kind[i]] += 3;
    }
    mesh.indices = std::move(sorted);
    mesh.vertices.shrink_to_fit();
    mesh.bounds(mesh.low, mesh.high);
    mesh.middle = (mesh.low + mesh.high) / 2.f;
    mesh.width = std::min(mesh.high.x - mesh.low.x, mesh.high.z - mesh.low.z);
    mesh.radius = 0;
    for (const Vertex& v : mesh.vertices) {
        // The vertices of a card lie in its middle, so the way to its corners is added: the radius
        // times the root of 2, rounded up.
        float card = v.surface == Surface::cards || v.surface == Surface::halo ? v.paint.z * 1.42f : 0;
        mesh.radius = std::max(mesh.radius, glm::distance(mesh.middle, v.position) + card);
    }
    if (mesh.radius > 16 && mesh.triangles() > 400 && !mesh.wornBy) cutIntoRooms(mesh);
    return std::make_shared<const Mesh>(std::move(mesh));
}

// The address of the JSON is part of the key, so the data has to stay at its place in memory.
// Equal contents at two places build two meshes.
MeshRef meshes::get(std::string_view name, const Data& data) {
    static auto* built = new std::map<std::pair<std::string, const void*>, MeshRef>;
    // std::map keeps references valid when something is inserted, so a builder may itself call
    // `get` for another mesh.
    auto& mesh = (*built)[{std::string(name), data.present() ? &data.json() : nullptr}];
    if (mesh) {
        // Marks the fields as read; the builder read them the first time.
        for (auto& [word, value] : data.fields()) data.has(word);
        return mesh;
    }
    Mesh fresh;
    auto found = builders().find(name);
    if (found != builders().end())
        found->second(fresh, data);
    else
        data.complain("there is no mesh " + std::string(name));
    // An unknown name keeps an empty mesh, so the complaint comes once for each pair of name and
    // data.
    return mesh = keep(std::move(fresh));
}
