// Lines, trails, and flat pictures in the world.
#include <map>

#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/effects.h"
#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"
#include "engine/render/textures.h"
#include "engine/scene/scene.h"
#include "engine/text/atlas.h"

namespace {
// Draws lines as ribbons that turn towards the eye, and sprites as flat rectangles, in the blended
// step of a frame. Components enter `lines` or `sprites` when they are switched on and leave when
// switched off. `draw` turns the lines into `corners`, sends them and draws them in one call; then
// `drawSprites` empties the same vector and fills it with pictures. As both share `corners`,
// `stream` and the vertex layout, the lines must be drawn before the sprites are gathered.
const ComponentType<Line> lineType("Line");
const ComponentType<Sprite> spriteType("Sprite");
std::vector<Line*> lines;
std::vector<Sprite*> sprites;

struct Corner {
    vec3 at;
    vec2 place;  ///< place across and along a line, or on a picture
    vec4 colour;
};
GLuint ribbon = 0, picture = 0, array = 0;
gl::Stream stream;
std::vector<Corner> corners;

constexpr Glsl vertexText = R"glsl(
    layout(location = 0) in vec3 p;
    layout(location = 1) in vec2 place;
    layout(location = 2) in vec4 colour;
    out vec2 at;
    out vec4 tint;
    void main() {
        at = place;
        tint = colour;
        gl_Position = view * vec4(p, 1);
    }
)glsl";
// `at.x` runs from -1 to 1 across the ribbon. The colour leaves already multiplied by its opacity,
// as the blending with GL_ONE expects.
constexpr Glsl ribbonText = R"glsl(
    in vec2 at;
    in vec4 tint;
    out vec4 o;
    void main() { o = vec4(tint.rgb, 1) * tint.a * smoothstep(1.0, 1.0 - 2.0 * fwidth(at.x), abs(at.x)); }
)glsl";
/// An icon has one channel, its opacity; a texture has colours.
constexpr Glsl pictureText = R"glsl(
    in vec2 at;
    in vec4 tint;
    out vec4 o;
    uniform sampler2D shown;
    uniform float icon;
    void main() {
        vec4 c = texture(shown, at);
        c = icon > 0.5 ? vec4(1, 1, 1, c.r) : c;
        o = vec4(c.rgb * tint.rgb, 1) * c.a * tint.a;
    }
)glsl";

// Takes red from the highest of the three bytes: 0xFF8000 becomes (1, 0.502, 0).
vec4 colourOf(uint32_t rgb, float opacity) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, opacity};
}

void start() {
    ribbon = gl::program("lines", {vertexText}, {ribbonText});
    picture = gl::program("pictures", {vertexText}, {pictureText});
    // Sampler and `drawSprites` must agree on this texture unit. The call affects the program in
    // use, so it relies on `gl::program` leaving `picture` current.
    glUniform1i(glGetUniformLocation(picture, "shown"), painting::unitCount);
    glGenVertexArrays(1, &array);
}

// Appends two corners for each point, half a width to either side, at right angles to both the
// line and the gaze. Fewer than two points give no direction, and would make `share` divide by
// zero.
void addLine(const Line& line, vec3 eye) {
    const size_t count = line.points.size();
    if (count < 2 || line.opacity <= 0) return;
    auto point = [&](size_t i) { return line.local ? line.object().toWorld(line.points[i]) : line.points[i]; };
    vec3 before(0);
    for (size_t i = 0; i < count; i++) {
        // The direction spans both neighbours, which smooths bends; the ends have only one. With
        // three points these are 1-0, 2-0 and 2-1.
        vec3 at = point(i), along = point(std::min(i + 1, count - 1)) - point(i ? i - 1 : 0);
        vec3 side = normalized(glm::cross(along, eye - at));
        // Without a usable direction, such as between equal points, the ribbon keeps the side of
        // the point before. At the first point that is zero, so the ribbon starts without width.
        if (side == vec3(0)) side = before;
        before = side;
        float share = float(i) / float(count - 1), fade = line.trail > 0 ? share : 1;
        vec4 colour = colourOf(line.endRgb ? mixColours(line.rgb, *line.endRgb, share) : line.rgb, line.opacity * fade);
        // A trail's oldest point comes first, so it is the thin end: with a width of 0.2, the
        // offset grows from 0.03 there to 0.1 at the newest point.
        side *= line.width / 2 * (line.trail > 0 ? 0.3f + 0.7f * share : 1.f);
        if (!i && !corners.empty()) {  // all lines are one strip: two triangles of size 0 lead to the next line
            corners.push_back(corners.back());
            corners.push_back({at - side, {-1, 0}, colour});
        }
        corners.push_back({at - side, {-1, share}, colour});
        corners.push_back({at + side, {1, share}, colour});
    }
}

/// The texture of an icon, made when it is first used.
GLuint iconTexture(const std::string& name) {
    static auto* made = new std::map<std::string, GLuint, std::less<>>;
    auto known = made->find(name);
    if (known != made->end()) return known->second;
    constexpr int pixels = 96;
    letters::Spot spot = letters::icon(name, pixels);
    std::vector<uint8_t> copy(size_t(spot.width) * spot.height);
    for (int y = 0; y < spot.height; y++)  // rows count from below here
        std::copy_n(&letters::atlas().pixels[size_t((spot.y + spot.height - 1 - y) * letters::atlas().size + spot.x)],
                    spot.width, &copy[size_t(y * spot.width)]);
    // A missing icon is remembered as 0 too, so it isn't looked up again, and `drawSprites` skips
    // it.
    return (*made)[name] = spot.width ? gl::picture(GL_R8, spot.width, spot.height, GL_RED, copy.data()) : 0;
}

