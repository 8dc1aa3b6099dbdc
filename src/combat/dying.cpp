#include "combat/dying.h"
#include "combat/deeds.h"

#include "character/character.h"
#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/blood.h"
#include "combat/bodies.h"
#include "combat/fire.h"
#include "combat/harm.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "costume/moods.h"
#include "costume/occasions.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "npc/requests.h"
#include "ui/texts.h"
#include "world/incinerator.h"
#include "world/rides/rides.h"

namespace {
void leaveRide(Character& who) {
    if (isInCar(who)) return;  // a body stays in its vehicle
    stepOff(who);
    who.object().setParent(nullptr);
}

/// A follower mourns the dead leader, and stays whatever the timetable says.
Routine<> mourn(Character& who, Ref<Character> dead) {
    const Holding still(who, &Character::wait);
    who.deadNo = dead->no;
    co_await seconds(0.4);  // until the person stands
    who.showTalkText(words("うわーー!", "Oh!\nno!!!"));
    who.sadSakura();
    while (dead && dead->isDead && !who.isDead) {
        who.LookAtNow(dead->no);
        co_await nextFrame();
    }
}

/// Clears everything that the dead person knew.
void forgetEverything(Character& who) {
    who.forgetDeed();
    who.reportNo = who.targetNo = who.goodRumorNo = who.badRumorNo = who.livePos = who.goalNo = -1;
    who.goal = nullptr;
    who.isGoal = true;
    who.nowMurder = who.nowSwing = who.isJailed = false;
    forgetCulprit(who.no);
}

void dropEverything(Character& who) {
    if (who.type == sakura)  // their rifles can't be picked up
        for (ObjectRef* thing : {&who.holdItem, &who.holdItem2})
            if (isCalled(*thing, {"M4a1"})) {
                destroy(*thing);
                *thing = nullptr;
            }
    who.ItemDrop();
    who.ItemDrop2();
    const ObjectRef tool = std::exchange(who.tempItem, nullptr);
    const bool isAroundIt = tool && tool->parent() == who.object();  // a box in which the person hid
    isAroundIt ? destroy(tool) : putDown(tool);
}
}  // namespace

void pushBody(Character& who, vec3 along, float push, float up) {
    // Only two parts are pushed, so `weight` makes up for the rest of the body.
    constexpr float weight = 5, most = 40;
    constexpr float fastest = 2 * most * weight / 50;  // metres a second that a single push can add
    if (who.isNoRagDoll) return;
    const vec3 way = along + vec3(0, up, 0);
    for (const ObjectRef& part : {who.playerHipmaster, who.playerTorso}) {
        const Ref<Body> body = part ? part->get<Body>() : nullptr;
        if (!body) continue;
        // A body that is already flying, from another pellet of the same shot, doesn't get faster.
        const float flies = glm::dot(body->velocity(), normalized(way)) / (fastest * std::max(glm::length(way), 0.01f));
        body->push(way * (std::min(push, most) * weight * std::clamp(1 - flies, 0.f, 1.f)));
    }
}

void Character::kill(vec3 forward, float attackpower) {
    if (isDead || isExit || !main) return;
    stopShort(*this);
    Ref<Character> companion = person(lover);
    const bool ridesAlong = companion && companion->ridesWith == no;
    leaveRide(*this);
    if (heart) heart->stop();
    isHeartMoving = false;
    isDead = true;
    if (wearsForBathOrBed(*this)) wearDayClothes(*this);
    endSleep(*this);
    state = st::freetime;
    emotion -= 100;
    forgetEverything(*this);
    dropEverything(*this);
    killerFlag = type == killer;  // without the mask people are no killers
    const int puddles = attackpower <= 0 || isBornZombie(type) ? 0 : isPetrified(*this) ? 1 : 2;
    for (int i = 0; i < puddles && playerHipmaster; i++) spillBlood(playerHipmaster->position());
    restoreRagDoll(false);
    pushBody(*this, forward, attackpower);
    if (ridesAlong) befall(*companion, mourn(*companion, Ref<Character>(this)));
    UpdateStatusName();
    if (isBornZombie(type))
        ztimer = 600;
    else
        showTalkText("");
}

