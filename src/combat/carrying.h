// Who carries or drags whom.
#pragma once
#include <string>

#include "engine/scene/component.h"

class animal;

/// `isDakko` of whoever carries a pet: no slot, however many there are.
constexpr int petInArms = -2;

struct Carrying {
    int isDakko = -1;               ///< slot of whom it carries; -1 nobody
    int isDakkoed = -1;             ///< slot of who carries it; -1 nobody
    int dakkoType = 0;              ///< 0 in the arms, 1 on the back
    int isDrag = -1, isDrag2 = -1;  ///< whom it drags: dead, and alive
    int isStraddle = -1;            ///< on whose back the player sits
    Ref<::animal> dakkoAnimal;      ///< the pet in its arms
};
