// Functions that build the parts of garments.
#pragma once
#include "costume/tubes.h"

struct TopCut {
    Paint paint;
    float hem = 0.015f;  ///< height above the hip joint, in metres
    float loose = 0.008f;
    float style = 0;
};
void addTop(Making& o, const TopCut& cut);

/// A point on the arm, where `along` is 0 at the shoulder, 1 at the elbow and 2 at the wrist.
struct ArmPoint {
    float along, radius;
    float hanging = 0;  ///< how far a wide sleeve hangs down from the arm, in metres
    float shade = 0;
};
void addArm(Making& o, float side, const std::vector<ArmPoint>& points, Paint paint, float style = 0);

struct SleeveCut {
    Paint paint;
    enum Length : uint8_t { none, half, full, puffed, wide } length = full;
    float loose = 0.004f;
    float style = 0;
};
void addSleeves(Making& o, const SleeveCut& cut);

void addCollar(Making& o, Paint paint, float high = 1);
void addSailorCollar(Making& o, float loose);
void addBow(Making& o, uint8_t tint, float size, float down, float loose);

struct SkirtCut {
    Paint paint;
    float length = 1;  ///< 1 ends at the knee, 2 at the floor
    float flare = 0.050f;
    float pleats = 0.022f;
    float style = 0;
    bool low = false;
};
void addSkirt(Making& o, const SkirtCut& cut);
void addShorts(Making& o, Paint paint, float length, float loose);
void addShortsBelowSkirt(Making& o);
void addTrousers(Making& o, Paint paint, float style = 0, float loose = 0);
/// Adds bare legs up to below the shorts, and socks up to `sockTop`: 0 is the ankle, 1 the knee, and from 1.4 on they
/// are tights.
void addLegs(Making& o, float sockTop, bool bareFeet = false);
void addApron(Making& o, float flare, float loose, bool frilled);
void addBelt(Making& o, uint8_t tint, float low, float high, float loose, bool knot);
void addArmour(Making& o);
