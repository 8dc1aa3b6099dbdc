// Clothes are tubes around the body. Stripes, lapels, buttons and pleats are painted on by the pattern of the surface.
#include "costume/clothes.h"

#include "costume/garments.h"

using enum Bone;

// All garments take their width from here, so of two layers at the same height the one with the
// larger `loose` lies outside. In depth `loose` is multiplied with the body's depth: 0.010 adds
// 0.0113 in front of the chest.
Girth girth(const Measures& m, float y, float loose) {
    float s = m.shoulder, chestAt = m.chest(), d = m.depth + loose;
    struct Key {
        float y, side, front, back;
    } const keys[] = {
        {m.hip - 0.060f, m.hipHalf + loose + 0.018f, 1.22f, 1.34f},
        {m.hip + 0.015f, m.hipHalf + loose + 0.012f, 1.18f, 1.30f},
        {glm::mix(m.hip, m.waist, 0.5f), glm::mix(m.hipHalf, m.waistHalf, 0.45f) + loose + 0.006f, 1.08f, 1.15f},
        {m.waist, m.waistHalf + loose + 0.004f, 0.98f, 1.00f},
        {glm::mix(m.waist, chestAt, 0.5f), glm::mix(m.waistHalf, m.chestHalf, 0.6f) + loose, 1.07f, 1.06f},
        {chestAt, m.chestHalf + loose, 1.13f, 1.12f},
        {s - 0.045f, m.shoulderHalf * 0.86f + loose * 0.6f, 1.02f, 1.08f},
        {s - 0.008f, m.shoulderHalf * 0.80f + loose * 0.5f, 0.82f, 0.95f},
        {s + 0.014f, m.shoulderHalf * 0.56f, 0.66f, 0.84f},
        {s + 0.028f, m.shoulderHalf * 0.36f, 0.58f, 0.70f}};
    // The keys have to rise in height, since the search takes the first one that isn't below y and
    // the next step divides by their distance. Below the hips and above the neck, the clamp keeps
    // the outermost key's size.
    size_t i = 1;
    while (i + 1 < std::size(keys) && keys[i].y < y) i++;
    const Key &a = keys[i - 1], &b = keys[i];
    float t = std::clamp((y - a.y) / (b.y - a.y), 0.f, 1.f);
    return {glm::mix(a.side, b.side, t), d * glm::mix(a.front, b.front, t), d * glm::mix(a.back, b.back, t)};
}

// 0 degrees is the front, 180 the back and 90 the side of positive x. The trunk is two half
// ellipses that share their width, so they join at the sides.
vec3 onTrunk(const Measures& m, float y, float degrees, float loose) {
    Girth g = girth(m, y, loose);
    float a = glm::radians(degrees), c = std::cos(a);
    return {std::sin(a) * g.side, y, c * (c > 0 ? g.front : g.back)};
}

// Layers that use this get the same bones at the same height and bend together. Halfway between
// hip and waist the spine holds 0.55 and the hips the rest; from the waist up the chest takes over
// step by step.
Grip trunkGrip(const Measures& m, float y) {
    float chestAt = m.chest();
    if (y < m.hip + 0.02f) return grip(hips);
    if (y < m.waist) return grip(spine, hips, 0.4f + 0.3f * (y - m.hip) / (m.waist - m.hip));
    if (y < chestAt) return grip(chest, spine, std::clamp((y - m.waist) / (chestAt - m.waist), 0.1f, 1.f));
    return y > m.shoulder + 0.02f ? grip(chest, neck, 0.7f) : grip(chest);
}

