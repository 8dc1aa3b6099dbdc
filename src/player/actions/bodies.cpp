// People who are carried, dragged or dead: lifting, throwing, burying, riding on a back, and the basement.
#include "combat/bodies.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "combat/afflictions.h"
#include "combat/blood.h"
#include "combat/dying.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/cart.h"
#include "items/kinds.h"
#include "npc/activities.h"
#include "npc/doing.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "social/closeness.h"
#include "social/company.h"
#include "world/markers.h"

namespace {
/// Cures a bitten person who has become a zombie, with the cauldron.
void cureWithCauldron(Moment& now) {
    Character& player = now.player;
    Ref<Character> other = now.held({"Cauldron"}) ? now.other() : nullptr;
    if (!other || !other->zomFlag || other->isDead || isBornZombie(other->type)) return;
    if (!now.offer(wording("(A)ゾンビを人間に戻す", "(A)Restore for human from zombie"))) return;
    player.itemDelete();
    player.RestoreZombie(other->no);
}

void takeHold(Moment& now) {
    Character& player = now.player;
    Ref<Character> body = now.nearest();
    if (!body || !body->isDead || now.distance() >= 2 || !hasFreeArms(player) || player.isSitdown) return;
    const std::string text =
        body->zomFlag && body->titan <= player.titan
            ? words("(A)死んだゾンビを引っ張る", "(A)Drag the dead zombie")
            : filled(words("(A){name}を引っ張る", "(A)Drag {name}"), {{"name", Character::getName(body->no)}});
    player.LookAtTarget(body->no);
    if (!now.offer(text)) return;
    if (body->o2 > 0 && !body->zomFlag && body->playerHead) spillBlood(body->playerHead->position());
    drag(player, *body);
}

/// True if the player stands with free arms.
bool canLift(const Character& player) {
    return hasFreeArms(player) && !player.isSitdown && !player.isSleep && !player.isJump && !player.isMobile;
}

/// True for living people who are neither talking, held still, nor hidden in a box. A killer's captives can be lifted.
bool canBeLifted(const Character& who) {
    return isHuman(who) && !who.isCommunicate && (!who.freeze || who.mayuFlag) && !isInBox(who);
}

/// Lifts a living person into the arms or onto the back. Sleeping and small people are dragged by the hand. The screen
/// says why if that isn't allowed here.
void takeUp(Moment& now) {
    Character& player = now.player;
    Ref<Character> other = now.other();
    if (!other || !canLift(player) || !canBeLifted(*other) || other->titan > player.titan) return;
    if (!other->sleep && !faces(player, *other)) return;  // the player can still fly beside others
    if (loot(now)) return;                                // (R) is for stealing
    const vec3 chest(0, 1.2f, 0);
    // Bars are in between.
    if (lineBlocked(player.object().position() + chest, other->object().position() + chest)) return;
    const bool drags = other->sleep || other->titan < player.titan;
    const std::string refusal = drags ? whyNotHelpless(*other) : whyNot(Closeness::carry, player, *other);
    if (!drags && refusal.empty() && !may(Closeness::carry, player, *other)) return;
    if (!now.press(drags ? wording("(R)引っ張る", "(R)Drag") : wording("(R)抱っこ", "(R)Carry"))) return;
    player.playSound(Main::se22);
    if (!refusal.empty()) return player.showMessage(refusal);
    if (drags) {
        if (!other->sleep) other->showTalkText(words("放せー", "Release me"));
        return drag(player, *other);
    }
    // With a bag on the back the player can't carry anybody there.
    if (isLow(player)) player.standUp();
    player.dakkoType = !player.holdItem2 && may(Closeness::piggyback, *other, player) && chance(0.4f);
    carry(player, *other);
}

// --- in the sand

constexpr int depth = 5;  // number of digs

/// Fills the pit. A person who sleeps in it dies, buried below.
void closePit(Character& player, Object& pit) {
    pit.setLocalPosition({pit.localPosition().x, 0, pit.localPosition().z});
    Main::AllDestroy2(pit);
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who == &player || (!isBody(*who) && !who->sleep) ||
            glm::distance(who->object().position(), pit.position()) >= 2)
            continue;
        who->kill(who->object().forward(), 0);
        bury(*who);
    }
}

Routine<> digOrFill(Character& player, ObjectRef pit, Ref<suna> sand) {
    co_await seconds(1);
    if (!pit || !sand) co_return;
    if (!sand->flag) {
        pit->setLocalPosition(pit->localPosition() - vec3(0, 0.04f, 0));
        sand->flag = ++sand->count >= depth;
        co_return;
    }
    for (int i = 0; i < 100; i++) {
        const vec3 by(randomFloat(-1, 1), randomFloat(0.5f, 1.5f), randomFloat(-1, 1));
        create("suna", pit)->setPosition(pit->position() + by);
    }
    if (--sand->count > 0) co_return;
    sand->count = 0;
    sand->flag = false;
    closePit(player, *pit);
}

