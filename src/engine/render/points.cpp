/*
 * Places the vertices of a mesh in the world and sorts its triangles into lists by surface and
 * fineness. `add` appends, so many meshes can share one array of points, and each triangle's
 * corners are shifted by the number of points already there. Colour, snow and painted detail are
 * settled for each vertex first; the triangles are sorted afterwards by the renderer's materials.
 * `hold` works on points that `add` has already marked, so it comes last.
 */
#include "engine/render/points.h"

namespace {
/// What ice, fire and stone do to a colour.
uint32_t covered(uint32_t rgb, Material::Cover cover) {
    switch (cover) {
        case Material::Cover::ice:
            return mixColours(rgb, 0xBFE6F5, 0.75f);
        case Material::Cover::stone:
            return mixColours(rgb, 0x9C9A94, 0.85f);
        case Material::Cover::burnt:
            return mixColours(rgb, 0x2A2426, 0.85f);
        case Material::Cover::zombie:
            return mixColours(rgb, 0x7C9A78, 0.6f);
        case Material::Cover::wet:
            return mixColours(rgb, 0x203040, 0.25f);
        default:
            return rgb;
    }
}

// Glow wins over all patterns. The pairs are applied in order and can chain: with a to b and then
// b to c, surface a ends up as c. The range test at the end relies on the order of the enum from
// skin to knit.
Surface surfaceIn(const Material& material, Surface surface) {
    if (material.cover == Material::Cover::glow) return Surface::lamp;
    for (auto [from, to] : material.patterns)
        if (from == surface) surface = to;
    return surface >= Surface::skin && surface <= Surface::knit ? Surface::smooth : surface;
}

/// True if painted detail on a surface keeps its size in metres when the mesh is scaled. Leaves and halos have a size
/// of their own, and writing grows with its board.
bool hasDetail(Surface surface) {
    using enum Surface;
    return surface != cards && surface != halo && surface != sign && surface != marking;
}

/// Keeps painted detail right on meshes that are stretched one way: a wider face has more doors or boards beside each
/// other, but not over each other.
void keepDetail(const Mesh& mesh, const glm::mat3& turn, Point* points) {
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const uint32_t* corners = &mesh.indices[i];
        const Vertex &a = mesh.vertices[corners[0]], &b = mesh.vertices[corners[1]], &c = mesh.vertices[corners[2]];
        // Only triangles with one normal at all three corners are corrected; the others keep the
        // scaling from `add`.
        if (!hasDetail(a.surface) || a.normal != b.normal || a.normal != c.normal) continue;
        const vec2 ab(b.paint - a.paint), ac(c.paint - a.paint);
        // Twice the triangle's area in paint coordinates. Near zero, the paint has no two
        // directions to solve for, and the division below would blow up.
        const float area = ab.x * ac.y - ab.y * ac.x;
        if (std::abs(area) < 1e-6f) continue;
        const vec3 along = b.position - a.position, up = c.position - a.position;
        // Solves for the steps in the mesh that belong to one unit of paint along x and y. With ab
        // = (2, 0), ac = (0, 1) and sides (2, 0, 0) and (0, 1, 0), the area is 2, `across` is (1,
        // 0, 0) and `upwards` is (0, 1, 0). If `turn` then triples x, the stretch is (3, 1).
        const vec3 across = (along * ac.y - up * ab.y) / area, upwards = (up * ab.x - along * ac.x) / area;
        const vec2 stretch(glm::length(turn * across) / glm::length(across),
                           glm::length(turn * upwards) / glm::length(upwards));
        // Starts again from the mesh's own paint and replaces what `add` wrote, so a corner shared
        // by two triangles isn't stretched twice.
        for (size_t k = 0; k < 3; k++)
            points[corners[k]].paint = mesh.vertices[corners[k]].paint * vec4(stretch, stretch);
    }
}
}  // namespace

void Points::clear() {
    points.clear();
    for (auto& list : corners) list.clear();
}

