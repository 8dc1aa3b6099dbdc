// Two maps of the world as seen from above. One has heights, which tell where roofs make rooms and where close things
// darken one another. The other has the light of all lamps, however many there are. Both are made at the start, and
// again when something large comes or goes. Another thread works them out.
#include "engine/render/from_above.h"

#include <future>

#include "engine/render/colours.h"
#include "engine/render/shared_glsl.h"
#include "engine/render/sky.h"
#include "engine/render/surfaces.h"
#include "engine/render/things.h"
#include "engine/scene/scene.h"

namespace {
constexpr float top = 56, bottom = -8;  // metres: the heights between which the world is mapped
constexpr int largest = 2048;

struct Lamp {
    vec3 at;
    float reach = 0;  ///< 0: removed, so that its place is free
    vec3 colour;
    bool open = false;  ///< the roof above it has no walls
};
std::vector<Lamp> all;
int lampVersion = 0;

struct Map {
    int width = 0, height = 0;
    vec2 low{0}, size{1};
    float metre = 1;                     ///< pixels in a metre
    std::vector<uint16_t> depths;        ///< below `top`; 65535 is at `bottom`
    std::vector<uint8_t> nearby, roofs;  ///< four and two bytes a pixel; see `light` in shared_glsl.cpp
    std::vector<things::Pane> panes;
    std::vector<Lamp> ceilingLamps;
    std::vector<vec4> halos;  ///< round street lamps: position and size
    float heightAt(size_t pixel) const {
        return depths[pixel] == 65535 ? 0 : top - float(depths[pixel]) / 65535 * (top - bottom);
    }
};

uint8_t heightValue(float y) {
    return uint8_t(255 * std::sqrt(std::clamp((y - bottom) / (top - bottom), 0.f, 1.f)) + 0.5f);
}

/// Replaces each pixel by the mean of a square round it: along the rows first, then along the columns.
void blur(std::vector<float>& values, int width, int height, int radius) {
    std::vector<float> line(size_t(std::max(width, height)));
    auto sweep = [&](float* first, int count, int step) {
        auto cell = [&](int k) { return first[size_t(std::clamp(k, 0, count - 1)) * size_t(step)]; };
        float window = 0;
        for (int k = -radius; k <= radius; k++) window += cell(k);
        for (int k = 0; k < count; k++) {
            line[size_t(k)] = window / float(2 * radius + 1);
            window += cell(k + radius + 1) - cell(k - radius);
        }
        for (int k = 0; k < count; k++) first[size_t(k) * size_t(step)] = line[size_t(k)];
    };
    for (int y = 0; y < height; y++) sweep(&values[size_t(y * width)], width, 1);
    for (int x = 0; x < width; x++) sweep(&values[size_t(x)], height, width);
}

/// For each pixel, the metres to the nearest place without a roof, up to about 4. A hill that rises from the ground
/// doesn't count as a roof, however high it is.
std::vector<float> depthBelowRoofs(const Map& map) {
    const float straight = 1 / map.metre, across = straight * 1.414f, steepest = 0.42f * straight;
    std::vector<float> far(map.depths.size());
    for (size_t i = 0; i < far.size(); i++) far[i] = map.heightAt(i) < 2.1f ? 0 : 4;
    const auto climb = [&](size_t i, size_t from) {
        if (far[i] > 0 && far[from] <= 0 && std::abs(map.heightAt(i) - map.heightAt(from)) < steepest) far[i] = 0;
    };
    const size_t row = size_t(map.width);
    for (size_t i = row; i < far.size(); i++) climb(i, i - 1), climb(i, i - row);
    for (size_t i = far.size() - row; i-- > 0;) climb(i, i + 1), climb(i, i + row);
    auto look = [&](int x, int y, int dx, int dy, float step) {
        x += dx;
        y += dy;
        return x < 0 || y < 0 || x >= map.width || y >= map.height ? 0 : far[size_t(y * map.width + x)] + step;
    };
    for (int pass = 0; pass < 2; pass++)
        for (int k = 0; k < map.width * map.height; k++) {
            int i = pass ? map.width * map.height - 1 - k : k, x = i % map.width, y = i / map.width, d = pass ? 1 : -1;
            far[size_t(i)] = std::min({far[size_t(i)], look(x, y, d, 0, straight), look(x, y, 0, d, straight),
                                       look(x, y, d, d, across), look(x, y, -d, d, across)});
        }
    return far;
}

uint8_t share(float value) { return uint8_t(255 * std::clamp(value, 0.f, 1.f) + 0.5f); }

size_t pixelAt(const Map& map, vec3 at) {
    int x = std::clamp(int((at.x - map.low.x) * map.metre), 0, map.width - 1),
        y = std::clamp(int((at.z - map.low.y) * map.metre), 0, map.height - 1);
    return size_t(y * map.width + x);
}

/// True if a lamp is well below a roof, and not only below its own hood.
bool inRoom(const Map& map, const std::vector<float>& below, vec3 at) {
    const size_t i = pixelAt(map, at);
    return below[i] > 0.9f && map.heightAt(i) > at.y;
}

/// Works on some rows of the map at a time, so that their light values fit into the processor's cache.
template <class Work>
void inStripes(const Map& map, Work&& work) {
    constexpr int rows = 32;
    for (int from = 0; from < map.height; from += rows) work(from, std::min(from + rows, map.height));
}

/// Calls `use` for every pixel of some rows that a light reaches, with its strength there: 1 in the middle, 0 at the
/// rim.
template <class Use>
void eachLit(const Map& map, vec3 place, float metres, int from, int until, Use&& use) {
    const vec2 at = (vec2(place.x, place.z) - map.low) * map.metre;
    const float reach = metres * map.metre;
    for (int y = std::max(from, int(at.y - reach)); y < std::min(until, int(at.y + reach) + 1); y++)
        for (int x = std::max(0, int(at.x - reach)); x < std::min(map.width, int(at.x + reach) + 1); x++) {
            const vec2 d = vec2(x, y) + 0.5f - at;
            const float part = 1 - glm::dot(d, d) / (reach * reach);
            if (part > 0) use(size_t(y * map.width + x), part);
        }
}

/// Adds up the light of all lamps. Walls keep the light of rooms in; street light reaches a little way under awnings.
void shine(Map& map, const std::vector<float>& below, const std::vector<Lamp>& lamps) {
    std::vector<vec3> light;
    inStripes(map, [&](int from, int until) {
        const size_t first = size_t(from * map.width);
        light.assign(size_t((until - from) * map.width), vec3(0));
        for (const Lamp& lamp : lamps) {
            if (lamp.reach <= 0) continue;
            const bool room = !lamp.open && inRoom(map, below, lamp.at);
            const float deepest = lamp.open ? std::max(1.7f, below[pixelAt(map, lamp.at)] + 0.8f) : 1.7f;
            eachLit(map, lamp.at, lamp.reach, from, until, [&](size_t i, float part) {
                if (room ? below[i] <= 0 : below[i] > deepest) return;
                vec3 &sum = light[i - first], add = lamp.colour * (part * part / 3.f);
                // Several storeys share a pixel, so their lamps mustn't add up.
                sum = room ? sum + add * glm::max(1.f - sum * 3.4f, 0.f) : sum + add;
            });
        }
        for (size_t i = 0; i < light.size(); i++)
            for (size_t k = 0; k < 3; k++) map.nearby[(first + i) * 4 + k] = share(light[i][int(k)] * 2);
    });
}

/// Adds daylight to rooms. It reaches some metres in from each window pane.
void shineThroughWindows(Map& map) {
    std::vector<float> light;
    inStripes(map, [&](int from, int until) {
        const size_t first = size_t(from * map.width);
        light.assign(size_t((until - from) * map.width), 0);
        for (const things::Pane& pane : map.panes) {
            const float reach = 3.5f + 1.8f * std::sqrt(pane.area), strength = std::min(pane.area * 0.16f, 0.6f);
            eachLit(map, pane.middle, reach, from, until, [&](size_t i, float part) {
                float& sum = light[i - first];
                sum += strength * part * part * (1 - sum);
            });
        }
        for (size_t i = 0; i < light.size(); i++)
            if (map.roofs[(first + i) * 2 + 1]) map.nearby[(first + i) * 4 + 3] = share(light[i]);
    });
}

/// Finds the mean height round each pixel, from a small square and a wide one.
void lookAround(Map& map) {
    std::vector<float> small(map.depths.size());
    for (size_t i = 0; i < small.size(); i++) small[i] = map.heightAt(i);
    std::vector<float> wide = small;
    for (int twice = 0; twice < 2; twice++) {
        blur(small, map.width, map.height, std::max(1, int(map.metre * 0.9f)));
        blur(wide, map.width, map.height, std::max(2, int(map.metre * 2.7f)));
    }
    for (size_t i = 0; i < small.size(); i++) map.nearby[i * 4 + 3] = heightValue((small[i] + wide[i]) / 2);
}

Map finish(Map map, std::vector<Lamp> lamps) {
    const size_t count = map.depths.size();
    map.nearby.resize(count * 4);
    map.roofs.resize(count * 2);
    lookAround(map);
    const std::vector<float> below = depthBelowRoofs(map);
    for (size_t i = 0; i < count; i++) {
        map.roofs[i * 2] = heightValue(map.heightAt(i));
        map.roofs[i * 2 + 1] = uint8_t(255 * std::clamp((below[i] - 0.25f) / 0.5f, 0.f, 1.f));
    }
    for (const Lamp& lamp : map.ceilingLamps)
        if (inRoom(map, below, lamp.at))
            lamps.push_back(lamp);
        else if (map.halos.empty() || glm::distance(vec3(map.halos.back()), lamp.at) > 0.5f)  // one for both triangles
            map.halos.push_back({lamp.at, 1.4f});
    shine(map, below, lamps);
    shineThroughWindows(map);
    return map;
}

constexpr Glsl haloVertex = R"glsl(
    layout(location = 0) in vec4 place;
    out vec2 at;
    out float strength;
    void main() {
        at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
        // Right beside a lamp, its halo would veil the picture.
        strength = smoothstep(1.0, 5.0, distance(eye, place.xyz));
        vec3 towards = normalize(eye - place.xyz) * 0.3;  // in front of the lamp's own hood
        gl_Position = view * vec4(place.xyz + towards + (right * at.x + up * at.y) * place.w, 1);
    }
)glsl";
constexpr Glsl haloText = R"glsl(
    in vec2 at;
    in float strength;
    out vec4 o;
    void main() {
        float r = max(1.0 - length(at), 0.0);
        o = vec4(vec3(1.0, 0.74, 0.42) * r * r * r * strength * lampsOn * (0.75 + 0.4 * wet), 0);
    }
)glsl";
GLuint haloProgram = 0, haloArray = 0;
gl::Stream haloStream;