void dig(Moment& now) {
    Character& player = now.player;
    const ObjectRef pit = player.triggerItemObj;
    if (!isCalled(pit, {"gravel"}) || !player.sunaObj || !isCalled(player.holdItem, {"Shovel"})) return;
    const std::string_view text = player.sunaObj->flag ? wording("(B)埋める", "(B)Bury") : wording("(A)掘る", "(A)Dig");
    if (player.timer4 > 0) return now.refuse(text);  // one dig after the other
    if (!now.offer(text, Main::se36)) return;
    player.timer4 = 1.1f;
    player.anim->trigger("Dig");
    player.start(digOrFill(player, pit, player.sunaObj));
}

// --- on a back

void getDown(Moment& now) {
    if (now.player.isStraddle < 0 || !now.offer(wording("(A)降りる", "(A)Get off"), Main::se22, Moment::Line::lasting))
        return;
    letGo(now.player);
}

void getUp(Moment& now) {
    Character& player = now.player;
    Ref<Character> other = now.other();
    if (!other || !offersBack(*other) || !hasFreeArms(player) || !may(Closeness::piggyback, player, *other)) return;
    const std::string text = words("(A)おんぶ", "(A)Piggyback") + tag(*other);
    // Friends only crouch because the player does.
    if (!(comesAlong(*other, player) ? now.suggest(text) : now.offer(text))) return;
    if (size_t(player.no) < other->reputation.size() && other->reputation[size_t(player.no)] < 0)
        return other->exclaim(words("嫌です", "No!"));
    rideOn(player, *other);
}

/// Lends shampoo to a person who is washing in the hot spring, once for each wash. Nobody is touched there.
void lendShampoo(Moment& now) {
    Character& player = now.player;
    Ref<Character> other = now.other();
    if (!other || other->isDead || other->zomFlag || !other->wait || !other->inOnsen || !player.inOnsen ||
        !other->isAnime("bathSitDown") || !areOfOneAge(player, *other) || player.sex != other->sex ||
        other->backWashNo >= 0 || !now.offer(wording("(A)シャンプーを貸す", "(A)Lend shampoo")))
        return;
    other->backWashNo = player.no;
    player.anim->trigger("Greet2");
    other->showTalkText(words("ありがとう", "thanks"));
    other->smileSakura();
}

// --- what is in the hands

Routine<> throwBody(Character& player, int slot) {
    crouch(player, false);
    co_await nextFrame();
    player.anim->trigger("Swing3");
    co_await nextFrame();
    co_await seconds(0.4);
    Ref<Character> body = person(slot);
    if (!body || draggedBy(player) != slot) co_return;  // the body got away
    const float force = randomFloat(24, 31) * (player.speed * 0.2f + 1) * player.main->titanSpeed(player.no);
    letGo(player);
    body->showTalkText("");                // clears the person's request to be let go
    constexpr float harder = 1.7f * 2.5f;  // times harder than a fall from that height
    body->dropPositionY += harder * player.titan;
    pushBody(*body, player.object().forward(), force, 0.6f);
}

void putDownBody(Moment& now) {
    Character& player = now.player;
    const int slot = draggedBy(player);
    Ref<Character> body = person(slot);
    if (!body || player.isAnime("Swing3")) return;
    switch (now.offer(wording("(A)離す (L)投げる", "(A)Drop (L)Throw"), Main::se22, Moment::Line::lasting)) {
        case 'A': {
            const Ref<Cart> cart = body->isDead ? cartBefore(player) : nullptr;
            letGo(player);
            if (cart) cart->take(body->object());
            return;
        }
        case 'L':
            player.start(throwBody(player, slot));
    }
}

void putDownCarried(Moment& now) {
    Character& player = now.player;
    if (player.isDakko != -1 && now.offer(wording("(A)離す", "(A)Put down"), Main::se22, Moment::Line::lasting))
        letGo(player);
}

void getUpStranger(Moment& now) {
    if (Ref<Character> other = now.other(); other && !comesAlong(*other, now.player)) getUp(now);
}
void getUpFriend(Moment& now) {
    if (Ref<Character> other = now.other(); other && comesAlong(*other, now.player)) getUp(now);
}

constexpr Action onBack[] = {getDown}, all[] = {dig, cureWithCauldron, takeHold, takeUp, getUpStranger, lendShampoo},
                 backs[] = {getUpFriend}, held[] = {putDownBody, putDownCarried};
}  // namespace

const Actions actions::carried = onBack, actions::bodies = all, actions::friendsBacks = backs, actions::burdens = held;

bool offersBack(const Character& who) {
    // People who kneel beside a body are busy.
    return !who.zomFlag && !who.isDead && !who.freeze && !isInBox(who) && who.isCrouch &&
           !hasTrait(who.state, isEmergency) && (who.isAnime("CrouchIdle") || who.isAnime("CrouchWalk"));
}

std::string orPutDown(const Character& player) { return hasBurden(player) ? words(" (B)離す", " (B)Put down") : ""; }
