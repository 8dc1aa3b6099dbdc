// Moves a body: parameters by name go in, a pose comes out. Which parameter leads to which movement is data
// (assets/animation/graph.json, clips.json).
//
// States go on for everybody in every frame; that costs next to nothing. Bones are only worked out when somebody asks
// where one of them, or a thing that hangs on it, is in the world (`position()`, `rotation()`, `matrix()`): the
// renderer for the people it draws, a ray that tests a hand. The answer is then right for this frame, seen or not. So
// ask for the bones of seventy people in every frame only with good reason: each body costs some microseconds.
#pragma once
#include <memory>
#include <optional>

#include "engine/scene/object.h"

/// Bones by what they are. Every body has them all, whatever its own names for them.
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

/// Sits on the body, beside its Figure, never on the root: exchanging a body replaces it.
///     "Animator": {"kind": "cat"}      without a kind: a person
///     "Animator": {"state": "Pose3"}   a statue's pose
class Animator final : public Component {
public:
    Animator();
    ~Animator() override;

    // Parameters. Unknown ones do no harm; they can be set while the animator is off.
    void set(std::string_view name, bool value) { set(name, value ? 1.f : 0.f); }
    void set(std::string_view name, int value) { set(name, float(value)); }
    void set(std::string_view name, float value);
    void set(std::string_view name, double value) { set(name, float(value)); }
    float value(std::string_view name) const;
    /// Acts from whatever plays, and expires unused after half a second.
    void trigger(std::string_view name);
    /// Goes to a state by its name. The last call of a frame wins; to the state that plays it does nothing. To "idle"
    /// it ends gestures and poses, and brings what the parameters ask for.
    void fadeTo(std::string_view state, float seconds = 0, int layer = 0);

    /// The answer is the same for the whole frame; while a transition runs, the old state still counts.
    bool playing(std::string_view state) const;
    bool changing(std::string_view from, std::string_view to) const;
    float stateTime() const;  ///< seconds since the whole body began its state; the arms' own don't count
    /// The foot that was set down in this frame, by walking, running, sneaking or turning on the spot; seen or not.
    std::optional<Limb> landed() const;
    float speed = 1;          ///< 0 freezes the pose
    bool rootMotion = false;  ///< the movement carries the person along
    /// Far people's bodies keep their pose until their state changes. Switching the animator off does the same. States
    /// go on all the same, or whoever waits for a gesture waits for ever.
    bool posed = true;

    ObjectRef bone(Bone role) const;
    /// Another body of the same person: does what the first one did, with its parameters.
    void goOnFrom(const Animator& other);

    /// The person stands higher by so much since a moment ago, or lower: the knees make up for it.
    void stepUp(float height);

    // Goals for this frame, from `onPose`. The last call wins, nothing lasts. Places are wrists, and soles below the
    // ankle.
    void reach(Limb limb, vec3 position, float weight = 1);
    /// A hand's fingers point along the rotation's forward, its back faces up; a foot stands on its sole.
    void turnLimb(Limb limb, const quat& rotation, float weight = 1);
    /// As `turnLimb`, by the turn of the bone itself, on which things hang.
    void turnBone(Limb limb, const quat& rotation, float weight = 1);
    static quat boneTurn(Limb limb, const quat& rotation);  ///< how the bone is turned when the limb is so
    /// Where the limb goes so far: as animated, or as set in this pass.
    vec3 limb(Limb limb) const;
    /// The centre of mass: about 0.9 m above the ground for somebody who stands.
    void moveBody(vec3 centre);
    vec3 bodyCentre() const;
    struct LookWeights {
        float all = 1, body = 0, head = 1, eyes = 1;
        float clamp = 0.5f;  ///< 0 turns as far as it takes, 1 no farther than a neck can
    };
    void lookAt(vec3 point, LookWeights weights);

    /// Physics moves the bones from now on, beginning with how they are now.
    void letGo();
    /// The body moves by itself again, beginning with how it lies now.
    void takeBack(float seconds = 0.8f);

    void onCreate() override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    friend struct AnimatorParts;
    std::unique_ptr<AnimatorParts> parts_;
};

/// For the frame loop, before `onPose` of those who want it.
namespace animation {
void advance(float seconds);
}  // namespace animation
