// Draws everything without bones: depth first, then each surface with a small shader program of its own. One large
// program would be slow where the processor draws, because it works through both sides of every branch.
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/shared_glsl.h"
#include "engine/render/surfaces.h"
#include "engine/render/textures.h"
#include "engine/render/things.h"

namespace {
constexpr Glsl solidDepth = R"glsl(
    in vec3 pos;
    void main() {
        if (givesWay(pos, gl_FragCoord.xy)) discard;
    }
)glsl";
constexpr Glsl leafHoles = R"glsl(
    in vec4 uv;
    float leafHere() {
        float leaf = leafAt(uv);
        if (leaf < 0.0) discard;
        // Leaves up to 25 cm behind the subject give way, too: a person's arms may reach into a hedge.
        float before = subject.w + (subject.w > 0.0 ? 0.25 : 0.0);
        if (1.0 / gl_FragCoord.w > before) return leaf;
        vec4 there = view * vec4(eye + subject.xyz, 1);
        vec2 middle = 0.5 + 0.5 * there.xy / there.w - vec2(0, 0.05);
        float aside = length((gl_FragCoord.xy - screen * middle) / screen.y);
        if (scattered(gl_FragCoord.xy) > smoothstep(0.25, 0.5, aside)) discard;
        return leaf;
    }
)glsl";
constexpr Glsl leafDepth = "void main() { leafHere(); }";

/// Lights leaves at their corners instead of in every pixel, where the processor draws. Leaves overlap many times, and
/// this way depth and colour take one pass. It looks the same as `lit` in surfaces.cpp.
constexpr Glsl leafCorner = R"glsl(
    // `leafLight` is multiplied by the leaf's own brightness. `over`, which is snow and fog, is added.
    out vec3 leafLight, over;
    void main() {
        place();
        vec3 N = normalize(normal), around, sunshine;
        lightAt(pos + (N + sun) * 1.1, N, around, sunshine);
        vec3 light = around + mix(sunshine, sunLight, 0.35) * max((dot(N, sun) + 0.6) / 1.6, 0.25);
        light *= 1.0 - 0.28 * wet * (1.0 - indoors) * step(0.5, N.y);
        float white = snowOn(N, max(snow * (1.0 - indoors), ownSnow) * takesSnow, layers(pos.xz * 0.35 + pos.y * 0.2));
        over = inAir(vec3(0.90, 0.93, 0.98) * light * white, pos);
        leafLight = inAir(tint * light * (1.0 - white), pos) - inAir(vec3(0), pos);
    }
)glsl";
constexpr Glsl leafColour = R"glsl(
    in vec3 leafLight, over;
    out vec4 o;
    void main() { o = shown(leafLight * mix(0.80, 1.14, leafHere()) + over); }
)glsl";
/// Halos and beams add light; glass takes a little away and mirrors the sky.
constexpr Glsl softText = R"glsl(
    in vec3 pos, normal, tint;
    in vec4 uv;
    out vec4 o;
    uniform sampler2D skyStrip;
    void main() {
        if (surface == HALO) {
            float r = max(1.0 - length(uv.xy), 0.0);
            o = vec4(tint * r * r * r * lampsOn * 0.8, 0);
        } else if (surface == BEAM) {
            vec2 q = uv.xy / uv.zw;
            float s = noise(vec2(q.x * 9.0 + time * 0.1, 0.5)) * smoothstep(0.0, 0.15, q.x) *
                      smoothstep(1.0, 0.85, q.x) * smoothstep(0.0, 0.5, q.y);
            o = vec4(tint * sunLight * s * 0.085, 0);
        } else {
            vec3 N = normalize(normal), V = normalize(eye - pos), R = reflect(-V, N);
            float fresnel = 0.05 + 0.5 * pow(1.0 - abs(dot(N, V)), 3.0);
            vec3 sky = textureLod(skyStrip, vec2(atan(R.z, R.x) / 6.2831853 + 0.5, sqrt(clamp(R.y, 0.0, 1.0))), 0.0).rgb;
            vec2 q = uv.xy;
            float streak = smoothstep(0.08, 0.0, abs(fract((q.x + q.y) * 0.45) - 0.5) - 0.06) * 0.05;
            float veil = 0.07 + fresnel * 0.5;
            o = vec4(shown(inAir(mix(tint * skyLight * 0.8, sky * sky * 4.0, fresnel), pos)).rgb * veil +
                         streak * sqrt(skyLight),
                     veil);
        }
    }
)glsl";

