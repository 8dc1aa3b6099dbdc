// Links between people who carry or drag each other.
#pragma once
#include <string>

#include "engine/scene/component.h"

class animal;

/// Value of `isDakko` while the person carries a pet. Slots are never negative.
constexpr int petInArms = -2;

struct Carrying {
    int isDakko = -1;               ///< slot of the carried person; -1 if there is none
    int isDakkoed = -1;             ///< slot of the carrier; -1 if there is none
    int dakkoType = 0;              ///< 0 in the arms, 1 on the back
    int isDrag = -1, isDrag2 = -1;  ///< slot of the dragged person: one for the dead, one for the living
    int isStraddle = -1;            ///< slot of the person on whose back the player sits
    Ref<::animal> dakkoAnimal;      ///< the pet in the arms
};
