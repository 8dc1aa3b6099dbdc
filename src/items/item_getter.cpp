/*
 * Keeps track of the one thing within reach that the player can pick up or use. Touches arrive in
 * onTouchStay, which remembers the closest candidate in `nearest` and its distance in `away`. At
 * most once in 0.2 s onFrame hands that candidate to take, which writes it into the player's
 * fields. onTouchEnd empties those fields when the thing on offer is no longer touched. While
 * pickupItemObj is set, no other candidate is considered, so it has to be cleared before another
 * thing gets its turn.
 */
#include "items/item_getter.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "items/medicine.h"
#include "town/goods.h"
#include "world/markers.h"

namespace {
ComponentType<itemGetter> type("ItemGetter");

bool isForSale(const Object& thing) { return isOneOf(thing.tag(), {"Kagu", "CafeFood4"}); }

/// The number of what can be picked up, 200 and more for what is used where it stands; -1 for the rest.
int codeOf(const Character& player, const Object& thing) {
    // Goods leave the player's present number as it is. That can be -1, which is why onTouchStay
    // asks isForSale separately.
    if (isForSale(thing)) return player.pickupItem;
    const bool carriesChairs = player.holdItem2 && player.holdItem2->name() == "Worker_Helm";
    if (carriesChairs && thing.name() == "schoolDesk") return -1;  // it hides the chair
    constexpr int furniture = 200;
    return itemCode(thing.name().text(), thing.tag() == "Toy" ? furniture : 0);
}

bool isPlace(const Object& thing) {
    return isOneOf(thing.name(), {"gravel", "basement", "basement2", "trashbox2", "Door", "DoorClose", "animal"});
}
}  // namespace

void itemGetter::onStart() { cc = object().getAbove<Character>(); }

void itemGetter::onTouchStay(const Touch& touch) {
    const ObjectRef thing = touch.otherObject;
    if (!cc || !cc->main || cc->no != cc->playerNo || cc->pickupItemObj || !thing || thing->isBelow(cc->object()))
        return;
    const float distance = glm::distance(thing->position(), cc->object().position());
    // With things at 0.9 m and 0.6 m the second replaces the first, and one at 0.7 m is then
    // ignored.
    if (nearest && distance >= away) return;
    const std::vector<ObjectRef>& bag = cc->main->inventory;
    if (std::find(bag.begin(), bag.end(), thing) != bag.end()) return;
    if (codeOf(*cc, *thing) < 0 && !isPlace(*thing) && !isForSale(*thing)) return;
    nearest = thing;
    away = distance;
}

void itemGetter::onFrame() {
    if (timer > 0) timer -= frameTime;
    if (timer > 0 || !nearest) return;
    timer = 0.2f;
    // `nearest` is emptied first, so the next touch starts a new comparison whatever `away` still
    // holds.
    take(*std::exchange(nearest, nullptr));
}

void itemGetter::take(Object& thing) {
    Character& player = *cc;
    const int code = codeOf(player, thing);
    player.pickupBuy = nullptr;
    // A place sets only triggerItemObj. With pickupItemObj left alone, a thing lying beside a door
    // can still be offered afterwards.
    if (code < 0 && isPlace(thing)) {
        player.triggerItemObj = thing;
        if (thing.name() == "gravel") player.sunaObj = thing.get<suna>();
        return;
    }
    player.triggerItemObj = nullptr;
    player.pickupItem = code;
    player.pickupItemObj = thing;
    if (thing.name() == "item") player.pickupBuy = thing.get<buy>();
    if (isOneOf(thing.name(), {"Chair", "bathChair"})) player.pickupChair = thing.getBelow<chair>();
    player.pickupMed = thing.get<Medicine>();
    if (player.pickupMed) player.pickupMed->updateName();
}

void itemGetter::onTouchEnd(const Touch& touch) {
    if (!cc || cc->no != cc->playerNo || !touch.otherObject) return;
    if (touch.otherObject == nearest) nearest = nullptr;
    if (touch.otherObject == cc->pickupItemObj || touch.otherObject == cc->triggerItemObj) clear();
}

void itemGetter::clear() {
    Character& player = *cc;
    player.pickupItem = -1;
    player.pickupItemObj = player.triggerItemObj = nullptr;
    player.pickupMed = nullptr;
    player.pickupBuy = nullptr;
    player.pickupChair = nullptr;
    player.sunaObj = nullptr;
}
