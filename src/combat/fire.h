// Fire that spreads on the ground.
#pragma once
#include "engine/scene/component.h"

/// One flame. While the fire is young each flame lights at most one other beside it, so that a fire is out within a few
/// minutes.
class fire final : public Component {
public:
    static constexpr int maxCount = 20;  ///< flames that can burn at the same time
    double lit = 0;                      ///< when the fire's first flame was lit
    void onCreate() override;
    void onFrame() override;
    void onDestroy() override;

private:
    bool spread();
    void touchPeople();
    float timer = 0;   ///< seconds since this flame was lit
    float timer2 = 0;  ///< seconds since it last tried to spread
    bool flag = true;  ///< whether it may still spread
};

/// Lights a fire on the ground below this point. False on water, in the air, or if enough flames are burning.
bool lightFire(vec3 at);
/// Puts out everything that burns within this distance: the ground, and what a flame thrower has left there.
void putOutFires(vec3 at, float around);
inline constexpr float everywhere = 1e9f;
