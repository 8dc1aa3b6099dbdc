/*
 * Fits a pose to a body's size, floor and chair, then bends it joint by joint. The constructor
 * scales shift and ankles, sets `hips` and fills `turn` through placeFeet. These two are the
 * result, and joint and bearing work from them afresh on each call. For a seated body moveCentre
 * replaces `turn`, so it has to come before reach, look and setBearing, whose work would be lost.
 * The rest joints are held by reference and must outlive the object.
 */
#include "engine/animation/posture.h"

namespace {
// The same numbers as in Measures::armDirection. If they differed, level() would tilt the hands.
vec3 alongArm(float side) { return normalized({side * 0.42f, -0.9075f, 0}); }

/// The shortest rotation from one direction to another.
quat turnBetween(vec3 from, vec3 to) {
    float cosine = glm::dot(from, to);
    // For opposite directions the cross product and 1 + cosine both vanish, which leaves nothing
    // to normalize.
    if (cosine < -0.9999f) return glm::angleAxis(3.1415927f, vec3(0, 1, 0));
    vec3 axis = glm::cross(from, to);
    // Normalizing yields the half angle that a quaternion needs: at 90 degrees, 1 and an axis of
    // length 1 become 0.707 each, cosine and sine of 45. Both directions must have length 1.
    return glm::normalize(quat(1 + cosine, axis.x, axis.y, axis.z));
}
}  // namespace

Posture::Posture(const Joints& rest, const Moment& m, float seatScale)
    : rest_(rest), moment_(m), seated_(m.seated > 0.5f) {
    float scale = rest[0].y / Measures({.height = authoredHeight}).hip;
    vec3 shift = m.shift * scale;
    constexpr float flesh = 0.075f, back = 0.16f;  // metres from the hips down to the seat, and back to the backrest
    const bool isGiant = seatScale > 1.4f;
    // A giant's thick thighs sink into the seat a little, or the desk would be inside them.
    const float high = isGiant ? (m.seat - flesh) / seatScale + flesh : (m.seat + flesh) / seatScale;
    // The seat's height is in world size, `high` in the body's own. A seat at 0.45 with a scale of
    // 1.5 gives 0.375 / 1.5 + 0.075 = 0.325, which is 0.49 in the world.
    shift.y = glm::mix(shift.y, high - rest[0].y, m.seated);
    if (isGiant) shift.z += back * (1 - 1 / seatScale) * m.seated;
    for (vec3& ankle : moment_.ankle) ankle *= scale;
    hips = rest[0] + shift;
    if (isGiant) stretchLegs(m.seated);
    placeFeet();
}

/// Stretches a giant's legs forward on a chair, which is as low as a cushion to them. The thighs stay level.
void Posture::stretchLegs(float weight) {
    constexpr float pointed = 35;  // degrees; a leg that is stretched farther forward has its toes up
    for (int side : {0, 1}) {
        const Leg leg = legOf(rest_, moment_, hips - rest_[0], side);
        vec3& ankle = moment_.ankle[size_t(side)];
        const float thigh = glm::distance(leg.hip, leg.knee), shin = glm::distance(leg.knee, leg.ankle);
        // The shin's angle from the vertical if the knee is as high as the hip. A shin of 0.36
        // with the ankle 0.18 below the hip gives 60 degrees, so the toes go up by 60 - 35 = 25.
        const float ahead = std::acos(std::clamp((leg.hip.y - ankle.y) / shin, 0.f, 1.f));
        ankle.x *= 1 - 0.5f * weight;
        ankle.z = glm::mix(ankle.z, leg.hip.z + thigh + shin * std::sin(ahead), weight);
        const float up = std::max(glm::degrees(ahead) - pointed, 0.f) * weight;
        moment_.sole[size_t(side)] = euler(-up, 0, 0) * moment_.sole[size_t(side)];
    }
}

void Posture::placeFeet() {
    for (int side : {0, 1})
        placeFoot(rest_, moment_, hips - rest_[0], side, moment_.ankle[size_t(side)], moment_.sole[size_t(side)]);
    turn = moment_.turn;
}

// Adds up the offsets of the rest pose, each turned by its parent's bearing. A bone's own rotation
// doesn't move its beginning.
vec3 Posture::joint(Bone bone) const {
    int parent = parentOf(bone);
    if (parent < 0) return hips;
    return joint(Bone(parent)) + bearing(Bone(parent)) * (rest_[size_t(bone)] - rest_[size_t(parent)]);
}

quat Posture::bearing(Bone bone) const {
    quat all = turn[size_t(bone)];
    for (int parent = parentOf(bone); parent >= 0; parent = parentOf(Bone(parent))) all = turn[size_t(parent)] * all;
    return all;
}

void Posture::setBearing(Bone bone, const quat& wanted) {
    int parent = parentOf(bone);
    // The conjugate undoes a rotation only if it has length 1. Set parents before children, since
    // a later change to a parent carries the child along.
    turn[size_t(bone)] = parent < 0 ? wanted : glm::conjugate(bearing(Bone(parent))) * wanted;
}

vec3 Posture::centre() const {
    struct Part {
        Bone from, to;
        float weight;
    };
    // The weights add up to 1, so the sum needs no division. Each part counts at the middle
    // between its two joints.
    static constexpr Part parts[] = {{Bone::hips, Bone::spine, 0.14f},
                                     {Bone::spine, Bone::chest, 0.16f},
                                     {Bone::chest, Bone::neck, 0.19f},
                                     {Bone::head, Bone::head, 0.09f},
                                     {Bone::leftArm, Bone::leftForeArm, 0.03f},
                                     {Bone::rightArm, Bone::rightForeArm, 0.03f},
                                     {Bone::leftForeArm, Bone::leftHand, 0.025f},
                                     {Bone::rightForeArm, Bone::rightHand, 0.025f},
                                     {Bone::leftUpLeg, Bone::leftLeg, 0.10f},
                                     {Bone::rightUpLeg, Bone::rightLeg, 0.10f},
                                     {Bone::leftLeg, Bone::leftFoot, 0.055f},
                                     {Bone::rightLeg, Bone::rightFoot, 0.055f}};
    vec3 middle(0);
    for (const Part& part : parts) middle += (joint(part.from) + joint(part.to)) * (part.weight / 2);
    return middle;
}

