// Seconds that run down each frame while they are not negative.
#pragma once
struct Countdowns {
    float timer = 0;       ///< until it looks whether its goal has moved
    float timer3 = 5;      ///< as long as nothing hurts
    float timer4 = 0;      ///< until the next blow or shot
    float timer5 = 0;      ///< until the next thought; -1 at once
    float timer6 = 0;      ///< until the dish on the stove is done
    float pointTimer = 0;  ///< until the next word may rise beside the head
    float ztimer = 0;      ///< until a dead zombie is gone
    float timerFast = 0;   ///< until it does again what needn't be done in each frame
    float timerFast2 = 0;  ///< until it looks at its own needs and feelings
    float timerFast3 = 0;  ///< until it looks where the others are
};
