#include "engine/render/figures/person_glsl.h"

// The face, in head heights: x from the middle towards the person's left, y from the chin up.
constinit const Glsl glsl::faces = R"glsl(
    in vec3 paint;
    in vec2 tone;
    flat in vec4 air;
    flat in int person, tintAt;
    flat in float style, solid;
    float soft;  // half a pixel, in units of the pattern

    vec3 tint(int next) { return texelFetch(palettes, tintAt + next).rgb; }
    float inside(float distance) { return 1.0 - smoothstep(-soft, soft, distance); }
    float line(float distance, float halfWidth) { return inside(abs(distance) - halfWidth); }
    float segment(vec2 p, vec2 a, vec2 b) {
        vec2 d = b - a;
        return length(p - a - d * clamp(dot(p - a, d) / dot(d, d), 0.0, 1.0));
    }

    vec4 eyes;     // open, arc of the closed lid, squint, size of the iris
    vec4 brows;    // raise, tilt, tilt of the lids, thickness
    vec4 mouth;    // curve, open, half width, blush
    vec4 eyeForm;  // half width, half height, strength of the lashes
    vec4 looking;  // direction of the gaze; z: how much stone or ice covers the face
    vec3 hairTint;
    const vec2 eyeAt = vec2(0.178, 0.385);

    /// White, iris, pupil and two highlights. `p` is measured from the middle of the eye; `lid` is the height of the
    /// upper lid there.
    vec3 paintEyeball(vec2 p, float side, float lid) {
        vec2 gaze = looking.xy * vec2(0.034 * side, 0.030);
        vec2 size = vec2(0.074, 0.104) * eyes.w * (eyeForm.y / 0.118), at = (p - gaze + vec2(0.008, 0.004)) / size;
        float edge = soft / size.x, r = length(at);
        vec3 dark = tint(2) * 0.30 + vec3(0.03, 0.01, 0.05);
        vec3 iris = mix(tint(2) * 1.15 + 0.10, dark, smoothstep(-0.55, 0.75, at.y));
        // The lower part of the iris is lighter.
        iris += tint(2) * 0.35 * smoothstep(0.35, 0.0, length(at - vec2(0.0, -0.62)));
        iris = mix(iris, dark, smoothstep(0.80, 0.88, r));
        iris = mix(dark * 0.6, iris, smoothstep(0.40, 0.48, length(at - vec2(0, 0.08))));
        vec3 white = mix(vec3(0.99, 0.985, 1.0), vec3(0.78, 0.78, 0.90), smoothstep(lid - 0.050, lid - 0.022, p.y));
        vec3 c = mix(iris, white, smoothstep(1.0 - edge, 1.0 + edge, r));
        vec2 light = at * size * vec2(side, 1);  // the highlights are on the same side of both eyes
        c = mix(c, vec3(1), inside(length((light - vec2(-0.026, 0.044) * eyes.w) / vec2(1.0, 1.2)) - 0.0235));
        return mix(c, vec3(1), 0.85 * inside(length(light - vec2(0.028, -0.048) * eyes.w) - 0.0115));
    }
    vec3 paintEye(vec3 skinTint, vec2 at) {
        vec2 p = vec2(abs(at.x), at.y) - eyeAt;  // x grows towards the ear
        float w = eyeForm.x, h = eyeForm.y, lashes = eyeForm.z, open = clamp(eyes.x, 0.0, 1.2);
        if (abs(p.x) > w + 0.05 || abs(p.y) > h + 0.08) return skinTint;
        float u = clamp(p.x / w, -1.0, 1.0), bow = 1.0 - u * u;
        float closed = eyes.y * 0.045 * bow - 0.02 - 0.01 * eyes.y;
        float upper = mix(closed, h * pow(bow, 0.42) + brows.z * u, open);
        float lower = mix(closed, -h * 0.92 * pow(bow, 0.62) + eyes.z * h * 0.7 * bow, min(open, 1.0));
        float isOpen = step(0.12, open), middle = step(abs(u), 0.62) * isOpen;

        vec3 c = mix(skinTint, paintEyeball(p, sign(at.x), upper),
                     isOpen * inside(max(max(p.y - upper, lower - p.y), abs(p.x) - w)));
        vec3 lash = mix(vec3(0.13, 0.08, 0.11), hairTint * 0.35, 0.45);
        // The line of lashes is equally thick where the lid is steep.
        float slope = 0.84 * abs(u) * h / w * pow(bow + 0.03, -0.58) * open;
        float thick = (0.0118 + 0.0033 * u) * lashes;
        float lashLine = abs(p.x) < w ? abs(p.y - upper - thick * 0.4) / sqrt(1.0 + slope * slope) - thick : 1.0;
        lashLine = max(lashLine, upper - p.y - 0.035);
        vec2 corner = vec2(w * 0.93, mix(closed, h * 0.42 + brows.z, min(open, 1.0)));
        float wing = segment(p, corner - vec2(0.006, 0), corner + vec2(0.030, 0.010) * lashes) -
                     0.0075 * lashes * (1.0 - 0.8 * smoothstep(w, w + 0.045, p.x));
        c = mix(c, lash, inside(min(lashLine, mix(1.0, wing, isOpen))));
        c = mix(c, mix(skinTint * 0.6, lash, 0.4), 0.75 * middle * line(p.y - lower + 0.002, 0.0035));
        // The fold above the eye.
        return mix(c, skinTint * vec3(0.80, 0.62, 0.60), 0.6 * middle * line(p.y - upper - 0.034, 0.003));
    }
    vec3 paintMouth(vec3 skinTint, vec2 at) {
        vec2 p = at - vec2(0, 0.150);
        if (abs(p.x) > 0.13 || abs(p.y) > 0.13) return skinTint;
        float w = mouth.z, open = mouth.y, u = clamp(p.x / w, -1.0, 1.0), rounding = sqrt(1.0 - u * u);
        float upper = mouth.x * 0.020 * (u * u - 0.5), lower = upper - open * rounding;
        if (mouth.x == 0.0) {  // an astonished o
            upper = open * 0.5 * rounding;
            lower = -upper;
        }
        vec3 c = skinTint;
        if (open > 0.0) {
            vec3 tongue = mix(vec3(0.50, 0.16, 0.18), vec3(0.93, 0.50, 0.48),
                              smoothstep(0.0, 0.01, upper - open * 0.62 - p.y + 0.012 * u * u));
            if (mouth.x > 0.0) tongue = mix(tongue, vec3(1.0, 0.98, 0.97), inside(upper - open * 0.22 - p.y));  // teeth
            c = mix(c, tongue, inside(max(max(p.y - upper, lower - p.y), abs(p.x) - w)));
        }
        float lips = min(abs(p.y - upper), open > 0.0 ? abs(p.y - lower) / (1.0 + 1.5 * u * u) : 1.0);
        return mix(c, vec3(0.50, 0.22, 0.20), inside(max(lips - 0.0050, abs(p.x) - w)));
    }
    vec3 paintFace(vec3 skinTint, vec3 at) {
        if (at.z < 0.05) return skinTint;  // the back of the head
        eyes = about(person, faceAt);
        brows = about(person, faceAt + 1);
        mouth = about(person, faceAt + 2);
        eyeForm = about(person, faceAt + 3);
        looking = about(person, faceAt + 4);
        hairTint = about(person, faceAt + 5).rgb;
        vec2 cheek = vec2(abs(at.x) - 0.235, (at.y - 0.235) * 1.6);
        vec3 c = mix(skinTint, skinTint * vec3(1.0, 0.70, 0.68), mouth.w * 0.75 * exp(-dot(cheek, cheek) * 170.0));
        c = paintMouth(paintEye(c, at.xy), at.xy);
        float x = abs(at.x) - eyeAt.x, u = x / 0.105;
        float brow = at.y - 0.585 - brows.x - brows.y * x - 0.020 * (1.0 - u * u);
        c = mix(c, hairTint * 0.55 + vec3(0.04, 0.02, 0.02),
                line(brow, brows.w * (1.15 - 0.45 * u)) * inside((abs(u) - 1.0) * 0.1));
        c = mix(c, skinTint * vec3(0.80, 0.58, 0.54),
                0.8 * inside(segment(at.xy, vec2(0.004, 0.262), vec2(0.016, 0.266)) - 0.0055));  // the nose
        return mix(c, skinTint * (0.62 + 0.4 * dot(c, vec3(0.33))), looking.z);
    }
)glsl";
