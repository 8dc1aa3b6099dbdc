#include "costume/occasions.h"

#include "character/everybody.h"
#include "character/privacy.h"
#include "character/water.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "social/closeness.h"
#include "world/scenery/building.h"

bool isForBathOrBed(const Character& who, int outfit) {
    if (who.sex) return isOneOf(outfit, {boys::swimmingTrunks, boys::robe});
    if (!takesOutfits(who.model)) return isOneOf(outfit, {girls::anyPajamas, girls::anyBathingSuit});
    const int last = who.model == build::slim ? girls::bathingSuit : girls::lastBathingSuit;
    return isOneOf(outfit, {girls::swimsuit, girls::robe, girls::pajamas}) ||
           (outfit >= girls::bathingSuit && outfit <= last);
}

bool wearsForBathOrBed(const Character& who) { return isForBathOrBed(who, who.wornNo); }

namespace {
/// Is somebody else in this room, dead or alive? It counts only if one of the two is the player.
bool hasCompany(const Character& who, const Indoors& room) {
    return std::ranges::any_of(Main::chcc, [&](const Ref<Character>& one) {
        return one && one != &who && (isPlayer(who) || isPlayer(*one)) && !one->isExit &&
               room.holds(one->object().position());
    });
}

/// Is this person where swimwear, bathrobes and pajamas are worn?
bool isAtBathOrHome(const Character& who) {
    const vec3 here = who.object().position();
    const Indoors room = indoorsAt(here);
    const bool isAtHome = room && room.house->isHome;
    if (isAtHome && hasCompany(who, room)) return false;
    if (here.z < seaBegins) return true;
    constexpr float round = 0.3f;
    for (const Ref<Collider>& zone : touchingSphere(here + vec3(0, round, 0), round, seesZones))
        if (isOneOf(zone->object().name(), {"beach", "poolside", "onsen", "onsen2", "onsen3"})) return true;
    return isAtHome && (!isPlayer(who) || livesIn(who, *room.house));
}

int pupilsClothes(const Character& who) { return who.sex ? int(boys::summerUniform) : int(girls::summerUniform); }

/// The outfit a person wears by day. If their body hasn't got the chosen one, or it isn't for the street, it's the gym
/// suit, and for the player the school uniform.
int dayClothes(const Character& who) {
    if (hasOutfit(who, who.cosNo) && !isForBathOrBed(who, who.cosNo)) return who.cosNo;
    return isPlayer(who) && !Main::Auto ? pupilsClothes(who) : gymSuitFor(who);
}
}  // namespace

int outfitHere(const Character& who, int outfit) {
    const bool changes = who.inDressingArea && !isSteered(who);  // is at a locker, or on the way there
    const bool isHeld = who.isDead || isKept(who);
    const bool mayWear = !isForBathOrBed(who, outfit) || (!isHeld && (changes || isAtBathOrHome(who)));
    return hasOutfit(who, outfit) && mayWear ? outfit : dayClothes(who);
}

void dressForPlace(Character& who) {
    if (!wearsForBathOrBed(who) || outfitHere(who, who.wornNo) == who.wornNo) return;
    constexpr float wall = 0.2f;
    const vec3 here = who.object().position();
    const bool isInDoorway = !indoorsAt(here) && isHomeAt(here, wall);
    if (!isInDoorway) wearDayClothes(who);
}