void Points::add(const Renderer& renderer, const Mesh& mesh, size_t fine) {
    const mat4& at = renderer.object().matrix();
    const glm::mat3 turn(at);
    const vec3 scale(glm::length(turn[0]), glm::length(turn[1]), glm::length(turn[2]));
    // A mesh flattened on any axis adds nothing. This also keeps the matrix inverse below
    // solvable.
    if (std::min({scale.x, scale.y, scale.z}) < 1e-5f) return;
    const bool even = std::abs(scale.x - scale.y) + std::abs(scale.x - scale.z) < 0.001f * scale.x;
    // Under uneven scale, normals need the inverse transpose or they would lean off their faces.
    // Under even scale only their length is wrong, and that is put right below.
    const glm::mat3 normals = even ? turn : glm::transpose(glm::inverse(turn));
    const float size = std::max({scale.x, scale.y, scale.z});

    const auto first = uint32_t(points.size());
    points.resize(first + mesh.vertices.size());
    Point* out = &points[first];
    const Material* material = nullptr;
    int slot = -1;
    for (const Vertex& v : mesh.vertices) {
        // Looks the material up only when the slot changes. The plain pointer stays good because
        // the renderer's list, or the shared bare material, still holds it.
        if (slot != v.slot) material = &*renderer.material(slot = v.slot);
        Point& p = *out++;
        p.position = vec3(at * vec4(v.position, 1));
        vec3 n = normals * v.normal;
        // Brings the normal to length 127 to fit signed bytes. The lower bound keeps a zero normal
        // from dividing by zero.
        n *= 127 / std::max(glm::length(n), 1e-6f);
        p.normal[0] = int8_t(n.x);
        p.normal[1] = int8_t(n.y);
        p.normal[2] = int8_t(n.z);
        p.normal[3] = 0;
        p.paint = v.paint;
        if (size != 1) {  // painted detail keeps its size in metres
            if (hasDetail(v.surface))
                p.paint *= size;
            else if (v.surface == Surface::cards || v.surface == Surface::halo)
                p.paint.z *= size;
        }
        // Palette numbers count from 1: 3 reads entry 2. An entry of 0 falls back to the vertex's
        // own colour, so pure black can't be a replacement.
        uint32_t rgb = v.palette && v.palette <= Material::colours ? material->palette[v.palette - 1u] : 0;
        if (!rgb) rgb = uint32_t(v.red << 16 | v.green << 8 | v.blue);
        if (material->cover != Material::Cover::none) rgb = covered(rgb, material->cover);
        p.red = uint8_t(rgb >> 16);
        p.green = uint8_t(rgb >> 8);
        p.blue = uint8_t(rgb);
        p.snow = uint8_t(std::clamp(material->snow, 0.f, 1.f) * 255);
    }
    // Must follow the loop, whose single factor for all directions it overwrites on flat faces.
    if (!even) keepDetail(mesh, turn, &points[first]);
    for (const Mesh::Part& part : mesh.parts) {
        if (part.fine < fine) continue;
        // The first corner's material decides the surface for the whole part.
        Surface surface = surfaceIn(*renderer.material(mesh.vertices[mesh.indices[part.first]].slot), part.surface);
        auto& list = corners[size_t(surface) * Mesh::finenesses + part.fine];
        const size_t old = list.size();
        list.resize(old + part.count);
        // With 100 points already there, the mesh's index 5 becomes 105.
        for (uint32_t k = 0; k < part.count; k++) list[old + k] = first + mesh.indices[part.first + k];
        if (part.fine == 0)
            for (uint32_t k = 0; k < part.count; k++) points[list[old + k]].normal[3] = 127;
    }
}

// The sign says held and the size still says wire: 0 becomes -1 and 127 becomes -127. A second
// call on the same points would turn -127 into -1 and lose the wire mark.
void Points::hold(size_t from) {
    for (size_t i = from; i < points.size(); i++) points[i].normal[3] = int8_t(-std::max<int>(points[i].normal[3], 1));
}
