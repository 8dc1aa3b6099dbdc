#include "player/item_getter.h"

#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "items/medicines.h"
#include "player/actions/actions.h"
#include "player/joypad.h"
#include "town/furniture.h"
#include "town/goods.h"
#include "world/animals/animals.h"
#include "world/desk.h"
#include "world/games/crane.h"
#include "world/markers.h"

namespace {
ComponentType<itemGetter> type("ItemGetter");
ObjectRef held, laidDown;

bool isForSale(const Object& thing) { return isOneOf(thing.tag(), {"Kagu", "CafeFood4"}); }

/// The number of a thing: below 200 if it can be picked up, from 200 on if it is used in place, -1 for other things.
int codeOf(const Character& player, const Object& thing) {
    if (isForSale(thing)) return player.pickupItem;
    if (isMover(player) && thing.name() == "schoolDesk") return -1;  // leaves the chair behind it as the nearest thing
    constexpr int furniture = 200;
    return itemCode(thing.name().text(), thing.tag() == "Toy" ? furniture : 0);
}

/// True for furniture that only people with the work helmet can use. It doesn't hide the things on it from others.
bool isOnlyMoved(const ObjectRef& thing) {
    return isFurniture(thing) && !thing->name().startsWith("kaguChair") && !thing->name().startsWith("kaguBed");
}

/// True for things in a desk. They are reached through the desk; from behind, the player gets the chair.
bool liesInDesk(const ObjectRef& thing) {
    const Ref<desk> table = thing->parent() ? thing->parent()->get<desk>() : nullptr;
    return table && table->item == thing;
}

/// True if a wall is in between. Things in high shelves are reached between the boards, and things on walls from the
/// front.
bool isOutOfReach(const Character& player, Object& thing) {
    const Ref<Collider> shape = thing.get<Collider>();
    const vec3 at = shape ? thing.toWorld(shape->centre) : thing.position();
    if (!isBehindWall(player, at)) return false;
    const vec3 eyes = player.object().position() + vec3(0, 1.2f, 0), way = at - eyes;
    constexpr float depth = 0.2f;  // metres of the shelf or wall that don't count
    const float far = glm::length(way);
    return far > depth && lineBlocked(eyes, eyes + way * (1 - depth / far), seesStandard, thing);
}

bool isPlace(const Object& thing) {
    return isOneOf(thing.name(), {"gravel", "basement", "basement2", "trashbox2", "Door", "DoorClose", "animal"});
}
}  // namespace

ObjectRef justPutDown() { return laidDown; }

bool liesOnTableOf(const Character& sitter, const Object& thing) {
    constexpr float knee = 0.5f;
    if (!sitter.isSitdown || thing.position().y - sitter.object().position().y <= knee) return false;
    return &thing == laidDown.get() || (sitter.seat.place && onTableBefore(*sitter.seat.place) == &thing);
}

bool isBehindWall(const Character& who, vec3 place) {
    const vec3 from = who.object().position() + vec3(0, 1.5f, 0);
    return lineBlocked(from, vec3(place.x, from.y, place.z));
}

void itemGetter::onStart() { cc = object().getAbove<Character>(); }

/// The distance to a thing in metres, plus something for being beside, above or below the line of sight. The thing with
/// the lowest value is chosen.
float itemGetter::effortFor(const Object& thing) const {
    if (thing.name() == "gravel" && isCalled(cc->holdItem, {"Shovel"})) return 0;  // before other things in the pit
    // Prefers the player's own bottle to those for sale in the shelf.
    if (thing.name() == "medicine" && isCalled(cc->holdItem, {"syringe"}) && !thing.getAbove<Character>()) return 0;
    // Takes a won toy before playing again.
    const bool isPrize = isFreshlyWon(thing) && &thing != laidDown.get();
    if (isPrize || (thing.name() == "GachaBall" && !thing.getAbove<Character>())) return 0;
    if (liesOnTableOf(*cc, thing)) return 0;
    const Object& player = cc->object();
    Ref<Collider> shape = thing.get<Collider>();
    const vec3 at = shape ? thing.toWorld(shape->centre) : thing.position(), way = at - player.position();
    const float far = std::max(flatDistance(at, player.position()), 0.1f);
    const float aside = 1 - glm::dot(vec3(way.x, 0, way.z) / far, player.forward());
    // A level view means things on tables. The camera looks down from above, which is taken into account.
    constexpr float tableHigh = 0.8f, usualSlope = -0.2f;
    const vec3 look = cc->cameraTransform ? cc->cameraTransform->forward() : player.forward();
    const float meant = tableHigh * cc->titan + (look.y - usualSlope) * 1.5f;
    const bool chosen = &thing == cc->pickupItemObj.get() || &thing == cc->triggerItemObj.get();
    const bool isHeld = bool(thing.getAbove<Character>());  // things in nobody's hands come first
    const bool wasInHand = &thing == laidDown.get();
    // The player's own thing that was put down among articles comes before an article of the same kind: nobody wants to
    // pay for the same thing again.
    const Ref<buy> good = thing.get<buy>();
    const bool isSame = good && laidDown && laidDown->name() == good->itemName;
    return far + aside + 0.5f * std::abs(way.y - meant) + (isPlace(thing) ? 0.3f : 0) + (good ? 0.4f : 0) +
           (isSame ? 1.5f : 0) + (isHeld || wasInHand ? 1 : 0) - (chosen ? 0.1f : 0);
}

