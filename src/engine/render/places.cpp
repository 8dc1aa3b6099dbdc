// Draws every mesh without bones.
#include "engine/render/painting.h"
#include "engine/render/renderers.h"
#include "engine/render/shared_glsl.h"

namespace {
constexpr Glsl vertexText = R"glsl(
    layout(location = 0) in vec3 p;
    layout(location = 1) in vec3 n;
    layout(location = 2) in vec4 face;
    layout(location = 3) in vec4 colour;
    out vec3 pos, normal, tint;
    out vec4 uv;
    void main() {
        pos = p;
        normal = n;
        uv = face;
        tint = colour.rgb * colour.rgb;
        gl_Position = view * vec4(pos, 1);
    }
)glsl";
constexpr Glsl plainText = R"glsl(
    in vec3 pos, normal, tint;
    in vec4 uv;
    out vec4 o;
    void main() {
        vec3 N = normalize(normal), around, sunshine;
        lightAt(pos, N, around, sunshine);
        o = shown(inAir(tint * (around + sunshine * max(dot(N, sun), 0.0)), pos));
    }
)glsl";

GLuint program = 0, array = 0;
gl::Stream vertices, indices;
std::vector<Vertex> points;
std::vector<uint32_t> corners;

void start() {
    program = gl::program("plain", {vertexText}, {glsl::light, plainText});
    glGenVertexArrays(1, &array);
}

void prepare() {
    points.clear();
    corners.clear();
    for (Renderer* r : RenderParts::all()) {
        if (!RenderParts::shows(*r) || r->skinned()) continue;
        const Mesh& mesh = *r->mesh();
        const mat4& at = r->object().matrix();
        auto first = uint32_t(points.size());
        for (Vertex v : mesh.vertices) {
            v.position = vec3(at * vec4(v.position, 1));
            v.normal = glm::mat3(at) * v.normal;
            if (v.palette)
                if (uint32_t rgb = r->material(v.slot)->palette[v.palette - 1u]) {
                    v.red = uint8_t(rgb >> 16);
                    v.green = uint8_t(rgb >> 8);
                    v.blue = uint8_t(rgb);
                }
            points.push_back(v);
        }
        for (uint32_t i : mesh.indices) corners.push_back(first + i);
        RenderParts::setDrawn(*r, true);
    }
    glBindVertexArray(array);
    vertices.send(GL_ARRAY_BUFFER, std::span<const Vertex>(points));
    indices.send(GL_ELEMENT_ARRAY_BUFFER, std::span<const uint32_t>(corners));
    auto part = [](GLuint slot, GLint count, GLenum kind, size_t at) {
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, count, kind, kind == GL_UNSIGNED_BYTE, sizeof(Vertex), reinterpret_cast<void*>(at));
    };
    part(0, 3, GL_FLOAT, offsetof(Vertex, position));
    part(1, 3, GL_FLOAT, offsetof(Vertex, normal));
    part(2, 4, GL_FLOAT, offsetof(Vertex, paint));
    part(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, red));
}

void solid(const View&) {
    glUseProgram(program);
    glBindVertexArray(array);
    glDrawElements(GL_TRIANGLES, GLsizei(corners.size()), GL_UNSIGNED_INT, nullptr);
}

const Painter places{{.name = "places", .order = 0, .start = start, .prepare = prepare, .solid = solid}};
}  // namespace
