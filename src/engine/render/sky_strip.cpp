// Draws the sky with its clouds into a texture: x goes round the horizon, y is the square root of the height. Each
// frame draws a part of it, so that clouds and colours follow the hour for next to nothing.
#include "engine/render/painting.h"

#include "engine/render/shared_glsl.h"

namespace {
// A gradual redraw takes 512 / 16 = 32 frames. The height has to stay a multiple of `rowsAFrame`,
// so that the last band ends exactly at the top edge.
constexpr int width = 2048, height = 512, rowsAFrame = 16;
// `strips[0]` is the finished sky that gets shown; `strips[1]` is the one being drawn. They swap
// when a redraw is complete.
GLuint strips[2] = {}, buffer = 0, program = 0;
// Upper edge of the band to draw in this frame, or 0 while no gradual redraw is under way.
int row = 0;
// The light that the latest redraw uses. It stays fixed until that redraw is complete.
painting::Frame shown{};

// Squaring `at.y` gives the horizon more rows: the middle row looks at a height of 0.25, not 0.5.
// The colour is stored as the root of a quarter, which fits brightness up to 4 into 8 bits and
// keeps finer steps in the dark; to get it back, square it and multiply by 4.
constexpr Glsl text = R"glsl(
    in vec2 at;
    out vec4 o;
    float billow(vec2 p) { return textureLod(noises, p, 0.0).b; }
    void main() {
        float turn = at.x, a = (turn - 0.5) * 6.2831853, y = at.y * at.y, r = sqrt(1.0 - y * y), high = asin(y) / 6.2831853;
        vec3 d = vec3(cos(a) * r, y, sin(a) * r), c = clearSky(d);
        float toSun = max(dot(d, sun), 0.0), near = pow(toSun, 5.0);
        vec3 bright = sunLight * 0.58 + skyLight * 0.55 + glowLight * near * 0.3,
             dark = mix(skyLight * 0.85 + bounce * 0.25, horizon, 0.45);
        c += glowLight * (pow(toSun, 40.0) * 0.4 + pow(toSun, 300.0) * 0.6) * (1.0 - overcast());
        // Thin clouds, high up.
        vec2 p = d.xz / (y + 0.20) * 0.055 + 0.3 + drift;
        float w = textureLod(noises, p * 0.6, 0.0).r;
        float n = textureLod(noises, p * vec2(1.0, 1.6) + w * 0.12, 0.0).r * 0.7 + billow(p * 2.0 + w * 0.1) * 0.3;
        float cover = smoothstep(0.74 - clouds * 0.36, 0.98 - clouds * 0.34, n) * smoothstep(0.10, 0.38, y) * 0.75;
        c = mix(c, mix(dark, bright, 0.75), cover);
        // Two rows of large clouds above the horizon. They are flat below and billow above, and are lit from the side
        // of the sun.
        float side = clamp(sin(atan(sun.z, sun.x) - a) * 1.6, -1.0, 1.0);
        float veil = 0.0, round = turn + drift;
        for (int k = 0; k < 2; k++) {
            float row = float(k), fine = 3.0 - row;
            float tower =
                smoothstep(0.36, 0.72, textureLod(noises, vec2(round + row * 0.37, 0.13 + row * 0.41), 3.0).r) *
                (0.026 + 0.034 * row) * (0.3 + 1.2 * clouds);
            vec2 q = vec2(round, high) * fine * 2.0 + row * 0.31;
            float b = billow(q) * 0.62 + billow(q * 2.0 + 0.2) * 0.38,
                  lit = billow(q + vec2(side * 0.018, 0.022)) * 0.62 +
                        billow(q * 2.0 + 0.2 + vec2(side * 0.018, 0.022)) * 0.38;
            float edge = tower * (0.35 + 1.15 * b) - high + 0.002, foot = 0.006 + 0.004 * row;
            float body = smoothstep(0.0, 0.0035, edge) *
                         smoothstep(foot - 0.001, foot + 0.003, high + (b - 0.5) * 0.002) *
                         smoothstep(0.004, 0.016, tower);
            float light = clamp(0.42 + (b - lit) * 1.5 + (b - 0.5) * 0.5 + high / (tower + 0.01) * 0.38, 0.0, 1.0);
            vec3 cloud =
                mix(dark, bright, light) * (1.0 - 0.10 * near) + glowLight * near * smoothstep(0.010, 0.0, edge) * 0.9;
            c = mix(c, mix(cloud, horizon, 0.34 - 0.20 * row), body * (0.96 - overcast() * 0.6));
            veil = max(veil, body);
        }
        c += (1.0 - overcast()) * (1.0 - veil) * smoothstep(0.9991, 0.9995, toSun) * sunLight * 1.2;
        float night = clamp(1.0 - dot(zenith, vec3(4.0)), 0.0, 1.0) * (1.0 - overcast());
        vec2 g = vec2(a * 60.0 * r, y * 70.0), f = fract(g) - 0.5;
        c += night * step(0.93, hash(floor(g))) * smoothstep(0.1, 0.0, length(f)) * vec3(0.8, 0.85, 1.0);
        o = vec4(sqrt(c * 0.25), 1.0);
    }
)glsl";

