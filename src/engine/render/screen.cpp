#include "engine/render/screen.h"

#include <SDL2/SDL.h>

#include <chrono>
#include <ctime>
#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "engine/base/device.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/files/images.h"
#include "engine/render/cameras.h"
#include "engine/render/figures/hair_swing.h"
#include "engine/render/finish.h"
#include "engine/render/from_above.h"
#include "engine/render/painters.h"
#include "engine/render/renderers.h"
#include "engine/render/shared_glsl.h"
#include "engine/render/sky.h"
#include "engine/render/textures.h"
#include "engine/render/things.h"
#include "engine/render/window.h"
#include "engine/scene/scene.h"

namespace {
using Clock = std::chrono::steady_clock;

struct Screen {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    Target world, finished, mirror;
    std::map<int, Target> textures;  ///< those into which cameras draw
    GLuint backdrop = 0, foot = 0;
    GLint roomPlace = -1;                        ///< of the uniform `room` in `foot`
    float sharpness = 1, enough = 1, share = 1;  ///< shares of the window's width: wanted, enough, drawn
    bool keepsPace = false;
    int paced = 0;  ///< frames since `share` was last checked, which was at `pacedAt`
    Clock::time_point pacedAt, lateAt;
    GLuint stopwatch = 0;  ///< a query that measures the graphics card's time
    bool timing = false;
    double card = 0;
    bool turned = false;  ///< a phone that lies on its right side
    Finish finish;
    bool mirrors = true;
    float ground = 0;                 ///< height of the ground that mirrors
    std::vector<const Camera*> eyes;  ///< the cameras, in the order in which they draw
    std::vector<std::string> wanted, photographs, screenshots;
    long frames = 0;
    std::vector<std::thread> writers;
    std::mutex writing;
    std::set<std::string> saved;  ///< pictures that are on the disk, guarded by `writing`
    screen::Cost cost{};
    bool measures = false;
    std::vector<screen::Part> parts;
} now;

constexpr Glsl backdropText = R"glsl(
    in vec2 at;
    out vec4 o;
    uniform sampler2D skyStrip;
    void main() {
        vec4 q = unview * vec4(at * 2.0 - 1.0, 1, 1);
        vec3 d = normalize(q.xyz / q.w - eye);
        // Upstairs, there is no ground behind a wall that is left out, so a floor is drawn.
        if (d.y < -0.05 && mirroring < 0.5 && cuts[0].xz != vec2(0)) {
            vec3 around, sunshine;
            lightAt(eye + d * min((cuts[0].y - eye.y) / d.y, 9.0), vec3(0, 1, 0), around, sunshine);
            o = shown(vec3(0.55, 0.45, 0.34) * around);
            return;
        }
        d.y = max(mirroring > 0.5 ? abs(d.y) : d.y, 0.0);
        vec3 c = textureLod(skyStrip, vec2(atan(d.z, d.x) / 6.2831853 + 0.5, sqrt(d.y)), 0.0).rgb;
        o = shown(c * c * 4.0);
    }
)glsl";

/// Draws the floor behind a wall that is left out, upstairs. Without it, one would see the street or the room below
/// there. It has the light of the room, also where it goes on beyond the house.
constexpr Glsl footText = R"glsl(
    in vec2 at;
    out vec4 o;
    uniform vec3 room;
    void main() {
        const float under = 0.35;  // metres below the height at which the planes cut: grass and paving lie higher
        vec4 q = unview * vec4(at * 2.0 - 1.0, 1, 1);
        vec3 d = normalize(q.xyz / q.w - eye);
        vec3 p = eye + d * ((cuts[0].y - under - eye.y) / min(d.y, -0.001));
        if (d.y >= -0.001 || min(dot(cuts[0].xzw, vec3(p.xz, 1)), dot(cuts[1].xzw, vec3(p.xz, 1))) > 0.0) discard;
        vec4 place = view * vec4(p, 1);
        gl_FragDepth = clamp(place.z / place.w * 0.5 + 0.5, 0.0, 1.0);
        vec3 around, sunshine;
        lightAt(room, vec3(0, 1, 0), around, sunshine);
        o = shown(vec3(0.55, 0.45, 0.34) * around);
    }
)glsl";

