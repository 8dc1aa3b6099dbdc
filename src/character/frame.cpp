// The frame of every person, in its order: who takes part at all, timers, needs, thoughts, what is seen, the next step.
// Whatever costs more than a few additions has its turn only now and then, and never for everybody in one frame.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/missions.h"
#include "ui/texts.h"

namespace {
/// Stops soon after it has passed zero, where everybody asks for it.
void runDown(float& timer, float speed = 1) {
    if (timer >= 0) timer -= frameTime * speed;
}

/// Each morning calls everybody; these are sent away again.
void stayAway(Character& who) {
    if (who.isExit && who.isGone) return;
    who.isExit = who.isLeftOut = true;
    who.isGone = false;
    who.stopAll();
    who.leaveScene();
}
}  // namespace

void Character::onFrame() {
    if (!main) return;
    Main& game = *main;
    bool isPlayer = no == playerNo;
    if (!isPlayer && game.theWorld) return;
    if (no == 43 && game.graduation && (state != st::graduation || isDead || zomFlag || isExit || freeze))
        game.graduation = false;
    if (zomFlag) killerFlag = false;
    if (isDakko >= 0) dropLimpBody();
    if (isSliding) slideOn();
    if (!game.loadComplete) return;
    bool surplus = type == CharaType::student && game.env1.studentMax != -1 && no > game.env1.studentMax;
    if (surplus) return stayAway(*this);
    if (isLeftOut) isExit = isLeftOut = false;
    if (!playerHipmaster) setupNPC();
    if (magicFlag) return;
    if (isPlayer) leaveSwings();
    if (game.isTopMenu && (isPlayer || zomFlag)) return isPlayer ? BaloonUpdate() : void();
    if (!game.loadComplete3) return;
    if (isPlayer && (game.pause || freeze || sleep || isDead)) restControls();
    if (game.pause) return setPace(0);
    if (isPlayer && isDead) {
        BaloonUpdate();
        return GameOver2();
    }
    if (isExit) return leaveScene();
    if (isGone) comeBack();

    for (float* timer : {&timerFast, &timerFast2, &timerFast3, &timer3, &pointTimer}) runDown(*timer);
    if (isDead) return lieDead();
    runTalkTimers();
    transformForward = object().forward();
    if (cameraTransform) distCamera = glm::distance(cameraTransform->position(), object().position());

    bool ownWill = !isPlayer || Main::Auto;
    if (ownWill && !freeze && !sleep && !isBus && think()) return;
    runTimers();
    if (!changeNeeds()) return;  // drowned
    if (sleep && sleepTimer <= 0) return wakeUp();
    if (timerFast3 <= 0) {
        // Whoever stands before the player is known at once; the others ask in different frames.
        timerFast3 = isPlayer && !Main::Auto ? 0.1f : 2 - float(no) / 500;
        getAllDist();
    }
    if (freeze || sleep) return lieStill();
    suffer();
    bool refresh = timerFast2 <= 0;
    if (refresh) {
        timerFast2 = isPlayer ? 1 : float(no) / 500 + 0.9f;  // everybody in another frame
        refreshHandles();
    }

    if (zomFlag && ownWill) return Zombie();
    if (!zomFlag && (type == CharaType::crowd || type == CharaType::crowd2 || type == CharaType::zombie ||
                     type == CharaType::zombieGirl)) {
        if (refresh && (goToRestroom() || feedMyself())) return;
        return Mob();
    }
    if (isPlayer) {
        playerFrame(refresh);
        if (!ownWill) return;
    }

    // Ten times a second is often enough to notice something.
    if (refresh || (frameNumber() + no) % 6 == 0) {
        if (!isPlayer) LOD();
        if (witnessCrime()) return;
        BaloonUpdate();
    }
    if (refresh) guardPrivacy();
    if (timerFast <= 0) timerFast = float(no) / 500 + (distCamera < 20 ? 0.4f : 0.8f);
    if (refresh && decide()) return;
    walkOn();
}

void Character::dropLimpBody() {
    Ref<Character> carried = person(isDakko);
    if (!carried || !(carried->isDead || carried->isExit || carried->isRagDoll)) return;
    carried->object().setParent(nullptr);
    isDakko = -1;
}

