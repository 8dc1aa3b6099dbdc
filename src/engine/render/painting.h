// How a picture is made. Whoever draws something of its own (places, people, effects, widgets) is a `Painter`: a name
// and the steps in which it takes part. Only files that draw include this.
//
//     static const Painter people{{.name = "people", .order = 20, .start = makePrograms, .solid = drawPeople}};
//
// The order of a frame:
//     prepare     once, before the first camera: streams are filled, what changed is sent to the card
//     depth       for each camera: what hides others, without colours (glColorMask is off)
//     solid       colours. What was drawn in `depth` uses GL_EQUAL and writes no depth, the rest as usual.
//     backdrop    the sky fills what is left
//     blended     halos, glass, particles; depth is read, not written
//     over        once, on the finished picture in window pixels: widgets and words
// Each step finds: depth test on (GL_LEQUAL) and written, faces culled from behind, blending off. It leaves them so.
#pragma once
#include "engine/render/camera.h"
#include "engine/render/target.h"

/// One look at the world: a camera, or its reflection in the wet ground.
struct View {
    mat4 matrix;  ///< world to clip space
    vec3 eye, right, up, ahead;
    int width, height;  ///< pixels of the target
    const Target* into = nullptr;
    float pixel;  ///< height of a pixel, one metre away
    uint32_t layers = ~0u;
    bool mirrored = false;                     ///< seen in a mirror: only what is large counts
    bool main = true;                          ///< the view of the player, by which details are chosen
    vec3 stands{0};                            ///< the eye, or what it looks at through a wall that is left out
    float open = 1;                            ///< 0 when that is in a room
    bool covered = false;                      ///< by a roof that moves along: see Camera
    vec4 subject{0};                           ///< towards what nothing may hide, and how far: see Camera
    std::array<vec4, 2> cuts = Camera::uncut;  ///< see Camera
    std::array<vec4, 8> pieces = Camera::noPieces;
    std::array<vec4, 6> planes;
    void findPlanes();
    bool sees(vec3 middle, float radius) const {
        for (const vec4& p : planes)
            if (glm::dot(vec3(p), middle) + p.w < -radius) return false;
        return true;
    }
    /// The same for a box along the axes, which fits more tightly.
    bool sees(vec3 low, vec3 high) const {
        for (const vec4& p : planes)
            if (glm::dot(vec3(p), glm::mix(low, high, glm::greaterThan(vec3(p), vec3(0)))) + p.w < 0) return false;
        return true;
    }
};

struct PainterSteps {
    const char* name;
    int order = 0;  ///< lower ones first: 0 places, 20 people, 40 effects, 60 widgets
    void (*start)() = nullptr;
    void (*prepare)() = nullptr;
    void (*depth)(const View&) = nullptr;
    void (*solid)(const View&) = nullptr;
    void (*blended)(const View&) = nullptr;
    void (*over)(int width, int height) = nullptr;
    bool (*hidesWorld)() = nullptr;  ///< what it paints over the world covers all of it
    void (*stop)() = nullptr;  ///< whoever gives back what it made in `start` is started again with the next screen
};
struct Painter {
    Painter(const PainterSteps& steps);
};

namespace painting {
/// What every program may read; the same as `Frame` in shared_glsl.cpp.
struct alignas(16) Frame {
    mat4 view, unview, sunView, sunViewNear;
    vec3 eye;
    float time;
    vec3 sun;  ///< towards the sun, or the moon
    float wet;
    vec3 sunLight;
    float lampsOn;
    vec3 skyLight;
    float clouds;
    vec3 bounce;
    float fog;
    vec3 zenith;
    float snow;
    vec3 horizon;
    float thin;
    vec3 glowLight;
    float mirroring;
    vec3 right;
    float drift;
    vec3 up;
    float mirrorHeight;  ///< of the ground that mirrors
    vec4 map;            ///< middle and half size (x, z) of the picture from above
    vec2 screen;
    float top, bottom;  ///< heights of the picture from above
    float shore;        ///< z of the line where the sea begins, to the south
    float shine;        ///< how much polished floors mirror
    float snowfall;
    float detail = 1e9f;  ///< metres from which on narrow things are left out and trees have fewer, larger leaves
    vec4 subject{0};      ///< the way from the eye to its subject, and metres within which what lies on it thins out
    std::array<vec4, 2> cuts = Camera::uncut;
    std::array<vec4, 8> pieces = Camera::noPieces;
    vec4 sunLayers{0};  ///< of `sunDepth`: the wide one, the sharp one
};
Frame& frame();
/// Sends `frame()` to the card.
void sendFrame();

/// Textures that every program can name: these units are taken, 8 and above are free.
enum Unit : int { leaves, noises, signs, skyStrip, nearby, roofs, sunDepth, mirrored, unitCount };
inline constexpr const char* samplers[] = {"leaves", "noises", "signs",    "skyStrip",
                                           "nearby", "roofs",  "sunDepth", "mirrored"};
void use(Unit unit, GLuint texture);

/// A soft shadow on the ground, for one who moves. Asked for anew each frame, in `prepare`.
void castShadow(vec3 foot, float height, float halfWidth);
/// What throws the soft shadow of a car, a cart or a boat: two boxes, one on the other, and where they are.
struct Boxes {
    vec3 low, high;            ///< up to the bonnet
    vec3 upperLow, upperHigh;  ///< what rises above it
};
void castShadow(const mat4& at, const Boxes& shape, bool leadsAway);
/// Rings on the water, round a body that is so wide there. Asked for like a shadow.
void ripple(vec3 middle, float halfWidth);
void setLongShadows(bool on);  ///< else only the spot where one stands
void setFineShadows(bool on);  ///< of what stands still: their edges, see sun_map.cpp

/// For `screen::cost()`: what this frame drew so far.
struct Drawn {
    int calls = 0, triangles = 0, people = 0;
};
Drawn& drawn();
}  // namespace painting
