// The visible parts of the body: head, neck, hands and legs.
#include "costume/garments.h"

using enum Bone;

namespace {
// The shape of a head in head heights, from the chin up: height, centre, half width, reach to the front and to the
// back. Hair covers the skull above.
constexpr float profile[][5] = {{-0.004f, 0.200f, 0.004f, 0.004f, 0.004f}, {0.004f, 0.200f, 0.070f, 0.082f, 0.12f},
                                {0.032f, 0.170f, 0.150f, 0.148f, 0.17f},   {0.090f, 0.110f, 0.246f, 0.236f, 0.25f},
                                {0.175f, 0.040f, 0.336f, 0.326f, 0.32f},   {0.290f, 0.000f, 0.392f, 0.374f, 0.37f},
                                {0.450f, 0.000f, 0.415f, 0.390f, 0.44f},   {0.680f, 0.000f, 0.400f, 0.376f, 0.45f},
                                {0.840f, 0.000f, 0.315f, 0.300f, 0.36f}};
// `onFace` and the tube of `addHead` share this value, so that points from `onFace` follow the
// same rounding as the mesh. As an exponent of 0.86 it pushes a sine of 0.5 out to about 0.55.
constexpr float flatness = 0.14f;
}  // namespace

// Works in head heights from the chin, not in metres: a caller scales the result by the head's
// height and adds the chin, as `addHead` does for its rings. 0 degrees is straight ahead, 90 is
// towards positive x, and `above` lifts the point off the skin.
vec3 onFace(float degrees, float y, float above) {
    // Starts at 1 so that there is a lower row to blend with. For y = 0.1 it stops at the row of
    // 0.175, and t becomes 0.01 / 0.085, about 0.12. Heights beyond the table get its first or
    // last row through the clamp, though y itself is returned unchanged.
    size_t i = 1;
    while (i + 1 < std::size(profile) && profile[i][0] < y) i++;
    const auto &low = profile[i - 1], &high = profile[i];
    const float t = std::clamp((y - low[0]) / (high[0] - low[0]), 0.f, 1.f);
    auto at = [&](int k) { return glm::mix(low[k], high[k], t); };
    // The sign is taken off and put back because a negative number to a fractional power is not a
    // number.
    auto flatten = [](float x) { return std::copysign(std::pow(std::abs(x), 1 - flatness), x); };
    const float aside = std::sin(glm::radians(degrees)), ahead = std::cos(glm::radians(degrees));
    // The front and the back of the head have different reaches. Both halves meet at the sides
    // without a step, as `ahead` is 0 there.
    return {flatten(aside) * (at(2) + above), y, at(1) + flatten(ahead) * (at(ahead > 0 ? 3 : 4) + above)};
}

void addHead(Making& o) {
    float h = o.m.head, chin = o.m.chin;
    std::vector<Ring> rings;
    for (auto& p : profile) {
        // A smaller skull, so that the simpler hair of coarse levels covers it, too.
        float size = o.detail && p[0] > 0.5f ? h * 0.90f : h;
        // Just the first row has a negative height, so the ring under the chin is the one that
        // gets full shade.
        rings.push_back(
            {{0, chin + p[0] * h, p[1] * h}, p[2] * size, p[3] * size, p[4] * size, grip(head), p[0] < 0 ? 1.f : 0.f});
    }
    size_t first = addTube(
        o, rings, {.sides = o.detail == 2 ? 20 : 18, .paint = o.skin(Surface::face), .flat = flatness, .level = true});
    // Other parts may already be in the mesh, so this starts at the head's own first vertex. The
    // paint coordinates are taken before the nose is pulled out, which keeps the drawn face
    // independent of it.
    for (size_t i = first; i < o.mesh.vertices.size(); i++) {
        Vertex& v = o.mesh.vertices[i];
        vec3 at = (v.position - vec3(0, chin, 0)) / h;
        v.paint = {-at.x, at.y, at.z, 0};
        vec3 round = normalized((at - vec3(0, 0.45f, -0.05f)) * vec3(1, 0.75f, 1));
        // Mixes in the normals of an egg, which keeps shadows out of the face.
        v.normal = normalized(glm::mix(v.normal, round, 0.75f));
        // Of the rows in `profile`, the one at 0.290 is the only one between 0.23 and 0.33. Moving
        // that row away would leave no vertices for a nose.
        if (std::abs(at.x) < 0.02f && at.z > 0.2f && std::abs(at.y - 0.28f) < 0.05f)
            v.position.z += 0.015f * h;  // the nose
    }
}