// `cut.hem` is measured from the hip, upwards if positive. The rings go from the hem to the neck,
// and the first one is treated specially below, so their order matters.
void addTop(Making& o, const TopCut& cut) {
    const Measures& m = o.m;
    float s = m.shoulder, chestAt = m.chest(), hem = m.hip + cut.hem;
    std::vector<float> heights = {
        m.waist, glm::mix(m.waist, chestAt, 0.5f), chestAt, s - 0.045f, s - 0.008f, s + 0.014f, s + 0.028f};
    // With the hip at 0.85 and the waist at 1.00, a hem of 0.05 ends at 0.90 and adds rings at
    // 0.90 and 0.95. A hem of 0.12 ends at 0.97, too near the waist for a ring of its own, and
    // replaces the waist's ring.
    if (hem < m.waist - 0.04f)  // a jacket covers the hips, a shirt ends in the waistband
        heights.insert(heights.begin(), {hem, glm::mix(hem, m.waist, 0.5f)});
    else
        heights.front() = hem;
    std::vector<Ring> rings;
    for (float y : heights) {
        Girth g = girth(m, y, cut.loose);
        rings.push_back({{0, y, 0}, g.side, g.front, g.back, trunkGrip(m, y), y > s + 0.02f ? 0.2f : 0.f});
    }
    if (cut.hem < 0.1f) rings.front().side += 0.003f;
    // Moves with the hips, as the clothes below it do, which would show otherwise.
    if (heights.front() < m.waist - 0.04f) rings.front().grip = grip(hips);
    size_t first = addTube(o, rings, {.sides = 16, .paint = cut.paint, .unit = m.shoulderHalf, .style = cut.style});
    // The pattern runs from 0 at the waist to 1 at the neck, wherever the hem is.
    for (size_t i = first; i < o.mesh.vertices.size(); i++) {
        Vertex& v = o.mesh.vertices[i];
        // Replaces the coordinate that `addTube` has set, so it has to come after it. Below the
        // waist the value is negative: with the waist at 1.00 and the shoulder at 1.30, a hem at
        // 0.90 gets about -0.30.
        v.paint.y = (v.position.y - m.waist) / (s + 0.028f - m.waist);
    }
}

// `along` is 0 at the shoulder joint, 1 at the elbow and 2 at the wrist; negative values reach
// from the joint into the trunk. Sleeves, bare arms and shoulder armour all come through here.
void addArm(Making& o, float side, const std::vector<ArmPoint>& points, Paint paint, float style) {
    auto arm = uint8_t(side < 0 ? leftArm : rightArm), fore = uint8_t(arm + 1);
    std::vector<Ring> rings;
    for (const ArmPoint& p : points) {
        // Upper arm and forearm differ in length, so each part of `along` is scaled by its own
        // bone. 1.5 gives the whole upper arm and half of the forearm.
        vec3 at = o.m.shoulderJoint(side) + o.m.armDirection(side) * (std::min(p.along, 1.f) * o.m.upperArm +
                                                                      std::max(p.along - 1, 0.f) * o.m.foreArm);
        // The elbow is blended like the knee in `addLeg`, and at 1 both bones hold a half. Near
        // the shoulder the chest has a share, so that the sleeve doesn't tear off the top when the
        // arm is raised.
        Grip held = p.along < 0.05f   ? grip(arm, chest, 0.6f)
                    : p.along < 0.85f ? grip(arm)
                    : p.along < 1.15f ? grip(fore, arm, (p.along - 0.85f) / 0.3f)
                                      : grip(fore);
        // Just one of the two reaches grows with `hanging`, which lets a wide sleeve droop on one
        // side instead of swelling all around.
        rings.push_back({at, p.radius, p.radius * 1.06f, p.radius * 1.06f + p.hanging, held, p.shade});
    }
    addTube(o, rings, {.sides = 8, .paint = paint, .style = style});
}