double since(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

/// Adapts the resolution to the frame rate. More pixels than `enough` are a luxury: they are given up when the first
/// frames come late, and tried again later. Where the processor draws, the resolution even sinks below `enough` to keep
/// the frame rate.
void choosePoints() {
    constexpr int frames = 15;
    constexpr double inTime = 17.2, late = 18.5, slow = 31, swift = 26;  // milliseconds
    constexpr double patience = 20'000;
    const float least = std::min(now.enough * (gl::isProcessor() ? 0.72f : 1.f), now.sharpness);
    if (!now.keepsPace || least >= now.sharpness || ++now.paced < frames) return;
    const double each = since(std::exchange(now.pacedAt, Clock::now())) / frames;
    now.paced = 0;
    const bool luxury = now.share > now.enough;
    if (each > (luxury ? late : slow)) {
        if (luxury) now.lateAt = now.pacedAt;
        now.share = std::max(now.share * 0.93f, luxury ? now.enough : least);
    } else if (now.share < now.enough) {
        if (each < swift) now.share = std::min(now.share * 1.07f, now.enough);
    } else if (each < inTime && since(now.lateAt) > patience) {
        now.share = std::min(now.share * 1.07f, now.sharpness);
    }
}

/// A graphics card begins with the full resolution, a processor that draws with what is enough.
void startSharp() { now.share = now.keepsPace && now.context && gl::isProcessor() ? now.enough : now.sharpness; }

/// Lets the graphics card measure the time of some work. One measurement runs at a time.
template <class Work>
void timed(Work&& work) {
    if (gl::isProcessor()) return work();
    if (!now.stopwatch) glGenQueries(1, &now.stopwatch);
    GLint known = 0;
    if (now.timing) glGetQueryObjectiv(now.stopwatch, GL_QUERY_RESULT_AVAILABLE, &known);
    if (known) {
        GLuint64 nanoseconds = 0;
        glGetQueryObjectui64v(now.stopwatch, GL_QUERY_RESULT, &nanoseconds);
        now.card = double(nanoseconds) / 1e6;
        now.timing = false;
    }
    if (now.timing) return work();
    glBeginQuery(GL_TIME_ELAPSED, now.stopwatch);
    work();
    glEndQuery(GL_TIME_ELAPSED);
    now.timing = true;
}

/// Runs a step of a painter, and adds up its time while `measureParts` is on.
template <class Work>
void take(const char* painter, const char* step, Work&& work) {
    if (!now.measures) return work();
    glFinish();
    const std::clock_t start = std::clock();  // time of all processor cores, which changes little on a busy machine
    work();
    glFinish();
    const double time = double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
    for (screen::Part& part : now.parts)
        if (part.painter == painter && part.step == step) {
            part.milliseconds += time;
            return;
        }
    now.parts.push_back({painter, step, time});
}

View viewOf(const Camera& camera, int width, int height) {
    View view;
    view.matrix = camera.projection() * camera.view();
    view.eye = camera.object().position();
    view.right = camera.object().right();
    view.up = camera.object().up();
    view.ahead = camera.object().forward();
    view.width = width;
    view.height = height;
    view.pixel = 2 * std::tan(glm::radians(camera.fieldOfView) / 2) / float(height);
    view.layers = camera.sees;
    view.subject = vec4(normalized(camera.subject - view.eye), camera.through);
    view.cuts = camera.cuts;
    view.pieces = camera.pieces;
    view.main = Camera::main() == &camera;
    view.stands = view.cuts == Camera::uncut ? view.eye : camera.subject;
    view.open = 1 - roofOver(view.stands);
    view.covered = camera.covered;
    view.findPlanes();
    return view;
}

void normalState() {
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
    glDisable(GL_BLEND);
}

void drawView(const View& view) {
    painting::Frame& frame = painting::frame();
    frame.view = view.matrix;
    frame.unview = glm::inverse(view.matrix);
    frame.eye = view.eye;
    frame.right = view.right;
    frame.up = view.up;
    frame.time = float(std::fmod(timeNow(), 3600.0));
    frame.screen = vec2(view.width, view.height);
    frame.mirroring = view.mirrored;
    frame.detail = 0.2f / view.pixel;
    frame.subject = view.mirrored ? vec4(0) : view.subject;
    frame.cuts = view.cuts;
    frame.pieces = view.pieces;
    painting::sendFrame();
    normalState();
    if (view.mirrored && !now.mirrors) {  // wet ground shows at least the sky
        glDisable(GL_CULL_FACE);
        return gl::cover(now.backdrop);
    }
    glColorMask(0, 0, 0, 0);
    for (const PainterSteps& p : painters())
        if (p.depth) take(p.name, "depth", [&] { p.depth(view); });
    glColorMask(1, 1, 1, 1);
    for (const PainterSteps& p : painters())
        if (p.solid) take(p.name, view.mirrored ? "mirrored" : "solid", [&] { p.solid(view); });
    glDisable(GL_CULL_FACE);
    // Metres; on the ground floor there is real ground behind a wall, or the water of a pool.
    constexpr float storey = 0.5f;
    if (!view.mirrored && view.cuts != Camera::uncut && std::abs(view.cuts[0].y) > storey) {
        glUseProgram(now.foot);
        glUniform3fv(now.roomPlace, 1, &view.stands[0]);
        gl::cover(now.foot);
    }
    take("sky", "backdrop", [] { gl::cover(now.backdrop); });
    glEnable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glDepthMask(GL_FALSE);
    for (const PainterSteps& p : painters())
        if (p.blended) take(p.name, "blended", [&] { p.blended(view); });
    if (!view.mirrored)
        take("weather", "blended", [&] {
            // Right behind a wall one is as dry as in the middle of the room.
            const float falls = view.covered ? 0 : std::max(0.f, 2 * view.open - 1);
            finishing::weather(std::max(frame.wet, sky::now().shower) * falls, frame.snowfall * falls);
        });
    normalState();
}

/// Draws the reflection in the ground: the world upside down, small and without details.
void drawMirror(View view) {
    const float ground = painting::frame().mirrorHeight;
    now.mirror.fit(std::max(view.width * 3 / 8, 64), std::max(view.height * 3 / 8, 36), true);
    now.mirror.use();
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    view.matrix = view.matrix * glm::translate(mat4(1), vec3(0, 2 * ground, 0)) * glm::scale(mat4(1), vec3(1, -1, 1));
    view.eye.y = 2 * ground - view.eye.y;
    view.width = now.mirror.width;
    view.height = now.mirror.height;
    view.mirrored = true;
    view.findPlanes();
    glFrontFace(GL_CW);
    drawView(view);
    glFrontFace(GL_CCW);
    painting::use(painting::mirrored, now.mirror.colours);
}

/// Draws what a camera sees into its part of a target.
void drawCamera(const Camera& camera, const Target& target) {
    vec4 part = camera.texture ? vec4(0, 0, 1, 1) : camera.viewport;
    part *= vec4(target.width, target.height, target.width, target.height);
    View view = viewOf(camera, int(part.z), int(part.w));
    view.into = &target;
    painting::Frame& frame = painting::frame();
    frame.shine = 0;
    if (view.main) {
        // Wet streets mirror, and polished floors.
        const bool outside = view.open > 0.5f;
        if (frameNumber() % 6 == 0) now.ground = things::floorBelow(view.stands, outside ? 0 : -1e3f);
        frame.mirrorHeight = now.ground;
        frame.shine = now.mirrors && !outside && now.ground > -100;
        if (outside ? frame.wet > 0.02f : frame.shine > 0) drawMirror(view);
    }
    target.use();
    glViewport(int(part.x), int(part.y), view.width, view.height);
    glScissor(int(part.x), int(part.y), view.width, view.height);
    glEnable(GL_SCISSOR_TEST);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
    drawView(view);
}

/// Draws what all cameras see.
void drawWorld() {
    now.eyes.clear();
    for (const Ref<Camera>& camera : cameras())
        if (camera) now.eyes.push_back(&*camera);
    for (size_t i = 1; i < now.eyes.size(); i++)  // few, and mostly in order already
        for (size_t k = i; k && now.eyes[k]->depth < now.eyes[k - 1]->depth; k--)
            std::swap(now.eyes[k], now.eyes[k - 1]);
    now.world.use();
    for (const Camera* camera : now.eyes) {
        if (!camera->texture) continue;
        Target& target = now.textures[camera->texture];
        target.fit(textures::width(camera->texture), textures::height(camera->texture), true,
                   textures::cardName(camera->texture));
        if (!target.colours) continue;
        drawCamera(*camera, target);
        glColorMask(0, 0, 0, 1);  // makes the whole texture opaque
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glClearColor(0, 0, 0, 0);
        glColorMask(1, 1, 1, 1);
    }
    now.world.use();
    if (std::none_of(now.eyes.begin(), now.eyes.end(), [](const Camera* c) { return !c->texture; }))
        glClear(GL_COLOR_BUFFER_BIT);
    for (const Camera* camera : now.eyes)
        if (!camera->texture) drawCamera(*camera, now.world);

    const Ref<Camera> eye = Camera::main();
    if (eye) take("finish", "corners", [&] { finishing::findCorners(now.world, eye->nearest); });
    take("finish", "over", [] { finishing::draw(now.world, now.finished, now.finish); });
}

void writePictures(std::vector<std::string>& wanted, int width, int height, int channels = 3) {
    if (wanted.empty()) return;
    if (now.writers.size() > 6) screen::finishPictures();
    std::vector<uint8_t> pixels(size_t(width * height * channels));
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, channels == 4 ? GL_RGBA : GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
    for (size_t alpha = 3; channels == 4 && alpha < pixels.size(); alpha += 4) pixels[alpha] = 255;
    now.writers.emplace_back([pixels = std::move(pixels), names = std::move(wanted), width, height, channels] {
        Image upright{width, height, channels, std::vector<uint8_t>(pixels.size())};
        const size_t row = size_t(width) * size_t(channels);
        for (size_t y = 0; y < size_t(height); y++)
            std::copy_n(&pixels[y * row], row, &upright.bytes[(size_t(height) - 1 - y) * row]);
        for (const std::string& name : names) {
            std::error_code known;
            std::filesystem::create_directories(std::filesystem::path(name).parent_path(), known);
            const bool isWhole = writeImage(name, upright);
            const std::lock_guard turn(now.writing);
            isWhole ? void(now.saved.insert(name)) : void(now.saved.erase(name));
        }
    });
    wanted.clear();
}
}  // namespace

