/*
 * Turns the drawn world into the picture in the window. `findCorners` makes a small map of shade
 * from the depth buffer, and `draw` multiplies the picture by it, smooths edges and draws
 * outlines. A world of another size than the window goes through a picture in between and is then
 * scaled. `weather` adds rain and snow to whatever target is bound. `start` must come before all
 * of these, and `findCorners` before `draw`, which reads its map even if smoothing and outlines
 * are both off.
 */
#include "engine/render/finish.h"

#include <array>

#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"

namespace {
/// Smooths edges and draws outlines round people. Four samples at the corners of a pixel tell where an edge runs, and
/// the pixel is blended along it. The same samples find the rim of people, whose alpha is the strength of the outline.
constexpr Glsl finishText = R"glsl(
    in vec2 at;
    out vec4 o;
    uniform sampler2D world, closeness;
    float bright(vec4 c) { return dot(c.rgb, vec3(0.3, 0.6, 0.1)); }
    void main() {
        vec2 px = 1.0 / vec2(textureSize(world, 0));
        ivec2 here = ivec2(gl_FragCoord.xy), last = textureSize(world, 0) - 1;
        vec4 m = texelFetch(world, here, 0);
        vec3 shade = mix(vec3(0.74, 0.67, 0.65), vec3(1), textureLod(closeness, at, 0.0).r * 1.25);
        if (!smoothing && !outline) {
            o = vec4(m.rgb * shade, 1);
            return;
        }
        vec4 a, b, c, d;
        if (outline) {
            a = texture(world, at + px * vec2(-0.75, -0.75)), b = texture(world, at + px * vec2(0.75, -0.75));
            c = texture(world, at + px * vec2(-0.75, 0.75)), d = texture(world, at + px * vec2(0.75, 0.75));
        } else {  // whole pixels are good enough, and quicker where the processor draws
            ivec2 low = max(here - 1, 0), high = min(here + 1, last);
            a = texelFetch(world, low, 0), b = texelFetch(world, ivec2(high.x, low.y), 0);
            c = texelFetch(world, ivec2(low.x, high.y), 0), d = texelFetch(world, high, 0);
        }
        vec3 colour = m.rgb;
        if (smoothing) {
            float A = bright(a), B = bright(b), C = bright(c), D = bright(d), M = bright(m);
            float low = min(M, min(min(A, B), min(C, D))), high = max(M, max(max(A, B), max(C, D)));
            vec2 along = vec2((C + D) - (A + B), (A + C) - (B + D));
            along *= 1.0 / (min(abs(along.x), abs(along.y)) + (A + B + C + D) * 0.03 + 0.008);
            along = clamp(along, -4.0, 4.0) * px;
            float near = quick ? 0.3 : 0.2;
            vec3 mixed = (texture(world, at - along * near).rgb + texture(world, at + along * near).rgb) * 0.5;
            // The steps of a nearly level edge are far apart. So it is smoothed over a longer distance, as long as
            // nothing else is met there.
            vec3 wide = mixed * 0.5 + (texture(world, at - along * 0.6).rgb + texture(world, at + along * 0.6).rgb) * 0.25;
            float W = bright(vec4(wide, 0));
            if (!quick && W >= low && W <= high) mixed = wide;
            colour = mix(colour, mixed, smoothstep(0.03, 0.08, high - low));
        }
        if (outline) {
            // The outline lies on the person and fades out on what is behind. Single strands of hair have none.
            float around = (a.a + b.a + c.a + d.a) * 0.25, inwards = m.a - around;
            colour *=
                1.0 - (inwards > 0.0 ? min(1.5 * inwards, 0.62) * smoothstep(0.1, 0.55, around / m.a) : -0.8 * inwards);
        }
        o = vec4(colour * shade, 1);
    }
)glsl";

