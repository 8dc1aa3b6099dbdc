// The armed officers, their helicopter, and the soldier who guards it.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Animator;
class Character;

/// Lets the captain chase by helicopter if it is free and much nearer than the culprit.
Routine<> takeHelicopter(Character& captain);
/// Aims, and shoots half a second later.
void shootAtCulprit(Character& officer);

/// The nearest walkable place where the soldier at the heliport neither sees nor follows anybody.
vec3 awayFromSoldier(const Character& who);

/// The soldier at the heliport, who isn't a Character. Warns the player before shooting, and follows anybody who came
/// too near.
class Soldier final : public Component {
public:
    /// Takes a blow or shot. The soldier hardly feels it and never dies.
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
    float look_ = 0, pause_ = 0;  ///< seconds until the soldier looks round, and until they walk again
    float glance_ = 0;            ///< how far the head has turned
    int glances_ = 0;
    std::vector<vec3> way_;
    size_t next_ = 0;
    vec3 post_{0};
    quat watch_{1, 0, 0, 0};
};
