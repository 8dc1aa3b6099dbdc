/*
 * These strings are GLSL that becomes the shaders for places, and the table at the end holds one
 * painting snippet per kind of surface. `place` moves each vertex and passes on position, normal,
 * tint and face coordinates. In the fragment shader, the `main` in `lit` fills the shared
 * variables declared in `canvas`, calls `paint`, and then adds light, snow, wetness and reflection
 * to what `paint` left in `c`, `glow`, `N`, `gloss` and `wrap`. GLSL needs a name declared before
 * it is used, so `canvas` has to stand ahead of the painting code, `leafAt` ahead of the look for
 * cards, and `paint` ahead of `lit`.
 */
#include "engine/render/surfaces.h"

// `cut` reads `pos` and `normal`, so `place` calls it last. A clip distance below 0 removes the
// point, and a cut whose x and z are both 0 removes nothing. Each of the `pieces` is a rectangle
// given as least x and z, then greatest x and z; a vertex inside one is measured at its centre, so
// all its corners get the same answer, and whatever lies in piece 0 stays. Widening takes off half
// the narrow side: at distance 50 with `detail` 50 the target is 0.09, so a bar 0.04 wide moves
// out by 0.07 and one 0.2 wide not at all.
constinit const Glsl glsl::placeVertex = R"glsl(
    layout(location = 0) in vec3 p;
    layout(location = 1) in vec4 outward;  // w: above 0 on wires and bars, below 0 on things in a person's hand
    layout(location = 2) in vec4 face;
    layout(location = 3) in vec4 colour;  // w: how much snow lies on this thing in particular
    out vec3 pos, normal, tint;
    out vec4 uv;
    out float ownSnow;
    out float gl_ClipDistance[2];
    invariant gl_Position;
    /// Leaves out what is behind the camera's cuts. The ground stays. Walls are cut straight, so all their corners are
    /// measured alike, also those on the ground. Things in a hand are shown whenever the person is, and furniture is
    /// shown as a whole or not at all. A leaf counts at its middle, because it may reach farther than its plant.
    void cut() {
        bool stays = outward.w < 0.0;
        float feet = 0.0;
        vec2 own = surface == CARDS || surface == HALO ? p.xz : pos.xz, at = own;
        for (int i = 0; i < 8; i++) {
            if (any(lessThanEqual(own, pieces[i].xy)) || any(greaterThanEqual(own, pieces[i].zw))) continue;
            stays = stays || i == 0;
            at = (pieces[i].xy + pieces[i].zw) * 0.5;
            feet = 0.07;  // the feet of furniture go with it, the floor below them stays
        }
        for (int k = 0; k < 2; k++) {
            bool grounds = pos.y < cuts[k].y - feet && normal.y > 0.5;
            gl_ClipDistance[k] = stays || grounds || cuts[k].xz == vec2(0) ? 1.0 : dot(cuts[k].xzw, vec3(at, 1));
        }
    }
    void place() {
        vec3 n = outward.xyz;
        // Widens wires and bars to about a pixel. Flat faces of a bar that are wider than that by themselves stay as
        // they are, so that the bar stays closed.
        float narrow = min(face.z, face.w);
        pos = p + n * abs(outward.w) * max(distance(eye, p) * 0.09 / detail - (narrow < 9.0 ? narrow * 0.5 : 0.0), 0.0);
        normal = n;
        uv = face;
        tint = colour.rgb * colour.rgb;
        ownSnow = colour.a;
        if (surface == CARDS || surface == HALO) {
            float size = face.z;
            if (surface == CARDS) {  // leaves are larger from afar, and gone right in front of the camera
                float away = distance(eye, p);
                size *= (1.0 + 0.7 * smoothstep(0.75, 1.0, away / detail)) *
                        (thin > 0.0 ? 1.0 : smoothstep(0.7, 1.9, away));
            }
            pos += (right * face.x + up * face.y) * size;
        }
        if (surface == CARDS) {
            pos += vec3(sin(time * 1.3 + p.x + p.y) * 0.03);
            if (face.w >= 0.0)  // turns each sprig another way
                uv.xy = mat2(cos(face.w), sin(face.w), -sin(face.w), cos(face.w)) * face.xy;
            // Softens the border between neighbouring sprigs.
            normal = normalize(n + (right * face.x + up * face.y) * 0.55);
        }
        gl_Position = view * vec4(pos, 1);
        cut();
    }
)glsl";

