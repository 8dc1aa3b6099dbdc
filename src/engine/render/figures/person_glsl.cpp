/*
 * Places the points of people and colours their pixels. The vertex shader reads a person's block
 * of texels through `about`, then either blends two bones or, for the cloth of a skirt, hangs the
 * point round the legs with `hung`. It hands the person's number on unblended, and with it the
 * fragment shader fetches two light texels, one for the shade and one for the sun. How far the
 * point faces the light decides between the two. The alpha written at the end is no opacity: the
 * finishing pass reads it as the strength of the outline.
 */
#include "engine/render/figures/person_glsl.h"

// Bones, three texels each; then the skirt and the face: see PersonBlock in figures.cpp.
constinit const Glsl glsl::people = R"glsl(
    uniform samplerBuffer persons, palettes;
    vec4 about(int person, int number) { return texelFetch(persons, person * blockSize + number); }
)glsl";

// Each bone is three texels that hold the rows of its matrix, so the point stands on the left in
// `vec4(position, 1) * bone`. A weight of 255 follows bone a alone. `tintAt` counts twelve colours
// to a material, as `Shelf` does: material 3, colour 2 gives 38. The offsets from `skirtAt` repeat
// the order of `SkirtNumbers`: heights 0, left leg 1, right leg 4, bearings 7, sway 11; both have
// to change together. In `hung`, a point at 0.7 between a hip at 0.9 and a knee at 0.5 gets t =
// 0.5, the middle of the thighs.
constinit const Glsl glsl::peopleVertex = R"glsl(
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec4 normalAndShade;
    layout(location = 2) in vec4 paintAt;
    layout(location = 3) in uvec4 numbers;  // bone a, bone b, weight of a, colour
    layout(location = 4) in uvec2 owner;    // person, material
    out vec3 paint;
    out vec2 tone;               // how bright, and how close to the rim
    flat out vec3 dark, bright;  // the light in the shade and in the open
    flat out vec4 air;           // fog between this point and the camera
    flat out int person, tintAt;
    flat out float style, solid;

    vec3 turned(vec4 q, vec3 v) { return v + 2.0 * cross(q.xyz, cross(q.xyz, v) + q.w * v); }
    vec4 between(vec4 a, vec4 b, float t) { return normalize(mix(a, dot(a, b) < 0.0 ? -b : b, t)); }

    /// Where a point of a skirt hangs: around both legs, or around one of them when they are far apart. The cloth keeps
    /// its width: what the legs take of it in one direction is missing in the other.
    vec3 hung(vec3 p, out vec4 bearing) {
        vec4 heights = about(person, skirtAt), sway = about(person, skirtAt + 11);
        int part = p.y < heights.y ? 1 : 0;  // around the thighs, or around the shins
        float t = clamp((heights[part] - p.y) / (heights[part] - heights[part + 1]), 0.0, 1.4);
        vec3 left = mix(about(person, skirtAt + 1 + part).xyz, about(person, skirtAt + 2 + part).xyz, t),
             right = mix(about(person, skirtAt + 4 + part).xyz, about(person, skirtAt + 5 + part).xyz, t);
        vec4 thighs = about(person, skirtAt + 8);
        bearing = part == 0 ? between(about(person, skirtAt + 7), thighs, smoothstep(0.0, 0.4, t)) : thighs;

        float size = sway.w, apart = about(person, skirtAt + 1).w;
        vec2 at = p.xz / max(length(p.xz), 0.01);
        vec3 aside = left - right;
        float far = length(aside),
              onLeft =
                  smoothstep(-1.0, 1.0, dot(aside, turned(bearing, vec3(at.x, 0, at.y))) / max(0.8 * far, 0.1 * size)),
              wasLeft = smoothstep(-1.0, 1.0, -at.x * 2.0 * apart / max(1.6 * apart, 0.1));
        vec3 off = vec3(p.x - mix(apart, -apart, wasLeft), max(p.y - heights.x, 0.0), p.z);
        // With one leg in front of the other, all cloth that faces ahead hangs around the front leg.
        float wide = length(off.xz), ahead = abs(dot(aside, turned(bearing, vec3(0, 0, 1)))) / max(far, 0.001);
        off.xz = wide * normalize(mix(off.xz, at * wide, ahead) + 1e-5);
        float leg = (part == 0 ? mix(0.066, 0.070, t) : mix(0.070, 0.055, t)) * heights.w;
        if (surface == apron) leg += 0.014;  // an apron hangs over a skirt
        if (wide > leg) {
            float slack = clamp(1.0 - (far / size - 2.0 * apart) / (4.0 * wide), 0.2, 1.0);
            off.xz *= (leg + (wide - leg) * slack) / wide;
        }
        // The cloth swings as far as it has room around the legs.
        float swing = length(sway.xyz), room = max(length(off.xz) - leg, 0.0) * size;
        vec3 lag = sway.xyz * min(1.0, room / max(swing, 0.001)) * smoothstep(0.2, 1.0, t + float(part));
        // At a bent knee, the cloth bends with it.
        vec4 shin = between(about(person, skirtAt + 10), about(person, skirtAt + 9), onLeft);
        float corner = part == 0 ? 0.5 * smoothstep(0.72, 1.0, t) : 0.5 + 0.5 * smoothstep(0.0, 0.3, t);
        float straight = max(abs(dot(bearing, shin)), 0.6), atKnee = 1.0 - abs(corner * 2.0 - 1.0);
        off.z = mix(off.z, clamp(off.z, -leg, leg), atKnee * min((1.0 - straight) * 5.0, 1.0));
        off.z *= mix(1.0, 1.0 / straight, atKnee);
        bearing = between(bearing, shin, corner);
        off = turned(bearing, off) * size;
        // When the person lies or sits, the cloth sinks down onto the legs.
        vec3 along = turned(bearing, vec3(0, -1, 0)), above = vec3(0, 1, 0) - along * along.y;
        float lies = length(above);
        if (lies > 0.05) {
            above /= lies;
            float high = dot(off, above), low = clamp(high, -leg * size, leg * size);
            off += above * (low - high) * lies * lies * smoothstep(0.0, 0.2, t + float(part));
        }
        return mix(right, left, onLeft) + off + lag;
    }
    vec4 row(int i) {
        float a = float(numbers.z) / 255.0;
        return about(person, int(numbers.x) * 3 + i) * a + about(person, int(numbers.y) * 3 + i) * (1.0 - a);
    }
    void main() {
        person = int(owner.x);
        tintAt = int(owner.y) * 12 + int(numbers.w);
        paint = paintAt.xyz;
        style = paintAt.w;
        float sunk = about(person, faceAt + 5).w;
        solid = about(person, faceAt + 4).w * (1.0 - 0.6 * sunk);
        vec3 world, n;
        // Only these surfaces have such points. The programs of the others leave this out.
        const bool hangs = surface == skirt || surface == robe || surface == apron || surface == lining;
        if (hangs && int(numbers.x) == skirtBone) {
            vec4 bearing;
            world = hung(position, bearing);
            n = turned(bearing, normalAndShade.xyz);
        } else {
            mat3x4 bone = mat3x4(row(0), row(1), row(2));
            world = vec4(position, 1) * bone;
            n = normalize(vec4(normalAndShade.xyz, 0) * bone);
        }

        float sunny = clamp(dot(sunLight, vec3(0.6)), 0.0, 1.0);
        // Without sunlight, people are lit from above and to the left of the camera.
        vec3 toEye = normalize(eye - world);
        vec3 from = normalize(mix(normalize(toEye + up * 0.8 - right * 0.7), sun + toEye * 0.35, sunny));
        tone.x = dot(n, from) * 0.5 + 0.5 - normalAndShade.w * 0.55;
        tone.y = (1.0 - max(dot(n, toEye), 0.0)) * (1.0 - n.y * n.y * 0.8);
        vec3 fogged = inAir(vec3(0), world);
        air = vec4(fogged, inAir(vec3(1), world).g - fogged.g);
        gl_Position = view * vec4(world, 1);
        // Moves the body closer, or the water would hide it.
        if (sunk > 0.0) gl_Position.z = mix(gl_Position.z, -gl_Position.w, 0.9);
    }
)glsl";

