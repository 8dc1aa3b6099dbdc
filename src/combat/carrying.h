// Who carries or drags whom.
#pragma once
#include <string>

#include "engine/scene/component.h"

class animal;

/// `isDakko` of whoever carries a pet: no slot, however many there are.
constexpr int petInArms = -2;

struct Carrying {
    int isDakko = -1;               ///< Character that this one carries
    int isDakkoed = -1;             ///< Character that carries this one (-1 none)
    int dakkoType = 0;              ///< 0 in the arms, 1 on the back
    int isDrag = -1, isDrag2 = -1;  ///< Body dragged with the first and the second hand
    int isStraddle = -1;            ///< Character seated on this one's hips (the player carries a rider), -1 none
    Ref<::animal> dakkoAnimal;      ///< Animal carried in the arms
};