vec2 screen::size() {
    int width = Engine::settings().width, height = Engine::settings().height;
    if (now.window && !drawsNothing()) SDL_GL_GetDrawableSize(now.window, &width, &height);
    return vec2(std::max(width, 1), std::max(height, 1));
}
void screen::setSharpness(float share, float enough) {
    share = std::clamp(share, 0.25f, 1.f);
    enough = std::min(enough, share);
    if (now.sharpness == share && now.enough == enough) return;
    now.sharpness = share;
    now.enough = enough;
    startSharp();
}
bool screen::byProcessor() { return now.context && gl::isProcessor(); }
void screen::keepPace(bool on) {
    now.keepsPace = on;
    startSharp();
}
void screen::setOutline(bool on) { now.finish.outline = on; }
void screen::setShadows(bool on) {
    painting::setLongShadows(on);
    now.mirrors = on;
}
void screen::setFineShadows(bool on) { painting::setFineShadows(on); }
void screen::setSmoothing(bool on) { now.finish.smoothing = on; }
void screen::setLooseHair(bool moves) { HairSwing::moves = moves; }
void screen::savePicture(const std::string& path) {
    if (!drawsNothing()) now.wanted.push_back(path);
}
void screen::savePhotograph(const std::string& path) {
    if (!drawsNothing()) now.photographs.push_back(path);
}
void screen::saveScreenshot(const std::string& path) {
    if (!drawsNothing()) now.screenshots.push_back(path);
}
void screen::finishPictures() {
    for (std::thread& writer : now.writers) writer.join();
    now.writers.clear();
}
bool screen::isSaved(const std::string& path) {
    finishPictures();
    return now.saved.contains(path);
}