Routine<> Character::damageMotion(std::string part) {
    const Holding still(*this, &Character::freeze);
    co_await gesture("damage");
    if (const ObjectRef struck = modelObject ? modelObject->findContaining(part) : nullptr)
        splashBlood(struck->position());
    kill(object().forward(), 10);
}

void dieOf(Character& who, DeathBy cause, float push) {
    who.diedOf = cause;
    who.endedBy = -1;
    who.kill(who.object().forward(), push);
    if (who.isDead && isPlayer(who)) endGame(who);
}

void endGame(Character& player) {
    Main::isGameOver = true;
    player.GameOver0();
}

namespace {
/// Gives a loose head a random expression that stays.
void makeFace(const Object& head) {
    const Mood mood =
        anyOf<Mood>({Mood::happy, Mood::delighted, Mood::sad, Mood::angry, Mood::surprised, Mood::frightened});
    if (const Ref<Figure> figure = head.getBelow<Figure>())
        figure->face = blend(Face{}, faceFor(mood), randomFloat(0, 1));
}
}  // namespace

void loseHead(Character& who) {
    if (!std::exchange(who.existHead, false)) return;
    const vec3 neck = who.playerHead ? who.playerHead->position() : who.object().position() + vec3(0, 1.4f, 0);
    const bool girl = who.type == zombieGirl;
    who.changeBody(girl ? "Velmora/zgirl_ragNoHead" : "Velmora/ZomOyaji_nohead");
    ObjectRef head = create(girl ? "Velmora/zgirl_head" : who.main->zomHead, neck + vec3(0, 0.2f, 0));
    if (girl) makeFace(*head);
    if (Ref<Body> ball = head->get<Body>()) ball->push({randomFloat(-1, 1), 3, randomFloat(-1, 1)});
}

namespace {
void growHead(Character& who) {
    if (std::exchange(who.existHead, true)) return;
    who.changeBody("Velmora/zomOyaji");
}
}  // namespace

bool canComeBack(const Character& who) { return who.isDead && (who.type != zombieGirl || who.existHead); }

void bringToLife(Character& who) {
    setFree(who);
    if (who.playerTorso) destroy(who.playerTorso->childNamed("Eff_Fire_Fix"));  // the body may still be burning
    who.isDead = who.isExit = who.isJailed = false;
    uncover(who);
    Holding::release(who);
    growHead(who);
    who.standUp();
    who.restoreRagDoll(true);
    keepOutOfFire(who);
    putOutFires(who.object().position(), 3);  // otherwise the person would die again at once
    if (who.type != sakura && who.type != naoko && !isBornZombie(who.type)) dressAnew(who);
    who.wearGear();
    who.NormalFace();
    who.hungry = 0;
    who.o2 = 100;
    who.hp = who.hpMax;
    who.forgetDeed();
    forgetBody(who.no);
    if (who.anim) {
        who.anim->setEnabled(true);
        who.anim->speed = 1;
    }
    who.showBody(true);
    if (who.Baloon) who.Baloon->setOn(true);
    if (isPlayer(who)) {
        if (who.cc) who.cc->setEnabled(true);
        who.clearMurderNo(who.no);
        Main::isGameOver = false;
        who.main->setUImode();
    }
    who.UpdateStatusName();
}

void Character::Heal(int no2) {
    Ref<Character> who = person(no2);
    if (!who || !canComeBack(*who)) return;
    bringToLife(*who);
    if (!who->zomFlag) {
        who->showTalkText(words("生き返った", "I'm alive \nonce again!"));
        smileSakura();
    }
    if (isSteered(*who)) return;
    const int undead = who->type == zombieGirl ? st::zombie2 : st::zombie;
    send(*who, isBornZombie(who->type) ? undead : int(st::freetime));
}

void Character::killedVoice() {
    playSound(zomFlag ? Main::se5 : sex == 1 ? Main::se28 : chance(0.5f) ? Main::se3 : Main::se4);
}
