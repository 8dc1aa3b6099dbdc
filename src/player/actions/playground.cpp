// What is used where it stands.
#include "player/actions/actions.h"
#include "town/purse.h"
#include "world/games/crane.h"

namespace {
void vault(Moment& now) {
    if (!now.thing({"vaulting horse"})) return;
    if (!now.offer(wording("(A)跳び箱", "(A)Tobibako "), "")) return;
    now.player.start(now.player.tobibako());
    Main::SendAnalyticsEvent("tobinako");
}

/// The machine, or a toy behind its glass.
Ref<CrawTrigger> craneAt(const Moment& now) {
    constexpr const char* machines[] = {"toycraw", "toycraw2", "toycraw3"};
    for (ObjectRef one = now.thing(); one; one = one->parent())
        for (size_t i = 0; i < std::size(machines); i++)
            if (one->name() == machines[i]) return i < now.main.craw.size() ? now.main.craw[i] : nullptr;
    return nullptr;
}

void crane(Moment& now) {
    constexpr int price = 50;
    const Ref<CrawTrigger> claw = craneAt(now);
    if (!claw) return;
    switch (claw->crawState) {
        case CrawTrigger::idle:
            if (now.player.money < price) return now.refuse(tooPoor(price));
            if (!now.offer(words("(A)↑前進(50円)", "(A)FORWARD($0.5)"), Main::se11)) return;
            pay(now.player, price);
            claw->start(claw->ToyCrawMoving());
            return;
        case CrawTrigger::back:
            if (now.offer(words("(B)→右", "(B)右"))) claw->crawState = CrawTrigger::aside;
            return;
        case CrawTrigger::aside:
            if (now.offer(words("(A)↓降下", "(A)降下"))) claw->crawState = CrawTrigger::down;
            return;
        default:
            return now.end();  // it works, and one watches
    }
}

constexpr Action all[] = {crane, vault};
}  // namespace

const Actions actions::playground = all;
