// Taking what lies about, into the hand or the bag, and stealing what somebody holds.
#include "engine/animation/animator.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "ui/missions.h"

namespace {
constexpr int firstWeapon = 100;

/// What can be carried, as against what is used where it stands.
ObjectRef loose(const Moment& now) {
    const ObjectRef thing = now.thing();
    return thing && now.player.pickupItem >= 0 && !now.player.isSitdown && isLoose(*thing) ? thing : nullptr;
}

void take(Moment& now) {
    Character& player = now.player;
    const ObjectRef thing = loose(now);
    if (!thing || holderOf(thing) || isCalled(player.holdItem, {"cart"})) return;
    const bool toBag = player.holdItem && Main::isBag(player.holdItem2);
    if (player.holdItem && player.holdItem2 && !toBag) return;
    const std::string text = filled(words("(A){thing}を拾う", "(A)Pick up {thing}"), {{"thing", thingName(thing)}});
    if (!now.offer(text)) return;
    if (toBag && !now.main.canPickUpInventory())
        return player.showTalkText(words("カバンがいっぱい", "My bag is full"));
    if (player.anim) player.anim->trigger("Pickup");
    player.start(player.itemPickup(thing));
}

void steal(Moment& now) {
    Character& player = now.player;
    const ObjectRef thing = loose(now);
    Ref<Character> holder = thing && !player.holdItem ? holderOf(thing) : nullptr;
    if (!holder || holder == &player || holder->isDead ||
        isCalled(thing, {"bag", "bag2", "bag3", "HairTicket", "ClothTicket"}))
        return;
    const std::string text = filled(words("(B){thing}を盗む", "(B)Steal {thing}"), {{"thing", thingName(thing)}});
    if (!now.offer(text)) return;
    holder->showTalkText(words("ゆるせない！", "I'll never forgive you"));
    if (player.pickupItem < firstWeapon) now.main.SetMissionComplete(mission::stealFood);
    holder->sendEval0(player.no, -30);
    holder->LookAtNow(player.no);
    player.takeInHand(thing);
    if (now.main.isHat(thing->name().text())) holder->hatNo = 0;
    if (Main::isNekoMimi(thing->name().text())) holder->nekoMimi = 0;
}

constexpr Action all[] = {take, steal};
}  // namespace

const Actions actions::pickUps = all;
