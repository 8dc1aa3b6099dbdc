// Turns meshes into vertices for the graphics card: placed in the world, with the colours of their materials.
#pragma once
#include <array>

#include "engine/render/renderer.h"

struct Point {
    vec3 position;
    /// The fourth is 127 on wires and bars, which are never drawn thinner than a pixel. See `hold`, too.
    int8_t normal[4];
    vec4 paint;
    uint8_t red, green, blue, snow;
};

/// There is a list for each surface and each fineness: wires, rails, sills, and the rest.
inline constexpr size_t listCount = surfaceCount * Mesh::finenesses;

/// Points, and the corners of triangles by surface.
struct Points {
    std::vector<Point> points;
    std::array<std::vector<uint32_t>, listCount> corners;
    void clear();
    /// Triangles that are finer than `fine` are left out.
    void add(const Renderer& renderer, const Mesh& mesh, size_t fine = 0);
    /// Marks all points from this one on as held in a hand. A camera that leaves out a wall still draws them.
    void hold(size_t from);
};
