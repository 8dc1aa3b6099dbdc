// Drinks from machines, and snacks from the two shops. For articles on shelves see goods.cpp, and for other people's
// shopping town/stores.cpp.
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "player/item_getter.h"
#include "town/errands.h"
#include "town/goods.h"
#include "town/purse.h"
#include "world/landmarks.h"

namespace {
// The first test matters when nothing is at hand: without it, two empty references would compare
// as equal and count as a thing put down.
bool hasPutDown(const Moment& now) { return now.thing() && now.thing() == justPutDown(); }

/// Says why nothing can be bought. Skipped if the player has put a thing down for it, since they can pick that up
/// again.
void decline(Moment& now, std::string_view why) {
    if (!hasPutDown(now)) now.refuse(why);
}

void machine(Moment& now) {
    Character& player = now.player;
    const struct {
        ObjectRef at;
        const char *often, *other;
    } machines[] = {{player.drink, "foods/Cola", "fastFood/Soda_01"},
                    {player.drink2, "foods/water_bottle", "fastFood/Bottle_01"},
                    {player.drink3, "foods/Cola", "fastFood/Bottle_02"},
                    {player.drink4, "foods/Cola", "fastFood/Soda_03"}};
    // A machine that is out of reach, behind the player or hidden by an obstacle is skipped. The
    // first one that passes ends the search, whatever comes of it, so two machines side by side
    // never make two offers in one call.
    for (const auto& one : machines) {
        if (!now.at(one.at, 1.4f) || turnsBackTo(now, *one.at)) continue;
        constexpr vec3 chest(0, 1, 0);
        if (lineBlocked(player.object().position() + chest, one.at->position() + chest, seesStandard, one.at)) continue;
        // The hand is checked before the money, so a player who holds something and is also too
        // poor is asked for a free hand first.
        if (player.holdItem) return void(now.askForFreeHand(thingName("drink"), snackPrice));
        if (player.money < snackPrice) return decline(now, tooPoor(snackPrice));
        if (!now.offer(words("(A)飲み物を買う", "(A)Buy a drink") + priceBehind(snackPrice), Main::se11)) return;
        payAloud(player, snackPrice);
        // Drops in front of the machine, to be picked up.
        const vec3 front = one.at->position() + (player.object().position() - one.at->position()) * 0.7f;
        // front lies 70% of the way from the machine to the player: at a distance of 1 the drink
        // appears 0.7 from the machine, and 0.5 higher so that it can fall.
        create(chance(0.5f) ? one.often : one.other)->setPosition(front + vec3(0, 0.5f, 0));
        return;
    }
}

std::string_view noClerk(const Main& main, bool atSchool) {
    if (atSchool && !main.isBetween(clockAt(8), clockAt(18)))
        return wording("売店は8時から\n18時までです", "The store is open\nfrom 8:00 to 18:00");
    return wording("店員がいないので\n買えない", "You can't buy\nbecause no clerk");
}

/// Sells a dead zombie. All are worth the same.
void sellZombie(Moment& now) {
    constexpr int worth = 100;
    Character& player = now.player;
    const Ref<Character> body = person(draggedBy(player)), clerk = clerkAt(player.shop, Main::shopperNo);
    // A missing clerk is mentioned only after these tests, so nobody hears about opening hours
    // without dragging a dead zombie to the school's counter.
    if (!body || !body->isDead || !body->zomFlag || !isAtCounter(now, player.shop, Main::shopperNo)) return;
    if (!clerk) return now.refuse(noClerk(now.main, true));
    if (!now.offer(
            filled(words("(A)ゾンビを売る(+{price})", "(A)sell zombie(+{price})"), {{"price", priceText(worth)}}),
            Main::se11))
        return;
    clerk->showTalkText(words("ありがとう\n買い取りました", "Thank you"));
    if (clerk->anim) clerk->anim->trigger("Greet");
    player.money += worth;
    player.pointText("+" + priceText(worth), 0xFFFF00);
    player.makeDeadbodyToExit(body->no);
}

// Serves both shops with the same steps. The school's counter is tested first, and the town's only
// if that fails; the counter and the clerk's number are chosen together, so later calls can't mix
// the two shops.
void store(Moment& now) {
    Character& player = now.player;
    const bool atSchool = isAtCounter(now, player.shop, Main::shopperNo);
    const ObjectRef counter = atSchool ? player.shop : now.main.pointAt(point::townStore);
    const int clerksNo = atSchool ? Main::shopperNo : Main::shopperNo2;
    if ((!atSchool && !isAtCounter(now, counter, clerksNo)) || turnsBackTo(now, *counter)) return;
    const Ref<Character> clerk = clerkAt(counter, clerksNo);
    if (player.holdItem) {
        // With something in the hand, the store only buys or asks for a free hand. Without a clerk
        // it stays silent here, unlike below, where an empty-handed player is told why.
        if (!clerk || player.isStateEat) return;
        const int worth = worthOf(player.holdItem);
        const std::string text = filled(words("(B){thing}を売る(+{price})", "(B)Sell {thing}(+{price})"),
                                        {{"thing", thingName(player.holdItem)}, {"price", priceText(worth)}});
        // A thing worth 0 passes an empty text, so no sale is put into words for it.
        if (now.askForFreeHand(thingName("snack"), snackPrice, worth ? text : "")) sellTo(player, *clerk);
        return;
    }
    if (!clerk) return decline(now, noClerk(now.main, atSchool));
    if (player.money < snackPrice) return decline(now, tooPoor(snackPrice));
    std::string text = words("(A)食品を買う", "(A)Buy food, a surprise") + priceBehind(snackPrice);
    // The clerk's second article is optional: without one, the text has no line for B.
    const ObjectRef other = goodBehindCounter(player);
    if (other) text += "\n" + onButton('B', other->get<buy>()->offer());
    const char button = now.offer(leaveB(player, text), "");
    if (button == 'B') return buyFromClerk(player, *other);
    if (!button) return;
    // The hand is empty up to here, since the branch above returns otherwise. payClerk is given
    // player.holdItem, so it has to come after buySnack.
    player.buySnack();
    player.pointText("-" + priceText(snackPrice), 0xFF0000);
    payClerk(player, clerksNo, player.holdItem, snackPrice);
}

// Turns a purchase into an action that runs only while the thing at hand is the one just put down.
// The purchase is a template argument, so the result is still a plain function that fits into a
// list of actions.
template <Action buy>
void afterPuttingDown(Moment& now) {
    if (hasPutDown(now)) buy(now);
}

constexpr Action all[] = {machine, sellZombie, store}, first[] = {afterPuttingDown<machine>, afterPuttingDown<store>};
}  // namespace

