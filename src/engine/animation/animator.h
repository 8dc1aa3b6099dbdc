// Moves a body: parameters by name go in, a pose comes out. Which parameter leads to which movement is data
// (assets/animation/graph.json, clips.json).
#pragma once
#include <memory>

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

/// Sits on the body, never on the root: exchanging a body replaces it.
class Animator final : public Component {
public:
    Animator();
    ~Animator() override;

    // Parameters. Unknown ones do no harm; they can be set while the animator is off.
    void set(std::string_view name, bool value);
    void set(std::string_view name, int value);
    void set(std::string_view name, float value);
    void set(std::string_view name, double value) { set(name, float(value)); }
    float value(std::string_view name) const;
    /// Acts from whatever plays, and expires unused after half a second.
    void trigger(std::string_view name);
    /// Goes to a state by its name. The last call of a frame wins; to the state that plays it does nothing.
    void fadeTo(std::string_view state, float seconds = 0, int layer = 0);

    /// The answer is the same for the whole frame; while a transition runs, the old state still counts.
    bool playing(std::string_view state) const;
    bool changing(std::string_view from, std::string_view to) const;
    float stateTime() const;
    float speed = 1;          ///< 0 freezes the pose
    bool rootMotion = false;  ///< the movement carries the person along
    /// Far people's bodies aren't posed; their states go on all the same, or whoever waits for a gesture waits for
    /// ever.
    bool posed = true;

    ObjectRef bone(Bone role) const;

    // Goals for this frame, from `onPose`. The last call wins, nothing lasts.
    void reach(Limb limb, vec3 position, float weight);
    void turnLimb(Limb limb, const quat& rotation, float weight);
    void moveBody(vec3 centre);
    vec3 bodyCentre() const;
    struct LookWeights {
        float all = 1, body = 0, head = 1, eyes = 1, clamp = 0.5f;
    };
    void lookAt(vec3 point, LookWeights weights);

    void onCreate() override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    friend struct AnimatorParts;
    std::unique_ptr<AnimatorParts> parts_;
};

/// For the frame loop: states go on, then `onPose` of everybody, then bones are set.
namespace animation {
void advance(float seconds);
void pose();
}  // namespace animation
