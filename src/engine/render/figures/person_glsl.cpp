#include "engine/render/figures/person_glsl.h"

// Eighty-four texels of bones, then the face: see PersonBlock in figures.cpp.
constinit const Glsl glsl::people = R"glsl(
    uniform samplerBuffer persons, palettes;
    const int blockSize = 90, faceAt = 84;
    vec4 about(int person, int number) { return texelFetch(persons, person * blockSize + number); }
)glsl";

constinit const Glsl glsl::peopleVertex = R"glsl(
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec4 normalAndShade;
    layout(location = 2) in vec4 paintAt;
    layout(location = 3) in uvec4 numbers;  // bone a, bone b, weight of a, colour
    layout(location = 4) in uvec2 owner;    // person, material
    out vec3 paint;
    out vec2 tone;               // how bright, and how close to the rim
    flat out vec3 dark, bright;  // the light in the shade and in the open
    flat out vec4 air;           // fog between here and the eye
    flat out int person, tintAt;
    flat out float style;

    vec4 row(int i) {
        float a = float(numbers.z) / 255.0;
        return about(person, int(numbers.x) * 3 + i) * a + about(person, int(numbers.y) * 3 + i) * (1.0 - a);
    }
    void main() {
        person = int(owner.x);
        tintAt = int(owner.y) * 12 + int(numbers.w);
        paint = paintAt.xyz;
        style = paintAt.w;
        mat3x4 bone = mat3x4(row(0), row(1), row(2));
        vec3 world = vec4(position, 1) * bone;
        vec3 n = normalize(vec4(normalAndShade.xyz, 0) * bone);

        float sunny = clamp(dot(sunLight, vec3(0.6)), 0.0, 1.0);
        // Without sun people are lit from above the viewer's shoulder.
        vec3 toEye = normalize(eye - world);
        vec3 from = normalize(mix(normalize(toEye + up * 0.8 - right * 0.7), sun + toEye * 0.35, sunny));
        tone.x = dot(n, from) * 0.5 + 0.5 - normalAndShade.w * 0.55;
        tone.y = (1.0 - max(dot(n, toEye), 0.0)) * (1.0 - n.y * n.y * 0.8);
        vec3 fogged = inAir(vec3(0), world);
        air = vec4(fogged, inAir(vec3(1), world).g - fogged.g);
        gl_Position = view * vec4(world, 1);
    }
)glsl";

constinit const Glsl glsl::peopleFragment = R"glsl(
    out vec4 o;
    uniform sampler2D personLight;  // the light that each person stands in: out of the sun, and in it

    const vec3 shadowOn = surface == skin || surface == face ? vec3(0.94, 0.80, 0.77)
                          : surface == hair                  ? vec3(0.75, 0.69, 0.78)
                                                             : vec3(0.81, 0.80, 0.87);

    /// 0 dark to 1 bright; below one half lies in shadow.
    float lightHere() {
        float light = gl_FrontFacing ? tone.x : min(tone.x, 0.34);
        if (surface != face) return light;
        light = mix(light, 0.72, 0.55 * step(0.05, paint.z));                               // a face is never half dark
        return light - 0.5 * smoothstep(0.63, 0.68, paint.y + 0.02 * sin(paint.x * 30.0));  // under the fringe it is
    }
    void main() {
        soft = max(length(fwidth(paint.xy)) * 0.6, 1e-5);
        vec3 c = painted(tint(0));
        float light = lightHere();
        if (surface == hair) {  // a ring of light around the crown, jagged by the strands
            float ring = abs(paint.y - 0.80 + 0.035 * abs(paint.x) - 0.03 * paint.z) - 0.022 - 0.022 * (1.0 - abs(paint.x));
            c = mix(c, c * 1.25 + 0.13, 0.62 * smoothstep(0.46, 0.56, light) * (1.0 - smoothstep(-0.008, 0.012, ring)));
        }
        float edge = smoothstep(0.62, 0.80, tone.y) * smoothstep(0.40, 0.75, light);
        c += (c * 0.5 + 0.10) * edge * (surface == skin || surface == face ? 0.06 : 0.22);
        vec3 dark = texelFetch(personLight, ivec2(person, 0), 0).rgb * shadowOn * shadowOn;
        if (surface == hair && tint(2) != vec3(0)) {  // a shade of its own; 0.9 of the colour looks like none
            vec3 shade = tint(2) / max(tint(0) * 0.9, vec3(0.04));
            dark *= min(shade * shade, vec3(2));
        }
        vec3 bright = texelFetch(personLight, ivec2(person, 1), 0).rgb;
        if (surface == skin || surface == face) bright *= vec3(1.0, 0.955, 0.91);
        vec3 lit = mix(dark, bright, smoothstep(0.46, 0.56, light)) * (1.0 + 0.12 * smoothstep(0.80, 0.92, light));
        lit *= mix(vec3(0.86, 0.88, 1.0), vec3(1), smoothstep(0.16, 0.40, light));
        o = vec4(shown(c * c * lit * air.a + air.rgb).rgb, 1);
    }
)glsl";
