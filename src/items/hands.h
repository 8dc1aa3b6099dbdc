// What is in the hand, on the back, and in reach.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/component.h"

class Medicine;
class Syringe;
class animal;
class buy;
class chair;
class suna;

struct Hands {
    static constexpr float reachTime = 1;  ///< Seconds; halfway the hand closes
    int isItemHave = -1;                   ///< ItemCode of the hand item (handSlot)
    int isItemHave2 = -1;                  ///< ItemCode of the stowed item (stowSlot)
    ObjectRef holdItem, holdItem2;         ///< Objects in the handSlot and the stowSlot
    ObjectRef kasa;                        ///< Umbrella held while it rains
    int pickupItem = -1;  ///< ItemCode and object of the pick-up candidate in reach (set by the item trigger)
    ObjectRef pickupItemObj;
    Ref<Medicine> pickupMed;   ///< Medicine in reach
    ObjectRef triggerItemObj;  ///< Object in reach for digging or filling, and its sand-pit component
    Ref<suna> sunaObj;
    Ref<::animal> animal;   ///< Animal in reach
    ObjectRef reachesFor;   ///< What the right hand goes to and comes back from
    float reach = 0;        ///< Seconds left of that way, of `reachTime`
    vec3 reachAt{0};        ///< Where the hand found it
    ObjectRef throwedItem;  ///< Last item this character threw (animals fetch it)
    Ref<Syringe> syr;       ///< Syringe component of the held syringe
};
