// The frame of every person, step by step: who takes part, timers, needs, decisions, noticing others, walking. Costly
// steps run only now and then, and for different people in different frames.
#include "character/claims.h"
#include "character/everybody.h"
#include "character/steps.h"
#include "character/unobserved.h"
#include "character/walking.h"
#include "combat/afflictions.h"
#include "combat/blows.h"
#include "combat/bodies.h"
#include "combat/captivity.h"
#include "combat/pursuit.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "costume/occasions.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/render/effects.h"
#include "engine/render/renderer.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/holding.h"
#include "player/stance.h"
#include "social/company.h"
#include "social/conversations.h"
#include "town/errands.h"
#include "ui/missions.h"
#include "ui/texts.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"
#include "world/swings.h"

namespace {
void dropLimpBody(Character& who);
void fallOffToys(Character& who);
void runTalkTimers(Character& who);
void runMessage(Character& player);
void runTimers(Character& who);
void serveDish(Character& who);
void wakeUp(Character& who);
void playerFrame(Character& who, bool refresh);

/// Counts a timer down and stops just below zero.
void runDown(float& timer, float speed = 1) {
    if (timer >= 0) timer -= stepTime() * speed;
}

/// Sends people away again who don't take part today, since each morning calls everybody.
void stayAway(Character& who) {
    if (who.isExit && who.isGone) return;
    who.isExit = who.isLeftOut = true;
    who.isGone = false;
    who.stopAll();
    who.leaveScene();
}

/// Starts a person's frame. Returns false if nothing follows: the game is loading or paused, or the person is away or
/// dead.
bool beginFrame(Character& who) {
    Main& game = *who.main;
    const bool isPlayer = ::isPlayer(who);
    if (!isPlayer && game.theWorld) return false;
    if (who.no == slot::pianist && game.graduation &&
        (activityOf(who) != st::graduation || who.isDead || who.zomFlag || who.isExit || who.freeze))
        game.graduation = false;
    if (who.zomFlag) who.killerFlag = false;
    if (who.isDakko >= 0) dropLimpBody(who);
    if (!game.loadComplete) return false;
    if (who.type == student && game.env1.studentMax != -1 && who.no > game.env1.studentMax) {
        stayAway(who);
        return false;
    }
    if (who.isLeftOut) who.isExit = who.isLeftOut = false;
    if (!who.playerHipmaster) who.setupNPC();
    if (who.magicFlag) return false;
    if (isPlayer) fallOffToys(who);
    if (game.isTopMenu && isPlayer) who.BaloonUpdate();
    if ((game.isTopMenu && (isPlayer || who.zomFlag)) || !game.loadComplete3) return false;
    if (isPlayer && (game.pause || who.freeze || who.sleep || who.isDead)) who.restControls();
    if (game.pause) {
        setPace(who, 0);
        return false;
    }
    if (isPlayer && who.isDead) {
        who.BaloonUpdate();
        runMessage(who);
        who.GameOver2();
        return false;
    }
    if (who.isExit) {
        who.leaveScene();
        return false;
    }
    if (who.isGone) comeBack(who);
    return true;
}
}  // namespace

void Character::onFrame() {
    if (!main || !beginFrame(*this)) return;
    const bool isPlayer = ::isPlayer(*this);
    // Unobserved people get by with a third of the frames.
    if (takesTurn(*this, 6)) stepOneIn(isUnobserved(*this) ? 3 : 1);

    if (takesTurn(*this, 6)) {
        dressForPlace(*this);
        comeRound(*this);
    }
    for (float* timer : {&timerFast, &timerFast2, &timerFast3, &timer3, &pointTimer}) runDown(*timer);
    if (isDead) return lieDead(*this);
    runTalkTimers(*this);
    transformForward = object().forward();
    if (cameraTransform) distCamera = glm::distance(cameraTransform->position(), object().position());

    bool ownWill = !isSteered(*this);
    const bool isLimp = !isPlayer && modelObject && !isNoRagDoll;  // until they get up, even after being held
    const bool isCarried = isDakkoed >= 0 && object().parent();    // even if something else sets them free
    const bool isHeld = freeze || sleep || isCarried || isPetrified(*this) || isLimp;
    if (ownWill && !isHeld && !isBus && think(*this)) return;
    runTimers(*this);
    if (!changeNeeds(*this)) return;  // drowned
    if (sleep && sleepTimer <= 0) return wakeUp(*this);
    if (timerFast3 <= 0) {
        // The player sees changes at once. The others measure in different frames.
        timerFast3 = isSteered(*this) ? 0.1f : 2 - float(no) / 500;
        getAllDist();
    }
    if (isPlayer) showHunt(*this);  // a caught player is held
    if (isHeld) {
        const bool looksOut = strapped && ridesWith >= 0 && isAwake(*this);
        if (looksOut && takesTurn(*this, 6)) witnessCrime(*this);
        if (isPlayer && Main::isGameOver) Player();  // arrested while lying or standing there
        if (isPlayer && isPetrified(*this)) comeDown(*this);
        return lieStill(*this);
    }
    suffer(*this);
    bool refresh = timerFast2 <= 0;
    if (refresh) {
        timerFast2 = isPlayer ? 1 : float(no) / 500 + 0.9f;  // in different frames for different people
        updateEachSecond(*this);
    }
    constexpr float giant = 4;
    if (titan >= giant) trample(*this);

    if (zomFlag && ownWill) {
        if (isPlayer) playerFrame(*this, refresh);
        return Zombie(*this);
    }
    if (!zomFlag && (type == crowd || type == crowd2 || isBornZombie(type))) {
        // Ten times a second is often enough to notice something.
        const bool looks = refresh || takesTurn(*this, 6);
        if (ownWill && looks && witnessCrime(*this)) return;
        if (refresh && (noticeAlarms(*this) || goToRestroom(*this) || feedMyself(*this))) return;
        return Mob(*this);
    }
    if (isPlayer) {
        playerFrame(*this, refresh);
        if (!ownWill) return;
    }

    if (refresh || takesTurn(*this, 6)) {
        if (!isPlayer) LOD();
        if (witnessCrime(*this)) return;
        BaloonUpdate();
    }
    if (refresh) guardPrivacy(*this);
    if (timerFast <= 0) timerFast = float(no) / 500 + (distCamera < 20 ? 0.4f : 0.8f);
    if (killerFlag) {  // a masked killer cares about nothing else
        walkOn(*this);
        return tread(*this);
    }
    if (refresh && decide(*this)) return;
    walkOn(*this);
}

