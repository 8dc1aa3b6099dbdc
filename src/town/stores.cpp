// Snacks from the school store and the town's store.
#include "character/claims.h"
#include "character/everybody.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "npc/doing.h"
#include "npc/homes.h"
#include "town/errands.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/props.h"

namespace {
// Compared with `hungry`, which grows with hunger: at 15 a person still wants a snack, at 14 they
// count as full.
constexpr float isFull = 15;
}  // namespace

// Takes the price and puts a new food straight into the right hand. It tests neither the purse nor
// the hand, so callers make sure of both first.
void Character::buySnack() {
    playSound(Main::se11);
    money -= snackPrice;
    // Food 0 is tested before any draw, so the choice is random only if isBuyFood refuses it. At
    // least one food must pass, or the loop never ends.
    int choice = 0;
    while (!isBuyFood(choice)) choice = randomInt(0, int(foods.size()) - 1);
    holdItem = create("foods/" + foods[size_t(choice)]);
    itemEquipRightHand(holdItem);
}

// A bunch of 3 flowers brings 90, whatever its bulk, since flowers are tested first. 0 stands for
// an empty hand or something bulky.
int worthOf(const ObjectRef& thing) {
    constexpr int flower = 30;  // paid for each flower of a bunch, so that taking it apart earns nothing
    if (const Ref<flowers> bunch = thing ? thing->get<flowers>() : nullptr) return flower * bunch->unit;
    return !thing || isBulky(thing) ? 0 : isCalled(thing, {"Tuna", "Cauldron"}) ? 100 : 50;
}

void sellTo(Character& player, Character& clerk) {
    const ObjectRef thing = player.holdItem;
    const int worth = worthOf(thing);
    player.playSound(Main::se11);
    // Paying comes before any change to the goods: if the clerk can't afford it, the player keeps
    // the thing.
    if (!pay(clerk, worth)) return clerk.showTalkText(tooPoor(worth));
    player.money += worth;
    player.pointText("+" + priceText(worth), 0xFFEB04);
    // Hand and bag let go of the thing before it is destroyed.
    emptyHand(player);
    emptyBag(player, thing);
    destroy(thing);
    if (clerk.anim) clerk.anim->trigger("Greet");
    clerk.showTalkText(words("ありがとう\n買い取った", "Thank you!\nI buy it"));
}

// None if the person is away, the counter is missing, or they stand 2.5 m or more from it.
Ref<Character> clerkAt(const ObjectRef& counter, int slot) {
    constexpr float behindIt = 2.5f;
    const Ref<Character> clerk = person(slot);
    const bool serves =
        isHere(clerk) && counter && flatDistance(clerk->object().position(), counter->position()) < behindIt;
    return serves ? clerk : nullptr;
}

// The same limits as in needsNoStore, so whoever passes here isn't turned back there for money or
// hunger.
bool wantsSnack(const Character& who) { return who.hungry >= isFull && who.money >= snackPrice; }

namespace {
/// Eats the food in the hand, or says why no snack is needed. True if there is no need to go to the store.
Routine<bool> needsNoStore(Character& who) {
    if (const ObjectRef food = who.holdItem; isMeal(food)) {
        co_await who.eatFood();
        // Eating takes time. Food that still exists afterwards but has left the hand was taken by
        // somebody.
        const bool isRobbed = food && food != who.holdItem;
        if (!who.isDead && !isRobbed) who.exclaim(words("ごちそうさま！", "Gochisosama!"));
        co_return true;
    }
    // Both can be true. Someone with no money and `hungry` at 5 complains about money at school,
    // but elsewhere says they aren't hungry.
    const bool poor = who.money < snackPrice, full = who.hungry < isFull;
    const bool school = who.state == st::gotoShop;  // at school they look into the purse first
    if (poor && (school || !full))
        who.exclaim(words("お金がない", "no enough money."));
    else if (full)
        who.exclaim(words("お腹すいてない", "I'm not hungry."));
    co_return poor || full;
}

/// Joins the crowd in front of the counter.
Routine<bool> goToCounter(Character& who) {
    who.emotion += 10;
    who.standUp();
    const bool there = co_await who.walkNear(who.goal ? who.getEscapePos(who.goal->position(), 2) : who.goalPos);
    who.personalSpaceMini();
    who.showTalkText("");
    // Hunger is tested again, since it may have changed on the way.
    co_return (there && who.hungry >= isFull);
}
}  // namespace

