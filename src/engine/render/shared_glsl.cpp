/*
 * Holds pieces of shader source that other shaders are put together from. `light` uses the
 * uniforms and `overcast` of `common`, so it has to come after it. A fragment shader gets its
 * light from `lightAt`, adds the fog with `inAir`, and passes the result through `shown` last,
 * since that takes the square root and the steps before it need linear colours. `full` stands
 * apart: it is a whole vertex shader for passes over the entire target.
 */
#include "engine/render/shared_glsl.h"

// In the block, a float after a `vec3` fills its 16 bytes under std140, so changing the order or a
// type shifts what follows. In `givesWay`, `subject` is the direction of sight and the distance to
// keep free; a distance of 0 turns it off. At distance 5 and halfway there, the hole's radius is
// 0.1 + 0.09 * 0.5 = 0.145. Within 0.6 of that, pixels with a `scattered` value above 0.08 vanish,
// and from 1.0 outwards none do. Upward offsets count 0.4, which makes the hole 2.5 times as high.
constinit const Glsl glsl::common = R"glsl(
    layout(std140) uniform Frame {  // the same as `Frame` in painting.h
        mat4 view, unview, sunView, sunViewNear;
        vec3 eye;
        float time;
        vec3 sun;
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
        float mirrorHeight;
        vec4 map;
        vec2 screen;
        float top, bottom, shore, shine, snowfall, detail;
        vec4 subject;
        vec4 cuts[2], pieces[8];
        vec4 sunLayers;
    };
    uniform sampler2D noises;  // tiles every 16 units; red: four layers, green: one, blue: billows
    // A value from 0 to 1 for each pixel, spread without a visible pattern. Things that fade out lose their pixels in
    // this order.
    float scattered(vec2 pixel) { return fract(dot(floor(pixel), vec2(0.7549, 0.5698))); }
    /// Does this point hide what the camera looks at? If so, there is a hole around the line of sight. The hole is
    /// high, and narrower than the distance that the camera keeps from walls. Downwards it ends soon, so that a person
    /// at a table still sees all of the table. It is wider when the camera is far away, as behind a helicopter.
    bool givesWay(vec3 p, vec2 pixel) {
        vec3 way = p - eye;
        float ahead = dot(way, subject.xyz);
        if (ahead <= 0.0 || ahead >= subject.w) return false;  // behind the camera, or nothing has to give way
        vec3 off = way - subject.xyz * ahead;
        if (off.y > 0.0) off.y *= 0.4;
        float aside = length(off) / (0.1 + max(0.09, 0.08 * (subject.w - 5.0)) * ahead / subject.w);
        return scattered(pixel) > smoothstep(0.6, 1.0, aside) * 0.92 + 0.08;
    }
    float hash(vec2 p) {
        p = fract(p * vec2(123.34, 456.21));
        p += dot(p, p + 45.32);
        return fract(p.x * p.y);
    }
    float layers(vec2 p) { return texture(noises, p / 16.0).r; }
    float noise(vec2 p) { return texture(noises, p / 16.0).g; }
    /// How much rain or snow hides the sun and its glow, 0 to 1.
    float overcast() { return max(wet, snowfall); }
    /// The cloudless sky; the fog takes its colour from the lowest part of it.
    vec3 clearSky(vec3 d) {
        float high = max(d.y, 0.0), t = max(dot(d, sun), 0.0);
        t *= t * t;
        return mix(horizon, zenith, 1.0 - exp(-high * 3.0)) + glowLight * t * t * 0.32 * (1.0 - overcast());
    }
)glsl";

