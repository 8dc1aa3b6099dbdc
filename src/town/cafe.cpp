// Service at the tables of the cafe and the burger shop, which share the canteen: guests sit down and call; clerks take
// the order, fetch the dish and bring it.
#include "character/everybody.h"
#include "character/walking.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "items/tray.h"
#include "npc/doing.h"
#include "npc/requests.h"
#include "social/company.h"
#include "social/conversations.h"
#include "town/errands.h"
#include "town/purse.h"
#include "town/service.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
constexpr float isFull = 10;

Counter counterOf(const Object& table) {
    Ref<chair> mark = table.getBelow<chair>();
    return mark && mark->type != 0 ? Counter::burgerShop : Counter::cafe;
}
const std::vector<ObjectRef>& menuOf(const Main& main, Counter counter) {
    return counter == Counter::cafe ? main.CafeFood : main.CafeFood2;
}

/// Where a clerk works. The burger shop has one clerk, and a student who helps in the evening.
Counter workplaceOf(const Character& clerk) {
    return clerk.no == slot::burgerClerk || clerk.no == slot::helper ? Counter::burgerShop : Counter::cafe;
}
bool isOpen(Counter counter) {
    for (const Character& who : everybody())
        if (activityOf(who) == st::cafeMaid && !who.zomFlag && workplaceOf(who) == counter) return true;
    return false;
}

/// The friend that this guest follows, once that friend has sat down.
Ref<Character> leaderAtTable(const Character& who) {
    const Ref<Character> leader = comesBack(who) ? person(who.leaderNo) : nullptr;
    return leader && leader->isSitdown ? leader : nullptr;
}

/// The tables this guest may take. A guest whose leader already sits there comes before people on their way.
std::vector<ObjectRef> freeTables(const Character& who, int wish) {
    const bool comesFirst = bool(leaderAtTable(who));
    const auto isFree = [&](const Object& table) {
        return comesFirst ? mayComeFirst(table, who) : !isTaken(table, who);
    };
    std::vector<ObjectRef> found;
    const bool open[] = {isOpen(Counter::cafe), isOpen(Counter::burgerShop)};
    for (const ObjectRef& table : who.main->CafeChair) {
        if (!table) continue;
        const int kind = int(counterOf(*table));
        if (open[kind] && (wish < 0 || wish == kind) && isFree(*table) && !holderOf(table)) found.push_back(table);
    }
    return found;
}

/// Friends take the table nearest to their leader; others take any.
const ObjectRef& chooseTable(const Character& who, const std::vector<ObjectRef>& free) {
    const Ref<Character> leader = leaderAtTable(who);
    if (!leader) return free[size_t(randomInt(0, int(free.size()) - 1))];
    const vec3 there = leader->object().position();
    return *std::min_element(free.begin(), free.end(), [&](const ObjectRef& one, const ObjectRef& other) {
        return glm::distance(one->position(), there) < glm::distance(other->position(), there);
    });
}

/// Stands a guest's school bag beside the chair, whose back it would go through, until the guest gets up.
Routine<> standBagBeside(Ref<Character> guest, ObjectRef seat) {
    const ObjectRef bag = guest->holdItem2;
    if (!Main::isBag(bag)) co_return;
    standBeside(*guest, bag, *seat);
    while (isHere(guest) && guest->isSitdown) co_await nextFrame();
    if (isHere(guest) && !holderOf(bag)) guest->takeBag();
}

/// Orders once the player's hand is empty.
Routine<> dine(Character& player, Counter counter, std::string dish) {
    while (player.isSitdown && player.holdItem) co_await nextFrame();
    if (!player.isSitdown) co_return;
    Visit visit(player, counter);
    if (!co_await askFor(player, std::move(dish))) co_return;
    while (player.isSitdown) co_await nextFrame();
}

/// Goes to the school store during lunch, or has free time.
void eatElsewhere(Character& who) {
    if (who.main->state != st::gotoShop || who.hungry < 30) return who.goOnWith(st::freetime);
    who.headFor(landmark(who.main2, mark::schoolStore));
    who.goOnWith(st::gotoShop);
}
}  // namespace

bool isTableFree(const Character& who) { return !freeTables(who, -1).empty(); }

void keepOrder(Character& player, const Order& order) {
    if (order.stage != Order::asked || order.counter == Counter::stand || !player.isSitdown) return;
    player.start(dine(player, order.counter, order.dish));
    player.ordered.clerk = order.clerk;
}

void orderAtTable(Character& player, const Object& table) {
    const Counter counter = counterOf(table);
    const std::vector<ObjectRef>& menu = menuOf(*player.main, counter);
    if (table.tag() != "CafeChair" || menu.empty() || isMeal(player.holdItem)) return;  // the player has brought a meal
    const std::string dish = menu[size_t(randomInt(0, int(menu.size()) - 1))]->name().text();
    if (player.money < mealPrice) return player.showMessage(tooPoor(mealPrice));
    if (player.holdItem) player.showMessage(freeYourHand(thingName(dish), mealPrice));
    player.start(dine(player, counter, dish));
    for (Character& friendly : everybody())
        if (comesAlong(friendly, player)) {
            friendly.cafeType = int(counter);
            send(friendly, st::cafe);
        }
}