void addSleeves(Making& o, const SleeveCut& cut) {
    // `dome` is the sleeve's radius on the scale of `along`. A radius of 0.04 on an upper arm of
    // 0.25 gives 0.16, so the dome reaches one radius beyond the joint, whatever the arm's length.
    float r = 0.0385f * o.m.limb + cut.loose, dome = r / o.m.upperArm, skin = 0.031f * o.m.limb;
    // The sleeve starts as a dome that fills the shoulder. Its end is turned in, which hides the inside.
    std::vector<ArmPoint> sleeve = {{-dome, r * 0.05f},
                                    {-dome * 0.78f, r * 0.58f},
                                    {-dome * 0.35f, r * 0.92f},
                                    {dome * 0.5f, r * 1.07f},
                                    {0.55f, r * 1.02f}};
    auto add = [&](std::initializer_list<ArmPoint> more) { sleeve.insert(sleeve.end(), more); };
    switch (cut.length) {
        // The last point lies back at 0.70 behind the hem at 0.74, narrower and fully shaded. The
        // other lengths turn their ends in the same way.
        case SleeveCut::half:
            add({{0.74f, r * 1.16f}, {0.70f, r * 0.80f, 0, 1}});
            break;
        case SleeveCut::full:
            add({{0.91f, r * 0.98f},
                 {1.10f, r * 0.96f},
                 {1.6f, r * 0.90f},
                 {1.97f, r * 0.84f},
                 {1.94f, r * 0.60f, 0, 1}});
            break;
        // The bulge begins right at the shoulder, so this shape replaces the common start instead
        // of adding to it.
        case SleeveCut::puffed:
            sleeve = {{-dome, r * 0.05f}, {-dome * 0.8f, r * 0.75f}, {0.05f, r * 1.30f},
                      {0.30f, r * 1.45f}, {0.52f, r * 1.05f},        {0.50f, r * 0.8f, 0, 1}};
            break;
        case SleeveCut::wide:
            add({{0.95f, r * 1.05f, 0.012f},
                 {1.4f, r * 1.15f, 0.07f},
                 {1.88f, r * 1.2f, 0.13f},
                 {1.84f, r * 0.8f, 0.10f, 1}});
            break;
        case SleeveCut::none:
            sleeve.clear();
            break;
    }
    for (float side : {-1.f, 1.f}) {
        if (!sleeve.empty()) addArm(o, side, sleeve, cut.paint, cut.style);
        // A full sleeve hides the arm down to the wrist, so no skin is made for it. Without
        // `o.bare` no skin is made at all.
        if (cut.length == SleeveCut::full || !o.bare) continue;
        // The skin starts inside the sleeve: at 0.42 for ends near 0.50 or 0.70, and at 1.2 for a
        // wide one that ends near 1.84. That saves hidden surface and keeps skin from showing
        // through the cloth.
        float from = cut.length == SleeveCut::none ? -0.10f : cut.length == SleeveCut::wide ? 1.2f : 0.42f;
        std::vector<ArmPoint> arm = {{from, skin * 1.08f, 0, from > 0 ? 1.f : 0.f}};
        // Points before the start are dropped, or the tube would run backwards. With a wide
        // sleeve, just 1.45 and 2 remain after the start at 1.2.
        for (ArmPoint p : {ArmPoint{0.6f, skin * 1.08f}, ArmPoint{0.8f, skin * 1.04f}, ArmPoint{0.92f, skin * 0.98f},
                           ArmPoint{1.09f, skin * 0.98f}, ArmPoint{1.45f, skin * 0.92f}, ArmPoint{2, skin * 0.60f}})
            if (p.along > from) arm.push_back(p);
        addArm(o, side, arm, o.skin());
    }
}

// `high` stretches the collar upwards from its base and also chooses its form: above 1 it stays
// closed. The last ring is lower and narrower than the one before it, which folds the edge
// inwards.
void addCollar(Making& o, Paint paint, float high) {
    float r = 0.0325f * o.m.shape.height, y = o.m.shoulder + 0.012f;
    auto ring = [&](float up, float size, float shade) {
        return Ring{{0, y + up * high, -0.002f}, r * size, r * size, r * size * 0.94f, grip(chest, neck, 0.5f), shade};
    };
    size_t first =
        addTube(o, {ring(-0.012f, 1.50f, 0), ring(0.006f, 1.26f, 0), ring(0.027f, 1.12f, 0), ring(0.018f, 0.92f, 1)},
                {10, paint});
    if (high > 1) return;  // a high collar is closed in front
    // Vertices behind 0.2 r stay where they are and those from r forwards sink by the whole 36 mm,
    // so the neckline falls smoothly. At 0.6 r it is 18 mm.
    for (size_t i = first; i < o.mesh.vertices.size(); i++) {
        Vertex& v = o.mesh.vertices[i];
        v.position.y -= 0.036f * glm::smoothstep(0.2f * r, r, v.position.z);  // lower in front
    }
}

