// Blood, which a setting can switch off: splashes, puddles on the ground, and stains on the player.
#pragma once
#include "engine/scene/component.h"

class Character;

bool bloodAllowed();
void splashBlood(vec3 at);
/// Adds a puddle on the ground below this point. If there are dozens, the oldest disappears.
void spillBlood(vec3 at);
/// Adds a stain to the player. From the third on, students run away.
void stainPlayer();
void washOff(Character& who);

/// A puddle of blood. It spreads, and disappears after a quarter of an hour or when somebody sweeps it.
class Blood final : public Component {
public:
    float timer2 = 900;  ///< seconds until it disappears
    float timer = 6;     ///< seconds until it stops spreading
    float speed = 1;     ///< how fast it spreads; falls over time
    vec3 vec{0};         ///< the direction in which it spreads
    void onStart() override;
    void onFrame() override;
    void onTouch(const Touch& touch) override;

private:
    bool isSwept() const;
};
