#include "combat/afflictions.h"

#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "combat/harm.h"
#include "core/main_manager.h"
#include "costume/covering.h"
#include "costume/occasions.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "npc/events.h"
#include "npc/requests.h"
#include "social/courtesies.h"
#include "ui/texts.h"
#include "world/rides/public_cars.h"
#include "world/rides/rides.h"

namespace {
/// Runs a person's afflictions as routines that don't end with their activities.
class Course final : public Component {};
/// Counts down until a frozen person thaws. Freezing them again starts it anew.
class Thaw final : public Component {};

bool canCover(const Character& who) {
    return who.main && who.skinRender && !isOneOf(who.type, {sakura, naoko, zombieGirl});
}

/// Thaws people after a while: the player soon, since nobody would come to help, and others after some hours.
Routine<> melt(Character& who) {
    constexpr double soon = 20, someHours = 900, often = 0.1, onItsFeet = 0.4;
    constexpr int longFall = 50;  // checks
    const auto falls = [&] {
        return isPlayer(who) && who.anim && who.anim->value("FlyMove") != 0 && !who.inSeaWater(who.no);
    };
    // Nobody stays frozen in mid-air or on somebody's back.
    for (int i = 0; i < longFall && falls(); i++) co_await seconds(often);
    co_await seconds(onItsFeet);
    if (isPetrified(who) && who.anim) who.anim->speed = 0;
    co_await seconds(isPlayer(who) ? soon : someHours);
    if (isPetrified(who)) uncover(who);
}

Routine<> burn(Character& who) {
    co_await seconds(0.1);
    if (who.playerTorso)
        if (const ObjectRef flames = create("Eff_Fire_Fix", who.playerTorso)) flames->destroy(15);
    for (int i = 0; i < 10 && isBody(who); i++) {
        Ref<Body> chest = who.playerTorso ? who.playerTorso->get<Body>() : nullptr;
        if (chest && !who.isNoRagDoll) chest->push({0, float(randomInt(20, 39)), 0});
        co_await seconds(1);
    }
    if (isBody(who)) cover(who, Cover::soot);
}
}  // namespace

namespace {
/// True if the player isn't on their feet, or isn't in day clothes, within 3 m of this person. Driving past doesn't
/// count, and neither do bus and tram, or people in a killer's arms.
bool isPlayerAtEaseBy(const Character& who) {
    constexpr float near = 3;
    const Ref<Character> player = person(Character::playerNo), carrier = person(who.isDakkoed);
    if (!player || player == &who || apart(*player, who) > near || (carrier && carrier->killerFlag)) return false;
    const bool passes = isDriving(*player) || hasDoors(player->busName);
    const bool isUp = !player->sleep && !isOffFeet(*player) && !carrierOf(*player);
    return wearsForBathOrBed(*player) || (!isUp && !passes);
}
}  // namespace

std::string whyNotHelpless(const Character& who) {
    const bool isMonster = who.type == killer || isBornZombie(who.type);
    if (!isAlive(who) || isMonster || (isInPublic(who) && !isPlayerAtEaseBy(who))) return {};
    return words("ここではみんな自由に動ける", "Everybody stays free to move here");
}

namespace {
/// True if the affliction doesn't apply here, or ends. A player nearby reads why.
bool isSpared(const Character& who) {
    constexpr float nearby = 15;
    const std::string why = whyNotHelpless(who);
    const Ref<Character> player = person(Character::playerNo);
    if (!why.empty() && player && apart(*player, who) < nearby) tellPlayer(why);
    return !why.empty();
}
}  // namespace

void comeRound(Character& who) {
    const bool isInTow = !who.isNoRagDoll && bearerOf(who);
    if ((!who.sleep && !isPetrified(who) && !who.mayuFlag && !isInTow) || !isSpared(who)) return;
    setFree(who);
    if (who.mayuFlag) who.freeze = false;  // the captive gets up without help
    wake(who);
    uncover(who);
}

void stopShort(Character& who) {
    if (who.isCommunicate) who.stopTaklingEachOther();
    setFree(who);
    who.stopAll();
    who.giveBackClaims();
    if (isInBox(who)) destroy(std::exchange(who.tempItem, nullptr));  // otherwise the box would hang in the air
}

bool cover(Character& who, Cover with) {
    if (!canCover(who) || (with != Cover::soot && isSpared(who))) return false;
    who.isIced = with == Cover::ice;
    who.isRocked = with == Cover::stone;
    who.isBurnt = with == Cover::soot;
    if (isPetrified(who)) {
        getOff(who);  // so that nobody hangs in the air when a gondola moves on
        stopShort(who);
        who.livePos = -1;
        who.showTalkText("");
        who.freeze = true;
        const Ref<Thaw> thaw = who.object().getOrAdd<Thaw>();
        thaw->stopAll();
        thaw->start(melt(who));
        if (!isPlayer(who)) who.newGoal();  // waits for the thaw
    }
    showCovering(who);
    return true;
}

void uncover(Character& who) {
    if (!isPetrified(who) && !who.isBurnt) return;
    if (isPetrified(who)) comeTo(who);
    who.isIced = who.isRocked = who.isBurnt = false;
    if (who.anim) who.anim->speed = 1;
    Holding::release(who, &Character::freeze);
    if (who.type == zombie && who.existHead) return who.changeBody("Velmora/zomOyaji");
    showCovering(who);
}

void touchWithFire(Character& who, int by, vec3 along) {
    if (!who.main || who.isExit) return;
    if (isPetrified(who)) {
        uncover(who);
        if (!who.isDead) who.start(ThankYou(&who));
        return;
    }
    if (who.isDead || who.isMobile) return;
    who.timer3 = 0;
    takeHarm(who, harm::fire, {.by = by, .at = who.object().position(), .along = along, .damage = 1e6f});
    if (who.isDead) befall(who, burn(who));
}

void fallAsleep(Character& who) {
    if (!isAlive(who) || isSpared(who)) return;
    constexpr float nap = 20, night = 300;  // short for the player, who has nothing to do meanwhile
    who.sleepTimer = isPlayer(who) ? nap : night;
    who.forgetDeed();
    who.showTalkText("ZZzzz");
    if (std::exchange(who.sleep, true)) return;
    stopShort(who);
    who.livePos = -1;
    who.restoreRagDoll(false);
    who.dropPositionY = who.object().position().y;
}

bool endSleep(Character& who) {
    if (!std::exchange(who.sleep, false)) return false;
    who.sleepTimer = 0;
    return true;
}

void wake(Character& who) {
    if (!endSleep(who)) return;
    who.showTalkText("");
    const bool isDragged = !who.isNoRagDoll && bearerOf(who);
    who.restoreRagDoll(true);
    const int due = who.state;  // a bell may have rung in the meantime
    if (isDragged) setFree(who);
    who.state = due;
    comeTo(who);
    who.newGoal();
}

void befall(Character& who, Routine<> course) { who.object().getOrAdd<Course>()->start(std::move(course)); }