Routine<> eatOut(Character& who) {
    if (who.money < mealPrice) who.showTalkText(words("お金がない", "Not enough money"));
    if (who.money < mealPrice || who.hungry < isFull) co_return who.goOnWith(st::freetime);
    co_await dressForMeal(who);
    co_await seconds(2);
    who.showTalkText("");
    who.speed = randomFloat(2.5f, 3.5f);
    who.standUp();

    Visit visit(who, Counter::cafe);
    Seat table;
    // True if somebody has carried the table away, or was there first.
    const auto isLost = [&] { return !table.place || holderOf(table.place) || whoHas(*table.place) != who.no; };
    do {
        const std::vector<ObjectRef> free = freeTables(who, who.cafeType);
        if (free.empty()) co_return eatElsewhere(who);
        table = comeFirst(who, chooseTable(who, free));
        if (!table) co_return eatElsewhere(who);
        who.cafeType = int(counterOf(*table.place));
        who.ordered.counter = counterOf(*table.place);
        constexpr float oneRoom = 15;  // a guest in the same room has no need to hurry
        if (flatDistance(who.object().position(), table.place->position()) > oneRoom)
            who.showTalkText(who.ordered.counter == Counter::cafe
                                 ? words("カフェに急げ", "Hurry to\n the cafe")
                                 : words("バーガー店に急げ", "Hurry to\n burger shop"));
        if (!co_await who.walkTo(table.place)) co_return eatElsewhere(who);
        if (!isLost() && !co_await waitForSeat(who, table.place)) co_return eatElsewhere(who);
    } while (isLost());

    who.ItemHandToInventry();
    who.sitDown(*table.place);
    who.main->start(standBagBeside(who, table.place));  // goes on when the guest is called away
    who.showTalkText(words("注文お願いします", "Excuse me"));
    co_await who.scaledWait(2, 2);
    co_await seconds(1);

    const std::vector<ObjectRef>& menu = menuOf(*who.main, who.ordered.counter);
    const ObjectRef dish = menu.empty() ? nullptr : menu[size_t(randomInt(0, int(menu.size()) - 1))];
    if (dish && co_await askFor(who, dish->name().text())) {
        co_await haveMeal(who);
        who.ordered.stage = Order::leaving;
        co_await who.scaledWait(2, 2);
        co_await seconds(1);
        who.ItemInventryToHand();
        co_return who.goOnWith(st::freetime);
    }
    who.ItemInventryToHand();
    eatElsewhere(who);
}