/// A sailor collar, which lies over the shoulders: a square flap behind, and two bands that meet in front.
void addSailorCollar(Making& o, float loose) {
    const Measures& m = o.m;
    float h = m.shape.height, s = m.shoulder;
    // Each number of columns is a multiple of four plus one. So one column lies exactly in the
    // middle of the back, and one on each shoulder, at -0.5 and 0.5, where the two formulas below
    // meet.
    int columns = o.detail == 0 ? 25 : o.detail == 1 ? 17 : 13, rows = o.detail == 0 ? 5 : 3;
    Sheet sheet(rows, columns, false);
    const float neckHalf = 0.36f * m.shoulderHalf, edgeHalf = 0.80f * m.shoulderHalf;
    for (int column = 0; column < columns; column++) {
        float across = float(column) / float(columns - 1) * 2 - 1;  // 0 is behind; -1 and 1 meet in front
        float side = across < 0 ? 1.f : -1.f, away = std::abs(across);
        for (int row = 0; row < rows; row++) {
            float t = float(row) / float(rows - 1);
            vec3 p;
            if (away < 0.5f) {
                // `turn` goes from 90 to 270 degrees around the back, and `back` is 1 in the
                // middle and 0 at the shoulders. The edge falls quickly between 0.12 and 0.42,
                // which gives the flap its square corners; for a person of 1.6 m it hangs 0.157
                // below the shoulder.
                float turn = 180 + across * 180, back = -std::cos(glm::radians(turn));
                float edge = glm::mix(s - 0.012f, s - 0.098f * h, glm::smoothstep(0.12f, 0.42f, back));
                p = onTrunk(m, glm::mix(s + 0.030f, edge, t), turn, loose + 0.007f + 0.004f * t);
            } else {  // from the shoulder down to the knot
                // `u` is 1 on the shoulder and 0 at the knot. At 1 the heights are those of the
                // flap's edge, s + 0.030 and s - 0.012, so the halves join. At 0 both ends of a
                // row have x = 0, so the bands meet in the middle.
                float u = 2 - 2 * away,
                      x = glm::mix(neckHalf * std::min(1.f, u * 1.25f), edgeHalf * std::pow(u, 0.85f), t);
                float y = glm::mix(glm::mix(s - 0.074f * h, s + 0.030f, std::min(1.f, u * 1.3f)),
                                   glm::mix(s - 0.116f * h, s - 0.012f, std::pow(u, 1.4f)), t);
                Girth g = girth(m, y, loose + 0.007f + 0.004f * t);
                // Finds the depth on the front ellipse from the distance aside: halfway out, it is
                // 0.87 of the front reach. The limit keeps the root from getting a negative number
                // when x is wider than the body there.
                float aside = std::min(1.f, x / g.side);
                p = {side * x, y, g.front * std::sqrt(1 - aside * aside) + 0.003f};
            }
            // Keeps the collar within the shoulders after it has been widened by 4%.
            p.x = std::clamp(p.x * 1.04f, -m.shoulderHalf * 0.98f, m.shoulderHalf * 0.98f);
            p.y += 0.009f * glm::smoothstep(s - 0.05f, s, p.y);  // lies on top of the shoulders
            // Bones are chosen no lower than 5 cm below the shoulder. The long flap therefore
            // hangs from the shoulders as one piece and doesn't bend with the spine.
            sheet.at(row, column) = makePoint(p, {across, t, 0}, trunkGrip(m, std::max(p.y, s - 0.05f)),
                                              o.cloth(colour::topSecond, Surface::sailor));
        }
    }
    sheet.findNormals();
    sheet.addTo(o.mesh);
}

// `down` is the distance of the knot below the shoulder in metres. `loose` should be that of the
// garment beneath, because the knot is placed 1 cm in front of that surface.
void addBow(Making& o, uint8_t tint, float size, float down, float loose) {
    if (o.detail > 1) return;
    float y = o.m.shoulder - down;
    vec3 knot = onTrunk(o.m, y, 0, loose) + vec3(0, 0, 0.010f);
    Paint paint = o.cloth(tint);
    Grip held = grip(chest);
    // Each side gets a loop and a hanging tail that start next to the knot. The knot itself comes
    // last and covers their ends. `size` scales positions and widths but leaves the thickness of
    // the cloth as it is.
    for (float side : {-1.f, 1.f}) {
        auto at = [&](float x, float up, float z) { return knot + vec3(side * x, up, z) * size; };
        addTube(o,
                {{at(0.004f, 0, 0), 0.008f * size, 0.006f, 0.006f, held},
                 {at(0.034f, 0.004f, 0.004f), 0.021f * size, 0.008f, 0.005f, held},
                 {at(0.050f, 0.002f, -0.002f), 0.019f * size, 0.003f, 0.003f, held}},
                {5, paint});
        addTube(o,
                {{at(0.004f, 0, 0), 0.007f * size, 0.004f, 0.004f, held},
                 {at(0.022f, -0.062f, 0.006f), 0.013f * size, 0.003f, 0.003f, held}},
                {4, paint});
    }
    addTube(o,
            {{knot + vec3(0, -0.012f, 0.004f) * size, 0.010f * size, 0.010f, 0.004f, held},
             {knot + vec3(0, 0.012f, 0.004f) * size, 0.010f * size, 0.010f, 0.004f, held}},
            {5, paint});
}

