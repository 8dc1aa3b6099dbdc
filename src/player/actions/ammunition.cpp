// Ammunition: buying and collecting magazines, arrows and knives, and reloading.
#include "character/everybody.h"
#include "combat/bodies.h"
#include "combat/guns.h"
#include "combat/shots.h"
#include "combat/thrown.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "town/errands.h"
#include "town/goods.h"
#include "town/purse.h"

namespace {
// Price at the school shop only; goods on the shelves bring their own.
constexpr int magazinePrice = 500;

// Moves the money from the player to the clerk's own purse, then adds one magazine. The caller
// must have checked that the player can pay.
void sell(Character& clerk, Character& player, int price) {
    payAloud(player, price);
    clerk.money += price;
    if (clerk.anim) clerk.anim->trigger("Greet");
    addBullets(player, 0, 1);
}

/// Sells magazines for every gun at the school shop.
void atTheCounter(Moment& now) {
    Character& player = now.player;
    if (!gunNamed(player.holdItem) || player.isMobile || !isAtCounter(now, player.shop, Main::shopperNo)) return;
    if (Ref<Character> body = person(draggedBy(player)); body && body->isDead && body->zomFlag)
        return;  // the dead zombie is sold first
    // The clerk is checked before the money, so an empty counter is the reason shown even to a
    // player who is also too poor. After this check sell may dereference the clerk.
    const Ref<Character> clerk = clerkAt(player.shop, Main::shopperNo);
    if (!clerk)
        return now.refuse(wording("弾丸:店員がいないので\n買えない", "bullets:You can't buy\nbecause no clerk"));
    // Exactly 500 is enough.
    if (player.money < magazinePrice)
        return now.refuse(words("弾丸:所持金が足りない", "bullets:Not enough money") + priceBehind(magazinePrice));
    if (now.offer(words("(A)弾丸を買う", "(A)Buy bullets") + priceBehind(magazinePrice), Main::se11))
        sell(*clerk, player, magazinePrice);
}

/// Sells ammunition from the shelves in town, if it fits the weapon in the hand.
void fromTheShelf(Moment& now) {
    Character& player = now.player;
    const ObjectRef thing = now.thing({"item"});
    const Ref<buy> good = thing ? thing->get<buy>() : nullptr;
    if (!good) return;
    const bool isMagazine = good->itemName == "bullets" && gunNamed(player.holdItem);
    // Single pieces are sold only to a player who already holds the matching weapon: a bow for
    // arrows, a throwing knife for more knives.
    const bool isOneMore = (good->itemName == "arrow" && now.held({"bow"})) ||
                           (good->itemName == "ThrowingKnife" && now.held({"ThrowingKnife"}));
    if (!isMagazine && !isOneMore) return;
    const Ref<Character> clerk = person(Main::shopperNo2);
    // Magazines need the clerk, because sell pays into their purse. Arrows and knives are sold
    // without one, and their price goes to nobody's purse here.
    if (isMagazine && !isHere(clerk)) return;
    if (player.money < good->price) return now.refuse(tooPoor(good->price));
    if (!now.offer(good->offer(), Main::se11)) return;
    if (isMagazine) return sell(*clerk, player, good->price);
    payAloud(player, good->price);
    // One single piece and no magazine, the reverse of the call in sell.
    addBullets(player, 1, 0);
}

/// Puts a used arrow or knife back to the others.
void gather(Moment& now) {
    Character& player = now.player;
    const ObjectRef thing = now.thing({"arrow", "ThrowingKnife"});
    // An arrow needs the bow in the hand, a knife needs another knife. With nothing in reach
    // `fits` is false, which also protects the lines below from a null thing.
    const bool fits = thing && (isCalled(thing, {"arrow"}) ? now.held({"bow"}) : now.held({"ThrowingKnife"}));
    // The knife in the player's own hand isn't one to collect, nor is a piece that somebody holds.
    if (!fits || thing == player.holdItem || holderOf(thing)) return;
    if (const Ref<Projectile> shot = thing->get<Projectile>(); shot && shot->kind && !shot->isStuck)
        return;  // still flying
    if (!now.offer(isCalled(thing, {"arrow"}) ? wording("(A)矢を補充", "(A)Restock arrow")
                                              : wording("(A)投げナイフを補充", "(A)Restock ThrowingKnife")))
        return;
    player.anim->trigger("Pickup");
    restock(player, thing);
}

// Offered only while no reload is running and at least one magazine is left. The lasting line
// never has to wait for a newer text, and the empty sound leaves out the click.
void reload(Moment& now) {
    Character& player = now.player;
    if (!gunNamed(player.holdItem) || player.reload > 0 || player.magazine < 1) return;
    if (now.offer(wording("(A)リロード", "(A)Reload"), "", Moment::Line::lasting)) reloadGun(player);
}

/// Reloads the gun of a person who defends the school.
void reloadForOthers(Moment& now) {
    // Other people are looked for only while main.isZombie is set. They must meet the same
    // conditions as the player in reload, with their own gun and magazines.
    const Ref<Character> who = now.main.isZombie ? now.other() : nullptr;
    if (!who || who->zomFlag || who->isDead || !gunNamed(who->holdItem) || who->reload > 0 || who->magazine < 1) return;
    if (!now.offer(words("(A)リロード", "(A)Reload") + tag(*who), "")) return;
    reloadGun(*who);
    who->showTalkText("");
}

// An offer or a refusal takes the frame, so buying and collecting come before reloading. With a
// gun at the school counter, even "Not enough money" keeps the reload line away.
constexpr Action all[] = {fromTheShelf, gather, atTheCounter, reload, reloadForOthers};
}  // namespace

const Actions actions::ammunition = all;
