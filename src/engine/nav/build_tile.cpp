#include <DetourAlloc.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include "engine/base/log.h"
#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"

namespace nav {
namespace {
template <class T, void (*release)(T*)>
struct Release {
    void operator()(T* thing) const { release(thing); }
};
template <class T, void (*release)(T*)>
using Held = std::unique_ptr<T, Release<T, release>>;

constexpr int radiusCells = 2, border = radiusCells + 3;
constexpr int heightCells = int(bodyHeight / cellHeight + 0.5f);
constexpr int stepCells = int(stepHeight / cellHeight + 0.5f) + 1;  // plus 1, because heights are rounded
constexpr float steepest = 0.64f;                                   // cosine of the steepest slope, which is 50 degrees
/// Cells by which simplified outlines may be off. With 1, people brush against the corners of tables.
constexpr float simpler = 0.75f;

void fill(rcContext& context, rcHeightfield& field, const Solid& solid) {
    if (solid.use == Use::nothing) return;
    vec3 origin(field.bmin[0], field.bmin[1], field.bmin[2]);
    int x0 = std::max(0, int((solid.low.x - origin.x) / field.cs)),
        z0 = std::max(0, int((solid.low.z - origin.z) / field.cs));
    int x1 = std::min(field.width - 1, int((solid.high.x - origin.x) / field.cs));
    int z1 = std::min(field.height - 1, int((solid.high.z - origin.z) / field.cs));
    for (int z = z0; z <= z1; z++)
        for (int x = x0; x <= x1; x++) {
            float from, to, flatness;
            if (!solid.column(origin.x + (float(x) + 0.5f) * field.cs, origin.z + (float(z) + 0.5f) * field.cs, from,
                              to, flatness))
                continue;
            int top = int(std::lround((to - origin.y) / field.ch)), bottom = int((from - origin.y) / field.ch);
            if (solid.use == Use::ground) bottom = top - 1;
            bool tooHigh = top > RC_SPAN_MAX_HEIGHT;
            top = std::clamp(top, 1, RC_SPAN_MAX_HEIGHT);
            bottom = std::clamp(bottom, 0, top - 1);
            bool stands = solid.top && flatness > steepest && !tooHigh;
            rcAddSpan(&context, field, x, z, uint16_t(bottom), uint16_t(top), stands ? RC_WALKABLE_AREA : RC_NULL_AREA,
                      1);
        }
}

void fillTriangles(rcContext& context, rcHeightfield& field, const Ground& ground) {
    vec3 low(field.bmin[0], 0, field.bmin[2]), high(field.bmax[0], 0, field.bmax[2]);
    for (size_t i = 0; i + 2 < ground.corners.size(); i += 3) {
        const vec3 &a = ground.points[size_t(ground.corners[i])], &b = ground.points[size_t(ground.corners[i + 1])],
                   &c = ground.points[size_t(ground.corners[i + 2])];
        if (std::max({a.x, b.x, c.x}) < low.x || std::min({a.x, b.x, c.x}) > high.x ||
            std::max({a.z, b.z, c.z}) < low.z || std::min({a.z, b.z, c.z}) > high.z)
            continue;
        // The winding doesn't matter: ground inside a closed shape becomes an island that nobody can reach.
        vec3 normal = normalized(glm::cross(b - a, c - a));
        rcRasterizeTriangle(&context, &a.x, &b.x, &c.x, std::abs(normal.y) > steepest ? RC_WALKABLE_AREA : RC_NULL_AREA,
                            field, 1);
    }
}

uint8_t groundOf(Mark mark) {
    switch (mark) {
        case Mark::closed:
            return RC_NULL_AREA;
        case Mark::home:
            return homeGround;
        case Mark::planned:
            break;
    }
    return plannedGround;
}

void mark(rcContext& context, rcCompactHeightfield& cells, const Marked& marked) {
    vec3 across = yaw(marked.yawDegrees) * vec3(marked.size.x * 0.5f, 0, 0);
    vec3 along = yaw(marked.yawDegrees) * vec3(0, 0, marked.size.z * 0.5f);
    vec3 corners[4] = {marked.centre - across - along, marked.centre + across - along, marked.centre + across + along,
                       marked.centre - across + along};
    rcMarkConvexPolyArea(&context, &corners[0].x, 4, marked.centre.y - marked.size.y * 0.5f,
                         marked.centre.y + marked.size.y * 0.5f, groundOf(marked.as), cells);
}
/// Lowers mesh corners to the floor beside stairs, sofas and kerbs. The library gives a corner the height of the
/// highest cell round it.
void lowerCorners(rcPolyMesh& mesh, const rcCompactHeightfield& cells) {
    constexpr int aStep = int(0.2f / cellHeight);  // within a flight of stairs, neighbouring cells differ by less
    for (int i = 0; i < mesh.nverts; i++) {
        uint16_t* corner = mesh.verts + size_t(i) * 3;
        const int high = corner[1];
        int lowest = high;
        for (int z : {-1, 0})
            for (int x : {-1, 0}) {
                const rcCompactCell& cell =
                    cells.cells[corner[0] + border + x + (corner[2] + border + z) * cells.width];
                for (uint32_t k = cell.index; k < cell.index + cell.count; k++)
                    if (const int at = cells.spans[k].y; cells.areas[k] != RC_NULL_AREA && high - at <= stepCells)
                        lowest = std::min(lowest, at);
            }
        if (high - lowest > aStep) corner[1] = uint16_t(lowest);
    }
}
}  // namespace

Bytes buildTile(const Ground& ground, vec3 origin, int x, int z, std::span<const Solid> obstacles) {
    rcContext context(false);
    vec3 low = origin + vec3(float(x), 0, float(z)) * tileSize - vec3(border, 0, border) * cellSize;
    int wide = tileCells + border * 2;
    vec3 high = low + vec3(float(wide) * cellSize, float(RC_SPAN_MAX_HEIGHT) * cellHeight, float(wide) * cellSize);
    auto touches = [&](const Solid& s) {
        return s.high.x > low.x && s.low.x < high.x && s.high.z > low.z && s.low.z < high.z;
    };
    Held<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *field, wide, wide, &low.x, &high.x, cellSize, cellHeight)) return {};
    bool empty = ground.corners.empty();
    const auto fillAll = [&](bool isStoodOn) {
        for (const Solid& solid : ground.solids) {
            if (solid.top != isStoodOn || !touches(solid)) continue;
            fill(context, *field, solid);
            empty = false;
        }
    };
    // Furniture comes after the floor: the library would let people stand on whatever a floor is added to.
    fillAll(true);
    fillTriangles(context, *field, ground);
    fillAll(false);
    if (empty) return {};
    for (Solid solid : obstacles) {
        solid.top = false;
        if (touches(solid)) fill(context, *field, solid);
    }
    rcFilterLedgeSpans(&context, heightCells, stepCells, *field);
    rcFilterWalkableLowHeightSpans(&context, heightCells, *field);

    Held<rcCompactHeightfield, rcFreeCompactHeightfield> cells(rcAllocCompactHeightfield());
    if (!rcBuildCompactHeightfield(&context, heightCells, stepCells, *field, *cells) || !cells->spanCount) return {};
    field.reset();
    for (const Marked& marked : ground.marks)
        if (marked.as == Mark::closed) mark(context, *cells, marked);
    rcErodeWalkableArea(&context, radiusCells, *cells);
    for (const Marked& marked : ground.marks)
        if (marked.as != Mark::closed) mark(context, *cells, marked);
    Held<rcContourSet, rcFreeContourSet> outlines(rcAllocContourSet());
    Held<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    Held<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    if (!rcBuildDistanceField(&context, *cells) || !rcBuildRegions(&context, *cells, border, 12, 400) ||
        !rcBuildContours(&context, *cells, simpler, 0, *outlines) || !outlines->nconts ||
        !rcBuildPolyMesh(&context, *outlines, DT_VERTS_PER_POLYGON, *mesh) || !mesh->npolys)
        return {};
    lowerCorners(*mesh, *cells);
    if (!rcBuildPolyMeshDetail(&context, *mesh, *cells, 0.25f, 0.08f, *detail)) return {};
    for (int i = 0; i < mesh->npolys; i++) mesh->flags[i] = mesh->areas[i] == plannedGround ? planned : open;

    dtNavMeshCreateParams p{};
    p.verts = mesh->verts, p.vertCount = mesh->nverts;
    p.polys = mesh->polys, p.polyAreas = mesh->areas, p.polyFlags = mesh->flags, p.polyCount = mesh->npolys;
    p.nvp = mesh->nvp;
    p.detailMeshes = detail->meshes, p.detailVerts = detail->verts, p.detailVertsCount = detail->nverts;
    p.detailTris = detail->tris, p.detailTriCount = detail->ntris;
    p.walkableHeight = bodyHeight, p.walkableRadius = bodyRadius, p.walkableClimb = stepHeight;
    p.tileX = x, p.tileY = z;
    rcVcopy(p.bmin, mesh->bmin);
    rcVcopy(p.bmax, mesh->bmax);
    p.cs = cellSize, p.ch = cellHeight;
    p.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&p, &data, &size)) {
        logFault("a tile of the walking mesh has too many corners");
        return {};
    }
    Bytes tile(data, data + size);
    dtFree(data);
    return tile;
}
}  // namespace nav
