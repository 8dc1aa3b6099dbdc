// A body that lost its hold: posed bone by bone from the animated one, it falls, comes to rest and sleeps.
#pragma once
#include "engine/physics/physics.h"

class Figure;

/// Which bone of somebody who stands a line meets first, or none: a shot at the head counts for more. The fallen have
/// colliders on their bones.
ObjectRef struckBone(const Figure& figure, vec3 from, vec3 direction);

/// Sits beside an Animator. Bones keep their names and objects; held things stay on their bones.
class Ragdoll final : public Component {
public:
    /// Lets the body fall as it stands, with a push on one bone (none: on the hips).
    void fall(vec3 impulse = vec3(0), std::string_view bone = {});
    /// Bones go back to the animator; the object stands where the hips lie.
    void getUp();
    bool fallen() const { return fallen_; }
    static constexpr float noWater = -1e9f;
    float water = noWater;                  ///< height of the surface on which it floats
    float since() const { return since_; }  ///< seconds since it fell
    bool atRest() const;
    float speed() const;  ///< 0 at rest
    /// Of a bone, or of the nearest one above it that has a body: a hand moves with its forearm.
    Ref<Body> body(std::string_view bone) const;
    /// After a teleport, before the next step.
    void moveBy(vec3 offset);
    /// Where somebody stands or lies: head and trunk slide out of there until they are at rest.
    struct Taken {
        vec3 at;
        float radius;
        float hands = 0;  ///< no hand comes that near, either
    };
    std::vector<Taken> taken;
    /// Each frame in which somebody drags it: head and trunk come along behind, on the way which that one walks, round
    /// the ends of rails and up stairs. `longest`: metres that the chest may lag behind.
    void leadTo(vec3 place, float longest);
    void leaveWay() { way_.clear(); }
    bool hangs = false;  ///< from a hand that holds it up, and isn't whirled about
    /// Off a seat: for some seconds all limbs slide this way until they are past this place, and nothing stays up
    /// there.
    void slideOff(vec3 past, vec3 way) { edge_ = past, off_ = way; }
    /// What moves with it, and the room there: half its size. It doesn't leave that.
    struct Cabin {
        ObjectRef floor;  ///< the body is below it
        vec2 room{0};
    };
    Cabin cabin;

    void onPhysicsStep() override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    struct Limb {
        ObjectRef bone;
        Ref<Body> body;
        Ref<Collider> collider;
        Ref<Joint> joint;
        vec3 standingAt{0};  ///< of the bone, before the fall
        quat standingTurn{1, 0, 0, 0};
        bool hadBody = false;
    };
    void loseHold();
    void letGo();
    void swim();
    void makeWay();
    void comeAlong();
    void hang();
    void leaveSeat();
    void stayInside();

    bool fallen_ = false;
    float since_ = 0, calm_ = 0;  ///< seconds since the fall, and since a limb was last flung
    vec3 flungAt_{0};             ///< where the hips were then
    std::vector<Limb> limbs_;
    std::vector<vec3> way_;  ///< back from whoever drags it, where that one walked
    float lag_ = 0;
    vec3 edge_{0}, off_{0};  ///< of the seat that it left
};
