// Three stands that sell sweets. One clerk serves them all, unless the player stands behind the counter.
#include "character/everybody.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "town/errands.h"
#include "town/purse.h"
#include "town/service.h"
#include "ui/texts.h"
#include "world/markers.h"

namespace {
bool canPay(const Character& who) { return who.money >= snackPrice && !who.zomFlag; }
}  // namespace

bool chooseStand(Character& who) {
    const Ref<Character> clerk = who.type == standClerk ? nullptr : person(Main::shopperNo3);
    if (!isHere(clerk) || (!who.inBeach && !who.inShrine)) return false;
    if (who.inBeach)
        who.standNo = 1;
    else
        who.standNo = chance(0.6f) ? 0 : 2;
    return true;
}

bool playerAwaitsGuests(const Main& main, std::span<const int> stands) {
    const int minded = main.playerStandStoreNo;
    if (std::ranges::find(stands, minded) == stands.end()) return false;
    const Ref<Store>& stand = main.standStores[size_t(minded)];
    return stand && stand->orderNo < 0;
}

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
/// True if the player waits in front of this stand, able to buy.
bool playerWaitsAt(const Store& stand) {
    constexpr float near = 1.5f;
    Ref<Character> player = person(Character::playerNo);
    return player && stand.orderPoint && !player->holdItem && canPay(*player) &&
           glm::distance(player->object().position(), stand.orderPoint->position()) < near;
}

/// The stand where the player or another customer waits. The player's own stand doesn't count.
Ref<Store> whereToServe(const Main& main) {
    Ref<Store> waiting;
    for (size_t i = 0; i < main.standStores.size(); i++) {
        const Ref<Store>& stand = main.standStores[i];
        if (!stand || int(i) == main.playerStandStoreNo) continue;
        if (playerWaitsAt(*stand)) return stand;
        Ref<Character> guest = person(stand->orderNo);
        if (!waiting && guest && isWaitingFor(*guest, Counter::stand)) waiting = stand;
    }
    return waiting;
}

constexpr float noticed = 40;  ///< metres from the camera; farther away the clerk may appear and disappear unseen

float fromEye(const Character& who, vec3 place) {
    return who.cameraTransform ? glm::distance(who.cameraTransform->position(), place) : 2 * noticed;
}
bool isInView(const Character& who, vec3 place) {
    if (fromEye(who, place) >= noticed) return false;
    const vec3 way = place - who.cameraTransform->position();
    return glm::dot(normalized(way), who.cameraTransform->forward()) > 0.3f;
}

/// The stand to which the clerk goes in advance, since the player is near it.
Ref<Store> whereToWait(const Character& clerk) {
    Ref<Store> nearest;
    float least = 2.5f * noticed;
    for (size_t i = 0; i < clerk.main->standStores.size(); i++) {
        const Ref<Store>& stand = clerk.main->standStores[i];
        if (!stand || int(i) == clerk.main->playerStandStoreNo) continue;
        // The current stand has a bonus of 8 m, so that the clerk doesn't run back and forth.
        const vec3 at = stand->object().position();
        const float far = fromEye(clerk, at) - (glm::distance(clerk.object().position(), at) < 1 ? 8.f : 0.f);
        if (far < least) least = far, nearest = stand;
    }
    return nearest;
}

/// Moves the clerk behind a stand: at once if the player can't see it, else on foot. False if they didn't arrive.
Routine<bool> comeBehind(Character& clerk, Ref<Store> stand) {
    const vec3 there = stand->object().position(), here = clerk.object().position();
    if (glm::distance(here, there) < 0.05f) co_return true;
    if (fromEye(clerk, here) >= noticed && !isInView(clerk, there)) {
        standBehind(clerk, stand->object());
        co_return true;
    }
    const bool isMissed = fromEye(clerk, there) < noticed;  // the player would miss the clerk there
    if ((glm::distance(here, there) > noticed && !isMissed) || clerk.object().parent()) co_return false;
    clerk.speed = 4;
    const bool arrived = co_await clerk.move(ObjectRef(stand->object()));
    clerk.speed = 1;
    co_return arrived;
}

Ref<Store> nearestStand(const Character& clerk) {
    Ref<Store> nearest;
    const auto away = [&](const Ref<Store>& stand) {
        return glm::distance(stand->object().position(), clerk.object().position());
    };
    for (const Ref<Store>& stand : clerk.main->standStores)
        if (stand && (!nearest || away(stand) < away(nearest))) nearest = stand;
    return nearest;
}

/// Steps aside if the player takes the stand where the clerk is.
Routine<> makeRoom(Character& clerk) {
    const int taken = clerk.main->playerStandStoreNo;
    const Ref<Store> stand = taken < 0 ? nullptr : clerk.main->standStores[size_t(taken)];
    constexpr float room = 1.5f, aside = 2.6f;
    if (!stand || glm::distance(clerk.object().position(), stand->object().position()) > room) co_return;
    const vec3 left = stand->object().toWorld({-aside, 0, 0}), right = stand->object().toWorld({aside, 0, 0});
    const vec3 player = person(Character::playerNo)->object().position();
    co_await clerk.move(glm::distance(left, player) > glm::distance(right, player) ? left : right,
                        stand->object().rotation());
}
}  // namespace

void standBehind(Character& clerk, const Object& stand) {
    if (glm::distance(clerk.object().position(), stand.position()) < 0.05f) return;
    setFree(clerk);
    clerk.standUp();
    clerk.isGoal = true;  // ends an earlier walk
    clerk.object().setParent(nullptr);
    clerk.object().setPose(stand.position(), stand.rotation());
    if (clerk.anim) clerk.anim->fadeTo("idle", 0);
}

bool isOnItsWay(const Character& clerk, const Object& stand) {
    const vec3 here = clerk.object().position();
    return clerk.state == st::StandStoreClerk && glm::distance(here, stand.position()) >= 0.05f &&
           fromEye(clerk, here) < noticed;
}

void thankForBuying(Character& clerk) {
    clerk.money += snackPrice;
    clerk.showTalkText(chance(0.7f) ? words("ありがとう", "Thanks") : words("おいしいよ", "This is very tasty"));
    clerk.smileSakura();
    if (clerk.anim) clerk.anim->trigger("Greet");
}

Routine<> serveStands(Character& who) {
    const Ref<Store> nearest = nearestStand(who);
    if (!nearest) co_return;
    // Returns to the stands from elsewhere. After a school bell the clerk is there already and just goes on.
    if (!co_await comeBehind(who, nearest)) co_await who.move(ObjectRef(nearest->object()));
    for (;; co_await seconds(1)) {
        if (who.zomFlag) continue;
        Ref<Store> stand = whereToServe(*who.main);
        if (!stand) {
            Ref<Store> next = whereToWait(who);
            if (!next || !co_await comeBehind(who, next)) co_await makeRoom(who);
            continue;
        }
        const bool isThere = co_await comeBehind(who, stand);
        // Far from the camera customers are served even if the clerk isn't there.
        if (!isThere && fromEye(who, stand->object().position()) < noticed) continue;
        Ref<Character> guest = person(stand->orderNo);
        if (!guest || !isWaitingFor(*guest, Counter::stand)) continue;  // the guest may have given up meanwhile
        if (!serve(*guest, makeDish(Counter::stand, guest->ordered.dish))) continue;
        if (isThere)
            thankForBuying(who);
        else
            who.money += snackPrice;
    }
}
