/*
 * Turns a path of cross-sections into triangles. addTube() thins out rings and sides for the level
 * of detail, sets points around each centre with makePoint(), and has the Sheet find its normals
 * and append itself to the mesh. The normals wait until all points are placed, since they come
 * from neighbouring positions. Rows run along the path and columns around it, and this direction
 * decides which side is the outside.
 */
#include "costume/tubes.h"

Vertex makePoint(vec3 position, vec3 paint, Grip grip, Paint look, float shade, float style) {
    Vertex v = painted(look, grip);
    v.position = position;
    v.normal = vec3(0, 1, 0);
    v.paint = vec4(paint, style);
    v.shade = uint8_t(std::clamp(shade, 0.f, 1.f) * 255 + 0.5f);
    return v;
}

// Crosses the direction between the neighbouring rows with that between the neighbouring columns.
// At the ends and at open edges the point itself replaces the neighbour that isn't there.
void Sheet::findNormals() {
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            int below = std::max(row - 1, 0), above = std::min(row + 1, rows - 1);
            int left = beside(column, -1), right = beside(column, 1);
            vec3 along = at(above, column).position - at(below, column).position;
            vec3 around = at(row, right).position - at(row, left).position;
            if (glm::dot(around, around) < 1e-10f) {  // a tip has no width, so the ring next to it is used
                int next = row ? row - 1 : 1;
                around = at(next, right).position - at(next, left).position;
            }
            vec3 normal = glm::cross(along, around);
            at(row, column).normal = normal / std::max(glm::length(normal), 1e-9f);
        }
}

void Sheet::addTo(Mesh& mesh) const {
    auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), points.begin(), points.end());
    int last = closed ? columns : columns - 1;
    // Column `columns` wraps to 0, which closes the last gap of a closed sheet. `first` is added
    // later, as the mesh may hold other sheets already.
    auto corner = [&](int row, int column) { return uint32_t(row * columns + column % columns); };
    auto triangle = [&](uint32_t a, uint32_t b, uint32_t c) {
        auto same = [&](uint32_t p, uint32_t q) {
            vec3 apart = points[p].position - points[q].position;
            return glm::dot(apart, apart) < 1e-10f;
        };
        if (same(a, b) || same(b, c) || same(c, a)) return;  // triangles at tips have no area
        mesh.triangle(first + a, first + b, first + c);
    };
    for (int row = 0; row + 1 < rows; row++)
        for (int column = 0; column < last; column++) {
            triangle(corner(row, column), corner(row, column + 1), corner(row + 1, column));
            triangle(corner(row, column + 1), corner(row + 1, column + 1), corner(row + 1, column));
        }
}

// 12 sides become 8 in the middle distance and 4 far away.
int sidesFor(int sides, int detail) {
    return detail == 0 ? sides : detail == 1 ? std::max(5, sides * 2 / 3) : std::max(4, sides * 2 / 5);
}

/// Leaves out rings in coarser levels of detail. The first and the last always stay.
static std::vector<Ring> thinOut(const std::vector<Ring>& rings, int detail) {
    if (detail == 0 || rings.size() < 4) return rings;
    size_t step = detail == 1 ? 2 : 3;
    std::vector<Ring> kept;
    // Of six rings, the middle level keeps 0, 2, 4 and 5, the far one 0, 3 and 5.
    for (size_t i = 0; i < rings.size(); i++)
        if (i % step == 0 || i + 1 == rings.size()) kept.push_back(rings[i]);
    return kept;
}

size_t addTube(Making& making, const std::vector<Ring>& allRings, const TubeStyle& style) {
    auto rings = thinOut(allRings, making.detail);
    int sides = sidesFor(style.sides, making.detail), count = int(rings.size());
    Sheet sheet(count, sides, true);
    // Starts just above zero, so that rings with one common centre don't cause a division by zero.
    float whole = 1e-6f, done = 0;
    for (size_t i = 1; i < rings.size(); i++) whole += glm::distance(rings[i].centre, rings[i - 1].centre);
    for (int row = 0; row < count; row++) {
        const Ring& ring = rings[size_t(row)];
        vec3 before = rings[size_t(std::max(row - 1, 0))].centre,
             after = rings[size_t(std::min(row + 1, count - 1))].centre;
        // The path must not run parallel to style.front, or there is no sideways direction. Level
        // rings must be listed upwards for the normals to point outwards.
        vec3 along = style.level ? vec3(0, 1, 0) : normalized(after - before);
        vec3 side = normalized(glm::cross(along, style.front)), front = glm::cross(side, along);
        if (row) done += glm::distance(ring.centre, rings[size_t(row - 1)].centre);
        for (int column = 0; column < sides; column++) {
            float angle = (float(column) + 0.5f * float(sides % 2)) * 6.2831853f / float(sides);
            // The power pushes middling values outwards and leaves 0 and 1 alone: with flat = 0.5,
            // 0.25 becomes 0.5. The sign is put back afterwards, as a negative base would give no
            // number.
            auto flatten = [&](float x) { return std::copysign(std::pow(std::abs(x), 1 - style.flat), x); };
            float s = std::sin(angle), c = std::cos(angle);
            if (style.flat > 0) s = flatten(s), c = flatten(c);
            // With pleats = 0.2, odd columns start at 1.2 and even ones at 0.8. Halfway it's 1.1
            // and 0.9, and at the end both are about 1.
            float pleat = 1 + style.pleats * (column % 2 ? 1.f : -1.f) * (1 - done / whole);
            vec3 offset = (side * c * ring.side + front * s * (s > 0 ? ring.front : ring.back)) * pleat;
            // In patterns x grows towards the person's left, as on a picture of somebody who faces the viewer.
            vec3 paint{-glm::dot(offset, side) / style.unit, done / whole, glm::dot(offset, front) / style.unit};
            sheet.at(row, column) =
                makePoint(ring.centre + offset, paint, ring.grip, style.paint, ring.shade, style.style);
        }
    }
    sheet.findNormals();
    // Points follow row by row, so a caller must count with the thinned rings and with sidesFor(),
    // not with the numbers it passed in.
    size_t first = making.mesh.vertices.size();
    sheet.addTo(making.mesh);
    return first;
}
