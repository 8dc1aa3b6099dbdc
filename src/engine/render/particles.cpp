// Small cards that fly, float and fade: smoke, fire, sparks, drops, hearts, petals.
#include <map>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/render/cameras.h"
#include "engine/render/colours.h"
#include "engine/render/effects.h"
#include "engine/render/from_above.h"
#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"
#include "engine/scene/scene.h"

// Emits, moves and draws particles whose kinds are described in effects.json. A `Particles`
// component looks up its kind by name, adds specks in `play` and `onFrame`, and ages and moves
// them each frame. Once a frame `EffectParts::prepare` turns the specks of all components in
// `running` into one list of cards, which `draw` sends out in a single call for each view. Specks
// that are `carried` are kept in their object's space and the others in the world's, so `add` and
// `collect` must agree on which of them applies the object's matrix.
struct EffectKind {
    enum Shape : int { soft, puff, flame, drop, flake, heart, star, ring, petal, paper } shape = soft;
    bool glows = false;
    int burst = 0;              ///< how many appear at once when it begins
    float rate = 0, lasts = 0;  ///< how many appear in a second, and for how many seconds; 0: for ever
    // Ranges: each particle draws its own value between x and y.
    vec2 life{1}, size{0.1f}, speed{0};
    float grow = 1;                ///< size at the end of a particle's life, as a share of its first size
    float spread = 180;            ///< degrees round `along`
    // `area` is half the size of the box in which particles begin, since `add` multiplies it by
    // values from -1 to 1.
    vec3 along{0, 1, 0}, area{0};  ///< in the object's own space
    // `falls` is in metres per second squared, `sways` in metres per second, `spins` in radians
    // per second. `stretch` is in seconds: a card is drawn out by the way its speck flies in that
    // time.
    float falls = 0, drag = 0, sways = 0, spins = 0, stretch = 0;
    std::array<vec3, 3> colours{vec3(1), vec3(1), vec3(1)};  ///< at the beginning, half way, and in the end
    float opacity = 1, appears = 0.08f, fades = 0.5f;        ///< the last two are shares of a particle's life
    bool carried = false;                                    ///< moves with its object
    bool fromSky = false;                                    ///< doesn't fall below roofs
};

namespace {
const ComponentType<Particles> type("Particles");
// Only `onSwitched` enters and removes components here; `prepare` draws from this list.
std::vector<Particles*> running;

// First and last entry of a list, so a list with a single number gives a range without width. An
// empty one keeps the default.
vec2 range(const Data& data, vec2 otherwise) {
    std::vector<Data> two = data.list();
    if (two.empty()) return otherwise;
    return {two[0].asNumber(), two[two.size() - 1].asNumber()};
}

EffectKind readKind(const Data& data) {
    EffectKind k;
    // In the order of `EffectKind::Shape`, as the position becomes the enum's value. A new shape
    // needs a place in both, and a branch with the same number in the fragment shader.
    constexpr const char* shapes[] = {"soft",  "puff", "flame", "drop",  "flake",
                                      "heart", "star", "ring",  "petal", "paper"};
    std::string shape = data.text("shape", "soft");
    auto known = std::find(std::begin(shapes), std::end(shapes), shape);
    if (known == std::end(shapes))
        data.complain("there is no shape " + shape);
    else
        k.shape = EffectKind::Shape(known - std::begin(shapes));
    k.glows = data.flag("glows");
    k.burst = data.whole("burst");
    k.rate = data.number("rate");
    k.lasts = data.number("lasts");
    k.life = range(data.field("life"), k.life);
    k.size = range(data.field("size"), k.size);
    k.speed = range(data.field("speed"), k.speed);
    k.grow = data.number("grow", k.grow);
    k.spread = data.number("spread", k.spread);
    k.along = normalized(data.triple("along", k.along));
    k.area = data.triple("area");
    k.falls = data.number("falls");
    k.drag = data.number("drag");
    k.sways = data.number("sways");
    k.spins = data.number("spins");
    k.stretch = data.number("stretch");
    k.opacity = data.number("opacity", k.opacity);
    k.appears = data.number("appears", k.appears);
    k.fades = data.number("fades", k.fades);
    k.carried = data.flag("carried");
    k.fromSky = data.flag("fromSky");
    std::vector<Data> colours = data.field("colours").list();
    // Spreads a list of any length over beginning, middle and end. One colour gives entries 0, 0,
    // 0; two give 0, 1, 1; three give 0, 1, 2; five give 0, 2, 4.
    if (!colours.empty())
        for (size_t i = 0; i < 3; i++)
            k.colours[i] = linear(readColour(colours[std::min(i * colours.size() / 2, colours.size() - 1)], 0xFFFFFF));
    data.complainAboutRest("a kind of particles");
    return k;
}

// Reads the file at the first call and keeps the result for good. References stay valid when kinds
// are added, because a std::map doesn't move its entries.
const EffectKind& kindOf(const std::string& name) {
    static auto* all = [] {
        auto* made = new std::map<std::string, EffectKind, std::less<>>;
        for (const auto& [key, data] : Data::load("effects.json").fields()) (*made)[key] = readKind(data);
        return made;
    }();
    auto found = all->find(name);
    if (found != all->end()) return found->second;
    logFault("there are no particles called " + name);
    // Enters an empty kind under the unknown name, so that the fault is logged once and not in
    // every frame. Such a kind emits nothing by itself.
    return (*all)[name] = {};
}

Chance scatter(1);

// A random unit vector at most `spread` degrees away from `along`, which must have length 1. With
// 180 it can point anywhere, with 0 it is `along` itself.
vec3 within(vec3 along, float spread) {
    float height = std::cos(glm::radians(scatter(0, 1) * spread)), turn = scatter(0, 6.2831853f);
    // The helper axis changes when `along` is nearly vertical, since the cross product with a
    // parallel axis would be zero and give no side.
    vec3 side = normalized(glm::cross(along, std::abs(along.y) > 0.9f ? vec3(1, 0, 0) : vec3(0, 1, 0)));
    return along * height +
           (side * std::cos(turn) + glm::cross(along, side) * std::sin(turn)) * std::sqrt(1 - height * height);
}
}  // namespace

