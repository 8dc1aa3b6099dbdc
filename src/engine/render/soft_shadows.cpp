// Soft shadows of people and things that move, which the shadow map leaves out. Each is a soft shape on the ground that
// points away from the sun, and a dark spot below. People share one shape; cars have their own.
#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"

namespace {
// Goes to the graphics card as it is: `foot` at byte 0, `height` and `halfWidth` from byte 12.
// `draw` relies on this order. A height of 0 leaves only the dark spot.
struct Shape {
    vec3 foot;
    float height, halfWidth;
};
// Filled by `castShadow` and emptied by `forget`, not by `draw`, so that several views can draw
// the same shadows.
std::vector<Shape> shapes;
/// The shadow of a thing that is made of two boxes: the plane of the ground below it, and the boxes as seen from above.
struct Outline {
    vec3 foot, right, ahead;  ///< the last two are 1 metre long
    // Metres from `foot` along `right` and `ahead`, with the scale of the thing already in them.
    vec4 lower, upper;        ///< of each box: least x and z, most x and z
    /// Underside and top of the lower box, then the top of the upper one. All 0 if only the dark spot is drawn.
    vec4 heights;
};
std::vector<Outline> outlines;
// Read when a shadow is cast, not when it is drawn.
bool leadAway = true;
GLuint program = 0, outlineProgram = 0, array = 0, outlineArray = 0;
gl::Stream stream, outlineStream;

// The four corners come from the vertex number, so no buffer holds them. The shadow is at most
// three times as long as the thing is tall. With height 1.8, half width 0.3 and the sun at 45
// degrees, it reaches 1.8 + 0.3 = 2.1 m; `reach` then becomes (2.1 + 0.3) / 0.3 = 8, the whole
// length in half widths. A height of 0 gives exactly 2.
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
// A `reach` of 2 lies below the step at 2.01, which drops the long part. `q.y * reach - 1` is the
// distance from the foot in half widths, so the dark spot keeps its size however long the shadow
// gets. The larger of the two parts counts, so they don't add up where they overlap.
constexpr Glsl fragmentText = R"glsl(
    in vec3 pos;
    in vec2 at;
    flat in float reach;
    out vec4 o;
    void main() {
        vec2 q = vec2(at.x, at.y);
        float wide = mix(0.55, 0.42, q.y) * (1.0 - 0.35 * smoothstep(0.72, 0.8, q.y));
        // The long shadow; there is none if `reach` says that only the dark spot is drawn.
        float body = smoothstep(wide + 0.12 + q.y * 0.2, wide - 0.12 - q.y * 0.1, abs(q.x)) *
                     smoothstep(0.0, 0.12, q.y) * smoothstep(1.0, 0.85, q.y) * step(2.01, reach);
        indoors = 0.0;
        float lit = sunlit(pos, vec3(0, 1, 0)), strong = clamp(dot(sunLight, vec3(0.4)), 0.0, 1.0);
        float foot = smoothstep(1.0, 0.0, length(vec2(q.x * 1.5, q.y * reach - 1.0))) * 0.38;
        float a = max(body * lit * 0.5 * strong, foot);
        o = vec4(vec3(0.05, 0.03, 0.12) * 0.5 * a, a);
    }
)glsl";

// `lean` is measured along the thing's own axes and is at most 3 metres for each metre of height.
// The rectangle covers both boxes, the place where the top throws its shadow, and half a metre for
// the soft edge. `grounded` falls from 1 to 0 between half a metre and one metre above the ground.
constexpr Glsl outlineVertexText = R"glsl(
    layout(location = 0) in vec3 foot;
    layout(location = 1) in vec3 side;
    layout(location = 2) in vec3 ahead;
    layout(location = 3) in vec4 lower;
    layout(location = 4) in vec4 upper;
    layout(location = 5) in vec4 heights;
    out vec3 pos;
    out vec2 at;
    flat out vec4 low, high, tall;
    flat out vec2 lean;  // how far the top of a thing of one metre throws its shadow
    flat out float grounded;
    void main() {
        const float blur = 0.5;
        vec3 above = normalize(cross(ahead, side));
        lean = -vec2(dot(sun, side), dot(sun, ahead)) / max(dot(sun, above), 0.05);
        lean *= min(1.0, 3.0 / max(length(lean), 0.01));
        vec2 end = lean * heights.z;
        vec2 least = min(lower.xy, upper.xy) + min(end, 0.0) - blur, most = max(lower.zw, upper.zw) + max(end, 0.0) + blur;
        at = mix(least, most, vec2(gl_VertexID & 1, gl_VertexID >> 1));
        pos = foot + side * at.x + ahead * at.y + above * 0.025;
        low = lower, high = upper, tall = heights;
        // A thing in the air has no dark spot below it.
        grounded = smoothstep(1.0, 0.5, foot.y - heightOf(texture(roofs, placeOf(foot.xz)).r));
        gl_Position = view * vec4(pos, 1);
    }
)glsl";
// The shadow of a box is its outline pushed along `lean`. `outside` takes the largest distance
// along the two sides and across the push, which cuts off the corners that a plain rectangle would
// add. For a box from -1 to 1 that is 2 m high, with a lean of 1 along x, the middle moves to 1
// and the half length grows to 2, so the shadow runs from -1 to 3.
constexpr Glsl outlineFragmentText = R"glsl(
    in vec3 pos;
    in vec2 at;
    flat in vec4 low, high, tall;
    flat in vec2 lean;
    flat in float grounded;
    out vec4 o;
    // Metres to the edge of the shadow of a box, negative inside. The box reaches from one height to the other.
    float outside(vec4 box, float from, float to) {
        vec2 size = (box.zw - box.xy) * 0.5, slant = lean * (to - from) * 0.5;
        vec2 q = at - (box.xy + box.zw) * 0.5 - lean * (from + to) * 0.5,
             across = vec2(-lean.y, lean.x) / max(length(lean), 0.01);
        vec2 d = abs(q) - size - abs(slant);
        return max(max(d.x, d.y), abs(dot(q, across)) - dot(size, abs(across)));
    }
    void main() {
        indoors = 0.0;
        float strong = clamp(dot(sunLight, vec3(0.4)), 0.0, 1.0);
        float body = min(outside(low, tall.x, tall.y), outside(high, tall.y, tall.z));
        float led = tall.z > 0.0 ? smoothstep(0.05, -0.05, body) * sunlit(pos, vec3(0, 1, 0)) * 0.5 * strong : 0.0;
        vec2 d = abs(at - (low.xy + low.zw) * 0.5) - (low.zw - low.xy) * 0.5 + 0.35;
        float below = length(max(d, 0.0)) + min(max(d.x, d.y), 0.0);
        float a = max(led, smoothstep(0.6, -0.1, below) * 0.62) * grounded;
        o = vec4(vec3(0.05, 0.03, 0.12) * 0.5 * a, a);
    }
)glsl";

