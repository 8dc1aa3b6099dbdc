// Draws rings on the water round people who stand in it, and foam where their bodies come out.
#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"

namespace {
// Draws a flat square on the water for each entry of `middles`, all in one instanced call, and
// lets the fragment shader paint foam and rings on it. Entries last for one frame: `forget`
// empties the list in the prepare step, so `ripple` must be called again between that and the
// blended step.
std::vector<vec4> middles;  ///< w is the width of the body there
GLuint program = 0, array = 0;
gl::Stream stream;

// Makes the four corners from the vertex number, five half widths from the middle: 0.25 gives a
// square of 2.5. The small lift keeps it off the water's surface.
constexpr Glsl vertexText = R"glsl(
    layout(location = 0) in vec4 middle;
    out vec3 pos;
    out vec2 off;
    flat out float wide;
    void main() {
        wide = middle.w;
        off = (vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0) * wide * 5.0;
        pos = middle.xyz + vec3(off.x, 0.015, off.y);
        gl_Position = view * vec4(pos, 1);
    }
)glsl";
constexpr Glsl fragmentText = R"glsl(
    in vec3 pos;
    in vec2 off;
    flat in float wide;
    out vec4 o;
    void main() {
        float away = length(off) / wide + (layers(pos.xz * 3.0 + time * 0.2) - 0.5) * 0.5;
        float foam = smoothstep(1.5, 1.1, away) * 0.55;
        float rings = smoothstep(0.55, 1.0, sin(away * 4.2 - time * 3.5)) * smoothstep(4.6, 1.4, away) * 0.4;
        float a = max(foam, rings);
        o = vec4(shown(vec3(0.8) * (skyLight + 0.4 * sunLight)).rgb * a, a);
    }
)glsl";

void start() {
    program = gl::program("ripples", {vertexText}, {glsl::light, fragmentText});
    glGenVertexArrays(1, &array);
}
void forget() { middles.clear(); }
void draw(const View& view) {
    if (middles.empty() || view.mirrored) return;
    glDisable(GL_CULL_FACE);
    glBindVertexArray(array);
    stream.send(GL_ARRAY_BUFFER, std::span<const vec4>(middles));
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, sizeof(vec4), nullptr);
    // Advances once per square instead of once per corner, so three entries serve twelve vertices.
    glVertexAttribDivisor(0, 1);
    glUseProgram(program);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(middles.size()));
    glEnable(GL_CULL_FACE);
}
const Painter ripples{{.name = "ripples", .order = -1, .start = start, .prepare = forget, .blended = draw}};
}  // namespace

void painting::ripple(vec3 middle, float halfWidth) { middles.push_back(vec4(middle, halfWidth)); }