// Begins anew with a burst at once. Specks still in flight from an earlier start stay.
void Particles::play() {
    playing_ = true;
    stir();
    time_ = due_ = 0;
    add(kindOf(kind), kindOf(kind).burst);
}
// Only ends the supply: specks already in flight live on, and `alive` stays true until the longest
// possible life of the last ones is over.
void Particles::stop() { playing_ = false; }
bool Particles::alive() const { return playing_ || timeNow() < until_; }

void Particles::onSwitched(bool runs) {
    // Erased first in either case, so that switching on twice doesn't enter the component twice
    // and draw it double.
    std::erase(running, this);
    if (runs)
        running.push_back(this);
    else
        specks_.clear();
}

void Particles::read(const Data& data) {
    kind = data.text("kind", kind);
    rate = data.number("rate", rate);
    playing_ = data.flag("playing", playing_);
    if (playing_) time_ = -1;  // the burst comes with the first frame, when its object has its place
}

void Particles::add(const EffectKind& k, int count) {
    if (count <= 0) return;
    // Set before the return below, so that `alive` gives the same answer when nothing is drawn.
    until_ = std::max(until_, timeNow() + double(k.life.y));
    if (drawsNothing()) return;
    // Carried specks stay in the object's space and get its matrix and size in `collect`, anew in
    // each frame. The others get them here, once, and no longer follow the object.
    const mat4 at = k.carried ? mat4(1) : object().matrix();
    const float scale = k.carried ? 1 : std::max(object().size().x, 0.001f);
    // At 2000 specks for each component the rest are dropped, not postponed.
    for (int i = 0; i < count && specks_.size() < 2000; i++) {
        vec3 from(scatter(-1, 1), scatter(-1, 1), scatter(-1, 1));
        vec3 speed = within(k.along, k.spread) * scatter(k.speed.x, k.speed.y);
        // Hearts begin upright; other shapes get a random rotation.
        specks_.push_back({vec3(at * vec4(from * k.area, 1)), glm::mat3(at) * speed, 0, scatter(k.life.x, k.life.y),
                           scatter(k.size.x, k.size.y) * scale,
                           k.shape == EffectKind::heart ? 0 : scatter(0, 6.2831853f)});
    }
}

