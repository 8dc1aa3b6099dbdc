// Shadow maps of everything that stands still: a wide one round the player, and a sharp one of what is near. Each is
// drawn again when the sun or the player has moved on: a few batches a frame, into a spare layer that then takes its
// place.
#include "engine/render/cameras.h"
#include "engine/render/shared_glsl.h"
#include "engine/render/surfaces.h"
#include "engine/render/things.h"

namespace {
constexpr int batchesAFrame = 10;
constexpr float deep = 110;  // metres

struct Picture {
    int layer = 0;  ///< which layer of `depths`
    mat4 view{1};
    vec3 sun{0}, middle{1e9f};
    int version = -1;
    vec3 eye{1e9f};
};

class SunMap {
public:
    SunMap(int number, float half, float ahead, float drift, mat4 painting::Frame::* view)
        : number(number), half(half), ahead(ahead), drift(drift), view(view) {
        forget();
    }
    void prepare();
    /// For when nothing is drawn yet, or the texture was replaced.
    void forget() {
        shown = {.layer = number};
        drawing = nullptr;
        spare = 2;
    }

private:
    vec3 wantedMiddle() const;
    bool upToDate() const;
    bool leaps() const;
    void begin();
    void draw(bool atOnce);

    int number;
    /// Metres: from the middle to each side, from the camera to the middle, and how far the middle may be from its
    /// right place.
    float half, ahead, drift;
    mat4 painting::Frame::* view;
    Picture shown, next;
    View light;
    size_t piece = 0;

    // Both maps draw into the same spare layer, so they take turns.
    static inline SunMap* drawing = nullptr;
    static inline int spare = 2;
};
SunMap wide(0, 75, 30, 15, &painting::Frame::sunView), sharp(1, 17, 9, 6, &painting::Frame::sunViewNear);
GLuint depths = 0, buffer = 0, solid = 0, leaves = 0;
int size = 0;  ///< pixels
bool fine = false;

constexpr Glsl nothing = "void main() {}";
constexpr Glsl leafText = R"glsl(
    in vec4 uv;
    void main() {
        if (leafAt(uv) < 0.0) discard;
    }
)glsl";

/// Gives the shadow maps the size that is wanted now.
void fit() {
    const int wanted = !fine ? 2048 : gl::isProcessor() ? 2560 : 4096;  // a processor that draws uses the game's memory
    if (size == wanted) return;
    size = wanted;
    wide.forget();
    sharp.forget();
    glActiveTexture(GL_TEXTURE0 + painting::sunDepth);
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_DEPTH_COMPONENT16, size, size, 3, 0, GL_DEPTH_COMPONENT, GL_FLOAT, nullptr);
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
}

void start() {
    glGenTextures(1, &depths);
    glActiveTexture(GL_TEXTURE0 + painting::sunDepth);
    glBindTexture(GL_TEXTURE_2D_ARRAY, depths);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D_ARRAY, filter, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    glGenFramebuffers(1, &buffer);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
    solid = gl::program("shadow", {glsl::placeVertex, glsl::placed}, {nothing},
                        "const int CARDS = -1, HALO = -2, surface = 0;");
    leaves = gl::program("shadow of leaves", {glsl::placeVertex, glsl::placed}, {glsl::holes, leafText},
                         "const int CARDS = 1, HALO = 2, surface = 1;");
}

vec3 eyeNow() {
    Ref<Camera> eye = Camera::main();
    return eye ? eye->object().position() : vec3(0);
}

/// The point round which shadows are wanted, ahead of the player. It moves in steps of whole pixels, so that edges
/// don't crawl.
vec3 SunMap::wantedMiddle() const {
    vec3 at(0);
    if (Ref<Camera> eye = Camera::main()) {
        vec3 forward = eye->object().forward();
        at = eye->object().position() + normalized(vec3(forward.x, 0, forward.z)) * ahead;
        at.y = 0;
    }
    const float step = 2 * half / float(size) * 8;
    return at - vec3(std::fmod(at.x, step), 0, std::fmod(at.z, step));
}

float turned(vec3 from, vec3 to) { return glm::degrees(std::acos(std::clamp(glm::dot(from, to), -1.f, 1.f))); }

bool SunMap::upToDate() const {
    return turned(painting::frame().sun, shown.sun) < 0.35f && glm::distance(wantedMiddle(), shown.middle) < drift &&
           shown.version == things::version();
}

/// True after a teleport, or a jump of the clock. The map is then drawn at once, so that nobody sees a place without
/// shadows. After a turn of the camera, it may take a quarter of a second.
bool SunMap::leaps() const {
    return turned(painting::frame().sun, shown.sun) > 4 || glm::distance(eyeNow(), shown.eye) > half * 0.7f;
}

void SunMap::begin() {
    const vec3 sun = painting::frame().sun, right = normalized(glm::cross(vec3(0, 1, 0), sun)),
               up = glm::cross(sun, right), m = wantedMiddle();
    next.sun = sun;
    next.middle = m;
    next.eye = eyeNow();
    next.version = things::version();
    next.layer = spare;
    // The map's rows and columns run like the walls of the town, so that shadows along the walls have no jagged edges.
    const vec3 lean = sun / sun.y;
    mat4 from(0);
    from[0][0] = from[2][1] = 1 / half;
    from[1][0] = -lean.x / half;
    from[1][1] = -lean.z / half;
    for (int i = 0; i < 3; i++) from[i][2] = -sun[i] / deep;
    from[3] = vec4(-m.x / half, -m.z / half, glm::dot(m, sun) / deep, 1);
    next.view = from;
    light = View{.matrix = from, .eye = m + sun * deep, .right = right, .up = up};
    light.findPlanes();
    light.planes[4] = light.planes[5] = vec4(0, 0, 0, 1e9f);  // no limit: a roof casts its shadow however high it is
    piece = 0;
    drawing = this;
}

void SunMap::prepare() {
    const bool atOnce = leaps();
    if (drawing == this && atOnce) drawing = nullptr;  // the player has left the place that it has begun to draw
    if (drawing != this) {
        if (upToDate() || (drawing && !atOnce)) return;
        begin();
    }
    draw(atOnce);
    if (piece < things::batches()) return;
    std::swap(shown, next);
    spare = next.layer;
    drawing = nullptr;
    painting::frame().*view = shown.view;
    painting::frame().sunLayers[number] = float(shown.layer);
}

void SunMap::draw(bool atOnce) {
    painting::Frame& frame = painting::frame();
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, depths, 0, next.layer);
    glViewport(0, 0, size, size);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    if (piece == 0) glClear(GL_DEPTH_BUFFER_BIT);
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
    for (int drawn = 0; piece < things::batches() && (atOnce || drawn < batchesAFrame); piece++) {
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
}

void prepare() {
    fit();
    wide.prepare();
    sharp.prepare();
}
const Painter sunMap{{.name = "sun map", .order = 5, .start = start, .prepare = prepare}};
}  // namespace

void painting::setFineShadows(bool on) { fine = on; }
