#include "engine/render/figures/person_glsl.h"

// On jackets and shirts paint.x counts half shoulder widths and paint.y runs from the waist (0) to the neck (1).
// `style` has the numbers of garments.cpp.
constinit const Glsl glsl::cloth = R"glsl(
    const float buttons = 0.0, tie = 1.0, insert = 2.0, doubleRow = 3.0, highCollar = 4.0, blank = 5.0;
    const float checked = 0.0, pleated = 1.0, hemLines = 2.0, smoothHem = 3.0, frills = 4.0, seamless = 5.0;

    bool is(float wanted) { return abs(style - wanted) < 0.5; }
    vec3 addButtons(vec3 c, vec3 button, float x, float first, float apart, int count) {
        for (int i = 0; i < count; i++)
            c = mix(c, button, inside(length((paint.xy - vec2(x, first - apart * float(i))) * vec2(1.0, 1.55)) - 0.042));
        return c;
    }
    vec3 addTie(vec3 shirtTint, vec3 tieTint, float end) {
        float halfWidth = mix(0.105, 0.060, smoothstep(end, 0.9, paint.y));
        return is(tie) ? mix(shirtTint, tieTint, inside(abs(paint.x) - halfWidth) * step(end, paint.y)) : shirtTint;
    }
    /// A neckline that opens from `bottom` upwards and shows the clothes below.
    vec3 openFront(vec3 jacket, vec3 below, float bottom, float width) {
        float edge = abs(paint.x) - (paint.y - bottom) * width, above = step(bottom, paint.y);
        vec3 c = mix(jacket, below, inside(edge) * above);
        return mix(c, jacket * 0.62, mix(line(paint.x - 0.02, 0.010), line(edge, 0.012), above));
    }
    vec3 paintBlazer(vec3 c, vec3 below, vec3 accent) {
        vec3 seam = c * 0.62, gold = vec3(0.88, 0.73, 0.42);
        if (is(blank)) return c;
        if (is(highCollar)) {
            c = mix(c, seam, line(paint.x - 0.02, 0.012));
            c = mix(c, seam, line(paint.y - 0.60, 0.012) * step(abs(paint.x - 0.52), 0.13));
            return addButtons(c, accent, 0.0, 0.90, 0.24, 5);
        }
        float lapel = abs(paint.x) - (paint.y - 0.34) * 0.55 - 0.20 * smoothstep(0.28, 1.0, paint.y) - 0.03;
        vec3 jacket = openFront(c, addTie(below, accent, 0.2), 0.34, 0.55);
        jacket = mix(jacket, seam, line(lapel, 0.010) * step(0.32, paint.y));
        jacket = mix(jacket, seam, line(paint.y - 0.60, 0.012) * step(abs(paint.x - 0.52), 0.13));  // breast pocket
        jacket = mix(jacket, seam, line(paint.y + 0.20, 0.014) * step(abs(abs(paint.x) - 0.52), 0.17));  // side pockets
        if (is(doubleRow)) return addButtons(addButtons(jacket, gold, 0.22, 0.22, 0.22, 3), gold, -0.22, 0.22, 0.22, 3);
        return addButtons(jacket, gold, 0.0, 0.24, 0.24, 2);
    }
    vec3 paintShirt(vec3 c, vec3 second, vec3 accent) {
        vec3 seam = c * vec3(0.80, 0.82, 0.90);
        if (is(blank)) return c;
        if (is(insert)) return mix(c, tint(5), inside(abs(paint.x) - (paint.y - 0.52) * 0.62) * step(0.52, paint.y));
        c = mix(c, seam, (is(tie) ? 0.0 : 1.0) * line(abs(paint.x) - 0.075, 0.008));
        vec2 p = vec2(abs(paint.x), paint.y), tip = vec2(0.24, 0.74);  // the points of the collar
        c = mix(c, c * vec3(0.62, 0.65, 0.76),
                inside(min(segment(p, vec2(0.05, 0.97), tip), segment(p, tip, vec2(0.46, 0.95))) - 0.014));
        if (!is(tie)) return addButtons(c, seam * 0.8, 0.0, 0.70, 0.22, 4);
        c = mix(c, seam, line(paint.x - 0.15, 0.010) * step(paint.y, 0.72));
        return addTie(addButtons(c, seam * 0.7, 0.0, 0.20, 0.22, 2), accent, 0.32);
    }
    vec3 paintCardigan(vec3 c, vec3 below) {
        c *= 0.965 + 0.035 * smoothstep(-0.3, 0.3, sin(atan(paint.x, paint.z) * 46.0));  // ribs
        if (paint.z < 0.0) return c;
        if (is(insert)) return mix(c, tint(5), inside(abs(paint.x) - (paint.y - 0.52) * 0.62) * step(0.52, paint.y));
        if (is(blank)) {  // a hooded top: a pouch and two cords
            c = mix(c, c * 0.74, line(max(abs(paint.x) - 0.46, abs(paint.y + 0.10) - 0.16), 0.014));
            return mix(c, vec3(0.95), line(abs(paint.x) - 0.10, 0.016) * step(0.62, paint.y));
        }
        return addButtons(openFront(c, below, 0.42, 0.52), vec3(0.45, 0.30, 0.22), 0.0, 0.30, 0.24, 3);
    }
    vec3 paintKnit(vec3 c, vec3 below, vec3 accent) {
        vec3 ribs = c * (0.95 + 0.05 * smoothstep(-0.3, 0.3, sin(atan(paint.x, paint.z) * 40.0)));
        if (paint.z < 0.0) return ribs;
        float edge = abs(paint.x) - (paint.y - 0.46) * 0.56;
        c = mix(ribs, addTie(below, accent, 0.3), inside(edge) * step(0.46, paint.y));
        return mix(c, accent, line(edge - 0.05, 0.022) * step(0.42, paint.y));
    }
    vec3 paintTrack(vec3 c, vec3 second, vec3 accent) {
        bool front = paint.z > 0.0;
        if (is(blank)) {  // a gym shirt, with a trimmed neck and a name tag
            c = mix(c, second, inside(0.93 - paint.y));
            return front ? mix(c, second, 0.8 * inside(max(abs(paint.x - 0.42) - 0.16, abs(paint.y - 0.58) - 0.05))) : c;
        }
        if (is(insert)) {  // a swim shirt, with panels at the sides
            c = mix(c, accent, line(abs(paint.x) - 0.66, 0.030));
            c = mix(c, second, inside(0.70 - abs(paint.x)) * inside(paint.y - 0.62));
            return front ? mix(c, vec3(0.92), line(paint.x, 0.014) * step(0.35, paint.y)) : c;
        }
        c = mix(mix(c, second, inside(0.62 - paint.y)), accent, line(paint.y - 0.62, 0.030));
        return front ? mix(c, vec3(0.92), line(paint.x, 0.014)) : c;  // the zip
    }
    vec3 paintSkirt(vec3 c, vec3 second, vec3 accent) {
        if (is(seamless)) return c;
        float around = atan(paint.x, paint.z) * 12.0 / 3.14159, across = abs(fract(around) - 0.5), wide = fwidth(around);
        if (wide > 3.0) wide = 0.0;  // at the seam, where the angle jumps
        if (is(checked)) {
            c = mix(c, second, 0.55 * (1.0 - smoothstep(0.10, 0.12 + wide, across)));
            c = mix(c, second,
                    0.55 * (line(paint.y - 0.16, 0.020) + line(paint.y - 0.42, 0.020) + line(paint.y - 0.68, 0.020)));
            c = mix(c, accent, 0.9 * line(paint.y - 0.045, 0.008));
        }
        if (is(hemLines)) c = mix(c, accent, 0.9 * (line(paint.y - 0.06, 0.014) + line(paint.y - 0.11, 0.006)));
        if (is(frills)) {
            float wave = 0.09 + 0.018 * cos(around * 6.2832 * 1.5);
            c = mix(c, second, inside(paint.y - wave));
            c = mix(c, second * 0.86, line(paint.y - wave, 0.008));
            return mix(c, c * 0.90, smoothstep(0.3, 0.5, across) * smoothstep(1.0, 0.5, paint.y));
        }
        if (is(smoothHem)) return c * (1.0 - 0.10 * smoothstep(0.36, 0.5, across) * smoothstep(0.9, 0.2, paint.y));
        return c * (1.0 - 0.22 * smoothstep(0.36, 0.5, across) * smoothstep(1.0, 0.6, paint.y));  // pleats
    }
    vec3 paintSailor(vec3 c) {  // two lines along the edge of the collar
        vec3 stripe = dot(c, vec3(0.33)) > 0.72 ? c * 0.55 : vec3(0.97);
        return mix(c, stripe, line(paint.y - 0.84, 0.030) + line(paint.y - 0.70, 0.018));
    }
    vec3 paintApron(vec3 c, vec3 second, vec3 accent) {
        if (is(2.0)) {  // a breastplate
            c = mix(c, c * 0.70,
                    line(paint.y - 0.44 - 0.10 * abs(paint.x), 0.012) + line(paint.x, 0.010) * step(0.44, paint.y));
            c = mix(c, accent, inside(length((paint.xy - vec2(0.42, 0.74)) * vec2(1.0, 0.8)) - 0.075) * step(0.0, paint.z));
            return c * (0.94 + 0.10 * smoothstep(0.2, 0.9, paint.y));
        }
        if (is(1.0)) {  // frills on all sides
            float wave = 0.84 + 0.05 * cos(paint.y * 60.0);
            c = mix(c, second, inside(wave - abs(paint.x)));
            return mix(c, second * 0.9, line(abs(paint.x) - wave, 0.02));
        }
        c = mix(c, accent, line(abs(paint.x) - 0.93, 0.025));
        return mix(c, c * 0.72, line(max(abs(paint.x) - 0.42, abs(paint.y - 0.27) - 0.055), 0.010));  // the pocket
    }
    vec3 flowersOn(vec3 c, vec2 at, vec3 petals, vec3 heart) {
        vec2 cell = floor(at), p = fract(at) - 0.5 - 0.22 * (vec2(hash(cell), hash(cell + 7.0)) - 0.5);
        float a = atan(p.y, p.x) * 2.5, r = length(p), edge = fwidth(r) + 0.01;
        if (edge > 0.5) return c;
        c = mix(c, petals, 1.0 - smoothstep(-edge, edge, r - 0.19 - 0.07 * abs(cos(a))));
        return mix(c, heart, 1.0 - smoothstep(-edge, edge, r - 0.07));
    }
    vec3 paintRobe(vec3 c, vec3 second, vec3 accent) {
        bool below = style > 9.5;
        if (is(1.0) || is(11.0))
            c = flowersOn(c, vec2(atan(paint.x, paint.z) * 2.6, paint.y * (below ? 24.0 : 6.0)), accent, second);
        if (paint.z < 0.0) return c;
        if (below) return mix(c, c * 0.66, line(paint.x - 0.16 - 0.12 * paint.y, 0.014));  // the left side lies on top
        float left = paint.x * 0.62 + (0.96 - paint.y) * 0.62 - 0.32,
              right = -paint.x * 0.62 + (0.96 - paint.y) * 0.62 - 0.32;
        vec3 collar = is(2.0) ? c * 0.93 : second;
        float chest = inside(max(-min(left, right) - 1.0, max(left, right)));
        c = mix(c, collar, line(right, 0.055) * inside(paint.x - 0.02) * step(0.0, paint.y));
        c = mix(c, collar, line(left, 0.055) * step(0.0, paint.y));
        c = mix(c, c * 0.72, (line(left - 0.062, 0.007) + line(left + 0.062, 0.007)) * step(0.0, paint.y));
        return mix(c, vec3(0.96, 0.95, 0.94), chest);
    }

    vec3 painted(vec3 c) {
        if (surface == face) return paintFace(c, paint);
        if (surface == hair)  // strands differ a little, and are darker at their edges
            return c * (0.97 + 0.06 * paint.z) *
                   (1.0 - 0.20 * smoothstep(0.70, 1.0, abs(paint.x)) * max(0.0, 1.0 - soft * 3.0));
        if (surface == shoe) {
            bool white = dot(c, vec3(0.33)) > 0.72;  // indoor shoes, with toe, strap and sole of coloured rubber
            vec3 rubber = white ? vec3(0.25, 0.47, 0.62) : c * 0.45 + 0.05;
            if (white) c = mix(c, rubber, max(smoothstep(0.78, 0.80, paint.y), line(paint.y - 0.48, 0.035)));
            return paint.z < -0.62 ? rubber : c;
        }
        if (surface == sleeve) {
            c = mix(c, c * 0.62, line(paint.y - 0.90, 0.006));  // the cuff
            return is(1.0) ? mix(c, vec3(0.97), line(paint.y - 0.86, 0.010) + line(paint.y - 0.83, 0.006)) : c;
        }
        if (surface == trackLeg) return mix(c, tint(2), line(paint.z, 0.09));
        if (surface == sailor) return paintSailor(c);
        if (surface == blazer) return paint.z > 0.0 ? paintBlazer(c, tint(1), tint(2)) : c;
        if (surface == shirt) return paint.z > 0.0 ? paintShirt(c, tint(1), tint(2)) : c;
        if (surface == cardigan) return paintCardigan(c, tint(1));
        if (surface == knit) return paintKnit(c, tint(1), tint(2));
        if (surface == track) return paintTrack(c, tint(1), tint(2));
        if (surface == skirt) return paintSkirt(c, tint(1), tint(2));
        if (surface == apron) return paintApron(c, tint(1), tint(2));
        if (surface == robe) return paintRobe(c, tint(1), tint(2));
        return c;
    }
)glsl";