// The tube begins inside the chest and ends above the chin inside the head, and its end rings are
// held by two bones each. That keeps both joints closed when the head turns.
void addNeck(Making& o) {
    float r = 0.0275f * o.m.shape.height * (o.m.shape.female ? 0.90f : 1.04f);
    addTube(o,
            {{{0, o.m.shoulder - 0.030f, -0.012f}, r * 1.5f, r * 1.3f, r * 1.3f, grip(chest, neck, 0.6f), 0.30f},
             {{0, o.m.shoulder + 0.022f, -0.009f}, r * 1.04f, r * 1.04f, r * 1.04f, grip(neck), 0.45f},
             {{0, o.m.chin + 0.035f, 0}, r, r, r, grip(head, neck, 0.7f), 1}},
            {8, o.skin()});
}

// A higher `detail` means a coarser mesh, and ears are left out from 2 on. They sit 0.405 head
// heights aside, between the skull's half widths of 0.392 and 0.415 at that level, so that they
// grow out of its surface.
void addEars(Making& o) {
    if (o.detail > 1) return;
    float h = o.m.head;
    for (float side : {-1.f, 1.f}) {
        auto ring = [&](float y, float size) {
            return Ring{{side * 0.405f * h, o.m.chin + y * h, -0.02f * h},
                        0.035f * h * size,
                        0.065f * h * size,
                        0.05f * h * size,
                        grip(head)};
        };
        addTube(o, {ring(0.27f, 0.1f), ring(0.33f, 0.8f), ring(0.44f, 1), ring(0.49f, 0.2f)}, {5, o.skin()});
    }
}

/// A hand with a palm, a thumb and four slightly bent fingers. Coarse levels have a mitten.
void addHand(Making& o, float side) {
    // `hand - 1` below relies on the order of the bones: the one before each hand has to be the
    // one that the wrist blends into.
    auto hand = uint8_t(side < 0 ? leftHand : rightHand);
    uint8_t knuckles = side < 0 ? leftKnuckles : rightKnuckles, tips = side < 0 ? leftTips : rightTips;
    HandFrame frame(o.m, side);
    // The first coordinate runs from the wrist to the fingertips and the third across the palm.
    // Sizes are scaled by the frame like the positions, so a hand keeps its proportions.
    auto ring = [&](vec3 at, float thick, float wide, Grip held) {
        return Ring{frame.at(at), thick * frame.size, wide * frame.size, wide * frame.size, held};
    };
    std::vector<Ring> palm = {ring({-0.03f, 0, 0}, 0.018f, 0.020f, grip(hand - 1, hand, 0.8f)),
                              ring({0.004f, 0, 0}, 0.0165f, 0.021f, grip(hand, hand - 1, 0.7f)),
                              ring({0.036f, 0.001f, 0.001f}, 0.0165f, 0.034f, grip(hand)),
                              ring({0.070f, 0.003f, 0}, 0.0125f, 0.0345f, grip(hand, knuckles, 0.7f))};
    // The mitten goes on to 0.140, about as far as the longest finger. The fine palm closes at
    // 0.078 instead, beyond the 0.062 where the fingers start, so their open ends are hidden in
    // it.
    if (o.detail) {
        palm.push_back(ring({0.108f, 0.010f, 0}, 0.0105f, 0.030f, grip(knuckles, tips, 0.6f)));
        palm.push_back(ring({0.140f, 0.021f, 0}, 0.006f, 0.017f, grip(tips)));
    } else {
        palm.push_back(ring({0.078f, 0.004f, 0}, 0.004f, 0.03f, grip(hand, knuckles, 0.5f)));
    }
    addTube(o, palm, {7, o.skin()});
    if (o.detail) return;
    struct {
        float place, length;
    } static constexpr fingers[] = {{0.0250f, 0.062f}, {0.0085f, 0.069f}, {-0.0080f, 0.064f}, {-0.0240f, 0.050f}};
    for (auto [z, length] : fingers)
        addTube(o,
                {ring({0.062f, 0.002f, z}, 0.0106f, 0.0106f, grip(hand, knuckles, 0.6f)),
                 ring({0.072f + length * 0.5f, 0.007f, z * 1.05f}, 0.0106f, 0.0106f, grip(knuckles, tips, 0.5f)),
                 ring({0.070f + length, 0.020f, z}, 0.0074f, 0.0074f, grip(tips))},
                {4, o.skin()});
    // The thumb is held by the hand itself except near its tip, so it stays mostly still when the
    // fingers bend.
    addTube(o,
            {ring({0.016f, 0.004f, 0.022f}, 0.0142f, 0.0142f, grip(hand)),
             ring({0.046f, 0.012f, 0.040f}, 0.0118f, 0.0118f, grip(hand)),
             ring({0.074f, 0.018f, 0.046f}, 0.0071f, 0.0071f, grip(hand, knuckles, 0.7f))},
            {5, o.skin()});
}