/// Ambient occlusion, at a third of the picture's size. On a flat face, the depth buffer changes evenly. So if two
/// samples on opposite sides are nearer than the pixel between them, something rises beside it and darkens it. The
/// shade is strongest at the edge and fades from there; things that stand out further than the reach darken nothing.
/// Lamps brighten what is beside them instead. A result of 0.8 is neither dark nor bright.
constexpr Glsl cornersText = R"glsl(
    in vec2 at;
    out vec4 o;
    uniform sampler2D depths, colours;
    uniform float nearest;
    float lampAt(ivec2 place) {
        float mark = texelFetch(colours, place, 0).a;
        return step(0.004, mark) * step(mark, 0.1);
    }
    void main() {
        ivec2 here = ivec2(gl_FragCoord.xy) * 3 + 1, last = textureSize(depths, 0) - 1;
        float m = 1.0 - texelFetch(depths, here, 0).r, away = nearest / max(m, 1e-6);
        const float reach = 0.4;  // metres
        float wide = min(reach * detail * 5.0 / away, 70.0), dark = 0.0;
        ivec2 odd = ivec2(gl_FragCoord.xy) & 1;
        // Quarters of a step, a different number for each of four neighbouring pixels.
        float own = 0.25 * float(odd.x * 2 + (odd.x ^ odd.y));
        for (int k = 0; k < 4; k++) {
            float turn = float(k) * 2.356 + own * 0.7854, far = (float(k) + own + 0.25) / 4.0;
            // Whole pixels, or flat faces would get dark.
            ivec2 step = ivec2(round(vec2(cos(turn), sin(turn)) * wide * far));
            ivec2 one = clamp(here + step, ivec2(0), last), other = clamp(here - step, ivec2(0), last);
            float a = texelFetch(depths, one, 0).r, b = texelFetch(depths, other, 0).r;
            float metres = away / m, up = (1.0 - a - m) * metres, down = (1.0 - b - m) * metres;
            float beside = reach * far, over = up + down, close = 1.0 - (over * over + beside * beside) / (reach * reach);
            // Looking along a ceiling, one sees too little of it to tell.
            dark += mix(clamp(over / beside * 1.4 - 0.25, 0.0, 1.0) * max(close, 0.0), -0.25,
                        max(lampAt(one), lampAt(other))) *
                    smoothstep(2.5, 0.9, -min(up, down) / beside);
        }
        o = vec4(0.8 - 0.2 * dark * smoothstep(1.0, 3.0, wide));
    }
)glsl";

/// Takes the mean of sixteen pixels, because neighbours were sampled in different directions.
constexpr Glsl meanText = R"glsl(
    in vec2 at;
    out vec4 o;
    uniform sampler2D corners;
    void main() {
        vec2 px = 1.0 / vec2(textureSize(corners, 0));
        o = (texture(corners, at + px * vec2(-1.5, -1.5)) + texture(corners, at + px * vec2(0.5, -1.5)) +
             texture(corners, at + px * vec2(-1.5, 0.5)) + texture(corners, at + px * vec2(0.5, 0.5))) *
            0.25;
    }
)glsl";

/// Enlarges a smaller picture to the size of the window. It interpolates with cubic curves, which take five samples;
/// the quick way takes one, and is a little crisper than linear.
constexpr Glsl largerText = R"glsl(
    in vec2 at;
    out vec4 o;
    uniform sampler2D smoothed;
    void main() {
        vec2 px = 1.0 / vec2(textureSize(smoothed, 0)), middle = floor(at / px - 0.5) + 0.5, f = at / px - middle;
        if (quick) {
            o = textureLod(smoothed, (middle + mix(f, f * f * (3.0 - 2.0 * f), 0.6)) * px, 0.0);
            return;
        }
        vec2 before = f * (-0.5 + f * (1.0 - 0.5 * f)), after = f * f * (-0.5 + 0.5 * f),
             second = f * (0.5 + f * (2.0 - 1.5 * f)), between = 1.0 - before - after;
        vec2 p = (middle + second / between) * px, low = (middle - 1.0) * px, high = (middle + 2.0) * px;
        vec4 sum = vec4(texture(smoothed, p).rgb, 1) * between.x * between.y +
                   vec4(texture(smoothed, vec2(low.x, p.y)).rgb, 1) * before.x * between.y +
                   vec4(texture(smoothed, vec2(high.x, p.y)).rgb, 1) * after.x * between.y +
                   vec4(texture(smoothed, vec2(p.x, low.y)).rgb, 1) * between.x * before.y +
                   vec4(texture(smoothed, vec2(p.x, high.y)).rgb, 1) * between.x * after.y;
        o = vec4(sum.rgb / sum.a, 1);
    }
)glsl";

