// Food counters, from both sides: being served, and serving others.
#include "character/everybody.h"
#include "character/speech.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "items/tray.h"
#include "npc/requests.h"
#include "player/actions/actions.h"
#include "social/conversations.h"
#include "town/errands.h"
#include "town/purse.h"
#include "town/service.h"
#include "world/markers.h"

namespace {
/// The article in front of the player. Articles lie side by side on a counter.
ObjectRef withTag(const Moment& now, std::string_view tag) {
    // The thing at hand decides whether there is a choice at all: with another tag, nothing is
    // returned. Otherwise its neighbours under the same parent are compared by their distance to a
    // point 0.8 ahead of the player. An article without a parent has no neighbours to lose to.
    ObjectRef best = now.thing();
    if (!best || best->tag() != tag) return nullptr;
    const Object& body = now.player.object();
    const vec3 before = body.position() + body.forward() * 0.8f;
    if (ObjectRef counter = best->parent())
        for (Object& one : counter->children())
            if (one.tag() == tag && flatDistance(one.position(), before) < flatDistance(best->position(), before))
                best = one;
    return best;
}

// Returns 0 both when the player is too poor and when no button is pressed, so callers can treat
// the two alike. With a price of 0, no price is shown.
char offerToTake(Moment& now, const ObjectRef& thing, int price = 0, const std::string& below = {}) {
    if (price > now.player.money) {
        now.refuse(tooPoor(price));
        return 0;
    }
    std::string text = filled(words("(A){thing}を選ぶ", "(A)Select {thing}"), {{"thing", thingName(thing)}});
    if (price) text += priceBehind(price);
    return now.offer(text + below);
}

/// The tray in the hand, or a new one if the hand is empty. Nothing if it holds something else.
Ref<tray> trayFor(Character& player, const char* kind) {
    // The tray is created before the name is checked, so an empty hand ends up with the right
    // kind, while any other thing stays in the hand and gives null.
    if (!player.holdItem) player.takeInHand(create(std::string("fastFood/") + kind));
    return isCalled(player.holdItem, {kind}) ? player.holdItem->get<tray>() : nullptr;
}

void buffet(Moment& now) {
    constexpr int price = 100;
    const ObjectRef dish = withTag(now, "CafeFood4");
    if (!dish) return;
    // Only an empty hand or a tray of the buffet's own kind gets past this line.
    if (now.held() && !now.held({"tray2"})) return void(now.askForFreeHand(thingName(dish), price));
    Ref<tray> plate = now.held() ? now.held()->get<tray>() : nullptr;
    // dishes() gives pointers to the places on the tray, and a place is free if the reference
    // behind its pointer is empty.
    const auto isFree = [](const ObjectRef* place) { return !*place; };
    if (plate) {
        const auto places = plate->dishes();
        // Tested before the offer, so a full tray is refused before any dish is created or paid
        // for.
        if (std::none_of(places.begin(), places.end(), isFree))
            return now.refuse(wording("お盆がいっぱいです", "The tray is full"));
    }
    if (!offerToTake(now, dish, price)) return;
    // The tray is fetched only after the player has accepted; declining leaves an empty hand
    // empty.
    plate = trayFor(now.player, "tray2");
    const ObjectRef taken = create("fastFood/" + dish->name().text());
    // Payment depends on serve() taking the dish. If there is no tray or it refuses, the new dish
    // is destroyed and nothing is charged.
    if (plate && serve(*plate, taken)) return payAloud(now.player, price);
    destroy(taken);
}

void burger(Moment& now) {
    const ObjectRef piece = withTag(now, "CafeFood2");
    if (!piece) return;
    if (now.held() && !now.held({"tray"})) return void(now.askForFreeHand(thingName("Hambuger"), mealPrice));
    // No price is passed, so pieces are offered without one, and the player's purse doesn't limit
    // how many are taken.
    if (!offerToTake(now, piece)) return;
    if (Ref<tray> under = trayFor(now.player, "tray")) heap(*under, create("fastFood/" + piece->name().text()));
}

void cafeDish(Moment& now) {
    constexpr int price = 120;
    const ObjectRef dish = withTag(now, "CafeFood");
    if (!dish) return;
    // Unlike at the buffet, there is no tray to add to: the dish goes straight into the hand,
    // which therefore has to be empty.
    if (now.held()) return void(now.askForFreeHand(thingName(dish), price));
    if (!offerToTake(now, dish, price)) return;
    payAloud(now.player, price);
    now.player.takeInHand(makeDish(Counter::cafe, dish->name().text()));
}

// --- at the stands
/// The sweets in front of the player. The player's direction doesn't matter, since people look sideways while they walk
/// along behind the counter.
ObjectRef sweetBefore(const Moment& now, const Store& stand) {
    constexpr float arm = 0.8f, reach = 0.7f;
    if (now.thing() && now.thing()->tag() != "StandStore") return nullptr;  // another thing lies there
    const vec3 before = now.player.object().position() + stand.object().forward() * arm;
    ObjectRef best;
    // least starts as the limit and shrinks with each better find: distances of 0.6, 0.4 and 0.9
    // give the second sweet, and if all are 0.7 or more, the result is null.
    float least = reach;
    for (const ObjectRef& sweet : stand.items)
        if (const float away = flatDistance(sweet->position(), before); away < least) least = away, best = sweet;
    return best;
}

void standGoods(Moment& now) {
    const int number = now.main.playerStandStoreNo;
    // A negative number means that the player runs no stand, so it is tested before it is used as
    // an index.
    const Ref<Store> stand = number >= 0 ? now.main.standStores[size_t(number)] : nullptr;
    const Ref<Character> guest = stand ? person(stand->orderNo) : nullptr;
    if (!guest || !isWaitingFor(*guest, Counter::stand)) return;
    // The guest's balloon may be outside the picture.
    const std::string wish = tag(*guest) + ": " + thingName(guest->ordered.dish);
    const ObjectRef sweet = sweetBefore(now, *stand);
    // Out of reach of the sweets, the player still sees who is waiting and for what.
    if (!sweet) return void(now.suggest(wish));
    if (!offerToTake(now, sweet, 0, "\n" + wish)) return;
    // Compared before the sweet is handed over and kept, so nothing that serve() does to the order
    // can change the verdict.
    const bool isRight = guest->ordered.dish == sweet->name().text();
    expectAnswer(*guest);
    if (!serve(*guest, makeDish(Counter::stand, sweet->name().text()))) return;
    now.player.playSound(isRight ? Main::se48 : Main::se49);
    // A wrong sweet is handed over all the same, but it brings only the sound: no money and no
    // better opinion.
    if (!isRight) return;
    const int earned = randomInt(leastForSweets, mostForSweets);
    now.player.money += earned;
    now.player.pointText("+" + priceText(earned), 0xFFFF00);
    guest->sendEval0(now.player.no, float(randomInt(5, 29)));
}

void standOrder(Moment& now) {
    Character& player = now.player;
    ObjectRef spot = now.thing({"order"});
    // Close to the counter, the sweets are nearer than the marked place.
    if (!spot && now.main.playerStandStoreNo < 0) spot = withTag(now, "StandStore");
    const Ref<Store> stand = spot ? spot->root()->get<Store>() : nullptr;
    Ref<Character> clerk = person(Main::shopperNo3);
    // A stand without sweets stops here, which also keeps the random index further down in range:
    // with 3 sweets it is 0, 1 or 2.
    if (!stand || stand->items.empty() || !isHere(clerk)) return;
    if (player.holdItem) return void(now.askForFreeHand(thingName("snack"), snackPrice));
    if (player.money < snackPrice) return now.refuse(tooPoor(snackPrice));
    // The clerk is released before being asked to come. While they are still walking the function
    // returns without an offer, and it tries again when it is next called.
    clerk->wait = clerk->freeze = false;
    if (isOnItsWay(*clerk, stand->object())) return;
    standBehind(*clerk, stand->object());
    if (!now.offer(words("(A)買う", "(A)buy") + priceBehind(snackPrice), Main::se11)) return;
    // The player doesn't choose: the draw covers the whole list, and a new dish is made from the
    // name, so the stand's own article stays where it is.
    const ObjectRef sweet = stand->items[size_t(randomInt(0, int(stand->items.size()) - 1))];
    payAloud(player, snackPrice);
    player.takeInHand(makeDish(Counter::stand, sweet->name().text()));
    thankForBuying(*clerk);
}

// --- at the tables
int worth(const std::string& dish) {
    // Only exact names match: "double_burger" brings 600, and any dish that isn't listed brings
    // 200.
    constexpr std::pair<const char*, int> prices[] = {
        {"double_cheese_burger", 1000}, {"double_burger", 600}, {"cheese_burger", 300}};
    for (auto [name, price] : prices)
        if (dish == name) return price;
    return 200;
}

/// The burger shop's clerk complains if the player piles up too much.
void complainOfHeap(Character& player, const Object& burger) {
    constexpr int clerkNo = 66, most = 2;
    Ref<tray> under = burger.get<tray>();
    Ref<Character> clerk = person(clerkNo);
    if (!under || !clerk || !isFree(*clerk)) return;
    // The three toppings are counted separately and the largest count decides: two steaks with two
    // slices of cheese pass, three slices of cheese alone don't.
    if (std::max({piecesOn(*under, "chopped_steak"), piecesOn(*under, "fish"), piecesOn(*under, "cheese")}) <= most)
        return;
    clerk->reportNo = player.no;
    send(*clerk, st::Call, player.object().position());
    clerk->showTalkText(
        filled(words("{name}\n盛りすぎ!", "{name}\nToo Many!"), {{"name", Character::getName(player.no)}}));
}

/// The guest that the player brings a dish for, also across the back of a chair.
Ref<Character> guestBefore(Moment& now) {
    constexpr float reach = 1.5f;
    // With empty hands there is nothing to deliver, so the usual choice of person is enough. The
    // search below runs only with something in the hand, and falls back on that choice if it finds
    // nobody.
    if (!now.held()) return now.other();
    Ref<Character> found;
    float least = reach;
    for (Character& guest : everybody()) {
        // Asking with the guest's own counter makes the test independent of the place, so guests
        // of every counter are considered.
        if (!isWaitingFor(guest, guest.ordered.counter)) continue;
        const float away = apart(guest, now.player);
        if (away < least && faces(now.player, guest)) least = away, found = guest;
    }
    return found ? found : now.other();
}

void bringDish(Moment& now) {
    Character& player = now.player;
    Ref<Character> guest = guestBefore(now);
    // Guests at the stands are left to standGoods(), so the same order isn't offered twice.
    if (!guest || guest->ordered.stage != Order::asked || guest->ordered.counter == Counter::stand) return;
    const ObjectRef dish = player.holdItem;
    // canGive needs a dish and canTalk needs empty hands, so they are never both true and A has
    // one meaning at a time. Checking the order with B is possible in either case.
    const bool canGive = dish && isWaitingFor(*guest, guest->ordered.counter);
    const bool canTalk = !dish && !guest->isCommunicate && mayBeAsked(*guest, player);
    const std::string text = canGive   ? words("(A)渡す (B)注文を確認", "(A)Give (B)Recheck order")
                             : canTalk ? words("(A)話す (B)注文を確認", "(A)Talk (B)Recheck order")
                                       : words("(B)注文を確認", "(B)Recheck order");
    const char button = now.offer(text + "\n" + tag(*guest));
    if (button == 'B') return repeatOrder(*guest);
    if (button == 'A' && canTalk) return talkTo(player, *guest);
    if (button != 'A') return;
    // The dish is identified and its heap judged before serve() receives it, while it is still
    // what the player carried.
    const std::string kind = dishIn(dish);
    const bool isRight = kind == guest->ordered.dish;
    complainOfHeap(player, *dish);
    expectAnswer(*guest);
    // A wrong dish can be accepted too, but only the right one is paid for.
    if (!serve(*guest, dish) || !isRight) return;
    player.money += worth(kind);
    player.pointText("+" + priceText(worth(kind)), 0xFFFF00);
    if (guest->ordered.counter == Counter::cafe) player.start(cheerForDish(player, guest));
}

void clearTray(Moment& now) {
    Character& player = now.player;
    if (!isCalled(player.triggerItemObj, {"trashbox2"}) || !now.held({"tray", "tray2"}) ||
        !now.offer(wording("(A)ゴミ箱に捨てる", "(A)take out the trash")))
        return;
    // Kept in a local because the hand is emptied first; destroy() then still knows which tray is
    // meant.
    const ObjectRef tray = player.holdItem;
    emptyHand(player);
    destroy(tray);
}

// --- with a ticket
void sayNobodyServes(Moment& now) {
    now.suggest(wording("店員は休憩中です\nすぐ戻ります", "Nobody serves here now:\ncome back soon"), "");
}

void salonChair(Moment& now) {
    const ObjectRef chair = now.thing({"BarberChair"});
    // A chair is offered only to a standing player, and only while barber is negative.
    if (!chair || now.player.isSitdown || now.main.barber >= 0) return;
    // No tickets are sold on this device.
    if (!now.held({"HairTicket", "HairUndoTicket"}) && !now.main.caniOS()) return;
    // The ticket is checked before the hairdresser, so where no tickets are sold, a player without
    // one isn't told to come back.
    if (!isHairdresserThere(now.main)) return sayNobodyServes(now);
    if (now.offer(wording("(A)髪型を変える", "(A)change hairStyle")))
        now.player.start(sitForHairCut(now.player, chair));
}

void fittingSpot(Moment& now) {
    if (!now.thing({"wait3"}) || !takesOutfits(now.player.model)) return;
    // Without a ticket this branch always returns, so the clerk is looked for only when the player
    // holds something to redeem.
    if (!now.held({"ClothTicket", "ClothUndoTicket"})) {
        const bool hasJustChanged = now.player.ballonTalkTimer > 0;  // the player is looking at the new outfit
        if (!hasJustChanged && now.main.caniOS())                    // otherwise no tickets are sold
            now.suggest(words("先に\nチケット買って", "Bought \na ticket first"), "");
        return;
    }
    if (!clothesClerk(now.main)) return sayNobodyServes(now);
    if (now.offer(wording("(A)着替える", "(A)change clothe"))) useClothTicket(now.player);
}

constexpr Action all[] = {clearTray,  bringDish,  buffet,     burger,     cafeDish,
                          standGoods, standOrder, salonChair, fittingSpot};
}  // namespace

const Actions actions::foodCounters = all;
