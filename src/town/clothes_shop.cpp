// The clothes store: a ticket buys another outfit, put on in the one fitting cabin.
#include "character/bystanders.h"
#include "character/everybody.h"
#include "costume/occasions.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "town/errands.h"
#include "town/service.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"

namespace {
bool hasTicket(const Character& who) { return whereToTakeTicket(who) == st::clothes; }

/// A random outfit for the street, but none of the summer uniforms that belong to one girl each.
int anyOutfit(const Character& who) {
    auto fits = [&](int outfit) {
        constexpr int firstUniform = 13, lastUniform = 29;
        const bool isOwn = !who.sex && outfit >= firstUniform && outfit <= lastUniform;
        return !isOwn && hasOutfit(who, outfit) && !isForBathOrBed(who, outfit);
    };
    for (;;)
        if (const int outfit = randomInt(0, who.sex ? 10 : 47); fits(outfit)) return outfit;
}

int outfitOf(const ObjectRef& thing, const Character& who) {
    constexpr int forBoys[] = {6, 7, 8, 9, 10, 2, 3, 4, 0}, rows = int(std::size(forBoys));
    if (isCalled(thing, {"ClothUndoTicket"})) return who.cosUndoNo;
    const Ref<Ticket> ticket = thing->get<Ticket>();
    if (!ticket || !ticket->no) return anyOutfit(who);
    auto outfitFor = [&](int no) {
        return who.sex && no >= 1 && no <= rows ? forBoys[no - 1] : Main::getTicket2CosNo(no, who.model);
    };
    const int outfit = outfitFor(ticket->no);
    return outfit == who.cosNo ? outfitFor(ticket->no % rows + 1) : outfit;  // nobody buys what they wear
}

Routine<> getOutfit(Character& who) {
    Claim turn = co_await waitForTurn(who, landmark(who.main2, mark::clothesQueue), who.main->clothes, hasTicket);
    const ObjectRef cabin = landmark(who.main2, mark::fittingCabin);
    constexpr float inside = 1.3f;  // metres from the cabin's middle
    for (int patience = 20; cabin && patience > 0 && isAnybodyAt(cabin->position(), inside, who); patience--)
        co_await seconds(1);
    if (!turn || !cabin || !co_await who.gotoPos(cabin->position()) || !hasTicket(who))
        co_return who.goOnWith(st::freetime);
    useClothTicket(who);
    turn.giveBack();
    co_await seconds(2);
    who.goOnWith(st::freetime);
}

Routine<> mindClothes(Character& who) {
    const ObjectRef counter = landmark(who.main2, mark::clothesClerk);
    while (counter && !co_await who.gotoPos(counter->position())) co_await seconds(3);
    who.main->clothes2 = who.no;
    who.showTalkText("");
    for (;;) {
        who.object().setRotation(yaw(180));
        while (who.object().forward().z < -0.99f) co_await seconds(1);
        co_await seconds(6);  // time to look after the customer who was just served
    }
}
}  // namespace

Ref<Character> clothesClerk(const Main& main) {
    Ref<Character> one = person(main.clothes2);
    if (!one || one->state != st::clothes || !isFree(*one)) return nullptr;
    constexpr float store = 12;
    const ObjectRef counter = landmark(one->main2, mark::clothesClerk);
    const bool isThere = !counter || glm::distance(counter->position(), one->object().position()) < store;
    return isThere ? one : nullptr;
}

void useClothTicket(Character& who) {
    if (!hasTicket(who)) return;
    if (!isPlayer(who)) leaveOwnDress(who);
    who.cosNo = outfitOf(who.holdItem, who);
    who.itemDelete();
    Main& main = *who.main;
    if (isPlayer(who)) {  // the choice is saved even while the autopilot plays
        main.env1.model = who.model;
        main.env1.cosNo = who.cosNo;
        main.envSave();
    }
    dressAnew(who);
    who.showTalkText(words("いい感じ", "good"));
    if (Ref<Character> clerk = clothesClerk(main)) {
        clerk->LookAtNow(who.no);
        if (clerk->anim) clerk->anim->trigger("Greet");
        clerk->showTalkText(words("似合います", "Looks good\n on you"));
    }
}

Routine<> visitClothesShop(Character& who) {
    who.showTalkText(words("洋服屋に行きます", "I'll go to\n the clothes store"));
    who.speed = 3;
    who.standUp();
    co_await (who.no == slot::clothesClerk ? mindClothes(who) : getOutfit(who));
}
