// What is in the hand, on the back, and in reach.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/component.h"

class Medicine;
class Syringe;
class animal;
class suna;

struct Hands {
    ObjectRef holdItem, holdItem2;          ///< in the hand, and on the back or the head
    bool holdsLevel = false;                ///< a dish on its palm, so that nothing slides off
    int isItemHave = -1, isItemHave2 = -1;  ///< what is in the hand and on the back, as numbers: see `itemCode`
    Ref<Syringe> syr;                       ///< in the hand
    ObjectRef kasa;                         ///< the umbrella
    ObjectRef throwedItem;                  ///< what it threw last: dogs fetch it

    static constexpr float reachTime = 1;  ///< seconds; halfway the hand closes
    ObjectRef reachesFor;                  ///< what the right hand goes to and comes back from
    float reach = 0;                       ///< seconds left of that way
    vec3 reachAt{0};                       ///< where the hand found it

    // The player: what is in reach, see player/item_getter.h
    ObjectRef pickupItemObj;  ///< to pick up or to use
    int pickupItem = -1;      ///< its number
    Ref<Medicine> pickupMed;
    ObjectRef triggerItemObj;  ///< a place, a door ...
    Ref<suna> sunaObj;         ///< ... a sand pit ...
    Ref<::animal> animal;      ///< ... or an animal
};