// Shade turns into light while `light` goes from 0.46 to 0.56. Back faces are held at 0.34, which
// is full shade on all surfaces but the face. The fringe darkens a face after it was brightened;
// in the other order, only 45% of that shadow would be left. `c` is squared because it is a screen
// colour, while light is linear. The outline of a solid person is at least 0.28, which keeps it
// clear of the values up to 0.1 that finish.cpp takes for lamps. At a clip w of 10 it is 0.28 +
// 0.24 = 0.52.
constinit const Glsl glsl::peopleFragment = R"glsl(
    out vec4 o;
    uniform sampler2D personLight;  // the light that reaches each person; row 0: in the shade, row 1: in the sun

    const vec3 shadowOn = surface == skin || surface == face ? vec3(0.94, 0.80, 0.77)
                          : surface == hair                  ? vec3(0.75, 0.69, 0.78)
                                                             : vec3(0.81, 0.80, 0.87);

    /// Brightness from 0 to 1. Below one half, the point is in shadow.
    float lightHere() {
        float light = gl_FrontFacing ? tone.x : min(tone.x, 0.34);
        if (surface != face) return light;
        light = mix(light, 0.72, 0.55 * step(0.05, paint.z));  // a face never has a dark half
        // Below the fringe, a face is dark.
        return light - 0.5 * smoothstep(0.63, 0.68, paint.y + 0.02 * sin(paint.x * 30.0));
    }
    void main() {
        // People who fade out lose the same pixels in front and behind, so that their back doesn't show through.
        if (solid < 1.0 && scattered(gl_FragCoord.xy) >= solid) discard;
        soft = max(length(fwidth(paint.xy)) * 0.6, 1e-5);
        vec3 c = painted(tint(0));
        float light = lightHere();
        if (surface == hair) {  // a highlight around the crown, with a jagged edge like strands
            float ring = abs(paint.y - 0.80 + 0.035 * abs(paint.x) - 0.03 * paint.z) - 0.022 - 0.022 * (1.0 - abs(paint.x));
            c = mix(c, c * 1.25 + 0.13, 0.62 * smoothstep(0.46, 0.56, light) * (1.0 - smoothstep(-0.008, 0.012, ring)));
        }
        float edge = smoothstep(0.62, 0.80, tone.y) * smoothstep(0.40, 0.75, light);
        c += (c * 0.5 + 0.10) * edge * (surface == skin || surface == face ? 0.06 : 0.22);
        vec3 dark = texelFetch(personLight, ivec2(person, 0), 0).rgb * shadowOn * shadowOn;
        // Hair with a shade of its own; 0.9 of the hair's colour changes nothing.
        if (surface == hair && tint(2) != vec3(0)) {
            vec3 shade = tint(2) / max(tint(0) * 0.9, vec3(0.04));
            dark *= min(shade * shade, vec3(2));
        }
        vec3 bright = texelFetch(personLight, ivec2(person, 1), 0).rgb;
        if (surface == skin || surface == face) bright *= vec3(0.99, 0.915, 0.96);
        vec3 lit = mix(dark, bright, smoothstep(0.46, 0.56, light)) * (1.0 + 0.12 * smoothstep(0.80, 0.92, light));
        lit *= mix(vec3(0.86, 0.88, 1.0), vec3(1), smoothstep(0.16, 0.40, light));
        // Alpha is the strength of the outline, which gets fainter with distance. People who fade out have no outline;
        // 0.05 lets them glow a little, see `lampAt` in finish.cpp.
        float rim = solid < 1.0 ? 0.05 : clamp(0.28 + 2.4 * gl_FragCoord.w, 0.0, 1.0);
        o = vec4(shown(c * c * lit * air.a + air.rgb).rgb, rim);
    }
)glsl";
