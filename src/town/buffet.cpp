// The buffet: a guest takes three dishes, one of each course, and any free seat.
#include "character/everybody.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "items/tray.h"
#include "npc/doing.h"
#include "town/errands.h"
#include "town/purse.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
constexpr int price = 50, courses = 3;
constexpr size_t firstOf[] = {0, 7, 15, 22};  ///< first dish of each course in the display

/// Puts the tray down if the guest is called away. The player keeps it when taking control of the guest, who has paid
/// for it.
struct OwnTray {
    Ref<Character> guest;
    ~OwnTray() {
        if (guest && isCalled(guest->holdItem, {"tray2"}) && !isSteered(*guest)) leaveMeal(*guest);
    }
};

/// Hangs the rifle on the back while its owner eats.
void hangUpRifle(Character& who) {
    if ((who.type == sakura || who.type == naoko) && isCalled(who.holdItem, {"M4a1"}) && !who.holdItem2)
        who.ItemHandToInventry();
}

Routine<bool> fillTray(Character& who) {
    for (int course = 0; course < courses; course++) {
        const std::vector<ObjectRef>& dishes = who.main2->BuffetsFoods;
        if (dishes.size() < firstOf[courses]) co_return false;
        const ObjectRef dish = dishes[size_t(randomInt(int(firstOf[course]), int(firstOf[course + 1]) - 1))];
        if (!dish) continue;
        co_await seconds(randomFloat(1, 3));
        who.speed = randomFloat(1, 1.6f);
        if (!co_await who.walkNear(dish->position()) || !dish) co_return false;
        who.LookAtNow(dish);
        if (!who.holdItem) who.takeInHand(create("fastFood/tray2"));
        Ref<tray> plate = isCalled(who.holdItem, {"tray2"}) ? who.holdItem->get<tray>() : nullptr;
        if (!plate) co_return false;
        const ObjectRef taken = create("fastFood/" + dish->name().text());
        if (serve(*plate, taken))
            who.money -= price;
        else
            destroy(taken);  // the tray is full
    }
    co_return true;
}

/// Walks to a free seat, and to the next one if somebody else came first.
Routine<Seat> findSeat(Character& who) {
    for (;;) {
        Seat seat = takeNearest(who, who.main2->BuffetsChairs);
        if (seat && co_await who.walkTo(seat.place) && seat.place && !isTaken(*seat.place, who)) co_return seat;
        who.personalSpace();
        co_await seconds(2);
    }
}
}  // namespace

Routine<> eatAtBuffet(Character& who) {
    hangUpRifle(who);
    const ObjectRef entrance = landmark(who.main2, mark::buffet);
    if (!entrance || (who.holdItem && !isCalled(who.holdItem, {"tray2"})) || who.money < price * courses)
        co_return who.goOnWith(st::freetime);
    OwnTray tray{who};
    who.speed = randomFloat(2, 3);
    who.standUp();
    if (!co_await who.walkNear(who.getEscapePos(entrance->position(), 1.5f))) co_return who.goOnWith(st::freetime);
    who.personalSpace();
    co_await seconds(randomFloat(1, 3));
    if (!co_await fillTray(who)) co_return who.goOnWith(st::freetime);

    const Seat seat = co_await findSeat(who);
    settle(who, *seat.place);
    co_await seconds(randomFloat(2.5f, 3.5f));
    co_await eatUp(who);
    who.showTalkText("");
    who.goOnWith(st::freetime);
}

/// Guests help themselves.
Routine<> mindBuffet(Character&) { co_await seconds(2); }
