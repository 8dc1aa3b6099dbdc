// Adjusts a pose in the body's own space: fits it to floor and chair, and bends it towards what the person reaches for
// or looks at.
#pragma once
#include "engine/animation/clips.h"

class Posture {
public:
    /// `seatScale` is the body's size in the world compared with its usual one, for chairs. Giants stretch their legs.
    Posture(const Joints& rest, const Moment& moment, float seatScale = 1);

    std::array<quat, boneCount> turn;  ///< rotation of each bone relative to its parent
    vec3 hips;

    vec3 joint(Bone bone) const;
    quat bearing(Bone bone) const;  ///< relative to the body
    void setBearing(Bone bone, const quat& bearing);

    /// The centre of mass: near the navel of somebody who stands, in front of it for somebody who sits.
    vec3 centre() const;
    /// Moves the centre of mass. Feet that stand on the floor in front of a chair stay there; otherwise they move, too.
    void moveCentre(vec3 to);
    /// Brings wrist or ankle to a place, as far as the limb goes. Elbow and knee keep their direction.
    void reach(Bone limb, vec3 place, float weight);
    /// Turns back and head towards a point. Returns how far the eyes still have to turn: degrees to the right, and up.
    vec2 look(vec3 point, const Animator::LookWeights& weights);

    /// Rotation of a hand whose fingers point along z and whose back faces up, or of a foot that stands.
    static quat level(Limb limb);

private:
    void stretchLegs(float weight);
    void placeFeet();
    const Joints& rest_;
    Moment moment_;
    bool seated_;
};
