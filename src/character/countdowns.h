// Timers in seconds. They count down in each frame until they are negative.
#pragma once
struct Countdowns {
    float timer = 0;       ///< until the person checks whether the goal has moved
    float timer3 = 5;      ///< nothing hurts the person while this runs
    float timer4 = 0;      ///< until the next blow or shot
    float timer5 = 0;      ///< until the next decision; -1: decides at once
    float timer6 = 0;      ///< until the food on the stove is ready
    float pointTimer = 0;  ///< until the next text may rise beside the head
    float ztimer = 0;      ///< until a dead zombie disappears
    float timerFast = 0;   ///< until the next update of things that don't need one in each frame
    float timerFast2 = 0;  ///< until the person next checks their own needs and feelings
    float timerFast3 = 0;  ///< until the person next measures the distances to others
};
