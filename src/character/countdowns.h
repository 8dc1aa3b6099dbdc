// Seconds that run down each frame while they are not negative.
#pragma once
struct Countdowns {
    float timer = 0;   ///< Re-plan countdown of the movement stage: 1 s between checks of a followed goal
    float timer3 = 5;  ///< Guard interval of the hit resolutions
    float timer4 = 0;  ///< Until the next blow or shot
    float timer5 = 0;  ///< Time to the next think tick; -1 forces one at once
    /// Removal countdown of a dead zombie's body: the per-frame step removes the body once it is below 0
    float ztimer = 0;
    float timerFast = 0, timerFast2 = 0, timerFast3 = 0;  ///< Staggered refresh ticks of the per-frame step
};