// The attribute pointers refer to the buffer bound when they are set, so the corners are sent
// first. The slots match the locations in `vertexText`.
void sendCorners() {
    glBindVertexArray(array);
    stream.send(GL_ARRAY_BUFFER, std::span<const Corner>(corners));
    for (GLuint slot = 0; slot < 3; slot++) glEnableVertexAttribArray(slot);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), reinterpret_cast<void*>(offsetof(Corner, place)));
    glVertexAttribPointer(2, 4, GL_FLOAT, GL_FALSE, sizeof(Corner), reinterpret_cast<void*>(offsetof(Corner, colour)));
}

// Blended pictures don't write depth, so they are drawn from far to near. The distance is stored
// negative for that: -50 sorts before -10.
void drawSprites(const View& view) {
    static std::vector<std::pair<float, const Sprite*>> order;
    order.clear();
    for (const Sprite* s : sprites) {
        vec3 at = s->object().position();
        float ahead = glm::dot(at - view.eye, view.ahead);
        if (s->opacity > 0 && ahead > 0.1f && ahead < 60 && view.sees(at, s->size.x + s->size.y))
            order.push_back({-ahead, s});
    }
    if (order.empty()) return;
    std::sort(order.begin(), order.end());
    corners.clear();
    for (auto [ahead, s] : order) {
        vec3 at = s->object().position(), size = s->object().size();
        vec3 right = (s->facesViewer ? view.right : s->object().right()) * s->size.x * size.x / 2.f,
             up = (s->facesViewer ? view.up : s->object().up()) * s->size.y * size.y / 2.f;
        const vec4 colour = colourOf(s->rgb, s->opacity);
        // This order makes two triangles of a strip. `c` is also the place on the texture, with
        // (0, 0) at the lower left.
        for (vec2 c : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)})
            corners.push_back({at + right * (c.x * 2 - 1) + up * (c.y * 2 - 1), c, colour});
    }
    sendCorners();
    glUseProgram(picture);
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    const GLint icon = glGetUniformLocation(picture, "icon");
    // Corners lie in the sequence of `order`, four for each sprite, so a skipped sprite must still
    // count in `i`.
    for (size_t i = 0; i < order.size(); i++) {
        const Sprite& s = *order[i].second;
        // A loaded texture takes precedence over an icon's name.
        GLuint texture = s.texture ? textures::cardName(s.texture) : s.picture.empty() ? 0 : iconTexture(s.picture);
        if (!texture) continue;
        glActiveTexture(GL_TEXTURE0 + painting::unitCount);
        glBindTexture(GL_TEXTURE_2D, texture);
        glUniform1f(icon, s.texture ? 0 : 1);
        glDrawArrays(GL_TRIANGLE_STRIP, GLint(i * 4), 4);
    }
}

void draw(const View& view) {
    if (view.mirrored || (lines.empty() && sprites.empty())) return;
    glDisable(GL_CULL_FACE);
    corners.clear();
    for (const Line* line : lines) addLine(*line, view.eye);
    if (!corners.empty()) {
        sendCorners();
        glUseProgram(ribbon);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, GLsizei(corners.size()));
    }
    drawSprites(view);
    glEnable(GL_CULL_FACE);
}
const Painter ribbons{{.name = "lines", .order = 41, .start = start, .blended = draw}};
}  // namespace

// Adds the object's place to the trail once it has moved a quarter of the width, and drops points
// older than `trail`. An object at rest adds nothing, so its trail runs out.
void Line::onLateFrame() {
    if (trail <= 0) return;
    const double now = timeNow();
    const vec3 at = object().position();
    if (points.empty() || glm::distance(points.back(), at) > width * 0.25f) {
        points.push_back(at);
        times_.push_back(now);
    }
    // Times ascend, so the expired ones are all in front. With a trail of 2 at time 4, times 1,
    // 2.5 and 4 lose only the first.
    size_t old = 0;
    while (old < times_.size() && now - times_[old] > double(trail)) old++;
    times_.erase(times_.begin(), times_.begin() + long(old));
    // `read` can replace `points` without touching `times_`, so there may be fewer points than
    // expired times.
    points.erase(points.begin(), points.begin() + long(std::min(old, points.size())));
}

// Erasing first prevents a second entry when it is switched on twice. A trail is emptied when
// switched off, or it would later stretch from the old place to the new one; fixed points stay.
void Line::onSwitched(bool runs) {
    std::erase(lines, this);
    if (runs)
        lines.push_back(this);
    else if (trail > 0)
        points.clear(), times_.clear();
}

// Present values serve as defaults, and points are replaced only if the data has some.
void Line::read(const Data& data) {
    width = data.number("width", width);
    trail = data.number("trail", trail);
    rgb = readColour(data.field("colour"), rgb);
    opacity = data.number("opacity", opacity);
    local = data.flag("local", local);
    if (!data.has("points")) return;
    points.clear();
    for (const Data& point : data.field("points").list()) points.push_back(point.asTriple());
}

void Sprite::onSwitched(bool runs) {
    std::erase(sprites, this);
    if (runs) sprites.push_back(this);
}

void Sprite::read(const Data& data) {
    picture = data.text("picture", picture);
    if (data.has("file")) texture = textures::load(data.text("file"));
    // A single number makes a square: 0.5 gives 0.5 by 0.5.
    size = data.field("size").isNumber() ? vec2(data.number("size")) : data.pair("size", size);
    rgb = readColour(data.field("colour"), rgb);
    opacity = data.number("opacity", opacity);
    facesViewer = data.flag("facesViewer", facesViewer);
}