/// A cross-section of a skirt. `down` is 0 at the waist, 1 at the knee and 2 at the floor.
static Ring skirtRing(const Measures& m, float down, float flare) {
    // Widens slowly at first and reaches 1 at the knee: halfway it is 0.43. Below the knee it
    // grows by just 0.35 down to the floor, and values above 1 carry the mix on past the flare.
    float wide = down < 1 ? down * (0.72f + 0.28f * down) : 1 + (down - 1) * 0.35f, d = m.depth;
    float y = down < 1 ? glm::mix(m.waist + 0.012f, m.knee + 0.005f, down) : glm::mix(m.knee + 0.005f, 0.f, down - 1);
    Ring ring{{0, y, 0},
              glm::mix(m.waistHalf + 0.006f, m.hipHalf + 0.012f + flare, wide),
              glm::mix(d * 0.98f, d * 1.24f + flare, wide),
              glm::mix(d, d * 1.40f + flare, wide),
              y < m.hip + 0.03f ? grip(skirt) : trunkGrip(m, y)};
    if (down > 0.05f) {  // never narrower than the hips it covers
        // Below the hips the comparison still uses the height of the hips, so a skirt with little
        // flare falls straight down and doesn't follow the legs inwards. The waist is left out so
        // that it can stay tight.
        Girth g = girth(m, std::max(y, m.hip - 0.03f), 0);
        ring.side = std::max(ring.side, g.side);
        ring.front = std::max(ring.front, g.front);
        ring.back = std::max(ring.back, g.back);
    }
    return ring;
}

// Rings go from the hem up to the waist. A length of 1.8 adds rings at 1.8, 1.48 and 1.16 before
// the fixed ones. Up to 1 the length goes down to the next fixed step, so 0.7 gives a skirt of
// 0.62.
void addSkirt(Making& o, const SkirtCut& cut) {
    std::vector<Ring> rings;
    if (cut.length > 1)
        rings = {skirtRing(o.m, cut.length, cut.flare), skirtRing(o.m, 0.4f + cut.length * 0.6f, cut.flare),
                 skirtRing(o.m, 0.8f + cut.length * 0.2f, cut.flare)};
    for (float down : {1.f, 0.88f, 0.62f, 0.38f, 0.17f, 0.f})
        if (down <= cut.length) rings.push_back(skirtRing(o.m, down, cut.flare));
    // Without the waist's ring the skirt ends at 0.17. At least one ring has to remain, because
    // the lining starts from the first.
    if (cut.low) rings.pop_back();  // a blouse hangs over the top of the skirt
    addTube(o, rings,
            {.sides = 20,
             .paint = cut.paint,
             .unit = o.m.hipHalf,
             .pleats = o.detail ? 0 : cut.pleats,
             .style = cut.style});
    // A lining closes the skirt at the hem.
    Ring edge = rings.front();
    // The lining is a disc from the middle to a ring 1 cm above the hem and 4 mm inside the skirt.
    // It has the same sides and pleats as the skirt, so that its rim follows the folds without
    // coming through them.
    edge.centre.y += 0.01f;
    for (float* wide : {&edge.side, &edge.front, &edge.back}) *wide -= 0.004f;
    Ring middle = edge;
    middle.side = middle.front = middle.back = 0;
    middle.shade = edge.shade = 0.3f;
    Paint lining = cut.paint;
    lining.surface = Surface::thin;
    addTube(o, {middle, edge}, {.sides = 20, .paint = lining, .pleats = o.detail ? 0 : cut.pleats, .level = true});
}

/// Lights the upper part of trousers like the legs below it, so that no edge shows between them.
static void blendIntoLegs(Making& o, size_t first) {
    // Only normals that point down are changed: their vertical part becomes 0 and the rest is
    // scaled up again. Everything from `first` to the end of the mesh is touched, so this has to
    // run before the legs are added.
    for (size_t i = first; i < o.mesh.vertices.size(); i++) {
        vec3& normal = o.mesh.vertices[i].normal;
        normal = normalized({normal.x, std::max(normal.y, 0.f), normal.z});
    }
}