// Heights are relative: 0 is the ankle, 1 the knee and 2 the hip, so one list of points fits all
// body sizes. Values outside that range continue the line, as -0.12 does to reach into a shoe.
void addLeg(Making& o, float side, const std::vector<LegPoint>& points, Paint paint, int sides, float style) {
    auto thigh = uint8_t(side < 0 ? leftUpLeg : rightUpLeg), shin = uint8_t(thigh + 1), foot = uint8_t(thigh + 2);
    std::vector<Ring> rings;
    for (auto [t, radius, deep] : points) {
        float y = t < 1 ? glm::mix(o.m.ankle, o.m.knee, t) : glm::mix(o.m.knee, o.m.hip, t - 1);
        float r = radius * o.m.limb;
        // The share belongs to the first bone. Across the knee it moves from shin to thigh: 0 at
        // 0.85, a half at 1, and all of it at 1.15, which bends the knee softly.
        Grip held = t < 0.1f    ? grip(shin, foot, 0.8f)
                    : t < 0.85f ? grip(shin)
                    : t < 1.15f ? grip(thigh, shin, (t - 0.85f) / 0.3f)
                    : t < 1.85f ? grip(thigh)
                                : grip(thigh, hips, 0.5f);
        float calf = t > 0.2f && t < 0.95f ? 0.008f : 0.f;
        rings.push_back({{side * o.m.legApart(), y, -calf}, r, r + deep, r + deep + calf * 0.5f, held});
    }
    addTube(o, rings, {.sides = sides, .paint = paint, .style = style});
}

void addSandal(Making& o, float side, Paint sole, Paint strap) {
    const uint8_t foot = uint8_t(side < 0 ? leftFoot : rightFoot);
    const float s = o.m.shape.height / 1.58f, x = side * (o.m.legApart() + 0.004f);
    // With `front` pointing up, the two reaches of a ring become its upper and lower thickness.
    // Centre and half thickness are both 0.007, so the sole stands exactly on the floor.
    auto flat = [&](float z, float half) {
        return Ring{{x, 0.007f * s, z * s}, half * s, 0.007f * s, 0.007f * s, grip(foot)};
    };
    auto band = [&](float z, float half, float up) {
        return Ring{{x, 0.026f * s, z * s}, half * s, up * s, 0.024f * s, grip(foot)};
    };
    addTube(o,
            {flat(-0.064f, 0), flat(-0.060f, 0.032f), flat(0.02f, 0.041f), flat(0.09f, 0.047f), flat(0.135f, 0.036f),
             flat(0.150f, 0)},
            {.sides = 8, .paint = sole, .front = {0, 1, 0}, .unit = 0.03f * s});
    addTube(o, {band(0.044f, 0, 0), band(0.045f, 0.0405f, 0.036f), band(0.068f, 0.0425f, 0.031f), band(0.069f, 0, 0)},
            {.sides = 8, .paint = strap, .front = {0, 1, 0}, .unit = 0.026f * s});
}

// Sizes are for a person of 1.58 m. The centre height equals the lower reach of 0.026, which puts
// the sole at height 0 at any scale. `addLegs` also uses this with skin paint for bare feet.
void addShoe(Making& o, float side, Paint paint, float ankle) {
    uint8_t foot = uint8_t(side < 0 ? leftFoot : rightFoot);
    float s = o.m.shape.height / 1.58f * (o.m.shape.female ? 1.f : 1.1f), x = side * o.m.legApart();
    auto ring = [&](float z, float half, float up, float down) {
        return Ring{{x + side * 0.004f, 0.026f * s, z * s}, half * s, up * s, down * s, grip(foot)};
    };
    addTube(o,
            {ring(-0.060f, 0, 0, 0), ring(-0.054f, 0.030f, 0.034f, 0.026f), ring(-0.010f, 0.036f, 0.046f, 0.026f),
             ring(0.035f, 0.039f, 0.036f, 0.026f), ring(0.085f, 0.043f, 0.024f, 0.026f),
             ring(0.125f, 0.037f, 0.013f, 0.026f), ring(0.144f, 0.020f, 0.005f, 0.022f), ring(0.149f, 0, 0, 0)},
            {.sides = 8, .paint = paint, .front = {0, 1, 0}, .unit = 0.026f * s});
    // `ankle` is the top of the shaft on the scale of `addLeg`. The last point goes back down by
    // 0.02 and is narrower, which turns the rim inwards.
    if (ankle > 0)  // the shaft of a boot
        addLeg(o, side,
               {{-0.16f, 0.043f}, {0.1f, 0.043f}, {ankle * 0.6f, 0.050f}, {ankle, 0.056f}, {ankle - 0.02f, 0.046f}},
               paint, 8);
}
