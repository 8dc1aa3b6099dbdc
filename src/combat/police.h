// The squad, its helicopter, and the soldier who guards it.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Animator;
class Character;

/// The captain chases from the air, when the helicopter is much nearer than the culprit and nobody flies it.
Routine<> takeHelicopter(Character& captain);
/// Aims, and shoots half a second later.
void shootAtCulprit(Character& officer);

/// The nearest place on foot where the soldier at the heliport neither sees nor follows anybody.
vec3 awayFromSoldier(const Character& who);

/// Nobody of the cast: guards the heliport, warns the player in sight before it shoots, and follows whoever came
/// too near.
class Soldier final : public Component {
public:
    /// Struck or shot: it is hard to hurt, and never dies.
    void getDamage2(vec3 at);
    void onStart() override;
    void onFrame() override;
    void onPose() override;

private:
    bool sees(const Character& who) const;
    void turnTo(vec3 point);
    void fire();
    void follow(const Character& who);
    Ref<Animator> anim_;
    bool follows_ = false, hasWarned_ = false;
    float look_ = 0, pause_ = 0;  ///< seconds until it looks round, and until it walks again
    float glance_ = 0;            ///< how far the head has turned
    int glances_ = 0;
    std::vector<vec3> way_;
    size_t next_ = 0;
    vec3 post_{0};
    quat watch_{1, 0, 0, 0};
};