/// Shorts. They are also the lower half of the sports suit that everybody wears below their other clothes.
void addShorts(Making& o, Paint paint, float length, float loose) {
    const Measures& m = o.m;
    // The palette number in a paint is one more than the colour's index. Shorts in this colour are
    // worn below other clothes and are made 7% slimmer.
    const bool under = paint.palette == colour::under + 1;
    const float d = m.depth * (under ? 0.93f : 1.f), side = m.hipHalf * (under ? 0.93f : 1.f);
    // The lower hips follow the middle of both thighs. Otherwise a corner would stick out when a person bows.
    size_t first =
        addTube(o,
                {{{0, m.hip - 0.095f, 0}, side * 0.55f, d * 0.70f, d * 0.80f, grip(seat)},
                 {{0, m.hip - 0.045f, 0}, side * 1.04f + loose, d * 1.08f, d * 1.14f, grip(seat, hips, 0.6f)},
                 {{0, m.hip + 0.03f, 0}, side + loose * 0.6f, d * 1.10f, d * 1.20f, grip(hips)},
                 {{0, m.waist + 0.01f, 0},
                  m.waistHalf * (under ? 0.9f : 0.96f),  // narrower than any shirt over it
                  d * 0.90f,
                  d * 0.92f,
                  grip(hips, spine, 0.6f)}},
                {12, paint});
    blendIntoLegs(o, first);
    // `length` counts up from the hip on the scale of `addLeg`: 0.5 ends at 1.5, halfway up the
    // thigh. The first point lies above the end and is narrower, so the cuff is turned in.
    float end = 2 - length, cuff = 0.060f + loose * 0.6f;
    std::vector<LegPoint> leg = {{end + 0.03f, cuff * 0.8f},
                                 {end, cuff},
                                 {glm::mix(end, 1.8f, 0.5f), 0.066f + loose * 0.5f},
                                 {1.82f, 0.070f + loose * 0.3f, 0.014f},  // flush with the hips
                                 {2.04f, 0.050f}};
    // The two points of the cuff may be up to 0.051 wide and the others 0.046. The extra depth
    // that makes other shorts flush with the hips is dropped, too.
    if (under)  // slim, so that a thigh doesn't go through the skirt when it swings forward
        for (size_t i = 0; i < leg.size(); i++)
            leg[i].radius = std::min(leg[i].radius, i < 2 ? 0.051f : 0.046f), leg[i].deep = 0;
    for (float side : {-1.f, 1.f}) addLeg(o, side, leg, paint, 8);
}

/// Shorts for below a skirt. They are slim, so that they don't go through it in any pose.
void addShortsBelowSkirt(Making& o) {
    if (o.detail) return;
    // The first point lies inside the hem at 1.42, and the last one has no radius, which closes
    // the tube at the top. There is no part for the hips, as the skirt covers them.
    for (float side : {-1.f, 1.f})
        addLeg(o, side, {{1.45f, 0.046f}, {1.42f, 0.053f}, {1.50f, 0.053f}, {1.60f, 0}}, o.cloth(colour::under), 7);
}

void addTrousers(Making& o, Paint paint, float style, float loose) {
    const Measures& m = o.m;
    float d = m.depth;
    // The hips get a plain surface, and just the legs carry the paint's own pattern and style.
    Paint plain = paint;
    plain.surface = Surface::plain;
    const float over = o.bare ? 0 : 0.011f;  // metres; trousers that are worn over a body need room for it
    // From here on `loose` contains the extra room, and the legs get it through that. The hip
    // rings add `over` themselves, and the waist ring drops by three times as much, 33 mm, to stay
    // below the shirt.
    loose += over;
    size_t first = addTube(
        o,
        {{{0, m.hip - 0.095f, 0}, m.hipHalf * 0.55f, d * 0.70f, d * 0.80f, grip(seat, hips, 1)},
         {{0, m.hip - 0.045f, 0}, m.hipHalf * 1.06f + over, d * 1.10f + over, d * 1.16f + over, grip(seat, hips, 0.6f)},
         {{0, m.hip + 0.03f, 0}, m.hipHalf + 0.004f + over / 2, d * 1.12f + over / 2, d * 1.22f + over / 2, grip(hips)},
         {{0, m.waist + 0.01f - over * 3, 0},  // here the shirt lies over the trousers
          m.waistHalf + (o.bare ? -0.012f : -0.002f),
          d * (o.bare ? 0.83f : 0.93f),
          d * (o.bare ? 0.85f : 0.95f),
          grip(hips, spine, 0.6f)}},
        {12, plain});
    blendIntoLegs(o, first);
    // The legs end at 2.04 with a narrow ring inside the hips, which hides their open tops. The
    // radii at 1.5 and 1.80 take less of `loose`, so wide legs still meet the hips.
    for (float side : {-1.f, 1.f})
        addLeg(o, side,
               {{-0.09f, 0.052f + loose},
                {0.08f, 0.051f + loose},
                {0.5f, 0.054f + loose},
                {0.92f, 0.056f + loose},
                {1.08f, 0.059f + loose},
                {1.5f, 0.071f + loose * 0.5f + over * 0.5f, 0.004f},
                {1.80f, 0.072f + over, 0.014f},  // flush with the hips
                {2.04f, 0.050f}},
               paint, 9, style);
}

