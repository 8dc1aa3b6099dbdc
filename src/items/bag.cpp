// The player's school bag. It has five slots, which work like a queue. What lies in it is scaled to 0 and carried
// along.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "items/holding.h"
#include "items/kinds.h"

namespace {
// Notes the thing's size before the pose scales it to 0, as rotateInventory needs that size to
// bring the thing back.
void store(Main& main, size_t slot, const ObjectRef& thing, const ObjectRef& bag) {
    main.inventory[slot] = thing;
    main.inventoryOrgScale[slot] = thing->localSize();
    thing->setParent(bag);
    thing->setLocalPose(vec3(0), quat(1, 0, 0, 0), vec3(0));
}
}  // namespace

bool Main::isBag(ObjectRef item) { return isCalled(item, {"bag", "bag2", "bag3"}); }

bool Main::canPickUpInventory() const {
    Ref<Character> player = person(playerNo);
    return player && isBag(player->holdItem2) &&
           std::find(inventory.begin(), inventory.end(), nullptr) != inventory.end();
}

bool Main::emptyInventory() const {
    return std::all_of(inventory.begin(), inventory.end(), [](const ObjectRef& thing) { return !thing; });
}

// Without a bag or a free slot, nothing changes. The hand is emptied first because takeInHand
// refuses while holdItem is set.
void Main::setInventory(ObjectRef item, ObjectRef item2) {
    Ref<Character> player = person(playerNo);
    if (!item || !canPickUpInventory()) return;
    const auto slot = std::find(inventory.begin(), inventory.end(), nullptr) - inventory.begin();
    store(*this, size_t(slot), item, player->holdItem2);
    emptyHand(*player);
    if (item2) player->takeInHand(item2);
}

// Swaps the held thing for the first one in the bag. With A and B in slots 0 and 1 and C in the
// hand, A comes out, B moves to slot 0 and C goes to slot 4.
void Main::rotateInventory() {
    Ref<Character> player = person(playerNo);
    if (!player || !isBag(player->holdItem2)) return;
    const ObjectRef before = player->holdItem;
    emptyHand(*player);
    const auto first =
        std::find_if(inventory.begin(), inventory.end(), [](const ObjectRef& thing) { return bool(thing); });
    if (first != inventory.end()) {
        const ObjectRef next = *first;
        const vec3 size = inventoryOrgScale[size_t(first - inventory.begin())];
        // Both lists shift together, so each size stays with its thing and the number of slots
        // stays the same.
        inventory.erase(first);
        inventory.push_back(nullptr);
        inventoryOrgScale.erase(inventoryOrgScale.begin() + (first - inventory.begin()));
        inventoryOrgScale.push_back(vec3(1));
        next->setLocalPose(vec3(0), quat(1, 0, 0, 0), size);
        player->takeInHand(next);
    }
    if (!before) return;
    // A full bag has room too, as taking a thing out has just freed the last slot.
    for (size_t slot = inventory.size(); slot-- > 0;)
        if (!inventory[slot]) return store(*this, slot, before, player->holdItem2);
}

// The inventory belongs to Main, so the parent tells whether a thing lies in this bag.
void emptyBag(Character& player, const ObjectRef& bag) {
    Main& main = *player.main;
    for (size_t slot = 0; slot < main.inventory.size(); slot++) {
        const ObjectRef thing = main.inventory[slot];
        if (!thing || thing->parent() != bag) continue;
        main.inventory[slot] = nullptr;
        putDown(thing);
        // Comes after putDown, which detaches the thing and may turn it. Slot 0 starts 0.3 m up,
        // slot 4 1.1 m.
        thing->setPose(
            player.object().position() + player.object().forward() * 0.6f + vec3(0, 0.3f + 0.2f * float(slot), 0),
            player.object().rotation());
    }
}