void itemGetter::onTouchStay(const Touch& touch) {
    const ObjectRef thing = touch.otherObject;
    if (!cc || !cc->main || !isPlayer(*cc) || !thing || thing->isBelow(cc->object())) return;
    if (best == thing || (codeOf(*cc, *thing) < 0 && !isPlace(*thing) && !isForSale(*thing))) return;
    if (liesInDesk(thing) || (isOnlyMoved(thing) && !isMover(*cc))) return;
    if (staysWithOwner(thing) && thing->getAbove<Character>()) return;  // the school bag on its owner
    const std::vector<ObjectRef>& bag = cc->main->inventory;
    if (std::find(bag.begin(), bag.end(), thing) != bag.end()) return;
    const float now = effortFor(*thing);
    if ((best && now >= effort) || isOutOfReach(*cc, *thing)) return;
    best = thing;
    effort = now;
}

/// True while (A) is pressed for the current thing. It stays chosen, since a running player may have passed it when the
/// button is released.
bool itemGetter::isPressedFor() const {
    const ObjectRef& thing = cc->pickupItemObj;
    const bool isThere = thing && !thing->isBelow(cc->object());  // otherwise it is already in the hand
    return isThere && (holdsButton(*cc->main, 'A') || pressesButton(*cc->main, 'A'));
}

void itemGetter::onFrame() {
    if (!cc || !isPlayer(*cc)) return;
    if (cc->holdItem != held) laidDown = cc->holdItem ? nullptr : held;
    held = cc->holdItem;
    if (past > 0 && ((past -= frameTime) <= 0 || !isPressedFor())) clear();
    timer -= frameTime;
    if (timer > 0) return;
    timer = 0.05f;  // seconds; faster changes couldn't be followed by the player
    if (isPressedFor()) return void(best = nullptr);
    if (!best) return clear();
    const ObjectRef found = std::exchange(best, nullptr);
    if (found != cc->pickupItemObj && found != cc->triggerItemObj) take(*found);
}

void itemGetter::take(Object& thing) {
    Character& player = *cc;
    const int code = codeOf(player, thing);
    clear();
    if (code < 0 && isPlace(thing)) {
        player.triggerItemObj = thing;
        player.sunaObj = thing.get<suna>();
        player.animal = thing.get<animal>();
        return;
    }
    player.pickupItem = code;
    player.pickupItemObj = thing;
    player.pickupMed = thing.get<Medicine>();
    if (player.pickupMed) player.pickupMed->updateName();
}

void itemGetter::onTouchEnd(const Touch& touch) {
    if (!cc || !isPlayer(*cc) || !touch.otherObject) return;
    if (touch.otherObject == best) best = nullptr;
    if (touch.otherObject == laidDown) laidDown = nullptr;
    constexpr float moment = 0.25f;
    if (touch.otherObject == cc->pickupItemObj && isPressedFor())
        past = moment;
    else if (touch.otherObject == cc->pickupItemObj || touch.otherObject == cc->triggerItemObj)
        clear();
}

void itemGetter::clear() {
    Character& player = *cc;
    past = 0;
    player.pickupItem = -1;
    player.pickupItemObj = player.triggerItemObj = nullptr;
    player.pickupMed = nullptr;
    player.sunaObj = nullptr;
    player.animal = nullptr;
}