// `sockTop` is on the scale of `addLeg`. Below 0.1 there are no socks, and from 1.4 on they count
// as tights, which get no edge and leave no skin to draw.
void addLegs(Making& o, float sockTop, bool bareFeet) {
    constexpr LegPoint bare[] = {{-0.12f, 0.027f}, {0.05f, 0.028f}, {0.3f, 0.035f}, {0.62f, 0.0445f},
                                 {0.92f, 0.042f},  {1.08f, 0.045f}, {1.5f, 0.050f}};
    constexpr LegPoint covered[] = {{-0.12f, 0.029f}, {0.05f, 0.029f},  {0.3f, 0.036f}, {0.62f, 0.0462f},
                                    {0.92f, 0.0435f}, {1.08f, 0.0465f}, {1.5f, 0.0520f}};
    const bool hasSocks = sockTop >= 0.1f, areTights = sockTop >= 1.4f;
    std::vector<LegPoint> skin, sock;
    if (hasSocks)  // the skin starts inside the socks
        skin.push_back({sockTop - 0.05f, sockTop < 0.5f ? 0.030f : sockTop < 1 ? 0.041f : 0.046f});
    // For socks up to 0.9 the skin starts at 0.85 with a radius of 0.041, under an edge of 0.0455,
    // and goes on at 1.08. The point at 0.92 is skipped because it is too near the edge.
    for (LegPoint p : bare)
        if (!hasSocks || p.height > sockTop + 0.1f) skin.push_back(p);
    for (LegPoint p : covered)
        if (p.height < sockTop - 0.08f) sock.push_back(p);
    // Two points close together make a firm edge at the top of the sock, a little wider than the
    // skin that starts inside it.
    if (!areTights) {
        const float edge = sockTop < 0.5f ? 0.036f : sockTop < 1 ? 0.0455f : 0.0515f;
        sock.insert(sock.end(), {{sockTop - 0.03f, edge}, {sockTop, edge - 0.0005f}});
    }
    for (float side : {-1.f, 1.f}) {
        if (o.bare && !areTights) addLeg(o, side, skin, o.skin());
        if (hasSocks) addLeg(o, side, sock, o.cloth(colour::socks));
        if (o.bare && bareFeet) addShoe(o, side, o.skin(), 0);
    }
}

/// An apron that hangs to the knee, with a bib and two straps around the neck. The clothes below it are `loose` metres
/// wider than the body.
void addApron(Making& o, float flare, float loose, bool frilled) {
    const Measures& m = o.m;
    struct Row {
        // `up` goes from 0 at the hem to 1 at the neck. `reach` is how far a row goes around the body, in radians.
        float up, y, half, deep, reach;
        Grip held;
    };
    // These rows take their shape from `skirtRing`, so `flare` has to be that of the skirt below.
    // 1.2566 radians are 72 degrees; spread over four columns that is 18 degrees, one of the
    // skirt's 20 sides.
    auto front = [&](float up, float down) {
        Ring r = skirtRing(m, down, flare);
        return Row{up, r.centre.y, r.side + (down < 0.4f ? 0.018f : 0.012f), r.front + 0.020f, 1.2566f, r.grip};
    };
    // Above the waist the apron follows the trunk with `loose`. A smaller reach in each row makes
    // the bib narrower towards the neck.
    auto bib = [&](float up, float y, float reach, Bone bone) {
        const Girth g = girth(m, y, loose);
        return Row{up, y, g.side, g.front, reach, grip(bone)};
    };
    // The apron's corners lie on those of the skirt. Otherwise the skirt would go through the apron when a leg swings
    // forward.
    const Row rows[8] = {front(0, 0.88f),
                         front(0.14f, 0.62f),
                         front(0.27f, 0.38f),
                         front(0.37f, 0.17f),
                         front(0.42f, 0.06f),
                         bib(0.6f, m.waist + 0.03f, 1.25f, spine),
                         bib(0.8f, m.chest() - 0.03f, 0.70f, chest),
                         bib(1, m.shoulder - 0.060f, 0.55f, chest)};
    Sheet sheet(8, 9, false);
    for (int row = 0; row < 8; row++)
        for (int column = 0; column < 9; column++) {
            const Row& r = rows[row];
            // `across` goes from -1 to 1 with column 4 in the middle. The angle has the opposite
            // sign, so column 0 lies on the side of positive x.
            float across = float(column) / 4 - 1, angle = -across * r.reach;
            vec3 p{std::sin(angle) * r.half, r.y, std::cos(angle) * r.deep};
            sheet.at(row, column) =
                makePoint(p, {across, r.up, 0}, r.held, o.cloth(colour::extra, Surface::apron), 0, frilled);
        }
    sheet.findNormals();
    sheet.addTo(o.mesh);
    if (o.detail > 1) return;
    for (float side : {-1.f, 1.f}) {
        // Places the strap on the front of the body, 46 mm aside. It starts 68 mm below the
        // shoulder, 8 mm under the upper edge of the bib, so that no gap shows between them.
        auto ring = [&](float up) {
            const Girth g = girth(m, m.shoulder + up, loose);
            const float x = 0.046f, aside = std::min(0.95f, x / g.side);
            return Ring{{side * x, m.shoulder + up, g.front * std::sqrt(1 - aside * aside)},
                        frilled ? 0.020f : 0.011f,
                        0.004f,
                        0.004f,
                        grip(chest)};
        };
        Ring neck = ring(0.030f);
        // The last ring is moved back from the chest to the side of the neck, so the strap goes
        // over the shoulder instead of straight up.
        neck.centre.z = m.depth * 0.10f + 0.010f;
        addTube(o, {ring(-0.068f), ring(-0.020f), ring(0.012f), neck}, {4, o.cloth(colour::extra)});
    }
}