// `place` ends by calling `cut`, so a shader with this `main` writes its clip distances as well as
// its position. They take effect only while the matching GL_CLIP_DISTANCE switches are enabled.
constinit const Glsl glsl::placed = "void main() { place(); }";

// The sign of `uv.w` chooses the shape: from 0 up it is the angle by which `place` turned the
// sprig, below 0 it marks a petal, which is computed without the texture. Sprig coordinates run
// from -1 to 1 and are mapped to 0 to 1 for the lookup. The red channel is the leaf's outline, and
// its threshold falls as pixels grow, so that distant sprigs don't dissolve: at `px` 0.05 it is
// 0.3, and from 0.075 on it stays at 0.2. A `thin` above 0 also drops leaves whose green is lower.
// `fwidth` exists only in fragment shaders, so this can't be used in a vertex shader.
constinit const Glsl glsl::holes = R"glsl(
    uniform sampler2D leaves, signs;
    /// Brightness of the leaf at this point, or less than 0 where there is none.
    float leafAt(vec4 uv) {
        vec2 m = uv.xy;
        float px = max(fwidth(m.x), fwidth(m.y));
        if (uv.w < 0.0) {  // a petal, which is too small to cast a shadow
            if (thin > 0.0) return -1.0;
            vec2 q = vec2(m.x + m.y * uv.w * 0.3, m.y * (1.2 - uv.w * 0.5));
            return dot(q, q) > 0.8 ? -1.0 : 0.7;
        }
        vec2 leaf = texture(leaves, m * 0.5 + 0.5).rg;
        return leaf.r < clamp(0.5 - px * 4.0, 0.2, 0.5) || leaf.g < thin ? -1.0 : leaf.g;
    }
)glsl";

// `lines` counts everything in cells, so callers divide metres by the cell's size, while `stroke`
// takes metres and needs `px` to be set. A line of width 0.05 at a pixel of 0.15 is drawn at half
// strength. `skyAt` expects a unit vector; the square root gives the horizon more room, so a
// height of 0.25 reads the middle of the strip, and directions below the horizon read its edge.
// Squaring and multiplying by 4 turns a stored 0.5 into 1 and allows light up to 4. Reading level
// 0 avoids a seam where the angle wraps round. `glow`, `gloss` and `wrap` stay 0 unless a look
// sets them.
constinit const Glsl glsl::canvas = R"glsl(
    in vec3 pos, normal, tint;
    in vec4 uv;
    in float ownSnow;
    out vec4 o;
    uniform sampler2D skyStrip, mirrored;

    vec3 c, glow = vec3(0);         // colour of the surface, and the light that it gives off
    vec3 N, V;                      // normal, and direction to the camera
    vec2 m, size, w, ground;        // metres on the face, its size, metres in a pixel, place on the map
    float px, away, blot;           // the larger of w, metres to the camera, large soft patches from 0 to 1
    float gloss = 0.0, wrap = 0.0;  // how much it mirrors, how far light reaches round it

    vec3 skyAt(vec3 d) {
        vec3 s = textureLod(skyStrip, vec2(atan(d.z, d.x) / 6.2831853 + 0.5, sqrt(clamp(d.y, 0.0, 1.0))), 0.0).rgb;
        return s * s * 4.0;
    }
    /// 1 on a line of `width` at the start of each cell. Lines that are too fine for the pixels fade out, or they would
    /// flicker.
    float lines(float x, float width, float pixel) {
        float d = abs(fract(x + 0.5) - 0.5);
        return (1.0 - smoothstep(width * 0.5, width * 0.5 + pixel, d)) * min(1.0, width / pixel * 1.5);
    }
    /// 1 on a line that is `width` metres wide, along the points where `distance` is 0.
    float stroke(float distance, float width) {
        return (1.0 - smoothstep(width * 0.5, width * 0.5 + px, abs(distance))) * min(1.0, width / px);
    }
    void earthy() {
        c *= 0.86 + 0.24 * blot + 0.06 * noise(ground * 6.0) +
             0.05 * hash(floor(ground * 30.0)) * clamp(0.03 / px, 0.0, 1.0);
    }
)glsl";