void Character::slideOn() {
    vec3 at = skiBall ? skiBall->position() : vec3(0);
    bool splash = at.y <= -0.7f;
    if (skiBall && !splash && at.z < -183) return;
    if (splash) {
        playSound(Main::se43);
        showTalkText(words("楽しい", "It's fun."));
    }
    isSliding = wait = isPoseDanceAnime = false;
    object().setParent(nullptr);
    ::destroy(skiBall);
    skiBall = nullptr;
    if (no == playerNo) {
        main->setSincho(no);
        if (cc) cc->setEnabled(true);
    }
    if (!anim) return;
    anim->rootMotion = false;
    anim->fadeTo("idle");
}

void Character::leaveSwings() {
    bool falls = isJump || isDead || isSleep || isRagDoll;
    if (!falls) return;
    auto leave = [&](bool& on, ObjectRef seat, float& angle) {
        on = false;
        object().setParent(nullptr);
        angle = 0;
        if (seat) seat->setLocalRotation(quat(1, 0, 0, 0));
        object().setLocalSize(vec3(height * titan));
    };
    if (main->onSwing)
        leave(main->onSwing, main->swing, main->swing_axis);
    else if (main->onSwing2)
        leave(main->onSwing2, main->swing2, main->swing_axis2);
    if (!main->inKrutil) return;
    object().setParent(nullptr);
    main->inKrutil = false;
    if (main->krutil) getoffNearHuman(main->krutil);
}

void Character::runTalkTimers() {
    runDown(ballonTalkTimer);
    if (ballonTalkTimer < 0 && fukidasi && !fukidasi->text().empty()) showTalkText("");
    runDown(talkTimer);
    if (talkTimer < 0 && isCommunicate) stopTaklingEachOther();
    runDown(kissTimer, main->env1.greenTimer > 0 ? 2 : 1);
    if (no != playerNo || !gameMessage) return;
    runDown(mesTimer);
    if (mesTimer < 0 && !gameMessage->text().empty()) showMessage("");
}

void Character::runTimers() {
    runDown(timer);
    runDown(timer2, main->env1.greenTimer > 0 ? 2 : 1);
    if (timer2 <= 0) lastCommunicateNo = -1;
    runDown(timer4);
    if (timer4 < 0) nowMurder = nowSwing = false;
    runDown(timer7);
    if (sleepTimer > 0) sleepTimer -= frameTime;
    if (timer6 > 0 && (timer6 -= frameTime) <= 0) serveDish();
}

void Character::serveDish() {
    timer6 = 0;
    stopSound();
    if (main->gas) main->gas->stop();
    if (holdItem && !holdItem2) {
        holdItem2 = holdItem;
        itemEquipTorso(holdItem2);
    }
    holdItem = main->cookingFood;
    main->cookingFood = nullptr;
    if (holdItem) itemEquipRightHand(holdItem);
}

void Character::wakeUp() {
    restoreRagDoll(no, true, true);
    sleep = false;
    showTalkText(words("よく寝た", "I slept well."));
}

void Character::playerFrame(bool refresh) {
    if (refresh)
        for (auto [mission, kills] :
             {std::pair(mission::unseen1, 0), std::pair(mission::unseen5, 4), std::pair(mission::unseen30, 29)})
            if (Main::humanKillerCount > kills) main->SetMissionComplete(mission);
    sinkHelicopter();
    Player();
    if (Main::Auto) return;
    if (urine >= 100) hurryToRestroom();
    if (timerFast <= 0) timerFast = 0.6f;
}

void Character::sinkHelicopter() {
    constexpr size_t number = vehicle::helicopter;
    if ((isMobile && mobileNo == vehicle::helicopter) || main->mobiles.size() <= number ||
        main->mobiles[number] != -1 || main->mobilesCC.size() <= number)
        return;
    if (Ref<Mover> empty = main->mobilesCC[number]; empty && empty->enabled() && !empty->grounded())
        empty->move({0, -2 * frameTime, 0});
}