GLuint program = 0, buffer = 0, depth = 0, nearbyTexture = 0, roofTexture = 0;
Map shown;
std::future<Map> work;
int seenVersion = -1, seenLamps = -1, waited = 0;

constexpr Glsl nothing = "void main() {}";

void start() {
    glGenFramebuffers(1, &buffer);
    haloProgram = gl::program("halos", {haloVertex}, {haloText});
    glGenVertexArrays(1, &haloArray);
    program = gl::program("from above", {glsl::placeVertex, glsl::placed}, {nothing},
                          "const int CARDS = -1, HALO = -2, surface = 0;");
}

/// Draws all roofs, walls and grounds from above and reads their heights.
Map look() {
    vec3 low, high;
    things::bounds(low, high);
    Map map;
    if (low.x > high.x) return map;
    map.low = vec2(low.x, low.z) - 4.f;
    map.size = vec2(high.x, high.z) + 4.f - map.low;
    map.metre = std::min(float(largest) / std::max(map.size.x, map.size.y), 4.f);
    map.width = std::max(1, int(map.size.x * map.metre));
    map.height = std::max(1, int(map.size.y * map.metre));

    const vec2 half = map.size / 2.f, middle = map.low + half;
    mat4 view(0);
    view[0][0] = 1 / half.x;
    view[2][1] = 1 / half.y;
    view[1][2] = -2 / (top - bottom);
    view[3] = vec4(-middle.x / half.x, -middle.y / half.y, (top + bottom) / (top - bottom), 1);
    View all;
    all.planes.fill(vec4(0, 0, 0, 1e9f));
    glDeleteTextures(1, &depth);
    depth =
        gl::texture(GL_DEPTH_COMPONENT32F, map.width, map.height, GL_DEPTH_COMPONENT, GL_FLOAT, nullptr, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
    glViewport(0, 0, map.width, map.height);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_DEPTH_CLAMP);
    glDisable(GL_CULL_FACE);
    glClear(GL_DEPTH_BUFFER_BIT);
    painting::Frame& frame = painting::frame();
    const painting::Frame before = frame;
    frame.view = view;
    frame.cuts = Camera::uncut;  // a wall that the view leaves out still carries its roof
    painting::sendFrame();
    glUseProgram(program);
    for (size_t i = 0; i < things::batches(); i++) things::drawBatch(i, all, Surface::plain, Surface::glass);
    frame = before;
    glDisable(GL_DEPTH_CLAMP);
    glEnable(GL_CULL_FACE);
    map.panes = things::panes(Surface::glass);
    for (const things::Pane& pane : things::panes(Surface::lamp))  // those that look down light the room below
        if (pane.normal.y < -0.7f && pane.area > 0.01f)            // bulbs are too small to matter
            map.ceilingLamps.push_back({pane.middle, 5.5f, linear(pane.rgb, std::min(pane.area * 5, 0.9f))});
    map.depths.resize(size_t(map.width * map.height));
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, map.width, map.height, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT, map.depths.data());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, 0, 0);
    glDeleteTextures(1, &depth);
    return map;
}

