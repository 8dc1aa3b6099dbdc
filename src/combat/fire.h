// Fire that spreads over the ground.
#pragma once
#include "engine/scene/component.h"

/// One flame of it. Each lights at most one other, beside it, as long as the fire is young: within a few minutes all of
/// it is out.
class fire final : public Component {
public:
    static constexpr int maxCount = 20;  ///< that burn at once
    double lit = 0;                      ///< when the first flame of this fire was
    void onCreate() override;
    void onFrame() override;
    void onDestroy() override;

private:
    bool spread();
    void touchPeople();
    float timer = 0;   ///< seconds that it has burnt
    float timer2 = 0;  ///< seconds since it last tried to spread
    bool flag = true;  ///< it may still do so
};

/// Sets the ground below a point on fire. False where nothing burns: on water, in the air, or with enough flames
/// already.
bool lightFire(vec3 at);
/// Puts out all that burns within some metres of a place: the ground, and what a flame thrower has left there.
void putOutFires(vec3 at, float around);
inline constexpr float everywhere = 1e9f;