const Actions actions::counters = all, actions::freedHand = first;

// Tests from coarse to fine. Anyone beyond 10, or on the clerk's side, is out. Then being near the
// middle is enough, or near the edge if the counter has a collider. Only a counter without one
// falls back on the clerk's position.
bool isAtCounter(const Moment& now, const ObjectRef& counter, int clerksNo) {
    constexpr float beforeMiddle = 1.2f, beforeEdge = 0.8f, across = 1.8f, farOff = 10;
    if (!now.at(counter, farOff)) return false;
    const vec3 here = now.player.object().position();
    const Ref<Collider> top = counter->get<Collider>();
    if (top && counter->toLocal(here).z < top->centre.z) return false;  // the clerk's side of the counter
    if (now.at(counter, beforeMiddle)) return true;
    // Lets a long counter be used along its whole length: someone 3 from the middle but 0.5 from
    // the edge is at the counter. With a collider this answer is final, and the clerk isn't looked
    // for.
    if (top) return glm::distance(top->closestPoint(here), here) < beforeEdge;
    const Ref<Character> clerk = clerkAt(counter, clerksNo);
    const vec3 knee(0, 0.4f, 0);
    // A blocked line at a height of 0.4 means that something low stands between the two, as a
    // counter would. With a clear line, the player doesn't count as a customer.
    return clerk && now.at(clerk->object(), across) && lineBlocked(here + knee, clerk->object().position() + knee);
}
