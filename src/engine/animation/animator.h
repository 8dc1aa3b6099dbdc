// Moves a body: parameters by name go in, a pose comes out. Which parameter leads to which movement is data
// (assets/animation/graph.json, clips.json).
//
// States advance for everybody in every frame, which costs next to nothing. Bones are placed only when somebody reads
// where one of them, or a thing that hangs on it, is in the world (`position()`, `rotation()`, `matrix()`): the
// renderer for the people it draws, a ray that tests a hand. The result is then right for this frame, in view or not.
// It costs some microseconds for each body, so don't read the bones of seventy people in every frame without good
// reason.
#pragma once
#include <memory>
#include <optional>

#include "engine/scene/object.h"

/// Bones by their role. Every body has all of them, whatever it calls them.
enum class Bone : uint8_t {
    hips,
    spine,
    chest,
    neck,
    head,
    hairTail,
    leftArm,
    leftForeArm,
    leftHand,
    rightArm,
    rightForeArm,
    rightHand,
    leftUpLeg,
    leftLeg,
    leftFoot,
    rightUpLeg,
    rightLeg,
    rightFoot,
    count
};
enum class Limb : uint8_t { leftHand, rightHand, leftFoot, rightFoot };

struct AnimatorParts;

/// Belongs on the body, beside its Figure, never on the root object of a person: exchanging the body replaces it.
///     "Animator": {"kind": "cat"}      without a kind: a person
///     "Animator": {"state": "Pose3"}   a statue's pose
class Animator final : public Component {
public:
    Animator();
    ~Animator() override;

    // Parameters. Unknown names are ignored. They can be set while the animator is off.
    void set(std::string_view name, bool value) { set(name, value ? 1.f : 0.f); }
    void set(std::string_view name, int value) { set(name, float(value)); }
    void set(std::string_view name, float value);
    void set(std::string_view name, double value) { set(name, float(value)); }
    float value(std::string_view name) const;
    /// Starts a gesture, whatever plays. If it can't start within half a second, it is dropped.
    void trigger(std::string_view name);
    /// Fades to a state by its name. If called several times in a frame, the last call counts. It does nothing if the
    /// state plays already. Fading to "idle" ends gestures and poses, and returns to the state that the parameters ask
    /// for.
    void fadeTo(std::string_view state, float seconds = 0, int layer = 0);

    /// The next state begins at once: the body neither fades into it nor turns. Call it in the frame in which a person
    /// is put somewhere else.
    void cut();

    /// True while a state plays. The answer is the same for the whole frame. During a transition, the old state still
    /// counts.
    bool playing(std::string_view state) const;
    bool changing(std::string_view from, std::string_view to) const;
    float stateTime() const;  ///< seconds since the whole body began its state; states of the arms alone don't count
    /// The foot that was set down in this frame by walking, running, sneaking or turning on the spot, in view or not.
    std::optional<Limb> landed() const;
    float speed = 1;          ///< how fast clips play; 0 freezes the pose
    bool rootMotion = false;  ///< the clip's own movement moves the person
    /// False for people far away: their bodies keep their pose until their state changes. Switching the animator off
    /// does the same. States advance all the same, or code that waits for a gesture would wait for ever.
    bool posed = true;

    ObjectRef bone(Bone role) const;
    /// Takes over state and parameters from another body of the same person.
    void goOnFrom(const Animator& other);

    /// Call it when the person has just risen by this height, or sunk, as on a step. The knees make up for it.
    void stepUp(float height);

    // Targets for this frame, set in `onPose`. If one is set several times, the last call counts. Positions are those
    // of the wrist, and of the sole below the ankle.
    void reach(Limb limb, vec3 position, float weight = 1);
    /// Turns a hand so that its fingers point along the rotation's forward and its back faces up, or a foot so that it
    /// stands on its sole.
    void turnLimb(Limb limb, const quat& rotation, float weight = 1);
    /// Like `turnLimb`, but takes the rotation of the bone itself, on which things hang.
    void turnBone(Limb limb, const quat& rotation, float weight = 1);
    static quat boneTurn(Limb limb, const quat& rotation);  ///< the bone's rotation for a rotation of the limb
    /// Where the limb is: as animated, or where `reach` has put it in this frame.
    vec3 limb(Limb limb) const;
    /// How the movement turns the thing in the right hand, from its usual grip and in the space of the hand.
    quat turnOfThing() const;
    /// Moves the centre of mass, which is about 0.9 m above the ground in somebody who stands.
    void moveBody(vec3 centre);
    vec3 bodyCentre() const;
    struct LookWeights {
        float all = 1, body = 0, head = 1, eyes = 1;
        float clamp = 0.5f;  ///< 0: the head turns as far as it takes; 1: no farther than a neck can
    };
    void lookAt(vec3 point, LookWeights weights);

    /// Lets physics move the bones from now on, beginning with their current pose.
    void letGo();
    /// Animates the bones again, beginning with how the body lies now.
    void takeBack(float seconds = 0.8f);
    /// True from `takeBack` until the person stands, or walks.
    bool rises() const;

    void onCreate() override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    friend struct AnimatorParts;
    std::unique_ptr<AnimatorParts> parts_;
};

/// Called by the frame loop, before the `onPose` steps.
namespace animation {
void advance(float seconds);
}  // namespace animation