void start() {
    program = gl::program("soft shadows", {vertexText}, {glsl::light, fragmentText});
    outlineProgram =
        gl::program("shadows of things", {glsl::light, outlineVertexText}, {glsl::light, outlineFragmentText});
    glGenVertexArrays(1, &array);
    glGenVertexArrays(1, &outlineArray);
}
// Runs as the painter's `prepare`, so whatever wants a shadow has to cast it again after this and
// before `draw`.
void forget() {
    shapes.clear();
    outlines.clear();
}
void drawOutlines() {
    if (outlines.empty()) return;
    glDisable(GL_CULL_FACE);
    glBindVertexArray(outlineArray);
    // This has to come before the attributes are described, because each of them takes the buffer
    // that is bound at that moment.
    outlineStream.send(GL_ARRAY_BUFFER, std::span<const Outline>(outlines));
    // The order is that of the shader's locations 0 to 5. The first three have three numbers, the
    // others four.
    constexpr size_t parts[] = {offsetof(Outline, foot),  offsetof(Outline, right), offsetof(Outline, ahead),
                                offsetof(Outline, lower), offsetof(Outline, upper), offsetof(Outline, heights)};
    for (GLuint slot = 0; slot < std::size(parts); slot++) {
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, slot < 3 ? 3 : 4, GL_FLOAT, GL_FALSE, sizeof(Outline),
                              reinterpret_cast<void*>(parts[slot]));
        // Moves on once per instance, so all four corners read the same `Outline`.
        glVertexAttribDivisor(slot, 1);
    }
    glUseProgram(outlineProgram);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(outlines.size()));
    glEnable(GL_CULL_FACE);
}
void draw(const View& view) {
    if (view.mirrored) return;
    // Comes before the test for `shapes`, since there may be outlines when no simple shape was
    // cast.
    drawOutlines();
    if (shapes.empty()) return;
    glDisable(GL_CULL_FACE);
    glBindVertexArray(array);
    stream.send(GL_ARRAY_BUFFER, std::span<const Shape>(shapes));
    for (GLuint slot = 0; slot < 2; slot++) {
        glEnableVertexAttribArray(slot);
        // Slot 0 reads three floats at byte 0, slot 1 two floats at byte 12.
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
// The lengths of the matrix columns are the scale. It is taken out of the axes and put into the
// boxes: an edge at -0.5 with scale 2 ends up 1 m from the middle. The scale along x and z must
// not be 0, because the axes are divided by it.
void painting::castShadow(const mat4& at, const Boxes& shape, bool leadsAway) {
    const vec3 size(glm::length(vec3(at[0])), glm::length(vec3(at[1])), glm::length(vec3(at[2])));
    const auto seenFromAbove = [&](vec3 low, vec3 high) {
        return vec4(low.x * size.x, low.z * size.z, high.x * size.x, high.z * size.z);
    };
    // The upper box is taken to begin where the lower one ends, so its own underside is not used.
    const vec4 heights(shape.low.y, shape.high.y, shape.upperHigh.y, 0);
    outlines.push_back({vec3(at[3]), vec3(at[0]) / size.x, vec3(at[2]) / size.z, seenFromAbove(shape.low, shape.high),
                        seenFromAbove(shape.upperLow, shape.upperHigh),
                        leadsAway && leadAway ? heights * size.y : vec4(0)});
}
// Shadows that have already been cast keep the heights they were given.
void painting::setLongShadows(bool on) { leadAway = on; }
