// Hair: a cap over the skull, rows of strands that start under the crown, and tails. A style is one line of numbers
// (assets/costume/hairstyles.json); colour belongs to the person, and a mirrored style is the same mesh turned round.
#pragma once
#include "costume/tubes.h"

class Character;
class Data;

/// All lengths in head heights.
struct StrandRow {
    int count;
    float from, to;  ///< degrees around the head: 0 is the face, 90 the person's left
    float root;      ///< degrees from the crown where the strands start
    float length, width;
    float sweep = 0;       ///< degrees the tips wander to the left
    float curl = 0;        ///< tips: outwards, or inwards when negative
    float lift = 0.03f;    ///< thickness above the scalp
    float ragged = 0.10f;  ///< how much neighbours differ in length
    float framing = 0;     ///< how much longer the outer strands are
};

struct Tail {
    vec3 root, start;  ///< from the middle of the skull, x towards the person's left; and the direction it leaves in
    float length, width;
    bool braided = false;
};

struct Bun {
    vec3 at;
    float radius;
};

struct HairStyle {
    explicit HairStyle(const Data& line);
    float front = 50, side = 92, back = 115;  ///< how far the cap reaches down, in degrees from the crown
    std::vector<StrandRow> rows;
    std::vector<Tail> tails;
    std::vector<Bun> buns;
    bool ears = false;     ///< pointed ones, of an animal
    bool antenna = false;  ///< one lock on the crown that won't lie down
    bool head = true;      ///< the hair on the head itself
    HairStyle withoutTails() const;
    /// One of its tails alone, or all of them for a number past the end.
    HairStyle onlyTail(size_t number) const;
};

MeshRef makeHair(const HairStyle& style);

/// The same hair pressed flat by a hat, or as it is combed.
MeshRef hairBelowHat(const MeshRef& hair, bool wearsHat);
/// For hats that are put on and off by hand: nobody is seen in two, or sleeps in the usual one.
void fitHairToHat(const Character& who);
/// For whoever chooses what stands on the hair, and wants to see it. False when there was no hat on it.
bool takeHatOff(Character& who);