// Each way out names the next state with goOnWith, also when the purchase fails.
Routine<> Character::stateGotoShop() {
    co_await dressForMeal(*this);
    if (co_await needsNoStore(*this)) co_return goOnWith(st::freetime);
    co_await scaledWait(0, 8);
    co_await seconds(1);
    if (chance(0.4f) && money >= mealPrice && isTableFree(*this)) {
        cafeType = -1;
        co_return goOnWith(st::cafe);
    }
    showTalkText(words("購買に急げ", "I need to \nhurry to the store"));
    if (!co_await goToCounter(*this)) co_return goOnWith(st::freetime);

    constexpr float patience = 120;
    Ref<Character> clerk = person(Main::shopperNo);
    // Looked up anew each frame, since the clerk may walk away from the counter and return.
    auto serves = [&] { return bool(clerkAt(shop, Main::shopperNo)); };
    // Their patience runs out only while nobody serves.
    for (float waited = 0; !serves() || main->till >= 0; waited += serves() ? 0 : frameTime) {
        // After 100 seconds without service, a minute behind other customers leaves `waited` at
        // 100. If the clerk is gone altogether, they give up at once.
        if (!isHere(clerk) || waited > patience) co_return goOnWith(st::freetime);
        co_await nextFrame();
    }
    // buySnack overwrites `holdItem`, so the hand must be empty by then.
    ItemHandToInventry();
    if (holdItem) co_return goOnWith(st::freetime);  // no free hand
    {
        // Nothing waits between the last test of `till` and this claim, so no other customer can
        // slip in. The block's end frees the till for the next one.
        Claim turn(main, main->till, no);
        LookAtNow(clerk->no);
        showTalkText(words("これください", "I’ll take this."));
        emotion += 10;
        clerk->emotion += 10;
        if (clerk->anim) clerk->anim->trigger("Greet");
        co_await scaledWait(1, 3);
        // The clerk may have vanished during the wait. The customer buys all the same.
        if (clerk) clerk->money += snackPrice;
        buySnack();
    }
    getSeat();
    const bool arrived = co_await walkToGoal();
    showTalkText("");
    const bool hasChair = goal && goal != myDesk;  // false if somebody has carried the chair off
    if (arrived && hasChair && sitDown(*goal)) co_await seconds(10);
    // Reached with or without a seat, so the snack is eaten in any case.
    co_await haveSnack(*this);
    goOnWith(st::freetime);
}

// Unlike at school there is no turn to wait for, and the purchase goes through even without a
// clerk.
Routine<> Character::stateGotoShop2() {
    const bool byDay = main->isBetween(clockAt(7), clockAt(18));
    const bool staysOut = type == sakura || shoes == 1 || byDay;  // students in indoor shoes have to go back to school
    // `after` follows a failed errand, `atHome` a finished or needless one. At 20:00 a student in
    // indoor shoes gets afterSchool and, if numbered below the flats, home; at noon both are
    // freetime.
    const int after = staysOut ? st::freetime : st::afterSchool,
              atHome = staysOut || no >= homes::flats ? after : int(st::home);
    if (co_await needsNoStore(*this)) co_return goOnWith(atHome);
    if (type == student && !sex) wearDayClothes(*this);  // day clothes over pajamas
    showTalkText(words("お店に急げ", "Hurry to the store"));
    const ObjectRef counter = goal;
    if (!co_await goToCounter(*this)) co_return goOnWith(after);
    if (counter) object().setRotation(counter->rotation());
    ItemHandToInventry();
    if (holdItem) co_return goOnWith(after);
    showTalkText(words("これください", "I’ll take this."));
    emotion += 10;
    co_await scaledWait(1, 3);
    if (const Ref<Character> clerk = clerkAt(main->pointAt(point::townStore), Main::shopperNo2)) {
        if (clerk->anim) clerk->anim->trigger("Greet");
        clerk->money += snackPrice;
    }
    buySnack();
    // Only shows the price; buySnack has already taken the money.
    pointText("-" + priceText(snackPrice), 0xFF0000);

    if (no < homes::flats) {  // they eat on the sofa at home
        const ObjectRef sofa = roomsOf(*this).sofa;
        // Without a way to the sofa they leave with the snack uneaten in the hand.
        if (!sofa || !co_await walkTo(sofa)) co_return goOnWith(after);
        sitDown(*sofa);
        co_await scaledWait(2, 2);
    }
    co_await haveSnack(*this);
    goOnWith(atHome);
}