/// True if the light has changed so little that nobody sees it.
bool same(const painting::Frame& a, const painting::Frame& b) {
    // The differences are added up, so several tiny ones together can start a redraw. Drift counts
    // 20 times: a change of 0.0001 in it is enough by itself.
    float change = glm::length(a.zenith - b.zenith) + glm::length(a.horizon - b.horizon) +
                   glm::length(a.sunLight - b.sunLight) + glm::length(a.skyLight - b.skyLight) +
                   glm::length(a.sun - b.sun) + std::abs(a.clouds - b.clouds) + std::abs(a.wet - b.wet) +
                   std::abs(a.snowfall - b.snowfall) + std::abs(a.drift - b.drift) * 20;
    return change < 0.002f;
}

void start() {
    for (GLuint& strip : strips) {
        strip = gl::texture(GL_RGBA8, width, height, GL_RGBA, GL_UNSIGNED_BYTE);
        // The sky goes all the way round, so the left and right edges have to join without a seam.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
    }
    glGenFramebuffers(1, &buffer);
    program = gl::program("clouds", {glsl::full}, {text});
}

// With no redraw under way, this compares the light with that of the last one. A small change
// starts a redraw in bands; a leap of the horizon's colour leaves `row` at 0, which draws the
// whole strip and shows it in the same frame.
void prepare() {
    painting::Frame& frame = painting::frame();
    if (!row) {
        if (same(frame, shown)) return;
        bool leaps = glm::length(frame.horizon - shown.horizon) > 0.05f;
        // Later comparisons are made with this copy, so a slow change adds up until it is large
        // enough to count.
        shown = frame;
        if (!leaps) row = rowsAFrame;
    }
    const painting::Frame now = frame;
    frame = shown;  // the whole texture shows the same moment
    painting::sendFrame();
    // Puts the current moment back for the code that uses the frame after this.
    frame = now;
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    // The bands go into the hidden strip, so a half-finished sky is not shown.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, strips[1], 0);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    // The viewport stays whole and only the scissor moves, so `at` means the same in every band.
    // The first band has `row` 16 and covers rows 0 to 15.
    if (row) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, row - rowsAFrame, width, rowsAFrame);
    }
    gl::cover(program);
    glDisable(GL_SCISSOR_TEST);
    // At `row` 512 the top band has just been drawn, so the code goes on to the swap. At 0 the
    // whole strip has been drawn at once.
    if (row && row < height) {
        row += rowsAFrame;
        return;
    }
    row = 0;
    std::swap(strips[0], strips[1]);
    painting::use(painting::skyStrip, strips[0]);
}
const Painter clouds{{.name = "clouds", .order = -15, .start = start, .prepare = prepare}};
}  // namespace
