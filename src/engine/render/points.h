// From meshes to what the card is given: placed in the world, with the colours of their materials.
#pragma once
#include <array>

#include "engine/render/renderer.h"

struct Point {
    vec3 position;
    int8_t normal[4];
    vec4 paint;
    uint8_t red, green, blue, snow;
};

/// Points and the corners of triangles, one list for each surface.
struct Points {
    std::vector<Point> points;
    std::array<std::vector<uint32_t>, surfaceCount> corners;
    void clear();
    void add(const Renderer& renderer, const mat4& at);
};