/// Rain is three curtains of streaks, one behind the other. Snowflakes are slower and rounder, and sway.
constexpr Glsl fallingText = R"glsl(
    in vec2 at;
    out vec4 o;
    uniform vec2 falling;  // strength of rain, and of snow
    void main() {
        float a = 0.0;
        vec2 p = at * 0.5 * vec2(screen.x / screen.y, 1.0);
        if (flakes) {
            for (int k = 0; k < 3; k++) {
                float s = 9.0 + 8.0 * float(k);
                vec2 q = p * s + vec2(sin(time * 0.7 + float(k) * 2.0) * 0.4, time * (1.5 + 0.5 * float(k)));
                vec2 cell = floor(q), f = fract(q) - 0.5 - (vec2(hash(cell), hash(cell + 7.0)) - 0.5) * 0.7;
                a += step(1.0 - falling.y * 0.5, hash(cell + 3.0)) * smoothstep(0.05, 0.02, length(f)) *
                     (0.9 - 0.2 * float(k));
            }
            o = vec4(vec3(min(dot(skyLight, vec3(0.6)) + 0.35, 1.0)) * a, a) * 0.85;
            return;
        }
        for (int k = 0; k < 3; k++) {
            float s = 26.0 + 22.0 * float(k);
            vec2 q = p * vec2(s, s * 0.11) * 2.0;
            q.x += q.y * 0.9;
            float col = floor(q.x);
            q.y += time * (3.0 + float(k)) + hash(vec2(col, k)) * 9.0;
            vec2 f = fract(q);
            float h = hash(vec2(col, floor(q.y) + float(k) * 7.0));
            a += step(1.0 - 0.28 * falling.x, h) * smoothstep(0.12, 0.0, abs(f.x - 0.5)) * smoothstep(0.0, 0.3, f.y) *
                 smoothstep(0.55, 0.4, f.y) * (0.34 - 0.07 * float(k));
        }
        o = vec4(vec3(0.62, 0.70, 0.88) * a, a * 0.4);
    }
)glsl";

// Filled by `finishing::start`. Programs made without it would lack a constant that their text
// uses.
std::string quick;                 ///< shader constant that tells programs whether to take the quick way
// The index is smoothing + 2 * outline, so a program with the outline alone is number 2.
std::array<GLuint, 4> programs{};  ///< one for each `Finish`, made when it is first wanted
GLuint rain = 0, snow = 0, corners = 0, mean = 0, larger = 0;
GLint nearestPlace = 0;
// `rough` is the shade as sampled and `closeness` its mean, both at a third of the world's size.
// `smoothed` is used only if the world and the window differ in size.
Target rough, closeness, smoothed;
}  // namespace

// Makes the textures anew if the size changed, and returns whether it did. With `into`, it draws
// to a texture that the caller made; otherwise it makes its own.
bool Target::fit(int w, int h, bool withDepth, GLuint into) {
    // `withDepth` isn't compared, so a target should be asked for the same kind every time.
    if (w == width && h == height && (!into || into == colours)) return false;
    width = w;
    height = h;
    if (!buffer) glGenFramebuffers(1, &buffer);
    if (!into) {
        // Deletes the texture held so far, whoever made it. On the first call that is 0, which
        // OpenGL ignores.
        glDeleteTextures(1, &colours);
        into = gl::texture(GL_RGBA8, w, h, GL_RGBA, GL_UNSIGNED_BYTE);
    }
    colours = into;
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colours, 0);
    if (!withDepth) return true;
    glDeleteTextures(1, &depth);
    // A texture, because `findCorners` samples it. It takes the nearest pixel, as a mean of two
    // depths would lie on neither surface.
    depth = gl::texture(GL_DEPTH_COMPONENT24, w, h, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr, GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
    // A second framebuffer with the same colours but no depth. A pass that draws to it may read
    // the depth texture, which OpenGL doesn't allow while that is attached and in use.
    if (!open) glGenFramebuffers(1, &open);
    // Leaves `open` bound, while a target without depth leaves `buffer` bound. So call `use`
    // before drawing.
    glBindFramebuffer(GL_FRAMEBUFFER, open);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colours, 0);
    return true;
}

void Target::use() const {
    // The viewport doesn't belong to the framebuffer, so it has to be set along with it, or a
    // smaller target would be filled only in part or cut off.
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glViewport(0, 0, width, height);
}

// Makes a program when a combination is first asked for, and keeps it. That first picture takes
// longer.
static GLuint programFor(const Finish& how) {
    // A reference, so that the assignment below fills the place in the array.
    GLuint& made = programs[size_t(how.smoothing) + 2 * size_t(how.outline)];
    if (made) return made;
    // Writes a line such as `const bool outline = true;`. As constants, the settings let the
    // shader compiler drop the branches that aren't taken.
    auto flag = [](const char* name, bool on) {
        return std::string("const bool ") + name + (on ? " = true; " : " = false; ");
    };
    made = gl::program("finish", {glsl::full}, {finishText},
                       quick + flag("smoothing", how.smoothing) + flag("outline", how.outline));
    // `glUniform1i` sets the program in use, so this counts on `gl::program` leaving the new one
    // in use. The units have to be those that `draw` binds.
    glUniform1i(glGetUniformLocation(made, "world"), painting::unitCount);
    glUniform1i(glGetUniformLocation(made, "closeness"), painting::unitCount + 6);
    return made;
}

