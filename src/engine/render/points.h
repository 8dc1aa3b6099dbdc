// From meshes to what the card is given: placed in the world, with the colours of their materials.
#pragma once
#include <array>

#include "engine/render/renderer.h"

struct Point {
    vec3 position;
    int8_t normal[4];  ///< the fourth is 127 on wires and bars, which never get thinner than a pixel; see `hold`, too
    vec4 paint;
    uint8_t red, green, blue, snow;
};

/// Each surface has a list for each fineness: wires, rails, sills, and the rest.
inline constexpr size_t listCount = surfaceCount * Mesh::finenesses;

/// Points, and the corners of triangles by surface.
struct Points {
    std::vector<Point> points;
    std::array<std::vector<uint32_t>, listCount> corners;
    void clear();
    /// Triangles that are finer than `fine` are left out.
    void add(const Renderer& renderer, const Mesh& mesh, size_t fine = 0);
    /// From this point on they are in somebody's hand: a camera that leaves out a wall doesn't leave them out with it.
    void hold(size_t from);
};
