// Shadows of all that stands still: one picture of depths as the sun sees them, round the player. It is drawn anew when
// the sun has moved on or the player has, a few batches a frame, into a second picture that then takes its place.
#include "engine/render/cameras.h"
#include "engine/render/shared_glsl.h"
#include "engine/render/surfaces.h"
#include "engine/render/things.h"

namespace {
constexpr int batchesAFrame = 10;
int size = 4096;                        ///< pixels; fewer where a processor draws them
constexpr float half = 75, deep = 110;  // metres

struct Picture {
    GLuint depth = 0;
    mat4 view{1};
    vec3 sun{0}, middle{1e9f};
    int version = -1;
    vec3 eye{1e9f};
};
Picture shown, next;
View light;
GLuint buffer = 0, solid = 0, leaves = 0;
size_t piece = 0;
bool drawing = false;

constexpr Glsl nothing = "void main() {}";
constexpr Glsl leafText = R"glsl(
    in vec4 uv;
    void main() {
        if (leafAt(uv) < 0.0) discard;
    }
)glsl";

void start() {
    const bool processor = gl::isProcessor();  // it has no memory of its own
    if (processor) size = 3072;
    for (Picture* p : {&shown, &next}) {
        p->depth = gl::texture(processor ? GL_DEPTH_COMPONENT16 : GL_DEPTH_COMPONENT32F, size, size, GL_DEPTH_COMPONENT,
                               GL_FLOAT);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    }
    glGenFramebuffers(1, &buffer);
    solid = gl::program("shadow", {glsl::placeVertex, glsl::placed}, {nothing},
                        "const int CARDS = -1, HALO = -2, surface = 0;");
    leaves = gl::program("shadow of leaves", {glsl::placeVertex, glsl::placed}, {glsl::holes, leafText},
                         "const int CARDS = 1, HALO = 2, surface = 1;");
}

vec3 eyeNow() {
    Ref<Camera> eye = Camera::main();
    return eye ? eye->object().position() : vec3(0);
}

/// The place round which shadows are wanted: ahead of the player, on steps of whole pixels, so that edges don't crawl.
vec3 wantedMiddle() {
    vec3 at(0);
    if (Ref<Camera> eye = Camera::main()) {
        vec3 ahead = eye->object().forward();
        at = eye->object().position() + normalized(vec3(ahead.x, 0, ahead.z)) * half * 0.4f;
        at.y = 0;
    }
    const float step = 2 * half / float(size) * 8;
    return at - vec3(std::fmod(at.x, step), 0, std::fmod(at.z, step));
}

void begin(vec3 sun) {
    const vec3 right = normalized(glm::cross(vec3(0, 1, 0), sun)), up = glm::cross(sun, right), m = wantedMiddle();
    next.sun = sun;
    next.middle = m;
    next.eye = eyeNow();
    next.version = things::version();
    // Its rows and columns lie on the ground as the walls of the town do: whatever runs along them has edges without
    // steps.
    const vec3 lean = sun / sun.y;
    mat4 view(0);
    view[0][0] = view[2][1] = 1 / half;
    view[1][0] = -lean.x / half;
    view[1][1] = -lean.z / half;
    for (int i = 0; i < 3; i++) view[i][2] = -sun[i] / deep;
    view[3] = vec4(-m.x / half, -m.z / half, glm::dot(m, sun) / deep, 1);
    next.view = view;
    light = View{.matrix = view, .eye = m + sun * deep, .right = right, .up = up};
    light.findPlanes();
    light.planes[4] = light.planes[5] = vec4(0, 0, 0, 1e9f);  // however high a roof, it throws its shadow
    piece = 0;
    drawing = true;
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, next.depth, 0);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void prepare() {
    painting::Frame& frame = painting::frame();
    const vec3 sun = frame.sun;
    float turned = glm::degrees(std::acos(std::clamp(glm::dot(sun, shown.sun), -1.f, 1.f)));
    if (!drawing) {
        if (turned < 0.35f && glm::distance(wantedMiddle(), shown.middle) < half * 0.2f &&
            shown.version == things::version())
            return;
        begin(sun);
    }
    // Turning round waits for a quarter of a second; whoever is suddenly elsewhere must not see a place without
    // shadows.
    const bool leaps = turned > 4 || glm::distance(next.eye, shown.eye) > half * 0.7f;
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glViewport(0, 0, size, size);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glDisable(GL_CULL_FACE);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glEnable(GL_DEPTH_CLAMP);
    glPolygonOffset(1.5f, 2);
    const painting::Frame before = frame;
    frame.view = light.matrix;
    frame.right = light.right;
    frame.up = light.up;
    frame.detail = 1e9f;
    frame.cuts = Camera::uncut;
    frame.thin = 0.56f;  // thin leaves let spots of sun through
    painting::sendFrame();
    for (int drawn = 0; piece < things::batches() && (leaps || drawn < batchesAFrame); piece++) {
        glUseProgram(solid);
        bool any = things::drawBatch(piece, light, Surface::plain, Surface::glass);
        glUseProgram(leaves);
        any |= things::drawBatch(piece, light, Surface::cards, Surface::halo);
        drawn += any;
    }
    frame = before;
    glDisable(GL_POLYGON_OFFSET_FILL);
    glDisable(GL_DEPTH_CLAMP);
    glEnable(GL_CULL_FACE);
    if (piece >= things::batches()) {
        std::swap(shown, next);
        drawing = false;
        frame.sunView = shown.view;
        painting::use(painting::sunDepth, shown.depth);
    }
}
const Painter sunMap{{.name = "sun map", .order = 5, .start = start, .prepare = prepare}};
}  // namespace