void show(Map map) {
    shown = std::move(map);
    glDeleteTextures(1, &nearbyTexture);
    glDeleteTextures(1, &roofTexture);
    nearbyTexture = gl::texture(GL_RGBA8, shown.width, shown.height, GL_RGBA, GL_UNSIGNED_BYTE, shown.nearby.data());
    roofTexture = gl::texture(GL_RG8, shown.width, shown.height, GL_RG, GL_UNSIGNED_BYTE, shown.roofs.data());
    std::vector<uint8_t>().swap(shown.nearby);  // the graphics card has a copy
    painting::use(painting::nearby, nearbyTexture);
    painting::use(painting::roofs, roofTexture);
    glBindVertexArray(haloArray);
    haloStream.send(GL_ARRAY_BUFFER, std::span<const vec4>(shown.halos));
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, 0, nullptr);
    glVertexAttribDivisor(0, 1);
    painting::frame().map = vec4(shown.low + shown.size / 2.f, shown.size / 2.f);
}

void prepare() {
    painting::Frame& frame = painting::frame();
    frame.top = top;
    frame.bottom = bottom;
    frame.shore = things::shore();
    if (work.valid() && work.wait_for(std::chrono::seconds(0)) == std::future_status::ready) show(work.get());
    if (work.valid() || (seenVersion == things::version() && seenLamps == lampVersion)) return;
    const bool first = !shown.width;
    if (!first && ++waited < 60) return;  // more changes may follow, so wait for a second
    waited = 0;
    const bool onlyLamps = seenVersion == things::version();
    seenVersion = things::version();
    seenLamps = lampVersion;
    Map map = onlyLamps ? shown : look();
    if (!map.width) return;
    work = std::async(std::launch::async, finish, std::move(map), all);
    if (first) show(work.get());
}
void drawHalos(const View&) {
    if (painting::frame().lampsOn < 0.02f || shown.halos.empty()) return;
    glDisable(GL_CULL_FACE);
    glUseProgram(haloProgram);
    glBindVertexArray(haloArray);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(shown.halos.size()));
    glEnable(GL_CULL_FACE);
}
const Painter fromAbove{{.name = "from above", .order = 4, .start = start, .prepare = prepare, .blended = drawHalos}};
}  // namespace

float roofOver(vec3 point) {
    vec2 at = (vec2(point.x, point.z) - shown.low) * shown.metre;
    if (!shown.width || at.x < 0 || at.y < 0 || at.x >= float(shown.width) || at.y >= float(shown.height)) return 0;
    size_t i = size_t(int(at.y) * shown.width + int(at.x));
    return shown.heightAt(i) > point.y + 0.3f ? float(shown.roofs[i * 2 + 1]) / 255 : 0;
}

int lamps::add(vec3 at, float reach, vec3 colour, bool open) {
    auto unused = std::find_if(all.begin(), all.end(), [](const Lamp& l) { return l.reach <= 0; });
    if (unused == all.end()) unused = all.insert(all.end(), Lamp{});
    *unused = {at, reach, colour, open};
    lampVersion++;
    return int(unused - all.begin());
}

void lamps::remove(int lamp) {
    if (lamp < 0 || size_t(lamp) >= all.size()) return;
    all[size_t(lamp)].reach = 0;
    lampVersion++;
}
