// A ragdoll: the body falls from its animated pose, bone by bone, comes to rest and sleeps.
#pragma once
#include "engine/physics/physics.h"

/// Belongs on the same object as an Animator. Bones keep their names and objects; held things stay on their bones.
class Ragdoll final : public Component {
public:
    /// Lets the body fall from its current pose, with a push on one bone, by default on the hips.
    void fall(vec3 impulse = vec3(0), std::string_view bone = {});
    /// Gives the bones back to the animator, and moves the object to where the hips lie.
    void getUp();
    bool fallen() const { return fallen_; }
    static constexpr float noWater = -1e9f;
    float water = noWater;                  ///< height of the water on which the body floats
    float since() const { return since_; }  ///< seconds since it fell
    bool atRest() const;
    float speed() const;  ///< metres a second; 0 at rest
    /// The rigid body of a bone, or of the nearest bone above it that has one: a hand moves with its forearm.
    Ref<Body> body(std::string_view bone) const;
    /// Moves the whole body, for a teleport. Call it before the next physics step.
    void moveBy(vec3 offset);
    /// A place where somebody else stands or lies: head and trunk slide out of it until the body is at rest.
    struct Taken {
        vec3 at;
        float radius;
        float hands = 0;  ///< radius out of which the hands slide, too
    };
    std::vector<Taken> taken;
    /// Call it in every frame in which somebody drags the body. Head and trunk follow on the path that the dragging
    /// person walks, round the ends of rails and up stairs. `longest` says how many metres the chest may lag behind.
    void leadTo(vec3 place, float longest);
    void leaveWay() { way_.clear(); }
    bool hangs = false;  ///< held up by somebody's hand: the limbs stay together and don't whirl about
    /// Slides the body off a seat: for up to 4 s, all limbs move in the direction `way` until they are past the point
    /// `past`, so that none stays on the seat.
    void slideOff(vec3 past, vec3 way) { edge_ = past, off_ = way; }
    /// The vehicle in which the body lies. The body moves with it and can't leave it; `room` is half the size of the
    /// cabin.
    struct Cabin {
        ObjectRef floor;  ///< an ancestor of the body's object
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
        vec3 standingAt{0};  ///< the bone's pose before the fall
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
    vec3 flungAt_{0};             ///< where the hips were when a limb was last flung
    std::vector<Limb> limbs_;
    std::vector<vec3> way_;  ///< the path of the person who drags the body, the newest point first
    float lag_ = 0;
    vec3 edge_{0}, off_{0};  ///< edge of the seat that the body slides off, and the direction
};
