#include "town/service.h"

#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "items/tray.h"
#include "town/errands.h"
#include "town/purse.h"
#include "ui/texts.h"

namespace {
struct House {
    int price;
    float patience;      ///< seconds a guest waits while nobody serves
    const char* dishes;  ///< folder of the dishes' models
    bool hasTables;
};
constexpr House houses[] = {
    {mealPrice, 120, "foods/", true},     // cafe
    {mealPrice, 120, "fastFood/", true},  // burger shop
    {snackPrice, 15, "foods2/", false},   // stand
};
const House& houseOf(const Order& order) { return houses[size_t(order.counter)]; }

/// Tells whether service goes on: a clerk is busy at the counter, or takes money.
class Progress {
public:
    explicit Progress(const Character& guest) : main_(guest.main), counter_(guest.ordered.counter) {}
    bool isSeen() {
        const int taken = main_->env1.shopMoney[size_t(counter_)];
        if (std::exchange(taken_, taken) != taken) return true;
        for (const Character& other : everybody())
            if (other.ordered.counter == counter_ && other.ordered.clerk >= 0) return true;
        return false;
    }

private:
    Ref<Main> main_;
    Counter counter_;
    int taken_ = -1;
};

void count(Character& guest, std::array<int, 10> EnvData::* what, int by) {
    if (houseOf(guest.ordered).hasTables) (guest.main->env1.*what)[size_t(guest.ordered.counter)] += by;
}

/// Complains about a wrong dish and throws it.
Routine<> sendBack(Character& guest) {
    const bool atTable = houseOf(guest.ordered).hasTables;
    count(guest, &EnvData::shopPopular, -1);
    if (atTable) co_await guest.scaledWait(1, 1);
    guest.showTalkText(atTable ? words("注文と違う!", "I don't think\n I ordered this.")
                               : words("違います!", "wrong!"));
    guest.angrySakura();
    co_await seconds(atTable ? 3 : 1);
    co_await guest.ItemDrop(true);
    co_await seconds(1.5);
}

void payFor(Character& guest) {
    const int price = houseOf(guest.ordered).price;
    guest.money -= price;
    guest.pointText("-" + priceText(price), 0xFF0000);
    guest.playSound(Main::se11);
    count(guest, &EnvData::shopPopular, 1);
    count(guest, &EnvData::shopMoney, price);
    guest.showTalkText(words("ありがとう", "Thanks"));
    if (guest.anim) guest.anim->trigger("Greet");
    guest.smileSakura();
}
}  // namespace

Visit::Visit(Character& guest, Counter counter) : guest_(guest) {
    guest.ordered = {.stage = Order::coming, .counter = counter};
}
Visit::~Visit() {
    if (!guest_) return;
    const ObjectRef left = guest_->holdItem;
    // A guest who is called away leaves the meal on the table.
    if (left && houseOf(guest_->ordered).hasTables && !isSteered(*guest_) && dishIn(left) == guest_->ordered.dish)
        leaveMeal(*guest_);
    guest_->ordered = {};
}

Routine<Claim> queueFor(Character& who, Ref<Component> keeper, int& turn, bool (*wants)(const Character&)) {
    while (keeper && wants(who)) {
        if (turn < 0) co_return Claim(keeper, turn, who.no);
        co_await seconds(0.5);
    }
    co_return Claim();
}

Routine<Claim> waitForTurn(Character& who, ObjectRef queue, int& turn, bool (*wants)(const Character&)) {
    if (!queue || !wants(who) || !co_await who.walkNear(who.getEscapePos(queue->position(), 1.2f))) co_return Claim();
    who.personalSpace();
    Claim mine = co_await queueFor(who, who.main, turn, wants);
    if (mine) who.showTalkText(words("順番だ", "It's my turn"));
    co_return mine;
}

namespace {
void sayOrder(Character& guest) {
    guest.showTalkText(filled(houseOf(guest.ordered).hasTables ? words("{dish}\nを頂戴", "I'd like\n the {dish}")
                                                               : words("{dish}ください", "Can I have {dish}"),
                              {{"dish", thingName(guest.ordered.dish)}}));
}
}  // namespace

void repeatOrder(Character& guest) {
    guest.showTalkText(
        filled(words("{dish}だよ", "{dish},\nplease"), {{"dish", capital(thingName(guest.ordered.dish))}}));
}

Routine<bool> askFor(Character& guest, std::string dish) {
    constexpr float tillRead = 2.5f;
    const House& house = houseOf(guest.ordered);
    const bool waitsForEver = isSteered(guest);
    guest.ordered.dish = dish;
    Progress progress(guest);
    for (float waited = 0; waitsForEver || waited < house.patience;) {
        if (guest.ordered.stage == Order::none || (house.hasTables && !guest.isSitdown)) co_return false;
        if (!guest.holdItem || waitsForEver) {
            if (guest.ordered.stage != Order::asked || !house.hasTables) sayOrder(guest);
            guest.ordered.stage = Order::asked;
        }
        if (dishIn(guest.holdItem) == dish) {
            guest.ordered.stage = Order::served;
            payFor(guest);
            co_await seconds(house.hasTables ? 2 : 0.7);
            co_return true;
        }
        if (guest.holdItem && !waitsForEver) {
            guest.ordered.stage = Order::coming;
            co_await sendBack(guest);
        }
        co_await nextFrame();
        guest.ordered.waited += frameTime;
        waited = house.hasTables && progress.isSeen() ? 0 : waited + frameTime;
    }
    guest.showTalkText(words("もういいです", "I would like to \ncancel my order"));
    guest.ordered = {};
    co_await seconds(tillRead);
    co_return false;
}

bool isWaitingFor(const Character& guest, Counter counter) {
    return guest.ordered.stage == Order::asked && guest.ordered.counter == counter && !guest.holdItem &&
           !guest.isDead && !guest.zomFlag;
}

bool serve(Character& guest, const ObjectRef& dish) {
    if (!dish || !isWaitingFor(guest, guest.ordered.counter)) return false;
    guest.takeInHand(dish);
    return true;
}

ObjectRef makeDish(Counter counter, const std::string& dish) { return create(houses[size_t(counter)].dishes + dish); }

int whereToTakeTicket(const Character& who) {
    if (isCalled(who.holdItem, {"HairTicket", "HairUndoTicket"})) return st::barber;
    return isCalled(who.holdItem, {"ClothTicket", "ClothUndoTicket"}) ? st::clothes : st::none;
}

bool hasCustomer(const Character& clerk) {
    for (const Character& guest : everybody())
        if (guest.ordered.clerk == clerk.no && guest.ordered.stage == Order::asked) return true;
    const Main& main = *clerk.main;
    return (main.barber2 == clerk.no && main.barber >= 0) || (main.clothes2 == clerk.no && main.clothes >= 0);
}
