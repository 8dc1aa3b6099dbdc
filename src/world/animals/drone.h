// The drone that one can buy.
#pragma once
#include "engine/scene/component.h"
#include "world/animals/trail.h"

class Animator;
class Character;
class Main;

/// Keeps the player company, and after a kick attacks whoever is nearest.
class drone final : public Component {
public:
    Ref<Animator> anim;
    int goalNo = -1;          ///< slot of whom it attacks, -1 nobody
    float attackTimer = 0;    ///< seconds until its next strike
    float researchTimer = 0;  ///< seconds until it looks for a new way
    float pause = 0;          ///< seconds that it stays where it is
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
