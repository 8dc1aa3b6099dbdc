// What moves is not in the picture of the sun's shadows. It carries a soft shape on the ground instead, two triangles,
// which leads away from the sun, and a dark spot where it stands.
#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"

namespace {
struct Shape {
    vec3 foot;
    float height, halfWidth;
};
std::vector<Shape> shapes;
bool leadAway = true;
GLuint program = 0, array = 0;
gl::Stream stream;

constexpr Glsl vertexText = R"glsl(
    layout(location = 0) in vec3 foot;
    layout(location = 1) in vec2 tall;  // height, and half the width
    out vec3 pos;
    out vec2 at;
    flat out float reach;
    void main() {
        vec2 away = -normalize(sun.xz);
        reach = min(tall.x * length(sun.xz) / max(sun.y, 0.05), tall.x * 3.0) + tall.y;
        at = vec2(float(gl_VertexID & 1) * 2.0 - 1.0, float(gl_VertexID >> 1));
        vec2 p = foot.xz + vec2(-away.y, away.x) * at.x * tall.y * 1.5 + away * (at.y * reach - (1.0 - at.y) * tall.y);
        pos = vec3(p.x, foot.y + 0.025, p.y);  // above rugs, too
        reach = (reach + tall.y) / tall.y;
        gl_Position = view * vec4(pos, 1);
    }
)glsl";
constexpr Glsl fragmentText = R"glsl(
    in vec3 pos;
    in vec2 at;
    flat in float reach;
    out vec4 o;
    void main() {
        vec2 q = vec2(at.x, at.y);
        float wide = mix(0.55, 0.42, q.y) * (1.0 - 0.35 * smoothstep(0.72, 0.8, q.y));
        float body = smoothstep(wide + 0.12 + q.y * 0.2, wide - 0.12 - q.y * 0.1, abs(q.x)) *
                     smoothstep(0.0, 0.12, q.y) * smoothstep(1.0, 0.85, q.y) * step(2.01, reach);  // leads it away?
        indoors = 0.0;
        float lit = sunlit(pos, vec3(0, 1, 0)), strong = clamp(dot(sunLight, vec3(0.4)), 0.0, 1.0);
        float foot = smoothstep(1.0, 0.0, length(vec2(q.x * 1.5, q.y * reach - 1.0))) * 0.38;
        float a = max(body * lit * 0.5 * strong, foot);
        o = vec4(vec3(0.05, 0.03, 0.12) * 0.5 * a, a);
    }
)glsl";

void start() {
    program = gl::program("soft shadows", {vertexText}, {glsl::light, fragmentText});
    glGenVertexArrays(1, &array);
}
void forget() { shapes.clear(); }
void draw(const View& view) {
    if (shapes.empty() || view.mirrored) return;
    glDisable(GL_CULL_FACE);
    glBindVertexArray(array);
    stream.send(GL_ARRAY_BUFFER, std::span<const Shape>(shapes));
    for (GLuint slot = 0; slot < 2; slot++) {
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, slot ? 2 : 3, GL_FLOAT, GL_FALSE, sizeof(Shape),
                              reinterpret_cast<void*>(slot * 12ul));
        glVertexAttribDivisor(slot, 1);
    }
    glUseProgram(program);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(shapes.size()));
    glEnable(GL_CULL_FACE);
}
const Painter softShadows{{.name = "soft shadows", .order = -1, .start = start, .prepare = forget, .blended = draw}};
}  // namespace

void painting::castShadow(vec3 foot, float height, float halfWidth) {
    shapes.push_back({foot, leadAway ? height : 0, halfWidth});
}
void painting::setLongShadows(bool on) { leadAway = on; }