vec4 screen::safeArea() {
    const std::array<int, 4>& set = Engine::settings().notch;
    vec4 covered(set[0], set[1], set[2], set[3]);
    if (now.turned) std::swap(covered.x, covered.z);
    if (covered != vec4(0) || !now.window || !device::isPhone()) return covered;
    // Phones tell which part of the display programs may use; elsewhere that is about bars on the desktop.
    SDL_Rect all, usable;
    int display = SDL_GetWindowDisplayIndex(now.window);
    if (SDL_GetDisplayBounds(display, &all) || SDL_GetDisplayUsableBounds(display, &usable)) return covered;
    float pixels = size().x / float(std::max(all.w, 1));
    return pixels * vec4(usable.x - all.x, usable.y - all.y, all.x + all.w - usable.x - usable.w,
                         all.y + all.h - usable.y - usable.h);
}

void screen::setTurned(bool right) {
    now.turned = right;
    SDL_SetHint(SDL_HINT_ORIENTATIONS, right ? "LandscapeRight" : "LandscapeLeft");
}

long screen::framesDrawn() { return now.frames; }
const screen::Cost& screen::cost() { return now.cost; }
void screen::measureParts(bool on) {
    now.measures = on;
    if (on) now.parts.clear();
}
const std::vector<screen::Part>& screen::parts() { return now.parts; }

