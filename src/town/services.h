// Slots and places of the services in town: salon, shops, stands and kitchen.
#pragma once
#include <array>
#include <vector>

#include "engine/scene/component.h"

class Particles;
class Store;

struct Services {
    int barber = -1, clothes = -1,
        till = -1;                    ///< slots of the customers at the salon, the clothes store, the school store
    int barber2 = -1, clothes2 = -1;  ///< slots of the clerks at the salon and the clothes store; -1 none
    std::vector<ObjectRef> CafeChair;
    std::vector<ObjectRef> CafeFood, CafeFood2;  ///< dishes of the cafe and of the burger shop
    std::array<Ref<Store>, 3> standStores;
    int playerStandStoreNo = -1;    ///< the stand where the player serves, -1 none
    Ref<Particles> gas;             ///< the flame of the stove
    ObjectRef cookingFood;          ///< what is on the stove
    ObjectRef liftStart, liftGoal;  ///< lower and upper end of the ski lift
};
