// Draws widgets on the graphics card: one buffer, and a shader program for each kind of quad. One program for all kinds
// would be slow where the processor draws, because it would work out every kind for every pixel.
#include <array>
#include <cstddef>

#include "engine/render/painting.h"
#include "engine/render/textures.h"
#include "engine/ui/paint.h"
#include "engine/ui/parts.h"

namespace {
// Both units lie above painting::unitCount, so binding textures here leaves the units up to that
// number as they are.
constexpr int atlasUnit = painting::unitCount + 1, pictureUnit = painting::unitCount + 2;

// The locations 0 to 7 must match the order of parts in describeCorners. The position is passed on
// unchanged, so corners have to arrive in clip space. colour() multiplies red, green and blue by
// alpha: white with alpha 0.5 becomes 0.5 in all four channels, which the blending in ui::draw
// relies on.
constexpr Glsl vertexText = R"glsl(
    layout(location = 0) in vec4 position;
    layout(location = 1) in vec2 atIn;
    layout(location = 2) in vec4 boxIn;
    layout(location = 3) in vec3 moreIn;
    layout(location = 4) in vec4 topIn;
    layout(location = 5) in vec4 lowIn;
    layout(location = 6) in vec4 edgeIn;
    layout(location = 7) in vec4 lipIn;
    out vec2 at;
    flat out vec3 more;
    flat out vec4 box, top0, low0, edge0, lip0;
    // The bytes of a colour arrive as alpha, blue, green, red.
    vec4 colour(vec4 bytes) { return vec4(bytes.wzy * bytes.x, bytes.x); }
    void main() {
        at = atIn;
        box = boxIn;
        more = moreIn;
        top0 = colour(topIn);
        low0 = colour(lowIn);
        edge0 = colour(edgeIn);
        lip0 = colour(lipIn);
        gl_Position = position;
    }
)glsl";

// The constant kind is put in front by start. For boxes, at is measured from the middle, box.xy is
// half the size, box.z the upper radius and box.w the width of the edge, negative if dashed. Take
// a half size of 50 by 20 and a radius of 10: at (50, 0), q is (10, -10), so rim gives 0 + 10 - 10
// = 0, exactly on the edge. The last clamp turns that into half coverage, which smooths the
// outline over one unit.
constexpr Glsl fragmentText = R"glsl(
    in vec2 at;
    flat in vec3 more;  // lip, blur, lower radius
    flat in vec4 box, top0, low0, edge0, lip0;
    out vec4 o;
    uniform sampler2D atlas, picture;

    /// Distance to the edge of a rounded box, negative inside.
    float rim(vec2 p, vec2 half0, float upper, float lower) {
        float r = p.y < 0.0 ? lower : upper;
        vec2 q = abs(p) - half0 + r;
        return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - r;
    }

    void main() {
        if (kind == letterKind) {
            o = top0 * texture(atlas, at / float(textureSize(atlas, 0).x)).r;
            return;
        }
        if (kind == pictureKind) {
            vec4 c = texture(picture, at);
            float d = box.z > 0.0 ? rim((at - 0.5) * 2.0 * box.xy, box.xy, box.z, box.z) : -1.0;
            o = vec4(c.rgb * c.a, c.a) * top0 * clamp(0.5 - d, 0.0, 1.0);
            return;
        }
        if (kind == tailKind) {  // a triangle that stands on its tip, without an edge at the top
            float slope = box.x / (2.0 * box.y);
            float d = (abs(at.x) - (at.y + box.y) * slope) / sqrt(1.0 + slope * slope);
            o = mix(top0, edge0, clamp(d + box.w + 0.5, 0.0, 1.0)) * clamp(0.5 - d, 0.0, 1.0);
            return;
        }
        float d = rim(at, box.xy, box.z, more.z);
        if (kind == shadowKind) {
            float soft = 1.0 - smoothstep(-more.y, more.y, d);
            o = top0 * soft * soft;
            return;
        }
        vec4 c = mix(low0, top0, clamp(at.y / (2.0 * box.y) + 0.5, 0.0, 1.0));
        float edge = abs(box.w);
        if (more.x != 0.0) {
            float lifted = rim(at - vec2(0, more.x), box.xy - edge, max(box.z - edge, 0.0), max(more.z - edge, 0.0));
            c = mix(c, lip0, clamp(lifted + 0.5, 0.0, 1.0));
        }
        if (edge > 0.0) {
            float on = clamp(d + edge + 0.5, 0.0, 1.0);
            if (box.w < 0.0) {  // a dashed edge; the dashes run along the longer side
                vec2 q = abs(at) - box.xy + box.z;
                float along = q.x > q.y ? at.y : at.x;
                on *= smoothstep(0.35, 0.45, abs(fract(along / (edge * 5.0)) - 0.5) * 2.0 + 0.1);
            }
            c = mix(c, edge0, on);
        }
        o = c * clamp(0.5 - d, 0.0, 1.0);
    }
)glsl";

