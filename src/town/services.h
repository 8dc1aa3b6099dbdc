// Who serves and who is served: the salon, the shops, the stands, the kitchen.
#pragma once
#include <array>
#include <vector>

#include "engine/scene/component.h"

class Particles;
class Store;

struct Services {
    int barber = -1, clothes = -1,
        till = -1;                    ///< slots of who is served at the salon, the clothes shop, the school store
    int barber2 = -1, clothes2 = -1;  ///< slots of who serves at the salon and the clothes shop
    std::vector<ObjectRef> CafeChair;
    std::vector<ObjectRef> CafeFood, CafeFood2;  ///< dishes of the cafe and of the burger shop
    std::array<Ref<Store>, 3> standStores;
    int playerStandStoreNo = -1;    ///< the stand at which the player serves
    Ref<Particles> gas;             ///< the flame of the stove
    ObjectRef cookingFood;          ///< what is on the stove
    ObjectRef liftStart, liftGoal;  ///< of the ski lift
};