// Everything before `paint` is what looks may read; the floor of 1e-5 on `w` keeps their divisions
// by `px` finite. Light comes after it, because water and sea replace `N` there. With `wrap` 0.6,
// a face at a cosine of -0.2 to the sun still gets 0.4 / 1.6 = 0.25 of its light. Snow also hides
// `glow`, so it is mixed in before the sum. The mirror picture fits one height only: reflections
// are full within 0.3 of `mirrorHeight` and gone at 0.6. For a full puddle seen at `V.y` 0.5, `f`
// is 0.125 and the share of reflection about 0.19.
constinit const Glsl glsl::lit = R"glsl(
    void main() {
        if (reflection && pos.y < mirrorHeight + 0.03) discard;
        N = normalize(normal);
        V = normalize(eye - pos);
        c = tint;
        m = uv.xy;
        size = uv.zw;
        w = max(fwidth(m), 1e-5);
        px = max(w.x, w.y);
        away = distance(eye, pos);
        ground = pos.xz;
        blot = layers(ground * 0.35 + pos.y * 0.2);
        paint();

        vec3 around, sunshine, from = pos;
        if (surface == CARDS) from += (N + sun) * 1.1;  // measures the light outside of the tree's own crown
        lightAt(from, N, around, sunshine);
        float facing = max((dot(N, sun) + wrap) / (1.0 + wrap), 0.0);
        if (surface == CARDS) {  // light comes through leaves
            facing = max(facing, 0.25);
            sunshine = mix(sunshine, sunLight, 0.35);
        }
        if (takesSnow > 0.0) {
            float white = snowOn(N, max(snow * (1.0 - indoors), ownSnow) * takesSnow, blot);
            c = mix(c, vec3(0.90, 0.93, 0.98), white);
            glow *= 1.0 - white;
        }
        float damp = wet * (1.0 - indoors);
        vec3 R = c * (around + sunshine * facing) * (1.0 - 0.28 * damp * step(0.5, N.y)) + glow;

        // Wet or polished ground shows the reflection.
        if (mirrors && !reflection) {
            float polish =
                step(0.9, N.y) * mix(damp, gloss * shine, indoors) * smoothstep(0.6, 0.3, abs(pos.y - mirrorHeight));
            if (polish > 0.0) {
                vec2 bump = vec2(noise(ground * 9.0) - 0.5, noise(ground * 7.0 + 5.0) - 0.5) * (damp > 0.0 ? 0.02 : 0.005);
                if (damp > 0.0) {  // rings where raindrops fall
                    vec2 cell = floor(ground * 2.2), f = fract(ground * 2.2) - 0.5;
                    float t = fract(time * 1.4 + hash(cell)), ring = length(f - (hash(cell + 3.0) - 0.5) * 0.5);
                    bump += normalize(f + 0.001) * sin((ring - t * 0.4) * 60.0) *
                            smoothstep(0.06, 0.0, abs(ring - t * 0.4)) * (1.0 - t) * 0.012;
                }
                float puddle = damp > 0.0 ? 0.45 + 0.55 * smoothstep(0.42, 0.6, blot) : 1.0,
                      f = pow(1.0 - max(V.y, 0.0), 3.0);
                vec2 s = gl_FragCoord.xy / screen + bump;
                vec3 r = vec3(0);
                for (int k = 0; k < 5; k++) r += texture(mirrored, s + vec2(0.0, (float(k) - 2.0) * 0.012)).rgb * 0.2;
                R = mix(R, r * r * 4.0, polish * puddle * (0.10 + 0.75 * f));
            }
        }
        o = shown(inAir(R, pos));
        if (surface == LAMP) o.a = 0.008;  // no outline, but a mark that `lampAt` in finish.cpp takes for a lamp
    }
)glsl";