// quads counts how many quads the index buffer has room for, not how many are drawn. atlasSize is
// the side of the texture on the card, which sendAtlas compares with the atlas in memory.
struct Card {
    std::array<GLuint, Quads::kindCount> programs{};
    GLuint array = 0, atlas = 0, indices = 0;
    int atlasSize = 0;
    size_t quads = 0;
    gl::Stream corners;
} card;
Quads quads;

void start() {
    // The text ends in "kind = " and the loop adds the number, so each program has a fixed kind
    // and its branches can be decided when it is compiled. The numbers come from Quads, which
    // keeps shader and batches in step.
    const std::string kinds = "const int shadowKind = " + std::to_string(Quads::shadow) +
                              ", letterKind = " + std::to_string(Quads::letter) +
                              ", pictureKind = " + std::to_string(Quads::picture) +
                              ", tailKind = " + std::to_string(Quads::tail) + ", kind = ";
    for (size_t kind = 0; kind < card.programs.size(); kind++) {
        const GLuint program = card.programs[kind] =
            gl::program("widgets", {vertexText}, {fragmentText}, kinds + std::to_string(kind) + ";");
        glUseProgram(program);
        // A program that never reads a sampler may have lost it in compiling. The location is then
        // -1, which glUniform1i ignores.
        glUniform1i(glGetUniformLocation(program, "atlas"), atlasUnit);
        glUniform1i(glGetUniformLocation(program, "picture"), pictureUnit);
    }
    // Zero makes sendAtlas create a texture as soon as the atlas has a size.
    card.atlasSize = 0;
    glGenVertexArrays(1, &card.array);
    glGenBuffers(1, &card.indices);
    card.quads = 0;
}

void sendAtlas() {
    letters::Atlas& atlas = letters::atlas();
    if (atlas.size != card.atlasSize) {
        if (card.atlas) glDeleteTextures(1, &card.atlas);
        card.atlasSize = atlas.size;
        card.atlas = gl::texture(GL_R8, atlas.size, atlas.size, GL_RED, GL_UNSIGNED_BYTE);
        // The new texture has none of the letters yet, so every row counts as changed.
        atlas.changedFrom = 0, atlas.changedTo = atlas.size;
    }
    // This comes before the early return, because the letters need the atlas bound even when no
    // row has changed.
    glActiveTexture(GL_TEXTURE0 + atlasUnit);
    glBindTexture(GL_TEXTURE_2D, card.atlas);
    if (atlas.changedFrom >= atlas.changedTo || atlas.pixels.empty()) return;
    // Rows of single bytes are packed without padding. With the default alignment of 4, a width
    // that isn't a multiple of 4 would shift the rows.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // Only whole rows are sent, and changedTo is not included: 100 to 120 sends 20 rows.
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, atlas.changedFrom, atlas.size, atlas.changedTo - atlas.changedFrom, GL_RED,
                    GL_UNSIGNED_BYTE, &atlas.pixels[size_t(atlas.changedFrom) * size_t(atlas.size)]);
    // From above to means that nothing is waiting.
    atlas.changedFrom = atlas.size, atlas.changedTo = 0;
}

