// Paint stains on bodies. Each stain is a small box that moves with a bone, and colours every surface inside it. So any
// body can be painted, in any clothes.
#include <map>

#include "engine/render/colours.h"
#include "engine/render/effects.h"
#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"
#include "engine/scene/scene.h"

namespace {
constexpr size_t most = 160;  // the oldest are removed first

struct Stain {
    ObjectRef body, bone;
    vec3 at;  ///< in the bone's own space
    quat turn;
    float size;
    vec4 colour;
};
// Oldest first: paint appends at the back and drops from the front, and erase_if keeps the order.
std::vector<Stain> stains;
GLuint program = 0, array = 0, depth = 0;
// Both start at 0, so the first draw creates the depth texture.
int depthWidth = 0, depthHeight = 0;
gl::Stream stream;

// The members must stay in this order without gaps, because draw describes them to OpenGL by byte
// offsets.
struct Box {
    mat4 place;  ///< from the box's own space, -1..1, to the world
    vec4 colour;
};
std::vector<Box> boxes;

// Builds the cube without a vertex buffer. The three bits of a corner number choose x, y and z:
// corner 5 is binary 101, which gives (1, 0, 1) and, stretched to -1..1, (1, -1, 1).
constexpr Glsl vertexText = R"glsl(
    layout(location = 0) in mat4 place;
    layout(location = 4) in vec4 colour;
    flat out mat4 inward;
    flat out vec4 tint;
    void main() {
        const int corners[36] = int[36](0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7, 0, 4, 2,
                                        2, 4, 6, 1, 3, 5, 3, 7, 5);
        int c = corners[gl_VertexID];
        inward = inverse(place);
        tint = colour;
        gl_Position = view * (place * vec4(vec3(c & 1, c >> 1 & 1, c >> 2) * 2.0 - 1.0, 1));
    }
)glsl";
// Finds the surface behind the pixel from the depth copy, takes it back to the world and then into
// the box. Paint fades with the distance from the centre, less evenly where the noise is strong:
// with a noise of 0.5 it is full up to a distance of 0.45 and gone at 0.6. The colour is already
// multiplied by its opacity.
constexpr Glsl fragmentText = R"glsl(
    flat in mat4 inward;
    flat in vec4 tint;
    out vec4 o;
    uniform sampler2D depths;
    uniform vec2 corner;
    void main() {
        vec2 at = (gl_FragCoord.xy - corner) / screen;
        vec4 q = unview * vec4(vec3(at, texelFetch(depths, ivec2(gl_FragCoord.xy), 0).r) * 2.0 - 1.0, 1);
        vec3 p = (inward * vec4(q.xyz / q.w, 1)).xyz;
        float ragged = texture(noises, p.xy * 0.06 + tint.rg * 3.0 + inward[0].xy).r;
        float a = smoothstep(0.05, 0.2, 1.0 - length(p * vec3(1, 1, 0.8)) - ragged * 0.7) * tint.a;
        o = vec4(tint.rgb * (skyLight + sunLight * 0.4 + lampsOn * 0.25) * a, a);
    }
)glsl";

void start() {
    program = gl::program("stains", {vertexText}, {fragmentText});
    glUniform1i(glGetUniformLocation(program, "depths"), painting::unitCount);
    glGenVertexArrays(1, &array);
}

// Rebuilds the boxes from where the bones are now. Stains whose body or bone is gone are dropped
// for good, but those on an inactive bone are only left out and return with it.
void prepare() {
    boxes.clear();
    std::erase_if(stains, [](const Stain& s) { return !s.body || !s.bone; });
    for (const Stain& s : stains) {
        if (!s.bone->isActive()) continue;
        mat4 place = glm::translate(mat4(1), s.bone->toWorld(s.at)) * glm::mat4_cast(s.bone->rotation() * s.turn);
        // The box reaches from -1 to 1, so size is half its width: 0.1 gives a box 0.2 wide and
        // 0.26 deep.
        boxes.push_back({glm::scale(place, vec3(s.size, s.size, s.size * 1.3f)), s.colour});
    }
}

void draw(const View& view) {
    if (boxes.empty() || view.mirrored) return;
    GLint part[4];
    glGetIntegerv(GL_VIEWPORT, part);
    // The depth is copied to the same pixel coordinates that it has in the window, because the
    // shader fetches it by gl_FragCoord. So the texture must reach the far corner of the viewport:
    // one that starts at 960 and is 960 wide needs 1920.
    const int width = part[0] + part[2], height = part[1] + part[3];
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    if (width > depthWidth || height > depthHeight) {
        glDeleteTextures(1, &depth);
        depthWidth = width;
        depthHeight = height;
        depth =
            gl::texture(GL_DEPTH_COMPONENT24, width, height, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr, GL_NEAREST);
    }
    glBindTexture(GL_TEXTURE_2D, depth);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, part[0], part[1], part[0], part[1], part[2], part[3]);
    glBindVertexArray(array);
    stream.send(GL_ARRAY_BUFFER, std::span<const Box>(boxes));
    // A mat4 attribute takes four slots, 0 to 3, at bytes 0 to 48; the colour is slot 4 at byte
    // 64. The divisor moves on once for each box instead of each corner.
    for (GLuint slot = 0; slot < 5; slot++) {
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, 4, GL_FLOAT, GL_FALSE, sizeof(Box), reinterpret_cast<void*>(size_t(slot) * 16));
        glVertexAttribDivisor(slot, 1);
    }
    glUseProgram(program);
    glUniform2f(glGetUniformLocation(program, "corner"), float(part[0]), float(part[1]));
    glCullFace(GL_FRONT);  // draws the far sides, so that the camera may be inside a box
    // The far sides often lie behind the painted surface, where a depth test would discard them.
    // The shader compares depths by itself.
    glDisable(GL_DEPTH_TEST);
    glDrawArraysInstanced(GL_TRIANGLES, 0, 36, GLsizei(boxes.size()));
    glEnable(GL_DEPTH_TEST);
    glCullFace(GL_BACK);
}
const Painter painter{{.name = "stains", .order = 39, .start = start, .prepare = prepare, .blended = draw}};
}  // namespace

// Searches the body and its switched-on children for the object whose origin is closest to the
// point, and stores the stain in that object's space. A child below a switched-off object isn't
// looked at. On a tie the object found first, such as the parent, is kept.
void decals::paint(ObjectRef body, vec3 at, vec3 direction, float size, uint32_t rgb) {
    if (!body) return;
    // The nearest part of the body carries the paint.
    ObjectRef nearest = body;
    float best = 1e9f;
    auto look = [&](auto& self, Object& object) -> void {
        float away = glm::distance(object.position(), at);
        if (away < best) best = away, nearest = object;
        for (Object& child : object.children())
            if (child.isOn()) self(self, child);
    };
    look(look, *body);
    if (stains.size() >= most) stains.erase(stains.begin());
    // Takes the bone's present rotation out of the stain's. prepare multiplies it in again, so the
    // stain starts out facing the given direction and then turns with the bone.
    const quat out = glm::conjugate(nearest->rotation());
    stains.push_back({body, nearest, nearest->toLocal(at), out * lookRotation(direction, quat(1, 0, 0, 0)), size,
                      vec4(linear(rgb), 0.9f)});
}

// Compares with the body that was given to paint, not with the bone that carries the stain.
void decals::clean(ObjectRef body) {
    std::erase_if(stains, [&](const Stain& s) { return !s.body || s.body == body; });
}