void Particles::onFrame() {
    if (!playing_ && specks_.empty()) return doze();
    const EffectKind& k = kindOf(kind);
    if (playing_) {
        // A negative time is the mark that `read` leaves for a burst still to come.
        if (time_ < 0) time_ = 0, add(k, k.burst);
        time_ += frameTime;
        // The component's own rate counts unless it is negative. `due_` carries the fraction over
        // to the next frame: at a rate of 6 and frames of 0.25 s it reaches 1.5, one speck appears
        // and 0.5 remains; the next frame reaches 2 and adds two.
        due_ += (rate >= 0 ? rate : k.rate) * frameTime;
        add(k, int(due_));
        due_ -= std::floor(due_);
        // With `lasts` the supply ends after that time. Without it, a kind that has only a burst
        // ends right after it, and one with a rate goes on until `stop`.
        if (k.lasts > 0 ? time_ > k.lasts : k.burst && !k.rate) playing_ = false;
    }
    // An exponential makes the loss of speed independent of the frame rate: with a drag of 1,
    // about 37 % is left after a second, in however many steps.
    const float slows = std::exp(-k.drag * frameTime);
    for (size_t i = 0; i < specks_.size();) {
        Speck& s = specks_[i];
        s.age += frameTime;
        if (s.age >= s.life || (k.fromSky && roofOver(s.at) > 0.5f)) {
            // The last speck fills the gap, which avoids moving all others. `i` stays where it is,
            // so that the moved speck gets its step too.
            s = specks_.back();
            specks_.pop_back();
            continue;
        }
        s.speed.y -= k.falls * frameTime;
        s.speed *= slows;
        s.at += s.speed * frameTime;
        if (k.sways > 0) {
            // The rotation shifts the phase, so that specks of the same age but different rotation
            // don't sway in step.
            float t = s.age * 2.1f + s.turn * 5;
            s.at += vec3(std::sin(t), 0, std::cos(t * 0.8f)) * (k.sways * frameTime);
        }
        // Neighbours in the list spin in opposite directions.
        s.turn += k.spins * frameTime * (i & 1 ? 1.f : -1.f);
        i++;
    }
}

// Everything on the graphics card is shared by all components: one program, one vertex array, one
// stream. The cards are rebuilt in `prepare` and then serve every view of the frame.
struct EffectParts {
    // The layout is that of the shader's inputs: three groups of four floats at bytes 0, 16 and
    // 32, then the shape at 48. `prepare` computes the offsets from this, so fields can't be
    // reordered alone.
    struct Card {
        vec3 at;
        float size;
        vec3 stretch;
        float turn;
        vec4 colour;
        // There is room for shapes 0 to 15: a glowing star is 6 + 16 = 22, which the vertex shader
        // splits again.
        float shape;  ///< plus 16 if it glows
    };
    static inline GLuint program = 0, array = 0;
    static inline gl::Stream stream;
    static inline std::vector<Card> cards;

