// What a person holds in the hand, wears on the back and can reach.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/component.h"

class Medicine;
class Syringe;
class animal;
class suna;

struct Hands {
    ObjectRef holdItem, holdItem2;          ///< the thing in the hand, and the one on the back or the head
    float holdsLevel = 0;                   ///< how far the right hand has raised food before the chest, 0..1
    vec3 holdsAt{0};                        ///< the place of the wrist then, in the space of the chest
    int isItemHave = -1, isItemHave2 = -1;  ///< the numbers of holdItem and holdItem2, see `itemCode`; -1 for none
    Ref<Syringe> syr;                       ///< the syringe in the hand
    ObjectRef kasa;                         ///< the umbrella this person holds
    ObjectRef throwedItem;                  ///< the thing this person threw last, which dogs fetch

    static constexpr float reachTime = 1;  ///< seconds the hand takes to a thing and back; it grabs halfway
    ObjectRef reachesFor;                  ///< the thing the right hand is moving to
    float reach = 0;                       ///< seconds left of the hand's movement
    vec3 reachAt{0};                       ///< where the hand grabbed it, in the world

    // Only for the player: what is within reach, see player/item_getter.h
    ObjectRef pickupItemObj;  ///< the thing to pick up or to use
    int pickupItem = -1;      ///< the number of pickupItemObj, see `itemCode`
    Ref<Medicine> pickupMed;
    ObjectRef triggerItemObj;  ///< a place or a door
    Ref<suna> sunaObj;         ///< a sand pit
    Ref<::animal> animal;      ///< an animal
};
