// Three stands with sweets, and one clerk for all of them, unless the player stands behind the counter.
#include "character/everybody.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "town/errands.h"
#include "town/service.h"
#include "ui/texts.h"
#include "world/markers.h"

namespace {
constexpr int price = 120;
bool canPay(const Character& who) { return who.money >= price && !who.zomFlag; }
}  // namespace

Routine<> buySweets(Character& who) {
    Ref<Store> stand = who.main->standStores[size_t(std::clamp(who.standNo, 0, 2))];
    if (!stand || !stand->waitPoint || !stand->orderPoint || stand->items.empty()) co_return;
    who.speed = 2.5f;
    who.showTalkText(words("お店に行きます", "I'll go to the store"));
    if (!co_await who.gotoPos(stand->waitPoint->position())) co_return;
    who.showTalkText("");
    who.object().setRotation(stand->waitPoint->rotation());
    who.personalSpace();
    who.speed = 1;
    Claim turn = co_await queueFor(who, stand, stand->orderNo, canPay);
    if (!turn) co_return;
    Visit visit(who, Counter::stand);
    who.ItemHandToInventry();
    if (!co_await who.gotoPos(stand->orderPoint->position())) co_return;
    who.object().setRotation(stand->orderPoint->rotation());
    const ObjectRef wish = stand->items[size_t(randomInt(0, int(stand->items.size()) - 1))];
    if (wish && co_await askFor(who, wish->name().text())) co_await who.walkNear(stand->waitPoint->position());
}

Routine<> visitStand(Character& who) {
    co_await buySweets(who);
    who.goOnWith(st::freetime);
}

namespace {
/// The stand where somebody waits whom the player doesn't serve.
Ref<Store> whereToServe(const Main& main) {
    for (size_t i = 0; i < main.standStores.size(); i++) {
        const Ref<Store>& stand = main.standStores[i];
        Ref<Character> guest = stand && int(i) != main.playerStandStoreNo ? person(stand->orderNo) : nullptr;
        if (guest && isWaitingFor(*guest, Counter::stand)) return stand;
    }
    return nullptr;
}
}  // namespace

void standBehind(Character& clerk, const Object& stand) {
    if (glm::distance(clerk.object().position(), stand.position()) < 0.05f) return;
    setFree(clerk);
    clerk.object().setParent(nullptr);
    clerk.object().setPose(stand.position(), stand.rotation());
    if (clerk.anim) clerk.anim->fadeTo("idle", 0);
}

void thankForBuying(Character& clerk) {
    clerk.money += price;
    clerk.showTalkText(chance(0.7f) ? words("ありがとう", "Thanks") : words("おいしいよ", "This is very tasty"));
    clerk.smileSakura();
    if (clerk.anim) clerk.anim->trigger("Greet");
}

Routine<> serveStands(Character& who) {
    if (!who.main->standStores[0]) co_return;
    standBehind(who, who.main->standStores[0]->object());
    for (;; co_await seconds(1)) {
        Ref<Store> stand = who.zomFlag ? nullptr : whereToServe(*who.main);
        if (!stand) continue;
        standBehind(who, stand->object());
        Ref<Character> guest = person(stand->orderNo);
        if (serve(*guest, makeDish(Counter::stand, guest->ordered.dish))) thankForBuying(who);
    }
}
