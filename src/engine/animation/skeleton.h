// The one skeleton that everybody has, and the measurements of a body. A person faces +z; the left hand is at -x.
#pragma once
#include <array>

#include "engine/animation/animator.h"

inline constexpr size_t boneCount = size_t(Bone::count);

/// Extra bones for cloth that no single bone carries. They are computed when drawing (see figure.h) and have no
/// objects.
enum ClothBone : uint8_t {
    seat = uint8_t(Bone::count),  ///< halfway between the thighs
    skirt,                        ///< hangs round both legs: figures/skirt.h
    skinBoneCount
};

/// What makes one body differ from another.
struct BodyShape {
    bool female = true, adult = false;
    float height = 1.58f;
    float build = 0;  ///< -1 slight, 1 sturdy
};

/// All lengths follow from the shape. A student is 6 heads tall, an adult 6.9.
struct Measures {
    explicit Measures(const BodyShape& shape = {});
    BodyShape shape;
    float head, chin, shoulder, waist, hip, knee, ankle;  ///< heights above the floor; `head` is the head's own height
    float shoulderHalf, chestHalf, waistHalf, hipHalf, depth, limb;  ///< half widths; `limb` scales arms and legs
    float upperArm, foreArm;

    float chest() const { return glm::mix(shoulder, waist, 0.42f); }  ///< height at which the chest is widest
    // `side` is 1 for the right and -1 for the left.
    vec3 shoulderJoint(float side) const { return {side * shoulderHalf * 0.84f, shoulder - 0.050f, 0}; }
    /// The arms are modelled 25 degrees off the body.
    vec3 armDirection(float side) const { return {side * 0.42f, -0.9075f, 0}; }
    vec3 elbow(float side) const { return shoulderJoint(side) + armDirection(side) * upperArm; }
    vec3 wrist(float side) const { return elbow(side) + armDirection(side) * foreArm; }
    float legApart() const { return hipHalf * 0.52f; }

    /// Where each bone begins in the pose in which the body was modelled, cloth included.
    std::array<vec3, skinBoneCount> joints() const;
};

/// Number of the parent bone, -1 for the hips.
int parentOf(Bone bone);
/// "Hips", "LeftForeArm" ...: the names of the student bodies. Other bodies use aliases of the same bones.
const char* boneName(Bone bone);
/// "hips", "leftForeArm" ...: what a bone is, as data files call it.
const char* boneRole(Bone bone);
