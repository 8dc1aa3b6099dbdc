// Who serves and who is served: the salon, the shops, the stands, the kitchen.
#pragma once
#include <array>
#include <vector>

#include "engine/scene/component.h"

class Particles;
class Store;

struct Services {
    /// Service slots: the customer at the hair salon and in the clothes shop, -1 free
    int barber = -1, clothes = -1;
    int till = -1;                    ///< the customer at the counter of the school store
    int barber2 = -1, clothes2 = -1;  ///< Service slots: the hairdresser at work and the clothes-shop clerk, -1 none
    std::vector<ObjectRef> CafeChair, CafeFood, CafeFood2;  ///< The cafe's chairs and its two kinds of dish
    /// The three stand stores, and the one whose counter the player mans (-1 none)
    std::array<Ref<Store>, 3> standStores;
    int playerStandStoreNo = -1;
    /// The stove flame of the cooking counter: the player's stove action plays it and sets the dish above it; the
    /// cook's per-frame step stops it when the cooking time ends
    Ref<Particles> gas;
    ObjectRef cookingFood;          ///< The dish being cooked at the cooking counter; cleared when served
    ObjectRef liftStart, liftGoal;  ///< Lower and upper station of the ski lift for the player's ride
};