// `lightAt` must set `indoors` before it calls `sunlit`, which falls back on it beyond both shadow
// maps: full sun in the open, none indoors. The roof is looked up a little in front of a wall, so
// its two faces can belong to a room and to the street. Heights are stored as roots: 0.5 means a
// quarter of the way from `bottom` to `top`. In `inAir`, a point at distance `fog` is 63% fog.
// `shown` leaves values up to 0.45 alone and bends brighter ones towards 1, so grey 1.0 becomes
// 0.82 before the root; mirrored pictures store a quarter instead, which leaves room up to 4.
constinit const Glsl glsl::light = R"glsl(
    uniform sampler2D nearby, roofs;
    uniform sampler2DArrayShadow sunDepth;
    float indoors = 0.0;  // set by lightAt: 0 in the open to 1 well below a roof

    /// Heights in the maps from above are exact near the ground and coarse higher up.
    float heightOf(float value) { return bottom + value * value * (top - bottom); }
    vec2 placeOf(vec2 p) { return (p - map.xy) / map.zw * 0.5 + 0.5; }
    bool within(vec3 s) { return max(abs(s.x), abs(s.y)) < 0.996; }
    float sunlit(vec3 p, vec3 n) {
        float steep = 1.0 - abs(dot(n, sun));
        vec3 wide = (sunView * vec4(p + n * (0.05 + 0.15 * steep), 1)).xyz;
        vec3 sharp = (sunViewNear * vec4(p + n * (0.03 + 0.05 * steep), 1)).xyz;
        if (!within(wide)) return 1.0 - smoothstep(0.0, 0.3, indoors);
        vec4 s = within(sharp) ? vec4(sharp, sunLayers.y) : vec4(wide - vec3(0, 0, 0.0004), sunLayers.x);
        return texture(sunDepth, vec4(s.xy * 0.5 + 0.5, s.w, s.z * 0.5 + 0.4998));
    }
    void lightAt(vec3 p, vec3 n, out vec3 around, out vec3 sunshine) {
        // A ceiling has the light of the place from which the camera sees it, up to the wall.
        vec2 side = n.y < -0.9 ? clamp(eye.xz - p.xz, -0.5, 0.5) : n.xz * 0.6;
        vec2 roof = texture(roofs, placeOf(p.xz + side)).rg;  // the roof's height, and how far in from its edge this is
        float under = smoothstep(0.1, 0.6, heightOf(roof.r) - p.y);
        indoors = roof.g * under;
        // rgb: the light of lamps; a: the height of things around, or in rooms the daylight.
        vec4 near = texture(nearby, placeOf(p.xz + n.xz * 1.9));
        float open = 1.0 - 0.5 * smoothstep(0.0, 2.9, heightOf(near.a) - p.y), above = n.y * 0.5 + 0.5;
        around = mix(bounce + skyLight * 0.35, skyLight, above) * open;
        float low = (dot(n, normalize(sun * vec3(1, 0.2, 1))) * 0.5 + 0.5) * (1.0 - sun.y) * (1.0 - overcast());
        around += glowLight * low * low * 0.55 * open;
        vec3 day = mix(skyLight, vec3(dot(skyLight, vec3(0.3, 0.5, 0.2))), 0.75) * vec3(1.19, 1.09, 1.00) + sunLight * 0.12;
        // No two walls are equally bright.
        vec3 room = day * (0.94 + 1.2 * near.a) * (0.94 + 0.06 * n.y + 0.09 * n.x + 0.05 * n.z);
        around = mix(around, room, indoors);
        vec3 lamps = near.rgb * mix(vec3(1.5), vec3(1.7, 1.45, 1.12), indoors);
        around += lamps * (0.72 + 0.28 * abs(n.y)) *
                  mix(lampsOn * smoothstep(7.2, 2.2, p.y), max(lampsOn, min(skyLight.g, 0.3)), under);
        sunshine = sunLight * sunlit(p, n);
    }
    /// How much of a face with the normal `n` is white, 0 to 1, when `much` snow lies there. `blot` has large soft
    /// patches.
    float snowOn(vec3 n, float much, float blot) {
        return smoothstep(0.95 - much, 1.25 - much, blot * 0.5 + 0.35) * smoothstep(0.25, 0.7, n.y) * min(much * 3.0, 1.0);
    }
    vec3 inAir(vec3 colour, vec3 p) {
        float away = distance(eye, p), t = max(dot(p - eye, sun) / away, 0.0), f = away / fog;
        t *= t * t;
        f = 1.0 - exp(-f * sqrt(f));
        return mix(colour, mix(horizon, zenith, 0.12) + glowLight * t * t * 0.32 * (1.0 - overcast()), f);
    }
    vec4 shown(vec3 c) {
        if (mirroring > 0.5) return vec4(sqrt(c * 0.25), 0);
        vec3 over = max(c - 0.45, 0.0);
        c = min(c, 0.45) + 0.55 * over * (0.55 + over) / (0.3025 + over * (0.55 + over));
        return vec4(sqrt(max(mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, 1.08), 0.0)), 0);
    }
)glsl";

// Needs no vertex buffer, only a draw of three vertices. Numbers 0, 1 and 2 give `at` (0, 0), (2,
// 0) and (0, 2), hence the corners (-1, -1), (3, -1) and (-1, 3). The target is the part where
// `at` runs from 0 to 1; the rest is clipped, and there is no diagonal seam as with two triangles.
// The depth lies just in front of the far plane, so with a depth test, things already drawn nearer
// stay visible.
constinit const Glsl glsl::full = R"glsl(
    out vec2 at;
    void main() {
        at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
        gl_Position = vec4(at * 2.0 - 1.0, 0.99999, 1);
    }
)glsl";
