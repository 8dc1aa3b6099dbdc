// Hair is a cap over the skull, rows of strands that start below the crown, and tails. A style is one line of numbers
// (assets/costume/hairstyles.json). The colour belongs to the person. A mirrored style uses the same mesh.
#pragma once
#include "costume/tubes.h"

class Character;
class Data;

/// A row of strands. All lengths are in head heights.
struct StrandRow {
    int count;
    float from, to;  ///< where the row begins and ends, in degrees around the head: 0 is the face, 90 the person's left
    float root;      ///< where the strands start, in degrees from the crown
    float length, width;
    float sweep = 0;       ///< degrees by which the tips turn to the left
    float curl = 0;        ///< how far the tips bend outwards, or inwards when negative
    float lift = 0.03f;    ///< thickness above the scalp
    float ragged = 0.10f;  ///< how much neighbouring strands differ in length
    float framing = 0;     ///< how much longer the outer strands are
};

struct Tail {
    /// Where it starts, from the middle of the skull with x to the person's left; and the direction in which it leaves
    /// the head.
    vec3 root, start;
    float length, width;
    bool braided = false;
};

struct Bun {
    vec3 at;
    float radius;
};

struct HairStyle {
    explicit HairStyle(const Data& line);
    /// How far the cap reaches down in front, at the sides and behind, in degrees from the crown.
    float front = 50, side = 92, back = 115;
    std::vector<StrandRow> rows;
    std::vector<Tail> tails;
    std::vector<Bun> buns;
    bool ears = false;     ///< pointed animal ears
    bool antenna = false;  ///< a single lock that stands up from the crown
    bool head = true;      ///< with the cap of hair; false when only tails are wanted
    HairStyle withoutTails() const;
    /// Only the tail with this number, without the other hair. A number past the end gives all tails.
    HairStyle onlyTail(size_t number) const;
};

MeshRef makeHair(const HairStyle& style);

/// The mesh of this hair below a hat, where it's pressed flat, or its usual mesh.
MeshRef hairBelowHat(const MeshRef& hair, bool wearsHat);
/// Updates hats and hair after a person has put a hat on or off by hand. Only one hat is shown, and none in bed.
void fitHairToHat(const Character& who);
/// Takes off the hat of a person who has just chosen something to wear on the hair, which it would hide. False when
/// they had no hat.
bool takeHatOff(Character& who);
