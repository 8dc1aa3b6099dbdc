// Places and things that are found once, when a person starts.
#pragma once
#include "engine/scene/component.h"

struct Haunts {
    ObjectRef home, spawnp;           ///< where the player comes home, and to school
    ObjectRef dress;                  ///< before the own wardrobe
    ObjectRef principalDesk;          ///< which pays for goals
    ObjectRef shop;                   ///< the counter of the school store
    ObjectRef drink, drink2, drink3;  ///< drink machines at the canteen
    ObjectRef drink4;                 ///< drink machine at the beach
    /// In the infirmary: the nurse's place, both scales, and where one waits.
    ObjectRef nurse, nurse2, nurse3, nurse4;
    ObjectRef ball, ball2, ball3;  ///< on the soccer field, in the pool, under the baskets
};
