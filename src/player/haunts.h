// Places and things that a person looks up once at the start.
#pragma once
#include "engine/scene/component.h"

struct Haunts {
    ObjectRef home, spawnp;           ///< where the player arrives at home and at school
    ObjectRef dress;                  ///< in front of the player's wardrobe
    ObjectRef principalDesk;          ///< where the principal pays rewards
    ObjectRef shop;                   ///< the counter of the school shop
    ObjectRef drink, drink2, drink3;  ///< drink machines in the canteen
    ObjectRef drink4;                 ///< drink machine at the beach
    /// In the infirmary: the nurse's place, the height gauge, the scales, and the place to wait.
    ObjectRef nurse, nurse2, nurse3, nurse4;
    ObjectRef ball, ball2, ball3;  ///< balls on the soccer field, in the pool, and under the baskets
};
