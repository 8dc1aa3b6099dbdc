// A posed body in its own space while it is fitted to floor and chair, and bent towards what it reaches for or looks
// at.
#pragma once
#include "engine/animation/clips.h"

class Posture {
public:
    /// `seatScale`: how many times its own size the body has in the world, for chairs. Giants stretch their legs.
    Posture(const Joints& rest, const Moment& moment, float seatScale = 1);

    std::array<quat, boneCount> turn;  ///< of each bone against its parent
    vec3 hips;

    vec3 joint(Bone bone) const;
    quat bearing(Bone bone) const;  ///< against the body
    void setBearing(Bone bone, const quat& bearing);

    /// The centre of mass: near the navel of somebody who stands, in front of it for somebody who sits.
    vec3 centre() const;
    /// Feet that stand on a floor in front of a chair stay there; others go along.
    void moveCentre(vec3 to);
    /// Brings wrist or ankle to a place, as far as the limb goes. Elbow and knee keep their direction.
    void reach(Bone limb, vec3 place, float weight);
    /// Turns back and head towards a point. What is left for the eyes comes back: degrees to the right, and up.
    vec2 look(vec3 point, const Animator::LookWeights& weights);

    /// The turn of a hand whose fingers point along z and whose back faces up; of a foot that stands.
    static quat level(Limb limb);

private:
    void stretchLegs(float weight);
    void placeFeet();
    const Joints& rest_;
    Moment moment_;
    bool seated_;
};