void screen::start() {
    if (drawsNothing()) return;
    if (now.window) SDL_SetWindowSize(now.window, Engine::settings().width, Engine::settings().height);
    if (now.context) {
        for (const PainterSteps& p : painters())
            if (p.stop && p.start) p.start();
        return;
    }
    const bool offscreen = Engine::settings().mode == Settings::Mode::offscreen;
    if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // Ctrl-C ends the program; it doesn't close the window
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return logFault(std::string("no screen: ") + SDL_GetError());
    // Without a display, the library takes a driver that shows nothing.
    for (const std::string blind : {"offscreen", "dummy", "evdev"})
        if (!offscreen && SDL_GetCurrentVideoDriver() == blind) return logFault("there is no display");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    now.window = offscreen ? SDL_CreateWindow("Quorvane", 0, 0, Engine::settings().width, Engine::settings().height,
                                              SDL_WINDOW_OPENGL)
                           : window::open();
    if (now.window) now.context = SDL_GL_CreateContext(now.window);
    now.keepsPace = !offscreen;
    if (!now.context) return logFault(std::string("no picture: ") + SDL_GetError());
    now.backdrop = gl::program("sky", {glsl::full}, {glsl::light, backdropText});
    now.foot = gl::program("foot", {glsl::full}, {glsl::light, footText});
    now.roomPlace = glGetUniformLocation(now.foot, "room");
    finishing::start();
    for (const PainterSteps& p : painters())
        if (p.start) p.start();
}

bool screen::works() { return now.context || drawsNothing(); }

void screen::draw() {
    if (!now.context || drawsNothing()) return;
    auto start = Clock::now();
    painting::drawn() = {};
    now.cost = {};
    now.frames++;
    RenderParts::forgetDrawn();
    const int width = int(size().x), height = int(size().y);
    choosePoints();
    now.world.fit(int(float(width) * now.share), int(float(height) * now.share), true);
    now.finished.fit(width, height, false);
    for (const PainterSteps& p : painters())
        if (p.prepare) take(p.name, "prepare", p.prepare);

    // While a widget covers the whole world, it is only drawn every eighth frame, so that new things are on the
    // graphics card before they are seen.
    constexpr long warmUp = 8;
    const bool hidden = std::any_of(painters().begin(), painters().end(),
                                    [](const PainterSteps& p) { return p.hidesWorld && p.hidesWorld(); });
    if (!hidden || !now.photographs.empty() || now.frames % warmUp == 0) timed(drawWorld);
    now.finished.use();
    writePictures(now.photographs, width, height);
    for (const PainterSteps& p : painters())
        if (p.over) take(p.name, "over", [&] { p.over(width, height); });
    writePictures(now.wanted, width, height);
    writePictures(now.screenshots, width, height, 4);
    if (Engine::settings().mode == Settings::Mode::window) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, now.finished.buffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        window::show();
        SDL_GL_SwapWindow(now.window);
    }
    now.cost.milliseconds = since(start);
    now.cost.draws = painting::drawn().calls;
    now.cost.triangles = painting::drawn().triangles;
    now.cost.people = painting::drawn().people;
    now.cost.across = now.world.width;
    now.cost.card = now.card;
}

/// Window and graphics context stay until the program ends, and the next `start` uses them again.
void screen::stop() {
    finishPictures();
    if (!now.context || drawsNothing()) return;
    for (const PainterSteps& p : painters())
        if (p.stop) p.stop();
}
