// Finger bones. Fingers bend by themselves when a hand holds something. They are computed when drawing and have no
// objects.
#pragma once
#include "engine/animation/skeleton.h"

enum FingerBone : uint8_t {
    leftKnuckles = skinBoneCount,  ///< from the palm to the middle of the fingers
    leftTips,
    rightKnuckles,
    rightTips,
    drawnBoneCount
};

/// Positions on a hand: x along the fingers, y into the palm, z towards the thumb.
struct HandFrame {
    HandFrame(const Measures& m, float side)
        : wrist(m.wrist(side)),
          along(m.armDirection(side)),
          inward(normalized(vec3(-side * 0.9075f, -0.42f, 0))),
          size(m.shape.height / 1.58f * (m.shape.female ? 1.f : 1.08f)) {}
    vec3 wrist, along, inward;
    float size;
    vec3 at(vec3 place) const { return wrist + (along * place.x + inward * place.y + vec3(0, 0, place.z)) * size; }
    vec3 knuckles() const { return at({0.070f, 0.002f, 0}); }
    vec3 tips() const { return at({0.106f, 0.007f, 0}); }
};
