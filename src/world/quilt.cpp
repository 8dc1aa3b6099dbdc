// The quilt over a person who sleeps in a bed.
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/mesh.h"

namespace {
/// {"mesh": "quilt", "colour": "blue"}: covers chest, legs and feet, on a bed whose head points along z.
const MeshBuilder quilt("quilt", [](Mesh& mesh, const Data& data) {
    // Rows from the foot of the bed upwards: position, height in the middle, and height on the mattress beside the
    // body.
    constexpr vec3 rows[] = {{-1.01f, -0.14f, -0.14f}, {-1, 0.03f, -0.01f},    {-0.94f, 0.26f, 0.015f},
                             {-0.84f, 0.30f, 0.015f},  {-0.7f, 0.25f, 0.015f}, {-0.45f, 0.24f, 0.015f},
                             {-0.2f, 0.27f, 0.015f},   {0.05f, 0.30f, 0.015f}, {0.24f, 0.29f, 0.015f},
                             {0.36f, 0.24f, 0.015f},   {0.37f, 0.20f, -0.02f}};
    constexpr int columns = 15, last = int(std::size(rows)) - 1;
    constexpr float half = 0.525f;
    const Paint cloth{readColour(data.field("colour"), 0x7FA8D8)}, hem{0xFAF6EE};
    // The outermost columns hang down beside the mattress and cover its edges.
    auto at = [&](int column, int row) {
        const float aside = std::clamp(2 * float(column - 1) / (columns - 3) - 1, -1.f, 1.f);
        const vec3& r = rows[std::clamp(row, 0, last)];
        const float body = 1 - glm::smoothstep(0.3f, 0.8f, std::abs(aside));
        const bool hangs = column == 0 || column == columns - 1;
        return vec3(aside * (hangs ? half + 0.01f : half), glm::mix(r.z, r.y, body) - (hangs ? 0.14f : 0), r.x);
    };
    const auto first = uint32_t(mesh.vertices.size());
    for (int row = 0; row <= last; row++)
        for (int column = 0; column < columns; column++) {
            const vec3 along = at(column, std::min(row + 1, last)) - at(column, std::max(row - 1, 0));
            const vec3 aside = at(std::min(column + 1, columns - 1), row) - at(std::max(column - 1, 0), row);
            mesh.add(at(column, row), glm::cross(along, aside), vec4(0), row >= last - 2 ? hem : cloth);
        }
    for (int row = 0; row < last; row++)
        for (int column = 0; column + 1 < columns; column++) {
            const uint32_t a = first + uint32_t(row * columns + column), b = a + 1, c = a + columns, d = c + 1;
            mesh.triangle(a, b, c);
            mesh.triangle(b, d, c);
        }
});
}  // namespace
