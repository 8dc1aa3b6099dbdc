// The drone that the player can buy.
#pragma once
#include "engine/scene/component.h"
#include "world/animals/trail.h"

class Animator;
class Character;
class Main;

/// Follows the player. After a kick it attacks the nearest person.
class drone final : public Component {
public:
    Ref<Animator> anim;
    int goalNo = -1;          ///< slot of its target, -1 none
    float attackTimer = 0;    ///< seconds until its next strike
    float researchTimer = 0;  ///< seconds until it looks for a new path
    float pause = 0;          ///< seconds left of hovering on the spot
    void onStart() override;
    void onFrame() override;

private:
    int getNearest(const Character& player) const;
    void accompany(const Character& player);
    void attack(const Main& main, Character& target);
    void fly(float speed);
    void LookAtMe(vec3 at);
    Trail trail;
};