namespace {
// Each text is the body of `paint`, so an empty one leaves the tint as it is. Factors like
// `clamp(0.02 / px, 0.0, 1.0)` fade detail finer than a pixel: at `px` 0.08 a quarter remains.
// Windows round their panes to a whole number, so a face 4 m wide gets 3 of 1.33 m. Asphalt
// mirrors but sets no `gloss`, so it reflects only when wet outdoors. A court is turned until
// `s.y` is its long side: 10 by 24 is for tennis, since 24 exceeds 20, and 15 by 28 for
// basketball. In a shopfront, `kind` is 0 for the back, 1 side, 2 floor, 3 ceiling.
constexpr Look all[] = {
    // Painted edges: a light line where a bevel would catch the light.
    {Surface::plain, 0.9f, false, R"glsl(
         vec2 e = min(m, size - m);
         float edge = min(e.x, e.y);
         c *= 1.0 + (0.30 * (1.0 - smoothstep(0.010, 0.016 + px, edge)) + 0.05 * smoothstep(0.25, 0.0, edge)) *
                        clamp(0.03 / px, 0.0, 1.0);
         c *= 0.95 + 0.10 * layers(vec2(pos.x + pos.z, pos.y) * 0.6);
     )glsl"},
    // Cloth, metal, bark: nothing but light.
    {Surface::smooth, 0.8f, false, ""},
    // Frames, curtains and the sky in the glass; at night some rooms are lit.
    {Surface::windows, 0, false, R"glsl(
         float n = max(1.0, floor(size.x / 1.5 + 0.5)), x = m.x / size.x * n, one = size.x / n, f = fract(x);
         float frame = max(lines(x, 0.09 / one, w.x / one), lines(m.y / size.y, 0.14 / size.y, w.y / size.y));
         frame = max(frame, max(lines(x + 0.5, 0.05 / one, w.x / one), lines(m.y / size.y - 0.72, 0.05 / size.y, w.y / size.y)));
         float room =
                   hash(vec2(floor(x / 3.0), floor(pos.y / 3.0) + floor(dot(N.xz, vec2(7, 13))) + floor(pos.z * 0.02))),
               lit = step(0.42, room) * lampsOn;
         float curtain = smoothstep(0.16 + 0.2 * hash(vec2(floor(x), 3)), 0.0, min(f, 1.0 - f) - 0.12) *
                         step(0.35, hash(vec2(floor(x), room)));
         vec3 behind = mix(vec3(0.06, 0.09, 0.13), vec3(0.62, 0.58, 0.5) * (0.8 + 0.2 * sin(f * 60.0)), curtain * 0.75);
         behind = mix(behind, behind * 0.5, smoothstep(0.7, 1.0, m.y / size.y));
         float fresnel = 0.24 + 0.6 * pow(1.0 - max(dot(N, V), 0.0), 3.0);
         vec3 R = reflect(-V, N);
         R.y = abs(R.y) + 0.05;
         glow = mix(skyAt(normalize(R)) * fresnel,
                    vec3(1.25, 0.78, 0.36) * (0.55 + 0.45 * m.y / size.y) * (1.0 - 0.45 * curtain), lit * 0.85) *
                (1.0 - frame);
         c = mix(behind, tint, frame) * (1.0 - 0.45 * smoothstep(0.16, 0.0, size.y - m.y));
     )glsl"},
    // A room behind glass: the line of sight is followed to the room's back, side, floor or ceiling.
    {Surface::shopfront, 0, false, R"glsl(
         float n = max(2.0, floor(size.x / 1.8 + 0.5)), x = m.x / size.x * n, one = size.x / n;
         float frame =
             max(lines(x, 0.10 / one, w.x / one), max(lines(m.y / size.y, 0.16 / size.y, w.y / size.y),
                                                      lines(m.y / size.y - 0.8, 0.06 / size.y, w.y / size.y)));
         vec3 d = vec3(-dot(V, cross(N, vec3(0, 1, 0))), -V.y, max(dot(V, N), 0.05));
         float t = 2.6 / d.z, kind = 0.0;
         float aside = (d.x > 0.0 ? size.x - m.x : m.x) / max(abs(d.x), 0.001),
               level = (d.y > 0.0 ? 2.75 - m.y : m.y + 0.2) / max(abs(d.y), 0.001);
         if (aside < t) {
             t = aside;
             kind = 1.0;
         }
         if (level < t) {
             t = level;
             kind = d.y > 0.0 ? 3.0 : 2.0;
         }
         vec3 hit = vec3(m, 0) + d * t;
         vec2 g = kind < 0.5 ? hit.xy : hit.zy + 7.0;
         vec2 s = vec2(3.6, 1.9), cell = floor(g * s), q = fract(g * s);
         float high = 0.35 + 0.4 * hash(cell), blur = px * 3.0 + 0.05;
         float good = smoothstep(0.42, 0.42 - blur, abs(q.x - 0.5)) * smoothstep(high, high - blur, q.y) * step(q.y, 0.9);
         vec3 ware = mix(mix(vec3(0.86, 0.34, 0.08), vec3(0.95, 0.66, 0.24), hash(cell + 9.0)),
                         mix(vec3(0.72, 0.09, 0.07), vec3(0.06, 0.36, 0.36), step(0.5, hash(cell + 2.0))),
                         step(0.55, hash(cell + 5.0)));
         vec3 shop = mix(vec3(0.30, 0.15, 0.06), ware, good) * (1.0 - 0.5 * smoothstep(0.12, 0.04, q.y));
         if (kind > 1.5)
             shop = kind > 2.5 ? vec3(0.85, 0.72, 0.52) + 0.9 * step(abs(fract(hit.x * 0.5) - 0.5), 0.12) *
                                                              step(abs(fract(hit.z * 0.8) - 0.5), 0.3)
                               : vec3(0.40, 0.26, 0.15);
         shop *= 1.1 - 0.24 * hit.z;
         vec2 table = m + d.xy * (0.45 / d.z), tc = floor(table * vec2(4.5, 1));
         float piled = 0.72 + 0.26 * hash(tc + 3.0) * step(abs(fract(table.x * 4.5) - 0.5), 0.4);
         if (table.y < piled && hash(vec2(floor(table.x * 0.55), 2)) > 0.25)
             shop = table.y < 0.7 ? vec3(0.50, 0.30, 0.16) * (0.7 + 0.4 * table.y)
                                  : mix(vec3(0.92, 0.62, 0.28), vec3(0.80, 0.26, 0.20), step(0.6, hash(tc)));
         float fresnel = 0.04 + 0.20 * pow(1.0 - max(dot(N, V), 0.0), 3.0);
         vec3 R = reflect(-V, N);
         R.y = abs(R.y) + 0.05;
         glow = (shop * vec3(1.0, 0.86, 0.66) * mix(0.35, 1.5, lampsOn) + skyAt(normalize(R)) * fresnel) * (1.0 - frame);
         c = mix(vec3(0.03), tint, frame);
     )glsl"},
    // Paving; bricks on a wall; panels on a ceiling.
    {Surface::tiles, 0.8f, true, R"glsl(
         vec2 q = ground / 0.6;
         if (abs(N.y) < 0.5) q = m / vec2(0.40, 0.17);
         q.x += N.y < -0.5 ? 0.0 : 0.5 * mod(floor(q.y), 2.0);
         float joint = max(lines(q.x, 0.05, w.x / 0.6), lines(q.y, 0.05, w.y / 0.6));
         c *= (0.90 + 0.2 * hash(floor(q)) * clamp(0.3 / px * 0.2, 0.0, 1.0) + 0.08 * blot) * (1.0 - 0.22 * joint);
         gloss = 0.3;
     )glsl"},
    // Planks; a polished floor mirrors.
    {Surface::boards, 0.8f, true, R"glsl(
         vec2 q = abs(N.y) > 0.5 ? ground.yx / vec2(1.8, 0.14) : m / vec2(1.8, 0.14);
         q.x += hash(vec2(floor(q.y), 1));
         float fade = clamp(0.06 / px, 0.0, 1.0);
         c *= 0.92 + fade * 0.16 * hash(floor(q)) + 0.05 * noise(q * vec2(6, 9)) * fade -
              0.22 * lines(q.y, 0.06, px / 0.14) * fade;
         gloss = 1.0;
     )glsl"},
    {Surface::asphalt, 0.8f, true, R"glsl(
         c *= 0.84 + 0.24 * blot + 0.12 * hash(floor(ground * 40.0)) * clamp(0.02 / px, 0.0, 1.0);
     )glsl"},
    {Surface::grass, 1, false, R"glsl(
         float b = noise(ground * 5.0) * clamp(0.15 / px, 0.0, 1.0);
         c *= vec3(0.62, 0.68, 0.70) + vec3(0.32, 0.24, 0.1) * blot + 0.12 * b;
         c *= 0.84 + 0.34 * noise(ground * 0.05);  // large patches, which show from far away
         float blades = layers(ground * vec2(17, 5) + b * 0.7) - 0.45;
         c *= 1.0 + vec3(0.50, 0.42, 0.3) * blades * clamp(0.025 / px, 0.0, 1.0);
     )glsl"},
    {Surface::earth, 1, false, "earthy();"},
    // Sand: like earth, with ripples, and damp where the sea reaches.
    {Surface::sand, 0.7f, false, R"glsl(
         earthy();
         c *= 0.70 + 0.30 * layers(ground * vec2(0.5, 2.2)) + 0.07 * noise(ground * vec2(1.3, 5.0) + blot);
         float damp = 1.0 - smoothstep(1.0, 5.0, pos.z - shore + noise(ground * 0.3) * 2.4);
         c = mix(c, c* vec3(0.60, 0.56, 0.56), damp);
         glow = skyAt(reflect(-V, N)) * damp * 0.25 * pow(1.0 - max(dot(N, V), 0.0), 3.0);
     )glsl"},
    // The sea: shallow to deep, with foam that comes in, and the sky on top.
    {Surface::sea, 0, false, R"glsl(
         float off = max(shore - ground.y, 0.0) + 1.5 * noise(vec2(ground.x * 0.12, time * 0.1)),
               deep = 1.0 - exp(-off * 0.022);
         vec2 q = ground * vec2(0.22, 0.7) + vec2(time * 0.2, time * 0.35);
         float calm = 1.0 / (1.0 + away * 0.018);
         float h1 = layers(q), hx = layers(q + vec2(0.12, 0)), hz = layers(q + vec2(0, 0.12));
         N = normalize(vec3((h1 - hx) * 1.6 * calm, 1.0, (h1 - hz) * 2.2 * calm));
         vec3 R = reflect(-V, N);
         R.y = abs(R.y);
         float fresnel = 0.03 + 0.62 * pow(1.0 - max(dot(N, V), 0.0), 5.0);
         c = mix(mix(vec3(0.20, 0.50, 0.45), tint * 0.68, deep), tint* vec3(0.30, 0.36, 0.50),
                 smoothstep(60.0, 420.0, off)) *
             (0.80 + 0.4 * h1);
         glow = skyAt(normalize(R + vec3(0, 0.1, 0))) * fresnel;
         glow += sunLight * smoothstep(0.80, 0.86, h1 + pow(max(dot(R, sun), 0.0), 8.0) * 0.4) * 0.25 * calm;
         float front = sin(off * 0.62 + time * 0.7 + noise(ground * 0.16) * 4.0),
               foam = smoothstep(0.86, 0.99, front + 0.1 * noise(ground * 2.5)) * smoothstep(26.0, 4.0, off) +
                      smoothstep(1.3, 0.3, off);
         foam *= smoothstep(0.25, 0.55, layers(ground * 1.4 + time * 0.1) + smoothstep(2.0, 0.0, off) * 0.4);
         c = mix(c, vec3(0.95), clamp(foam, 0.0, 1.0));
     )glsl"},
    // A pool or a pond: nets of light below, the sky on top. Greener water has no tiles, and hides its ground.
    {Surface::water, 0, false, R"glsl(
         vec2 drift = vec2(time * 0.05, time * 0.08);
         float a = layers(ground * 0.9 + drift), b = layers(ground * 1.1 - drift.yx + 3.7);
         N = normalize(vec3((a - 0.5) * 0.16, 1.0, (b - 0.5) * 0.16));
         // The ground, as seen through the water.
         vec2 q = (ground - V.xz / max(V.y, 0.2) * 0.7 + (vec2(a, b) - 0.5) * 0.5) / 0.5;
         float joint = max(lines(q.x, 0.06, px * 2.5), lines(q.y, 0.06, px * 2.5));
         float net = smoothstep(0.10, 0.0, abs(a - b)) * clamp(0.25 / px, 0.0, 1.0);
         float pool = step(c.g, c.b);
         c *= mix(0.84 + 0.16 * a, (0.86 + 0.10 * hash(floor(q))) * (1.0 - 0.16 * joint), pool) +
              mix(0.10, 0.42, pool) * net * net;
         vec3 R = reflect(-V, N);
         R.y = abs(R.y) + 0.02;
         float fresnel = 0.04 + 0.55 * pow(1.0 - max(dot(N, V), 0.0), 4.0);
         c *= 1.0 - fresnel * 0.6;
         glow = skyAt(normalize(R)) * fresnel;
         float high = smoothstep(0.15, 0.4, sun.y);  // with a high sun only glints, or there would be a white patch
         glow += sunLight * pow(max(dot(R, sun), 0.0), mix(220.0, 120.0, high)) * mix(0.8, 0.05 + 0.6 * net * net, high);
     )glsl"},
    // Lying snow, with a glitter.
    {Surface::snow, 0, false, R"glsl(
         c *= (0.54 + 0.20 * blot + 0.12 * layers(ground * vec2(0.07, 0.03))) *
              mix(vec3(0.90, 0.96, 1.08), vec3(1), blot) * (1.0 + 0.8 * overcast());  // as bright as the clouds
         glow = sunLight * step(0.996, hash(floor(ground * 60.0) + floor(V.xz * 30.0))) * clamp(0.015 / px, 0.0, 1.0) * 0.5;
     )glsl"},
    // Rows of tiles.
    {Surface::roof, 1, false, R"glsl(
         vec2 q = m / vec2(0.32, 0.36);
         float fade = clamp(0.12 / px, 0.0, 1.0);
         c *= 0.9 +
              fade * (0.16 * hash(floor(q)) + 0.16 * sin(fract(q.x) * 3.14) - 0.3 * smoothstep(0.75, 1.0, fract(q.y))) +
              0.1 * blot;
     )glsl"},
    // Awnings and parasols.
    {Surface::stripes, 0.9f, false, R"glsl(
         c = mix(c, vec3(0.93, 0.9, 0.84), smoothstep(-px * 3.0, px * 3.0, sin(m.x * 7.85)));
     )glsl"},
    // Letters on a board; dark ones on light boards. They shine a little when the lamps are on.
    {Surface::sign, 0, false, R"glsl(
         float ink = texture(signs, m).r, light = dot(tint, vec3(0.3, 0.6, 0.1));
         c = mix(tint, light > 0.35 ? vec3(0.03, 0.035, 0.08) : vec3(0.95, 0.9, 0.8), ink);
         glow = c * lampsOn * 0.6 * (1.0 - indoors);
     )glsl"},
    // Lamps. They shine when the lamps are on; those on ceilings burn by day, too.
    {Surface::lamp, 0, false, R"glsl(
         float burns = texture(roofs, placeOf(ground)).g * step(N.y, -0.5) * smoothstep(0.04, 0.15, skyLight.g);
         glow = tint * mix(0.42, 1.9, max(lampsOn, burns));
         c *= 0.9;
     )glsl"},
    // A wiped blackboard.
    {Surface::chalk, 0, false, "c *= 0.88 + 0.25 * layers(m * vec2(1.6, 0.8));"},
    // Doors with a gap and a handle.
    {Surface::lockers, 0, false, R"glsl(
         vec2 n = max(vec2(1), floor(size / vec2(0.42, 0.39) + 0.5)), q = m / size * n, f = fract(q), one = size / n;
         float gap = max(lines(q.x, 0.035 / one.x, w.x / one.x), lines(q.y, 0.035 / one.y, w.y / one.y));
         c *= (0.93 + 0.12 * hash(floor(q))) * (1.0 - 0.5 * gap) * (1.0 + 0.1 * f.y);
         c *= 1.0 - 0.55 * step(abs(f.x - 0.82), 0.05) * step(abs(f.y - 0.5), 0.13) * clamp(0.02 / px, 0.0, 1.0);
     )glsl"},
    // The lit window of a vending machine.
    {Surface::drinks, 0, false, R"glsl(
         vec2 q = m / vec2(0.105, 0.34), f = fract(q);
         float can = smoothstep(0.36, 0.30, abs(f.x - 0.5)) * step(0.22, f.y) * step(f.y, 0.86), shelf = step(f.y, 0.12);
         vec3 hue = 0.42 + 0.40 * cos(6.28 * (hash(vec2(floor(q.x * 0.5), floor(q.y)) + 4.0) + vec3(0.0, 0.33, 0.67)));
         c = mix(vec3(0.88, 0.93, 0.97), hue * (0.8 + 0.5 * smoothstep(0.5, 0.2, f.x)), can);
         c = mix(c, vec3(0.25, 0.28, 0.34), shelf);
         glow = c * (0.25 + 1.0 * lampsOn);
     )glsl"},
    // Tree tops, seen from far away.
    {Surface::forest, 0.8f, false, R"glsl(
         float b = texture(noises, vec2(pos.x, pos.y * 1.6 + pos.z * 0.4) * 0.006).b,
               b2 = texture(noises, vec2(pos.x, pos.y * 1.6) * 0.0021).b;
         c *= vec3(0.10, 0.22, 0.42) + vec3(1.5, 1.35, 0.9) * (b * 0.7 + b2 * 0.3);
     )glsl"},
    // A field of play: lines along the edge and across the middle; a long one is for tennis, a wide one for basketball.
    {Surface::court, 0.9f, true, R"glsl(
         earthy();
         vec2 q = m, s = size;
         if (s.x > s.y) {
             q = q.yx;
             s = s.yx;
         }
         vec2 d = min(q, s - q) - 0.15;  // metres from the edge line
         float middle = q.y - s.y * 0.5, inner = min(d.x, d.y), white = stroke(inner, 0.06);
         if (inner > 0.0) {
             if (s.y > s.x * 2.0) {  // tennis
                 float aside = s.x * 0.125, deep = s.y * 0.27;
                 white = max(white, stroke(d.x - aside, 0.05));
                 if (d.x > aside) white = max(white, stroke(abs(middle) - deep, 0.05));
                 if (abs(middle) < deep) white = max(white, stroke(q.x - s.x * 0.5, 0.05));
             } else {  // basketball
                 white = max(white, max(stroke(middle, 0.05), stroke(length(q - s * 0.5) - 1.8, 0.05)));
                 vec2 hoop = vec2(q.x - s.x * 0.5, d.y - 1.57);
                 white = max(white, stroke(length(hoop) - min(6.2, s.x * 0.42), 0.05) * step(0.0, hoop.y));
                 float key = abs(hoop.x) - 2.45;
                 if (d.y < 5.8) white = max(white, stroke(key, 0.05));
                 if (key < 0.0) white = max(white, stroke(d.y - 5.8, 0.05));
             }
         }
         c = mix(c, vec3(0.92, 0.92, 0.88), white * 0.92);
         gloss = 0.8;
     )glsl"},
    // Letters without a board: chalk, paint on the road.
    {Surface::marking, 0, false, R"glsl(
         if (texture(signs, m).r < 0.4) discard;
         c *= 0.85 + 0.3 * blot;
     )glsl"},
    // Petals on the ground, fewer towards the rim.
    {Surface::fallen, 0, false, R"glsl(
         vec2 q = ground * 7.0, cell = floor(q), f = fract(q) - 0.5 - (vec2(hash(cell), hash(cell + 7.0)) - 0.5) * 0.6;
         float r = hash(cell + 3.0) * 3.14;
         f = vec2(f.x * cos(r) + f.y * sin(r), f.y* cos(r) - f.x * sin(r));
         vec2 e = m / size * 2.0 - 1.0;
         if (dot(f * vec2(1, 1.7), f* vec2(1, 1.7)) > 0.055 || hash(cell + 5.0) > (1.0 - dot(e, e)) * 0.85) discard;
     )glsl"},
    // Sprigs of leaves; the holes were cut when their depth was drawn.
    {Surface::cards, 0.95f, false, R"glsl(
         c *= mix(0.80, 1.14, leafAt(uv));
         wrap = 0.6;
     )glsl"},
};
}  // namespace

// The span only points at the table, which lives as long as the program, and takes its length from
// it, so a new entry needs no count changed. Both are set up at compile time, so start-up code in
// other files can already read them. The `extern` in the header gives this constant its outside
// linkage; without that declaration it would be private to this file.
const std::span<const Look> looks = all;