    // The four corners come from gl_VertexID, without a buffer of their own. A card without
    // stretch lies along the camera's `right` and `up`; a stretched one lies along its flight and
    // turns about it towards the eye, ignoring its rotation. The small number added to the cross
    // product avoids normalising zero when a speck flies straight at the eye. `depth.y` and
    // `depth.z` hold the line clip z = y * w + z, which the fragment shader solves for w to get
    // metres from a depth value.
    static constexpr Glsl vertexText = R"glsl(
        layout(location = 0) in vec4 place;   // position and size
        layout(location = 1) in vec4 flight;  // direction and length to which the card is stretched, and its rotation
        layout(location = 2) in vec4 colour;
        layout(location = 3) in float shape;
        out vec2 at;
        out vec4 tint;
        out vec3 pos;
        flat out int kind;
        flat out float glows;
        out float front;      // metres to the near side of the ball that the card stands for
        flat out vec3 depth;  // radius of the ball, and how metres become depth values
        void main() {
            at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
            vec2 q = mat2(cos(flight.w), sin(flight.w), -sin(flight.w), cos(flight.w)) * at;
            pos = place.xyz + (right * q.x + up * q.y) * place.w;
            if (dot(flight.xyz, flight.xyz) > 0.0) {
                vec3 side = normalize(cross(flight.xyz, eye - place.xyz) + vec3(1e-6));
                pos = place.xyz + side * at.x * place.w + (flight.xyz + normalize(flight.xyz) * place.w) * at.y;
            }
            tint = colour;
            glows = step(15.5, shape);
            kind = int(shape - 16.0 * glows + 0.5);
            gl_Position = view * vec4(pos, 1);
            front = gl_Position.w - place.w;
            float zero = (view * vec4(eye, 1)).z;
            depth = vec3(place.w, (gl_Position.z - zero) / gl_Position.w, zero);
        }
    )glsl";
    // `seen` is the share of the ball's radius between its near side and what lies behind: with a
    // radius of 0.2 m and a wall 0.1 m behind the near side it is 0.5. The colour is written
    // already multiplied by its alpha. Glowing shapes write alpha 0, which under premultiplied
    // blending adds light without covering anything; flames and hearts write 0.85 of theirs and so
    // cover a good part.
    static constexpr Glsl fragmentText = R"glsl(
        in vec2 at;
        in vec4 tint;
        in vec3 pos;
        flat in int kind;
        flat in float glows;
        in float front;
        flat in vec3 depth;
        out vec4 o;
        uniform sampler2D depths;
        void main() {
            // The card counts as a ball. So walls and ground don't cut a sharp edge into it, but hide it little by
            // little.
            float solid = depth.z / (texelFetch(depths, ivec2(gl_FragCoord.xy), 0).r * 2.0 - 1.0 - depth.y);
            float seen = min((solid - front) / depth.x, 1.0);
            if (seen <= 0.0) discard;
            float r = length(at), a = smoothstep(1.0, 0.0, r), lit = 1.0;
            if (kind == 1) {  // puffs of smoke
                float n = texture(noises, at * 0.05 + tint.rg + pos.xz * 0.01).b;
                a = smoothstep(0.12, 0.5, a * (0.55 + 0.9 * n));
                lit = 0.75 + 0.35 * at.y + 0.3 * n;
            } else if (kind == 2) {  // flames
                float n = texture(noises, at * 0.04 + vec2(pos.x, pos.y - time * 0.6) * 0.07).b;
                a = smoothstep(0.22, 0.5, (1.0 - length(at * vec2(1.0, 0.8))) * (0.5 + n));
                lit = 0.75 + 0.5 * a;
            } else if (kind == 3 || kind == 4) {
                a = smoothstep(1.0, kind == 3 ? 0.6 : 0.3, r);
                lit = 1.0 + 0.4 * smoothstep(0.5, 0.0, length(at - vec2(-0.3, 0.3)));
            } else if (kind == 5) {  // a heart
                vec2 p = vec2(abs(at.x), at.y + 0.1) * 1.15;
                float d = p.x + p.y > 1.0
                              ? length(p - vec2(0.5, 0.5)) - 0.7071
                              : min(length(p - vec2(0, 1)), length(p - 0.5 * max(p.x + p.y, 0.0)) * sign(p.x - p.y));
                a = smoothstep(0.04, -0.04, (p.x + p.y > 1.0 ? d * 0.7 : min(d, max(p.x - p.y - 1.0, -0.2))) * 0.9);
                lit = 0.9 + 0.35 * at.y;
            } else if (kind == 6) {  // a star with four points
                a = smoothstep(0.0, 0.25, 0.42 - sqrt(abs(at.x)) * sqrt(abs(at.y)) * 2.0 - r * 0.4);
            } else if (kind == 7) {
                a = smoothstep(0.12, 0.0, abs(r - 0.85));
            } else if (kind == 8) {
                a = smoothstep(0.9, 0.8, dot(vec2(at.x + at.y * 0.3, at.y * 1.7), vec2(at.x + at.y * 0.3, at.y * 1.7)));
            } else if (kind == 9) {
                a = step(abs(at.x), 0.9) * step(abs(at.y), 0.55);
            }
            vec3 c = tint.rgb * lit;
            if (glows < 0.5) c *= skyLight + bounce * 0.5 + sunLight * 0.45 + vec3(0.20, 0.15, 0.10) * lampsOn;
            a *= tint.a * seen;
            o = vec4(shown(c).rgb * a, a * (glows < 0.5 ? 1.0 : kind == 2 || kind == 5 ? 0.85 : 0.0));
        }
    )glsl";

    static void start() {
        program = gl::program("particles", {vertexText}, {glsl::light, fragmentText});
        // `depths` reads the first unit after the shared textures, the one that `draw` binds.
        // glUniform1i acts on the program in use, so this belongs right after its making.
        glUniform1i(glGetUniformLocation(program, "depths"), painting::unitCount);
        glGenVertexArrays(1, &array);
    }

    // Appends one card for each speck, with size, colour and opacity for its present age.
    static void collect(const Particles& p, const EffectKind& k) {
        const mat4 at = k.carried ? p.object().matrix() : mat4(1);
        const float scale = k.carried ? std::max(p.object().size().x, 0.f) : 1;
        for (const Particles::Speck& s : p.specks_) {
            // Two ramps multiplied. With the defaults 0.08 and 0.5, a speck that lives 2 s is
            // fully visible from 0.16 s to 1 s, then fades evenly to nothing. The lower limit
            // avoids a division by zero when a share is 0.
            float t = s.age / s.life, fade = std::clamp(t / std::max(k.appears, 0.001f), 0.f, 1.f) *
                                             std::clamp((1 - t) / std::max(k.fades, 0.001f), 0.f, 1.f);
            vec3 colour =
                t < 0.5f ? blend(k.colours[0], k.colours[1], t * 2) : blend(k.colours[1], k.colours[2], t * 2 - 1);
            cards.push_back({vec3(at * vec4(s.at, 1)), s.size * scale * blend(1.f, k.grow, t),
                             glm::mat3(at) * s.speed * k.stretch, s.turn, vec4(colour, k.opacity * fade),
                             float(k.shape + (k.glows ? 16 : 0))});
        }
    }

    static void prepare() {
        // Cleared before anything can return, so that without a camera `draw` finds no cards from
        // the last frame.
        cards.clear();
        Ref<Camera> eye = Camera::main();
        if (!eye) return;
        const vec3 from = eye->object().position();
        // Two rounds, so that all glowing cards come after all others and the sort below can stop
        // at the first of them.
        for (bool glowing : {false, true})
            for (const Particles* p : running)
                if (!p->specks_.empty() && kindOf(p->kind).glows == glowing) collect(*p, kindOf(p->kind));
        auto firstGlowing = std::find_if(cards.begin(), cards.end(), [](const Card& c) { return c.shape > 15; });
        // Farthest first, as cards that cover must be blended from back to front. Squared
        // distances give the same order without a root. Distances are those from the main camera;
        // other views use the same order.
        std::sort(cards.begin(), firstGlowing, [&](const Card& a, const Card& b) {
            vec3 x = a.at - from, y = b.at - from;
            return glm::dot(x, x) > glm::dot(y, y);
        });
        if (cards.empty()) return;
        glBindVertexArray(array);
        stream.send(GL_ARRAY_BUFFER, std::span<const Card>(cards));
        for (GLuint slot = 0; slot < 4; slot++) {
            glEnableVertexAttribArray(slot);
            // After `send`, because a vertex attribute remembers the buffer that is bound at this
            // moment.
            glVertexAttribPointer(slot, slot < 3 ? 4 : 1, GL_FLOAT, GL_FALSE, sizeof(Card),
                                  reinterpret_cast<void*>(size_t(slot) * 16));
            // Advances once for each card instead of once for each corner.
            glVertexAttribDivisor(slot, 1);
        }
        glBindVertexArray(0);
    }

    // Draws all cards as instances of a strip of four corners. `view.into` must be set.
    // Reflections leave particles out.
    static void draw(const View& view) {
        if (cards.empty() || view.mirrored) return;
        // A stretched card can show either side to the eye. Culling is switched on again below, as
        // the next painter expects it.
        glDisable(GL_CULL_FACE);
        // The shader reads the target's depth as a texture, and OpenGL leaves it undefined to read
        // what is attached to the framebuffer in use. So `open` is bound for the drawing and
        // `buffer` again afterwards.
        glBindFramebuffer(GL_FRAMEBUFFER, view.into->open);
        glActiveTexture(GL_TEXTURE0 + painting::unitCount);
        glBindTexture(GL_TEXTURE_2D, view.into->depth);
        glUseProgram(program);
        glBindVertexArray(array);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(cards.size()));
        glBindFramebuffer(GL_FRAMEBUFFER, view.into->buffer);
        glEnable(GL_CULL_FACE);
    }
};

namespace {
// Takes no part in `depth` or `solid`: cards are blended, and their soft edges need the depth that
// the solid things have left.
const Painter effects{{.name = "particles",
                       .order = 40,
                       .start = EffectParts::start,
                       .prepare = EffectParts::prepare,
                       .blended = EffectParts::draw}};
}