void Posture::moveCentre(vec3 to) {
    vec3 by = to - centre();
    if (seated_ && std::abs(by.y) < 0.1f) by.y = 0;  // a few centimetres would lift the body off its chair
    hips += by;
    if (seated_) placeFeet();
}

void Posture::reach(Bone limb, vec3 place, float weight) {
    // Relies on the order of Bone: upper part, lower part and end of a limb follow each other.
    auto lower = Bone(int(limb) - 1), upper = Bone(int(limb) - 2);
    vec3 a = joint(upper), b = joint(lower), c = joint(limb);
    vec3 target = blend(c, place, weight), way = target - a;
    float first = glm::length(b - a), second = glm::length(c - b);
    // Keeps the triangle from going flat: parts of 0.25 and 0.22 allow 0.05 to 0.47. A place
    // beyond that is only pointed at.
    float far = std::clamp(glm::length(way), std::abs(first - second) + 0.02f, (first + second) * 0.999f);
    quat whole = bearing(upper), half = bearing(lower);
    vec3 hinge = normalized(glm::cross(b - a, c - b));
    if (limb == Bone::leftFoot || limb == Bone::rightFoot)
        hinge = whole * vec3(1, 0, 0);
    else if (glm::length(glm::cross(b - a, c - b)) < 0.05f * first * second)  // a straight arm bends forwards
        hinge = normalized(glm::cross(b - a, bearing(Bone::chest) * vec3(0, 0.3f, 1)));
    float bent = glm::radians(angleBetween(b - a, c - b));
    // The law of cosines gives the inner angle of elbow or knee. With both parts and the distance
    // at 0.25 it is 60 degrees, a bend of 120; a limb bent by 30 already gets 90 more.
    float cosine = (first * first + second * second - far * far) / (2 * first * second);
    quat more = glm::angleAxis(3.1415927f - std::acos(std::clamp(cosine, -1.f, 1.f)) - bent, hinge);
    turn[size_t(lower)] = glm::conjugate(whole) * more * half;
    vec3 now = b + more * (c - b) - a;
    // The bend has set the distance; now the whole limb swings until its end lies in the wanted
    // direction. Hand or foot turns along, so its own bearing must be set afterwards.
    setBearing(upper, turnBetween(normalized(now), normalized(way)) * whole);
}

vec2 Posture::look(vec3 point, const Animator::LookWeights& weights) {
    vec3 way = point - joint(Bone::head);
    if (glm::length(way) < 0.05f || weights.all <= 0) return vec2(0);
    // Angles relative to the chest, because the neck limits how far the head turns away from it.
    quat chest = bearing(Bone::chest);
    auto angles = [&](vec3 direction) {
        vec3 d = glm::conjugate(chest) * normalized(direction);
        return vec2(glm::degrees(std::atan2(d.x, d.z)), glm::degrees(std::asin(std::clamp(d.y, -1.f, 1.f))));
    };
    vec2 wanted = angles(way), now = angles(bearing(Bone::head) * vec3(0, 0, 1));
    // With a clamp of 1, a point up to 100 degrees aside counts fully, at 115 half and from 130
    // not at all.
    vec2 farthest = glm::mix(vec2(180, 90), vec2(75, 45), weights.clamp);
    // Nobody looks behind: the farther the point lies behind the shoulder, the less the head turns to it.
    float all = weights.all * std::clamp(1 - (std::abs(wanted.x) - farthest.x - 25) / 30, 0.f, 1.f);
    vec2 turnBy = (glm::clamp(wanted, -farthest, farthest) - now) * all;

    auto turned = [&](Bone bone, vec2 by) {
        // The axes come from the chest as it was before the first turn, so the shares of all four
        // bones simply add up.
        quat aside = glm::angleAxis(glm::radians(by.x), chest * vec3(0, 1, 0));
        vec3 across = aside * chest * vec3(1, 0, 0);
        setBearing(bone, glm::angleAxis(glm::radians(-by.y), across) * aside * bearing(bone));
    };
    // Of 60 degrees, a body weight of 0.4 takes 12, half in the spine and half in the chest. A
    // head weight of 0.75 takes 36 of the other 48, and 12 are left for the eyes.
    vec2 body = turnBy * (weights.body * 0.5f);
    turned(Bone::spine, body * 0.5f);
    turned(Bone::chest, body * 0.5f);
    vec2 head = (turnBy - body) * weights.head;
    turned(Bone::neck, head * 0.35f);
    turned(Bone::head, head * 0.65f);
    return (turnBy - body - head) * weights.eyes;
}

quat Posture::level(Limb limb) {
    if (limb == Limb::leftFoot || limb == Limb::rightFoot) return quat(1, 0, 0, 0);
    float side = limb == Limb::leftHand ? -1.f : 1.f;
    vec3 fingers = alongArm(side), back = normalized({side * 0.9075f, 0.42f, 0});
    // The matrix takes y to the back of the hand and z to the fingers as modelled; its conjugate
    // brings them back to the axes.
    return glm::conjugate(glm::quat_cast(glm::mat3(glm::cross(back, fingers), back, fingers)));
}
