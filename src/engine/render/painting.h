// How a picture is made. Each part of the renderer that draws something (places, people, effects, widgets) is a
// `Painter`: a name, and the steps in which it takes part. Only files that draw include this.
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
// Each step begins with the depth test on (GL_LEQUAL), depth written, back faces culled and blending off. It leaves
// them so.
#pragma once
#include "engine/render/camera.h"
#include "engine/render/target.h"

/// A view of the world: that of a camera, or its reflection in the ground.
struct View {
    mat4 matrix;  ///< world to clip space
    vec3 eye, right, up, ahead;
    int width, height;  ///< pixels of the target
    const Target* into = nullptr;
    float pixel;  ///< height of a pixel in metres, one metre away
    uint32_t layers = ~0u;
    bool mirrored = false;  ///< a reflection, in which only large things are drawn
    bool main = true;       ///< the view of the player, which decides about the level of detail
    vec3 stands{0};         ///< where the camera is, or its subject if a wall between them is left out
    float open = 1;         ///< 0 if `stands` is in a room, 1 in the open
    bool covered = false;   ///< see Camera
    vec4 subject{0};        ///< direction to the camera's subject, and how far nothing hides it: see Camera
    std::array<vec4, 2> cuts = Camera::uncut;  ///< see Camera
    std::array<vec4, 8> pieces = Camera::noPieces;
    std::array<vec4, 6> planes;
    void findPlanes();
    bool sees(vec3 middle, float radius) const {
        for (const vec4& p : planes)
            if (glm::dot(vec3(p), middle) + p.w < -radius) return false;
        return true;
    }
    /// The same for a box along the axes, which is more exact.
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
    bool (*hidesWorld)() = nullptr;  ///< true if what it draws in `over` covers the whole world
    /// Gives back what `start` made; painters that have it are started again with the next screen.
    void (*stop)() = nullptr;
};
struct Painter {
    Painter(const PainterSteps& steps);
};

namespace painting {
/// Values that every shader program can read. They are the same as `Frame` in shared_glsl.cpp.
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
    float detail = 1e9f;  ///< metres beyond which narrow things are left out, and trees have fewer, larger leaves
    vec4 subject{0};  ///< direction from the camera to its subject, and metres within which things in between fade out
    std::array<vec4, 2> cuts = Camera::uncut;
    std::array<vec4, 8> pieces = Camera::noPieces;
    vec4 sunLayers{0};  ///< of `sunDepth`: the wide one, the sharp one
};
Frame& frame();
/// Sends `frame()` to the card.
void sendFrame();

/// Textures that every shader program can use. Their units are taken; 8 and above are free.
enum Unit : int { leaves, noises, signs, skyStrip, nearby, roofs, sunDepth, mirrored, unitCount };
inline constexpr const char* samplers[] = {"leaves", "noises", "signs",    "skyStrip",
                                           "nearby", "roofs",  "sunDepth", "mirrored"};
void use(Unit unit, GLuint texture);

/// Draws the soft shadow of a person, in this frame only. Call it in `prepare`.
void castShadow(vec3 foot, float height, float halfWidth);
/// The shape that casts the soft shadow of a car, a cart or a boat: two boxes, one on the other.
struct Boxes {
    vec3 low, high;            ///< the lower box: a car up to its bonnet
    vec3 upperLow, upperHigh;  ///< the upper box: what rises above the bonnet
};
void castShadow(const mat4& at, const Boxes& shape, bool leadsAway);
/// Draws rings on the water round a body of this width, in this frame only. Call it in `prepare`.
void ripple(vec3 middle, float halfWidth);
void setLongShadows(bool on);  ///< off: only a dark spot below people and things
void setFineShadows(bool on);  ///< sharper edges for the shadows of what stands still, see sun_map.cpp

/// What this frame has drawn so far, for `screen::cost()`.
struct Drawn {
    int calls = 0, triangles = 0, people = 0;
};
Drawn& drawn();
}  // namespace painting