/// A broad belt, for a festival robe or a soldier.
void addBelt(Making& o, uint8_t tint, float low, float high, float loose, bool knot) {
    const Measures& m = o.m;
    std::vector<Ring> rings;
    // The outer two rings are 6 mm closer to the body than the inner ones, which gives the belt
    // rounded edges and closes the gap to the robe. `low` and `high` are measured from the waist.
    for (float t : {0.f, 0.02f, 0.98f, 1.f}) {
        float y = glm::mix(m.waist + low, m.waist + high, t);
        Girth g = girth(m, y, loose - (t == 0 || t == 1 ? 0.006f : 0.f));
        rings.push_back({{0, y, 0}, g.side, g.front, g.back, trunkGrip(m, y)});
    }
    addTube(o, rings, {14, o.cloth(tint)});
    if (!knot || o.detail > 1) return;
    float y = m.waist + (low + high) / 2;
    // The knot sits at the back. Both halves start from the same point a little behind the belt's
    // surface and are held by the spine, so they stay together.
    vec3 at = onTrunk(m, y, 180, loose);
    for (float side : {-1.f, 1.f})
        addTube(o,
                {{at + vec3(0, 0, -0.010f), 0.018f, 0.014f, 0.014f, grip(spine)},
                 {at + vec3(side * 0.055f, 0.012f, -0.022f), 0.042f, 0.016f, 0.012f, grip(spine)},
                 {at + vec3(side * 0.088f, 0.004f, -0.012f), 0.036f, 0.004f, 0.004f, grip(spine)}},
                {6, o.cloth(tint)});
}

/// The breastplate, shoulder pieces and knee guards of an officer.
void addArmour(Making& o) {
    const Measures& m = o.m;
    Paint plate = o.cloth(colour::extra, Surface::apron);
    std::vector<Ring> rings;
    // The plate stands 22 mm off the body, but just 8 mm at its first and last ring, so its edges
    // bend towards the clothes.
    for (float t : {0.f, 0.03f, 0.4f, 0.75f, 0.97f, 1.f}) {
        float y = glm::mix(m.waist - 0.005f, m.shoulder - 0.020f, t);
        Girth g = girth(m, y, 0.022f - (t == 0 || t == 1 ? 0.014f : 0.f));
        // Limits the width to the chest plus 26 mm, so that the plate doesn't spread with the
        // shoulders and get into the arms.
        rings.push_back({{0, y, 0}, std::min(g.side, m.chestHalf + 0.026f), g.front, g.back, trunkGrip(m, y)});
    }
    addTube(o, rings, {.sides = 14, .paint = plate, .unit = m.shoulderHalf, .style = 2});
    for (float side : {-1.f, 1.f}) {
        // The same dome as in `addSleeves`, but with a larger radius. It covers a sleeve as long
        // as 0.0385 * limb plus the sleeve's looseness stays below this radius.
        float r = 0.052f * m.limb, dome = r / m.upperArm;
        addArm(o, side,
               {{-dome, r * 0.1f},
                {-dome * 0.75f, r * 0.78f},
                {dome * 0.1f, r * 1.10f},
                {0.36f, r * 1.12f},
                {0.34f, r * 0.8f, 0, 1}},
               o.cloth(colour::extra));
        // The knee guards are left out on coarse levels. They reach from 0.86 to 1.13 around the
        // knee at 1, with narrower ends that sink into the leg.
        if (o.detail > 1) continue;
        addLeg(o, side, {{0.86f, 0.046f}, {0.90f, 0.058f}, {1.08f, 0.060f}, {1.13f, 0.048f}},
               o.cloth(colour::extraSecond), 8);
    }
}