void finishing::start() {
    // Has to come before `larger` is made, and before `programFor` is ever called. The quick way
    // is for machines where the processor draws.
    quick = std::string("const bool quick = ") + (gl::isProcessor() ? "true; " : "false; ");
    // Its units are those that `findCorners` binds: the depth in the first, the colours six
    // further on.
    corners = gl::program("corners", {glsl::full}, {cornersText});
    glUniform1i(glGetUniformLocation(corners, "depths"), painting::unitCount);
    glUniform1i(glGetUniformLocation(corners, "colours"), painting::unitCount + 6);
    larger = gl::program("larger", {glsl::full}, {largerText}, quick);
    glUniform1i(glGetUniformLocation(larger, "smoothed"), painting::unitCount);
    mean = gl::program("mean", {glsl::full}, {meanText});
    glUniform1i(glGetUniformLocation(mean, "corners"), painting::unitCount);
    glUseProgram(corners);
    // Kept because `findCorners` sets it for every picture.
    nearestPlace = glGetUniformLocation(corners, "nearest");
    // Rain and snow share one text; the constant picks the branch.
    rain = gl::program("rain", {glsl::full}, {fallingText}, "const bool flakes = false;");
    snow = gl::program("snow", {glsl::full}, {fallingText}, "const bool flakes = true;");
}

// `world` needs a depth texture, and `nearest` is the distance of the near plane. The shader gets
// metres from it as nearest / (1 - depth): with 0.1, a depth of 0.98 is 5 m away.
void finishing::findCorners(const Target& world, float nearest) {
    for (Target* half : {&rough, &closeness})
        half->fit(std::max(world.width / 3, 1), std::max(world.height / 3, 1), false);
    rough.use();
    // Neither is switched on again here, so later passes that need them have to do that.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    // The colours are bound for the lamps, which are marked in alpha. This unit comes first so
    // that the other one stays active, where `rough` is bound further down.
    glActiveTexture(GL_TEXTURE0 + painting::unitCount + 6);
    glBindTexture(GL_TEXTURE_2D, world.colours);
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    glBindTexture(GL_TEXTURE_2D, world.depth);
    glUseProgram(corners);
    // Works on the program in use, so it has to follow `glUseProgram`.
    glUniform1f(nearestPlace, nearest);
    gl::cover(corners);
    // A picture can't be read while it is drawn to, so the mean needs a second target.
    closeness.use();
    glBindTexture(GL_TEXTURE_2D, rough.colours);
    gl::cover(mean);
}

// Draws straight into the window if the sizes agree, and otherwise in two passes.
void finishing::draw(const Target& world, const Target& window, const Finish& how) {
    const bool small = world.width != window.width || world.height != window.height;
    // Costs nothing while the size stays the same, as `fit` then returns at once.
    if (small) smoothed.fit(world.width, world.height, false);
    const GLuint program = programFor(how);
    (small ? smoothed : window).use();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    glBindTexture(GL_TEXTURE_2D, world.colours);
    glActiveTexture(GL_TEXTURE0 + painting::unitCount + 6);
    // The map's neutral value is 0.8, which the shader multiplies by 1.25 to get 1 and leaves the
    // colour alone. At 0.6 it gets 0.75, and red is multiplied by 0.74 + 0.26 * 0.75 = 0.935.
    glBindTexture(GL_TEXTURE_2D, closeness.colours);
    gl::cover(program);
    if (!small) return;
    // Enlarging comes last, so edges are found in the world's own pixels and not in blurred ones.
    window.use();
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    // Takes the place of the world's colours in the unit that `larger` reads.
    glBindTexture(GL_TEXTURE_2D, smoothed.colours);
    gl::cover(larger);
}

// Blending is left as the caller set it. Both programs can run for one picture, as in sleet.
void finishing::weather(float rainfall, float snowfall) {
    glDisable(GL_DEPTH_TEST);
    for (GLuint program : {rain, snow}) {
        // Below 0.02 hardly anything would show, so the pass over the whole picture is saved.
        if ((program == rain ? rainfall : snowfall) < 0.02f) continue;
        glUseProgram(program);
        // Both numbers go to both programs; rain reads the first, snow the second. A rainfall of
        // 0.5 draws a streak where the hash reaches 1 - 0.28 * 0.5 = 0.86.
        glUniform2f(glGetUniformLocation(program, "falling"), rainfall, snowfall);
        gl::cover(program);
    }
    // Switched on whether or not it was on before.
    glEnable(GL_DEPTH_TEST);
}