/// Boards that are drawn on, and screens: the texture lies over the thing's own colour.
constexpr Glsl pictureText = R"glsl(
    uniform sampler2D picture;
    uniform float shines, seeThrough;
    void paint() {
        vec4 drawn = texture(picture, m / size);
        if (drawn.a < seeThrough) discard;
        c = mix(c, drawn.rgb * drawn.rgb, drawn.a) * (1.0 - shines);
        glow = drawn.rgb * drawn.rgb * drawn.a * shines;
    }
)glsl";

enum Variant { dry, mirroring, reflected, variants };
std::array<std::array<GLuint, variants>, surfaceCount> programs{};
GLuint depth = 0, leaves = 0, litLeaves = 0, pictured = 0;
GLint shinesPlace = 0, throughPlace = 0;

std::string constants(Surface surface, bool mirrors = false, bool reflection = false, float takesSnow = 0) {
    auto flag = [](const char* name, bool on) {
        return std::string("const bool ") + name + (on ? " = true; " : " = false; ");
    };
    return "const int CARDS = " + std::to_string(int(Surface::cards)) +
           ", HALO = " + std::to_string(int(Surface::halo)) + ", BEAM = " + std::to_string(int(Surface::beam)) +
           ", LAMP = " + std::to_string(int(Surface::lamp)) + ", surface = " + std::to_string(int(surface)) + "; " +
           flag("mirrors", mirrors) + flag("reflection", reflection) +
           "const float takesSnow = " + std::to_string(takesSnow) + ";";
}

/// True for surfaces that are drawn as a plain colour in reflections. Most are.
bool plainInMirrors(Surface surface) {
    using enum Surface;
    for (Surface own : {windows, shopfront, sea, water, sign, lamp, drinks, cards})
        if (surface == own) return false;
    return true;
}

/// The look whose shader program draws this one, because many share a program.
std::pair<const Look*, Variant> ownerOf(const Look& look, Variant variant) {
    if (variant == mirroring && !look.mirrors) return {&look, dry};
    if (variant == reflected && plainInMirrors(look.surface)) return {&looks[size_t(Surface::smooth)], reflected};
    return {&look, variant};
}

/// The shader program of a look, made when it is first needed.
GLuint& programFor(const Look& wanted, Variant wantedVariant) {
    const auto [owner, variant] = ownerOf(wanted, wantedVariant);
    const Look& look = *owner;
    GLuint& made = programs[size_t(look.surface)][variant];
    if (!made)
        made = gl::program("a surface", {glsl::placeVertex, glsl::placed},
                           {glsl::light, glsl::holes, glsl::canvas, "void paint() {", look.paint, "}", glsl::lit},
                           constants(look.surface, variant == mirroring, variant == reflected, look.snow));
    return made;
}
GLuint softProgram(Surface surface) {
    GLuint& made = programs[size_t(surface)][dry];
    if (!made)
        made = gl::program("soft", {glsl::placeVertex, glsl::placed}, {glsl::light, softText}, constants(surface));
    return made;
}

void start() {
    things::start();
    depth = gl::program("depth", {glsl::placeVertex, glsl::placed}, {solidDepth}, constants(Surface::plain));
    leaves = gl::program("leaves", {glsl::placeVertex, glsl::placed}, {glsl::holes, leafHoles, leafDepth},
                         constants(Surface::cards));
    if (gl::isProcessor())
        litLeaves = gl::program("lit leaves", {glsl::light, glsl::placeVertex, leafCorner},
                                {glsl::light, glsl::holes, leafHoles, leafColour},
                                constants(Surface::cards, false, false, 0.95f));
    pictured = gl::program("picture", {glsl::placeVertex, glsl::placed},
                           {glsl::light, glsl::holes, glsl::canvas, pictureText, glsl::lit}, constants(Surface::plain));
    glUniform1i(glGetUniformLocation(pictured, "picture"), painting::unitCount);
    shinesPlace = glGetUniformLocation(pictured, "shines");
    throughPlace = glGetUniformLocation(pictured, "seeThrough");
}

/// Distance in metres up to which the depth of everything is drawn before its colours. Things that near hide much, or
/// stand between the camera and its subject, where they get holes. Of what is farther away, only walls and grounds are
/// drawn first, so that nothing behind them is coloured.
float nearPart(const View& view) { return std::max(view.subject.w, 0.f); }