/// Two triangles for each four corners.
void sendIndices(size_t needed) {
    // The vertex array remembers this binding, so ui::draw must bind its array first.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, card.indices);
    // The pattern is the same for any batch, so a buffer made for more quads also serves fewer.
    if (needed <= card.quads) return;
    // Room for half as many again, 150 for 100, saves a rebuild at each small growth.
    card.quads = needed + needed / 2;
    std::vector<uint32_t> all;
    all.reserve(card.quads * 6);
    // The second quad has corners 4 to 7 and gets 4, 5, 6, 4, 6, 7. Corners must therefore go
    // round the quad, or the triangles wouldn't fill it.
    for (uint32_t i = 0; i < card.quads * 4; i += 4)
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) all.push_back(i + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(all.size() * 4), all.data(), GL_STATIC_DRAW);
}

// Each pointer takes the buffer that is bound to GL_ARRAY_BUFFER at the time, so this has to
// follow card.corners.send.
void describeCorners() {
    using Corner = Quads::Corner;
    struct {
        int size;
        GLenum type;
        size_t at;
    } parts[] = {{4, GL_FLOAT, offsetof(Corner, position)},     {2, GL_FLOAT, offsetof(Corner, at)},
                 {4, GL_FLOAT, offsetof(Corner, box)},          {3, GL_FLOAT, offsetof(Corner, more)},
                 {4, GL_UNSIGNED_BYTE, offsetof(Corner, top)},  {4, GL_UNSIGNED_BYTE, offsetof(Corner, low)},
                 {4, GL_UNSIGNED_BYTE, offsetof(Corner, edge)}, {4, GL_UNSIGNED_BYTE, offsetof(Corner, lip)}};
    for (GLuint i = 0; i < std::size(parts); i++) {
        glEnableVertexAttribArray(i);
        // Bytes are normalised, so 255 reaches the shader as 1.0; floats pass unchanged.
        glVertexAttribPointer(i, parts[i].size, parts[i].type, parts[i].type == GL_UNSIGNED_BYTE, sizeof(Corner),
                              reinterpret_cast<const void*>(parts[i].at));
    }
}

}  // namespace

// Batches are drawn in their order, so later ones cover earlier ones. The depth test is left to
// the caller. Afterwards blending is off and culling on, whatever they were before; drawOnBoards
// in labels.cpp switches blending on again for that reason.
void ui::draw(const Quads& all) {
    if (all.corners().empty()) return;
    glBindVertexArray(card.array);
    sendAtlas();
    card.corners.send(GL_ARRAY_BUFFER, std::span(all.corners()));
    sendIndices(all.corners().size() / 4);
    describeCorners();
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // The colours already contain their alpha, so the source factor is one; GL_SRC_ALPHA would
    // darken soft edges.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Quads::Batch& batch : all.batches()) {
        glUseProgram(card.programs[batch.kind]);
        if (batch.texture) {
            glActiveTexture(GL_TEXTURE0 + pictureUnit);
            glBindTexture(GL_TEXTURE_2D, textures::cardName(batch.texture));
        }
        // from and to count corners, four to a quad, while the indices count six. A batch from 8
        // to 16 draws 12 indices, starting at index 12 or byte 48, and uses corners 8 to 15; the
        // end of the range is inclusive, hence the -1.
        glDrawRangeElements(GL_TRIANGLES, GLuint(batch.from), GLuint(batch.to - 1),
                            GLsizei((batch.to - batch.from) / 4 * 6), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(batch.from / 4 * 6 * sizeof(uint32_t)));
    }
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
}

namespace {
void drawWidgets(int width, int height) {
    glDisable(GL_DEPTH_TEST);
    ui::paint(quads, {width, height});
    ui::draw(quads);
    glEnable(GL_DEPTH_TEST);
}

// Looks at the direct children of panels that are on; a cover nested deeper doesn't count. Without
// a canvas the world stays visible.
bool hidesWorld() {
    const ObjectRef canvas = UiParts::root();
    if (!canvas) return false;
    for (const Object& panel : canvas->children())
        if (panel.isOn())
            for (const Object& part : panel.children())
                if (const Ref<Widget> widget = part.get<Widget>(); widget && widget->look == Widget::Look::cover)
                    return true;
    return false;
}

// The order is above the 50 of the labels, whose layout counts on boards lying over them.
const Painter widgets{{.name = "widgets", .order = 60, .start = start, .over = drawWidgets, .hidesWorld = hidesWorld}};
}  // namespace