namespace {
void dropLimpBody(Character& who) {
    Ref<Character> carried = person(who.isDakko);
    if (!carried || !isAlive(*carried) || carried->isRagDoll) letGo(who);
}

/// Ends the ride on swings and the turning platform.
void fallOffToys(Character& who) {
    if (!who.isJump && !who.isDead && !who.isSleep && !who.isRagDoll) return;
    leaveSwings(who);
    if (std::exchange(who.main->inKrutil, false)) stepOff(who);
}

/// Balloons fade sooner for people who walk on: after ten seconds instead of 40.
float hasteOfBalloon(const Character& who) {
    constexpr float justSaid = 37, soonGone = 5, walks = 0.3f;
    const bool lingers = who.ballonTalkTimer < justSaid && who.ballonTalkTimer > soonGone;
    return lingers && !isPlayer(who) && who.anim && who.anim->value("speed") > walks ? 8 : 1;
}

void runTalkTimers(Character& who) {
    const bool spoke = who.ballonTalkTimer >= 0;
    runDown(who.ballonTalkTimer, hasteOfBalloon(who));
    constexpr long often = 6;  // frames between two checks of an empty balloon
    const bool looks = spoke || takesTurn(who, often);
    if (looks && who.ballonTalkTimer < 0 && who.fukidasi && !who.fukidasi->text().empty()) who.showTalkText("");
    runDown(who.talkTimer);
    if (who.isCommunicate && (who.talkTimer < 0 || fallsBehind(who))) who.stopTaklingEachOther();
    runDown(who.kissTimer, who.main->env1.greenTimer > 0 ? 2 : 1);
    if (isPlayer(who)) runMessage(who);
}

/// Clears the message once there was time to read it.
void runMessage(Character& player) {
    if (!player.gameMessage) return;
    runDown(player.mesTimer);
    if (player.mesTimer < 0 && !player.gameMessage->text().empty()) player.showMessage("");
}

void runTimers(Character& who) {
    runDown(who.timer);
    runDown(who.timer2, hasteOfPause(who));
    if (who.timer2 <= 0) who.lastCommunicateNo = -1;
    runDown(who.timer4);
    if (who.crimeTimer > 0 && (who.crimeTimer -= stepTime()) <= 0) who.nowMurder = who.nowSwing = false;
    if (who.isJailed) serveTime(who);
    runDown(who.timer7);
    if (who.sleepTimer > 0) who.sleepTimer -= stepTime();
    if (who.timer6 > 0 && (who.timer6 -= stepTime()) <= 0) serveDish(who);
}

void serveDish(Character& who) {
    who.timer6 = 0;
    who.stopSound();
    if (who.main->gas) who.main->gas->stop();
    const ObjectRef dish = std::exchange(who.main->cookingFood, nullptr);
    if (!dish) return;
    const bool canPutAway = who.holdItem && !isBulky(who.holdItem);
    if (canPutAway && who.main->canPickUpInventory()) return who.main->setInventory(who.holdItem, dish);
    if (canPutAway) who.stow(who.holdItem);
    who.holdItem ? putDown(dish) : who.takeInHand(dish);  // if both hands are full, the food waits on the stove
}

void wakeUp(Character& who) {
    wake(who);
    who.showTalkText(words("よく寝た", "I slept well."));
}

void playerFrame(Character& who, bool refresh) {
    if (refresh && Main::humanKillerCount > 0)
        for (const Character& one : everybody())  // also people who saw only the wound, and run to tell
            if (one.murderNo == who.no && isOneOf(one.state, {st::escape, st::gotoCapture})) Main::humanKillerCount = 0;
    if (refresh && !who.nowMurder)  // witnesses have reported it by then
        for (auto [mission, kills] :
             {std::pair(mission::unseen1, 0), std::pair(mission::unseen5, 4), std::pair(mission::unseen30, 29)})
            if (Main::humanKillerCount > kills) who.main->SetMissionComplete(mission);
    settleEmptyVehicles();
    seatFriendsInBoat();
    who.Player();
    leaveFootsteps(who);
    if (Main::Auto) return;
    feelBladder(who);
    if (who.timerFast <= 0) who.timerFast = 0.6f;
}
}  // namespace