/// While this object exists, everything behind the view's `cuts` is left out.
class Cut {
public:
    explicit Cut(const View& view) : cuts_(!view.mirrored && view.cuts != Camera::uncut) { set(glEnable); }
    ~Cut() { set(glDisable); }
    Cut(const Cut&) = delete;
    Cut& operator=(const Cut&) = delete;

private:
    template <class Switch>
    void set(Switch turn) const {
        for (GLenum plane : {GL_CLIP_DISTANCE0, GL_CLIP_DISTANCE1})
            if (cuts_) turn(plane);
    }
    bool cuts_;
};

/// True if leaves get their colours in the same pass as their depth.
bool inOnePass(const View& view) { return litLeaves && !view.mirrored; }

void drawLeaves(GLuint program) {
    if (!things::has(Surface::cards)) return;
    glUseProgram(program);
    glDisable(GL_CULL_FACE);
    things::draw(Surface::cards, Surface::halo);
    glEnable(GL_CULL_FACE);
}

void drawDepth(const View& view) {
    const Cut cut(view);
    things::choose(view);
    if (!view.mirrored) {
        glUseProgram(depth);
        things::draw(Surface::plain, Surface::sea, -1, nearPart(view));
        things::draw(Surface::snow, Surface::glass, -1, nearPart(view));
        things::drawLarge(Surface::plain, Surface::sea, nearPart(view));
        things::drawLarge(Surface::snow, Surface::glass, nearPart(view));
    }
    if (!inOnePass(view)) drawLeaves(leaves);
}

void setState(const Look& look) {
    const bool leaf = look.surface == Surface::cards;  // its holes were cut when the depth was drawn
    glDepthFunc(leaf ? GL_EQUAL : GL_LEQUAL);
    glDepthMask(!leaf);
    (leaf ? glDisable : glEnable)(GL_CULL_FACE);
}

/// Drivers compile a shader program when it first draws. So one program is tried out in each frame from the start, and
/// nobody has to wait in the first rain or at the first look into a shop. Where the processor draws, each program takes
/// 2 MB, and the driver keeps what it has compiled on the disk: there the program is deleted again until it is needed.
void makeReady() {
    static size_t next = 0;
    if (next >= looks.size() * variants) return;
    const Look& look = looks[next % looks.size()];
    const auto variant = Variant(next++ / looks.size());
    if (ownerOf(look, variant) != std::pair(&look, variant) || programs[size_t(look.surface)][variant]) return;
    setState(look);
    GLuint& program = programFor(look, variant);
    glUseProgram(program);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 0, 0);
    things::drawOne();
    glDisable(GL_SCISSOR_TEST);
    if (gl::isProcessor()) glDeleteProgram(std::exchange(program, 0));
}

void drawSurfaces(const View& view) {
    const Cut cut(view);
    if (inOnePass(view)) drawLeaves(litLeaves);
    for (const Look& look : looks) {
        if (!things::has(look.surface) || (look.surface == Surface::cards && inOnePass(view))) continue;
        setState(look);
        glUseProgram(programFor(look, view.mirrored                                         ? reflected
                                      : painting::frame().wet + painting::frame().shine > 0 ? mirroring
                                                                                            : dry));
        const auto next = Surface(int(look.surface) + 1);
        const bool isWater = look.surface == Surface::sea || look.surface == Surface::water;
        if (view.mirrored || isWater || look.surface > Surface::glass) {
            things::draw(look.surface, next);
            continue;
        }
        things::draw(look.surface, next, nearPart(view));
        glDepthFunc(GL_EQUAL);
        things::draw(look.surface, next, -1, nearPart(view));
    }
    if (view.main && !view.mirrored) makeReady();
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
    glUseProgram(pictured);
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    things::drawPictured([](const Material& material) {
        glBindTexture(GL_TEXTURE_2D, textures::cardName(material.picture));
        glUniform1f(shinesPlace, material.cover == Material::Cover::glow);  // a screen is light of its own
        glUniform1f(throughPlace, material.seeThrough ? 0.5f : 0);
    });
}

void drawSolid(const View& view) {
    drawSurfaces(view);
    things::testHidden(view);
}

void drawBlended(const View& view) {
    if (view.mirrored) return;
    const Cut cut(view);
    glDisable(GL_CULL_FACE);
    for (Surface surface : {Surface::glass, Surface::halo, Surface::beam}) {
        if (!things::has(surface)) continue;
        glUseProgram(softProgram(surface));
        things::draw(surface, Surface(int(surface) + 1));
    }
    glEnable(GL_CULL_FACE);
}

const Painter places{{.name = "places",
                      .order = 0,
                      .start = start,
                      .prepare = things::update,
                      .depth = drawDepth,
                      .solid = drawSolid,
                      .blended = drawBlended,
                      .over = [](int, int) { things::noteDrawn(); }}};
}  // namespace
