// The hair salon: a ticket buys another hairstyle. There is one chair, and the hairdresser decides when it is free.
#include "character/everybody.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "npc/requests.h"
#include "social/company.h"
#include "town/errands.h"
#include "town/service.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
bool hasTicket(const Character& who) { return whereToTakeTicket(who) == st::barber; }

/// The salon chair in which this person sits. The player may take any chair of the salon.
ObjectRef chairOf(const Character& who) {
    if (!who.isSitdown || who.isDead) return nullptr;
    for (const ObjectRef& chair : {who.seat.place, landmark(who.main2, mark::salonChair)})
        if (chair && flatDistance(who.object().position(), chair->position()) < 1) return chair;
    return nullptr;
}

void announce(Character& who) {
    who.showTalkText(words("美容院に行きます", "I'll go to\n the hair saloon"));
    who.speed = 3;
    who.standUp();
}

Routine<> getHairCut(Character& who) {
    Claim turn = co_await waitForTurn(who, landmark(who.main2, mark::salonQueue), who.main->barber, hasTicket);
    const ObjectRef chair = landmark(who.main2, mark::salonChair);
    if (!turn || !chair || !co_await who.walkTo(chair)) co_return who.goOnWith(st::freetime);
    if (!who.sitDown(*chair)) co_return who.goOnWith(st::freetime);
    who.showTalkText(words("お願いします", "Please"));
    while (who.main->barber == who.no) co_await nextFrame();
    co_await seconds(0.5);
    who.goOnWith(st::freetime);
}

void cut(Character& customer) {
    const bool undoes = isCalled(customer.holdItem, {"HairUndoTicket"});
    customer.hairNo = undoes ? customer.hairUndoNo : customer.sex ? randomInt(0, 8) : randomInt(1, 54);
    customer.itemDelete();
    Main& main = *customer.main;
    if (isPlayer(customer)) {
        main.env1.hairNo = customer.hairNo;
        main.envSave();
    }
    dressAnew(customer);
}

/// Cuts a customer's hair. Stops if the customer leaves the chair.
Routine<> attend(Character& who, Ref<Character> customer) {
    who.LookAtNow(customer->no);
    if (!hasTicket(*customer)) {
        who.showTalkText(words("先に\nチケット買って", "Bought \na ticket first"));
        co_await seconds(3);
        co_return;
    }
    who.showTalkText(words("髪を切ります", "I'll cut hair"));
    who.pose("HairCut", true);
    const auto waits = [&] { return customer && chairOf(*customer) && hasTicket(*customer); };
    for (float cuts = 0; cuts < 6 && waits(); cuts += frameTime) co_await nextFrame();
    who.pose("HairCut", false);
    if (!waits()) co_return who.showTalkText("");
    cut(*customer);
    who.showTalkText(words("終わりました", "complete!"));
    if (who.anim) who.anim->trigger("Greet");
    customer->standUp();
    if (customer->anim) customer->anim->trigger("Greet");
    customer->LookAtNow(who.no);
    customer->showTalkText(words("ありがとう", "Thanks"));
    customer->smileSakura();
}

Routine<> workInSalon(Character& who) {
    Main& main = *who.main;
    const ObjectRef place = landmark(who.main2, mark::hairdresser);
    for (;;) {
        if (place && co_await who.gotoPos(place->position())) who.object().setRotation(place->rotation());
        main.barber2 = who.no;
        who.showTalkText("");
        Ref<Character> customer = person(main.barber);
        while (!customer || !chairOf(*customer)) {
            if (comesBack(who)) co_return who.goOnWith(st::freetime);  // came in with a friend, not to work
            co_await seconds(1);
            customer = person(main.barber);
        }
        co_await who.walkNear(chairOf(*customer)->position() - vec3(0.5f, 0, 0.2f));
        if (!customer || main.barber != customer->no) continue;
        co_await attend(who, customer);
        if (customer && main.barber == customer->no) main.barber = -1;
        co_await seconds(3);
    }
}

/// The hairdresser, if the player has brought them along as a friend.
Ref<Character> broughtHairdresser(const Main& main) {
    const Ref<Character> one = person(main.barber2), player = person(Character::playerNo);
    const bool isBeside =
        one && player && isFree(*one) && comesAlong(*one, *player) && isInCompany(one->object().position(), *player);
    return isBeside ? one : nullptr;
}
}  // namespace

Routine<> visitSalon(Character& who) {
    announce(who);
    co_await (who.type == hairdresser ? workInSalon(who) : getHairCut(who));
}

bool isHairdresserThere(const Main& main) {
    Ref<Character> one = person(main.barber2);
    return (one && one->state == st::barber && isFree(*one)) || broughtHairdresser(main);
}

/// The player's turn lasts as long as they sit there.
Routine<> sitForHairCut(Character& player, ObjectRef chair) {
    if (!chair || player.main->barber >= 0) co_return;
    player.seat = takeSeat(player, chair);
    if (!player.seat) co_return;
    Claim turn(player.main, player.main->barber, player.no);
    if (!player.sitDown(*chair)) co_return;
    lookFromBeside(player, *chair);
    if (const Ref<Character> friendly = broughtHairdresser(*player.main)) send(*friendly, st::barber);
    while (player.isSitdown && player.main->barber == player.no) co_await nextFrame();
    if (player.isSitdown) player.standUp();
    player.seat.giveBack();
}
