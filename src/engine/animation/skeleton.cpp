/*
 * Derives a body's measurements from its shape, places the joints of the modelled pose by them,
 * and describes the bone tree in tables. Measures computes heights from the top down to the
 * shoulder and then from the hip, as later lines use earlier ones. The tables, and the steps from
 * one limb bone to the next, depend on the order of Bone, so a new bone has to be entered in each
 * of them.
 */
#include "engine/animation/skeleton.h"

Measures::Measures(const BodyShape& s) : shape(s) {
    float h = s.height, wide = 1 + 0.10f * s.build;
    head = h / (s.adult ? 6.9f : 6.0f);
    chin = h - head;
    shoulder = chin - 0.041f * h;
    hip = 0.505f * h;
    // For the default height of 1.58, shoulder and hip are at 1.252 and 0.798, which puts the
    // waist at 0.989.
    waist = hip + (shoulder - hip) * 0.42f;
    knee = 0.275f * h;
    ankle = 0.050f * h;
    // Build changes the shoulders half as much as the waist: at 1 they grow by 5 percent, the
    // waist by 10.
    shoulderHalf = h * (s.female ? 0.0935f : 0.1050f) * (s.adult ? 1.06f : 1.f) * (0.5f + 0.5f * wide);
    chestHalf = shoulderHalf * 0.84f * (0.4f + 0.6f * wide);
    waistHalf = h * (s.female ? 0.066f : 0.074f) * wide;
    hipHalf = h * (s.female ? 0.084f : 0.080f) * wide;
    depth = h * 0.053f * wide;
    limb = h / 1.58f * (0.3f + 0.7f * wide) * (s.female ? 1.f : 1.08f);
    upperArm = 0.158f * h;
    foreArm = 0.140f * h;
}

std::array<vec3, skinBoneCount> Measures::joints() const {
    // Starts without values, so each bone, cloth included, must be assigned below.
    std::array<vec3, skinBoneCount> j;
    auto at = [&](Bone bone) -> vec3& { return j[size_t(bone)]; };
    at(Bone::hips) = {0, hip, 0};
    at(Bone::spine) = {0, waist - 0.04f, 0};
    at(Bone::chest) = {0, waist + 0.08f, 0};
    at(Bone::neck) = {0, shoulder + 0.01f, -0.01f};
    at(Bone::head) = {0, chin + 0.02f, 0};
    at(Bone::hairTail) = {0, chin + head * 0.5f, -head * 0.45f};
    for (float side : {-1.f, 1.f}) {
        size_t arm = size_t(side < 0 ? Bone::leftArm : Bone::rightArm);
        size_t leg = size_t(side < 0 ? Bone::leftUpLeg : Bone::rightUpLeg);
        j[arm] = shoulderJoint(side);
        j[arm + 1] = elbow(side);
        j[arm + 2] = wrist(side);
        float x = side * legApart();
        j[leg] = {x, hip, 0};
        j[leg + 1] = {x, knee, 0};
        j[leg + 2] = {x, ankle, 0};
    }
    j[seat] = j[skirt] = {0, hip, 0};
    return j;
}

int parentOf(Bone bone) {
    // Bone::count stands for no parent. Parents have lower numbers than their children, so a walk
    // upwards ends at the hips.
    static constexpr Bone parents[boneCount] = {
        Bone::count, Bone::hips,      Bone::spine,       Bone::chest, Bone::neck,       Bone::head,
        Bone::chest, Bone::leftArm,   Bone::leftForeArm, Bone::chest, Bone::rightArm,   Bone::rightForeArm,
        Bone::hips,  Bone::leftUpLeg, Bone::leftLeg,     Bone::hips,  Bone::rightUpLeg, Bone::rightLeg};
    Bone parent = parents[size_t(bone)];
    return parent == Bone::count ? -1 : int(parent);
}

const char* boneName(Bone bone) {
    // The length is fixed by boneCount: with a name too few this still compiles, and the last bone
    // gets a null pointer.
    static constexpr const char* names[boneCount] = {"Hips",         "Spine",     "Spine3",      "Neck",     "Head",
                                                     "HairTail",     "LeftArm",   "LeftForeArm", "LeftHand", "RightArm",
                                                     "RightForeArm", "RightHand", "LeftUpLeg",   "LeftLeg",  "LeftFoot",
                                                     "RightUpLeg",   "RightLeg",  "RightFoot"};
    return names[size_t(bone)];
}

const char* boneRole(Bone bone) {
    static constexpr const char* roles[boneCount] = {"hips",         "spine",     "chest",       "neck",     "head",
                                                     "hairTail",     "leftArm",   "leftForeArm", "leftHand", "rightArm",
                                                     "rightForeArm", "rightHand", "leftUpLeg",   "leftLeg",  "leftFoot",
                                                     "rightUpLeg",   "rightLeg",  "rightFoot"};
    return roles[size_t(bone)];
}
