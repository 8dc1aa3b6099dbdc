// The X button: fires, throws or swings the thing in the hand. With an empty hand the player kicks.
#include "character/everybody.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "combat/blades.h"
#include "combat/blows.h"
#include "combat/bodies.h"
#include "combat/bombs.h"
#include "combat/guns.h"
#include "combat/thrown.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "social/company.h"
#include "world/incinerator.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

bool canStrike(const Moment& now) {
    const Character& player = now.player;
    return player.timer4 <= 0 && !player.freeze && !isDriving(player) && !player.isJump && !dragsSomebody(player) &&
           player.isStraddle < 0 && !mustGetUpFirst(player);
}

namespace {
/// The person a blow is aimed at: the nearest one. Followers and bodies count only if nobody else is in front.
Ref<Character> opponent(Moment& now) {
    const Character& player = now.player;
    const auto isMeantLast = [&](const Character& who) { return who.isDead || comesAlong(who, player); };
    Ref<Character> best = now.nearest();
    if (!best || !isMeantLast(*best)) return best;
    float reach = 2.5f;
    for (Character& one : everybody()) {
        const float away = apart(one, player);
        if (&one == &player || isMeantLast(one) || away >= reach || player.getDot(one.no) < 0 ||
            isWallBetween(player, one))
            continue;
        reach = away;
        best = one;
    }
    return best;
}

/// Stands up and turns to the opponent.
void getReady(Moment& now) {
    Character& player = now.player;
    getUp(player);
    player.timer4 = 1.5f;
    if (Ref<Character> other = opponent(now); other && now.distance() < 5) {
        player.LookAtNow(other->no);
        player.LookAtTarget(other->no);
    }
}

// --- guns, and what is thrown

/// True if the player can aim what is in the hand. Players who crouch or rest stand up for it, but not out of a bath.
bool canAim(const Moment& now) {
    const Character& player = now.player;
    const bool getsUp = (player.isCrouch || isOffFeet(player)) && player.holdItem->isOn();
    return Main::isGunUse || (getsUp && canStrike(now));
}

void shootGun(Moment& now) {
    Character& player = now.player;
    const Gun* gun = gunNamed(player.holdItem);
    if (gun && gun->is(Gun::squads) && now.press('X')) {
        player.playSound(Main::se9);
        return player.showMessage(words("この銃は警察官にしか撃てない", "Only an officer's hand can fire this rifle"));
    }
    if (!gun || !canFire(player) || !canAim(now)) return;
    const bool pressed = now.press(wording("(X)射撃", "(X)Shoot", "(X)Disparar"));
    if (player.timer4 > 0 || !(pressed || (gun->is(Gun::automatic) && now.hold('X')))) return;
    if (!Main::isGunUse) {
        getUp(player);
        player.AimWeaponOn();
        player.aim();
    }
    if (!gun->is(Gun::oneHanded)) player.anim->trigger("Fire");
    player.fire();
}

void throwWeapon(Moment& now) {
    const struct {
        const char* thing;
        void (*use)(Character& who);
        bool runsOut;
    } kinds[] = {{"suriken", throwStar, false}, {"bow", shootArrow, true}, {"ThrowingKnife", throwKnife, true}};
    Character& player = now.player;
    for (const auto& kind : kinds) {
        if (!now.held({kind.thing}) || (kind.runsOut && player.reload < 1) || !canAim(now)) continue;
        const bool shoots = bool(now.held({"bow"}));
        if (!now.press(shoots ? wording("(X)射る", "(X)Shoot", "(X)Disparar") : wording("(X)投げる", "(X)Throw")))
            return;
        if (!canStrike(now)) return;
        getUp(player);
        player.timer4 = 1;
        kind.use(player);
    }
}

/// Offers the detonator while there is dynamite that the player has placed.
void detonator(Moment& now) {
    if (now.player.holdItem || !isConnected(now.main)) return;
    const bool hasMore = Main::isBag(now.player.holdItem2) && !now.main.emptyInventory();
    const std::string_view text =
        hasMore ? wording("(A)カバンから出す (B)起爆 (Y)キャンセル", "(A)Take out of bag (B)explode (Y)cancel")
                : wording("(B)起爆 (Y)キャンセル", "(B)explode (Y)cancel");
    switch (now.offer(text, Main::se22, Moment::Line::lasting)) {
        case 'A':
            return now.main.rotateInventory();
        case 'B':
            return detonate(now.main);
        case 'Y':
            now.main.useDynamite = false;
    }
}

void swing(Moment& now) {
    Character& player = now.player;
    const Blade* blade = bladeNamed(player.holdItem);
    if (!blade || blade->is(Blade::stabs) || !canStrike(now) ||
        !now.press(wording("(X)斬撃", "(X)Swing", "(X)Golpear")))
        return;
    getReady(now);
    if (!blade->is(Blade::blunt)) player.setNowSwing();
    swingAt(player, nextSwing(player, *blade));
}

void kick(Moment& now) {
    Character& player = now.player;
    if (player.isSitdown && isInCar(player)) return;  // no room for the legs on a vehicle's bench
    if (player.isSwingWeapon() || player.isAimWeapon() || !now.main.env1.kickMode || !now.main.caniOS() ||
        !canStrike(now) || !now.press(wording("(X)キック", "(X)Kick", "(X)Patada")))
        return;
    getReady(now);
    player.anim->set("speed", 0);
    player.later(0.4f, &Character::punchSound);
    now.main.droneAttack = timeNow() + 10;
    kickAt(player, isThirdInRow(player));
}

/// Opens, closes and lights the incinerator of the school farm.
void operateIncinerator(Moment& now) {
    const Ref<incinerator>& oven = now.main.incinerator;
    const ObjectRef stand = now.main.pointAt(point::incinerator);
    if (!oven || !stand || oven->state > 1 || now.player.isSitdown ||
        glm::distance(stand->position(), now.player.object().position()) >= 1)
        return;
    switch (now.offer(oven->state == 1 ? wording("(A)焼却炉を閉める\n(X)火をつける", "(A)Close Incinerator\n(X)Burn")
                                       : wording("(A)焼却炉を開ける\n(X)火をつける", "(A)Open Incinerator\n(X)Burn"))) {
        case 'A':
            oven->sw = oven->state == 1 ? 1 : 2;
            break;
        case 'X':
            now.player.playSound(Main::se33);
            oven->sw = 3;
    }
}

constexpr Action all[] = {operateIncinerator, throwWeapon, swing, shootGun, kick}, first[] = {detonator};
}  // namespace

const Actions actions::weapons = all, actions::detonator = first;
