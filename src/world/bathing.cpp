// Clothes for the school's pool and the baths of the hot spring. People change when they enter and change back when
// they leave; costume/occasions.h covers leaving in any other way.
#include "character/everybody.h"
#include "costume/bathing_suit.h"
#include "costume/outfits.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "items/kinds.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"
#include "world/zones.h"

namespace {
void changeBack(Character& who) {
    if (changesToBathe(who)) wearDayClothes(who);
}

/// The player's bathing clothes. Friends who came along wait outside.
void changeForBath(Character& player) {
    if (player.sex) return changeInto(player, boys::robe);
    if (putOnBathingSuit(player)) return;
    changeInto(player, chance(0.5f)                  ? int(girls::robe)
                       : player.model == build::slim ? int(girls::bathingSuit)
                                                     : girls::bathingSuit + randomInt(0, 2));
}

void stowRifle(Character& who) {
    who.itemEquipTorso(who.holdItem);
    who.holdItem2 = std::exchange(who.holdItem, nullptr);
    who.isItemHave2 = std::exchange(who.isItemHave, -1);
}

/// Shows the steam over the pools. Only the player's visit switches it.
void steam(const Character& who, bool on) {
    if (!isPlayer(who) || !who.main2) return;
    for (const ObjectRef& place : who.main2->pat)
        if (Ref<Particles> cloud = place ? place->get<Particles>() : nullptr) on ? cloud->play() : cloud->stop();
}
}  // namespace

/// Students wear the school's swimwear in the pool.
void enterPool(const Visit& here) {
    Character& who = here.who;
    if (isPlayer(who) && Main::isGunUse) who.AimWeaponOff();
    const bool wasThere = std::exchange(who.inPool, true);
    if (!wasThere && who.type == student && !putOnBathingSuit(who))
        changeInto(who, who.sex ? int(boys::swimmingTrunks) : int(girls::swimsuit));
}

void enterDeepWater(const Visit& here) {
    enterPool(here);
    here.who.inWater = true;
}

void leavePool(const Visit& here) {
    if (std::exchange(here.who.inPool, false) && here.who.type == student) wearDayClothes(here.who);
}

void enterBath(const Visit& here) {
    Character& who = here.who;
    if (isCalled(who.holdItem, {"M4a1"}) && !who.holdItem2) stowRifle(who);
    if (isPlayer(who)) changeForBath(who);
}

void leaveBath(const Visit& here) {
    if (isInBaths(here.who)) return;
    changeBack(here.who);
    fetchBag(here);
}

void enterHotSpring(const Visit& here) { steam(here.who, true); }

void leaveHotSpring(const Visit& here) {
    fetchBag(here);
    steam(here.who, false);
}

void fetchBag(const Visit& here) {
    Character& who = here.who;
    if (isSteered(who) || !here.room || !who.myBag || who.myBag->getAbove<Character>()) return;
    constexpr float beside = 4;  // the changing room lies beside the bath
    const vec3 at = glm::abs(here.zone.toLocal(who.myBag->position())), half = here.room->size / 2.f + beside;
    if (at.x <= half.x && at.z <= half.z) who.takeBag();
}
