// What a setting switches off: splashes, puddles on the ground, and stains on the player.
#pragma once
#include "engine/scene/component.h"

class Character;

bool bloodAllowed();
void splashBlood(vec3 at);
/// On the ground below a point. Beyond a few dozen the oldest goes.
void spillBlood(vec3 at);
/// One more stain on the player: from the third on, pupils run away.
void stainPlayer();
void washOff(Character& who);

/// A puddle. It spreads, lies for a quarter of an hour, and is gone; or somebody sweeps it away.
class Blood final : public Component {
public:
    float timer2 = 900;  ///< seconds it still lies
    float timer = 6;     ///< and spreads
    float speed = 1;     ///< how fast, less and less
    vec3 vec{0};         ///< where it creeps
    void onStart() override;
    void onFrame() override;
    void onTouch(const Touch& touch) override;

private:
    bool isSwept() const;
};