namespace {
bool hasOrdered(const Ref<Character>& guest) { return guest && !guest->isDead && guest->ordered.stage == Order::asked; }

/// Removes the dish from the clerk's hand if the errand ends early.
struct Carried {
    Ref<Character> clerk;
    ObjectRef dish;
    ~Carried() {
        if (!dish || holderOf(dish) != clerk) return;
        if (clerk) clerk->holdItem = nullptr, clerk->isItemHave = -1;
        destroy(dish);
    }
};

/// A reachable place beside a guest at a table.
vec3 beside(const Character& clerk, const Character& guest) {
    const Object& seat = guest.object();
    vec3 ground;
    for (vec3 way : {seat.right(), -seat.right(), -seat.forward()})
        if (nav::nearest(seat.position() + way * 0.8f, 0.3f, ground) &&
            nav::canReach(clerk.object().position(), ground))
            return ground;
    return seat.position();
}

/// Runs to a place. Gives up when the order is cancelled.
Routine<bool> hurryTo(Character& who, vec3 place, Ref<Character> guest) {
    for (int tries = 0; tries < 3 && hasOrdered(guest); tries++) {
        who.goalBias = vec3(0);
        runTo(who, place);
        while (!hasArrived(who) && hasOrdered(guest)) co_await nextFrame();
        if (who.isGoal && hasOrdered(guest)) co_return true;
        if (hasOrdered(guest)) co_await who.scaledWait(1, 1);
    }
    who.isGoal = true;  // stop here
    co_return false;
}

Routine<> say(Character& who, Ref<Character> guest, std::string text, bool bows) {
    if (guest) who.LookAtNow(guest->no);
    who.showTalkText(text);
    if (bows && who.anim) who.anim->trigger("Greet");
    co_await who.scaledWait(1, 1);
    co_await seconds(1);
}

/// The display dish with the ordered name, where the clerk fetches it.
ObjectRef onDisplay(const Main& main, const Order& order) {
    for (const ObjectRef& dish : menuOf(main, order.counter))
        if (isCalled(dish, {order.dish.c_str()})) return dish;
    return nullptr;
}

/// Takes one order from beginning to end. The clerk does nothing else meanwhile.
Routine<> serveGuest(Character& who, Ref<Character> guest) {
    Claim mine(guest, guest->ordered.clerk, who.no);
    const Counter counter = guest->ordered.counter;
    if (!co_await hurryTo(who, beside(who, *guest), guest)) co_return;
    co_await say(who, guest, words("オーダーを\nお聞きします", "Are you ready\n to order?"), false);
    if (!hasOrdered(guest)) co_return;
    const std::string dish = thingName(guest->ordered.dish);
    co_await say(who, guest, filled(words("{dish}\nですね", "{dish}\nSure"), {{"dish", dish}}), false);
    co_await say(who, guest, words("少々\nお待ちください", "I’ll be \nright back\n with it"), true);
    who.showTalkText("");

    const ObjectRef display = hasOrdered(guest) ? onDisplay(*who.main, guest->ordered) : nullptr;
    if (!display || !co_await hurryTo(who, display->position(), guest)) co_return;
    who.LookAtNow(display);
    if (who.holdItem) who.ItemHandToInventry();
    Carried carried{who, makeDish(counter, guest->ordered.dish)};
    if (!carried.dish) co_return;
    who.takeInHand(carried.dish);
    co_await who.scaledWait(1, 1);
    if (!co_await hurryTo(who, beside(who, *guest), guest)) co_return;
    co_await say(who, guest, words("お待たせしました", "Here’s \nyour order"), true);
    if (!guest || !serve(*guest, carried.dish)) co_return;
    who.money += 30;
    who.showTalkText("");
    mine.giveBack();
    if (counter == Counter::cafe) co_await cheerForDish(who, guest);
}

/// True if the player carries the dish that this guest ordered.
bool isBroughtByPlayer(const Character& guest) {
    const Ref<Character> player = person(Character::playerNo);
    return player && player->holdItem && !player->isSitdown && dishIn(player->holdItem) == guest.ordered.dish;
}

/// The guest to serve next: the player first, then the one who has waited longest. Guests whose dish the player is
/// carrying come last.
Ref<Character> nextGuest(Counter counter) {
    const auto urgency = [](const Character& guest) {
        return std::pair(!isBroughtByPlayer(guest), guest.ordered.waited);
    };
    Ref<Character> next;
    for (Character& guest : everybody()) {
        if (!isWaitingFor(guest, counter) || guest.ordered.clerk >= 0) continue;
        if (isSteered(guest)) return guest;
        if (!next || urgency(guest) > urgency(*next)) next = guest;
    }
    return next;
}

/// A guest of the cafe who arrives or leaves, for the clerk to greet.
Ref<Character> whomToGreet(const Character& who) {
    for (Character& guest : everybody()) {
        if (guest.ordered.counter != Counter::cafe || &guest == &who) continue;
        const float away = glm::distance(guest.object().position(), who.object().position());
        // A guest who complains about a wrong dish counts as coming, too, but has ordered already.
        const bool comes = guest.ordered.stage == Order::coming && guest.ordered.dish.empty();
        if (away <= 5 && (comes || (guest.ordered.stage == Order::leaving && away > 1))) return guest;
    }
    return nullptr;
}

Routine<> greet(Character& who, Character& guest) {
    const bool leaves = guest.ordered.stage == Order::leaving;
    if (leaves) guest.ordered.stage = Order::seenOff;
    co_await say(who, guest,
                 leaves ? words("行って\nらっしゃいませ!", "Thank you \nfor\n coming today.")
                        : words("いらっしゃいませ！", "Welcome!"),
                 true);
    who.showTalkText("");
}

/// Goes to stand among the free tables, or stays put if there are none.
Routine<> takeStation(Character& who, Counter counter) {
    std::vector<ObjectRef> tables;
    for (const ObjectRef& table : who.main->CafeChair)
        if (table && counterOf(*table) == counter && whoHas(*table) < 0) tables.push_back(table);
    for (int tries = 0; tries < 12 && !tables.empty(); tries++) {
        const ObjectRef& table = tables[size_t(randomInt(0, int(tables.size()) - 1))];
        vec3 place;  // the random point may be near the person that the clerk has just moved away from
        if (!nav::randomPoint(table->position(), 1.5f, place)) continue;
        const bool inChair = std::any_of(who.main->CafeChair.begin(), who.main->CafeChair.end(), [&](auto& chair) {
            return chair && flatDistance(chair->position(), place) < 0.5f;
        });
        if (inChair || !co_await who.walkNear(place)) continue;
        if (table) who.object().setRotation(table->rotation());
        who.personalSpace();
        break;
    }
}
}  // namespace

Routine<> serveTables(Character& who) {
    const Counter counter = workplaceOf(who);
    co_await seconds(2);
    who.showTalkText("");
    who.standUp();
    who.putDownBag();
    who.speed = randomFloat(2.5f, 3.5f);
    constexpr float restless = 60;
    for (float idle = restless;;) {
        if (who.type == student && who.main->isNight()) co_return who.goOnWith(st::afterSchool);  // the shift is over
        if (Ref<Character> next = nextGuest(counter)) {
            co_await serveGuest(who, next);
            idle = restless;  // leaves the guest alone with the meal
        } else if (idle >= restless) {
            co_await takeStation(who, counter);
            idle = 0;
        } else if (Ref<Character> guest = counter == Counter::burgerShop ? nullptr : whomToGreet(who)) {
            co_await greet(who, *guest);
        } else {
            co_await seconds(0.2);
            idle += 0.2f;
        }
    }
}
