// Fleeing from danger: witnesses run, warn people nearby and tell the staff; people who only dodge just get away.
#include <algorithm>

#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "combat/harm.h"
#include "combat/pursuit.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/riding.h"

namespace {
/// Hides the person's cry soon after they stop running.
void calmDown(Character& who) {
    constexpr float soon = 3;
    who.ballonTalkTimer = std::min(who.ballonTalkTimer, soon);
    who.goOnWith(st::freetime);
}

/// Chooses where a student runs: to a known place, or far away.
void runForHelp(Character& who) {
    who.goalNo = -1;
    who.goalBias = vec3(0);
    who.getEscapeGoalPos();
    who.calcPath();
    who.isGoal = who.isGoal2 = false;
}

std::string called(const Character& who) { return Character::getName(who.no); }

/// Says "... killed" only if somebody is really dead.
void accuse(Character& who, const Character& culprit) {
    Ref<Character> body = person(who.deadNo);
    if (!body || !body->isDead || who.captureReason != reason::violence) return;
    who.showTalkText(filled(words("{name}が殺しました！", "{name} killed."), {{"name", called(culprit)}}));
}

Routine<> callTeacher(Character& who, const Character& teacher, float pause) {
    who.showTalkText(filled(words("{name}先生！\nたいへんです！", "{name} Teacher!\nIt is serious!"),
                            {{"name", Character::getFname(teacher.no)}}));
    who.angrySakura();
    co_await who.scaledWait(pause, pause);
}

/// Runs to a person, who may be running, too. False if that fails.
Routine<bool> catchUp(Character& who, Character& other, float patience) {
    runTo(who, other);
    for (float time = 0; time < patience && !hasArrived(who); time += frameTime) {
        if (glm::distance(who.object().position(), other.object().position()) < 1.3f) break;
        co_await nextFrame();
    }
    if (other.isDead || glm::distance(who.object().position(), other.object().position()) > 3) co_return false;
    who.isGoal = true;
    setPace(who, 0);
    who.LookAtNow(other.no);
    if (who.anim) who.anim->trigger("Surprised");
    co_return true;
}

bool canHear(const Character& who, const Ref<Character>& other) {
    return other && other != &who && other->no != who.murderNo && !other->isDead && !other->killerFlag &&
           other->murderNo < 0 && other->isDakkoed < 0 && !isCaptive(*other);
}

/// Tells the player about it only if it happens nearby: otherwise it would hide more important messages.
void tellNear(const std::string& text, const Character& who, const Character& other) {
    constexpr float earshot = 25;
    if (who.distCamera < earshot) tellGossip(text, who, other);
}

/// Tells a person about the culprit. False if they can't be told, so that somebody else has to be found.
Routine<bool> tellOfCulprit(Character& who, Ref<Character> other, float patience = 15) {
    if (!canHear(who, other)) co_return false;
    if (!co_await catchUp(who, *other, patience)) co_return true;
    Ref<Character> culprit = person(who.murderNo);
    if (!culprit || !other || other->murderNo >= 0) co_return true;  // forgiven in the meantime, or already known
    const bool listens = Character::isTeacher(other->type);
    if (other->type == student) {
        who.showTalkText(filled(words("{name}から逃げて", "Escape from {name}"), {{"name", called(*culprit)}}));
        tellNear(words("{who}が{other}に逃げるように伝えた", "{who} told {other} to run"), who, *other);
        other->learnOf(who);
        request(*other, st::escape);
    } else if (listens) {
        other->report(who.murderNo, who.deadNo, who.no, who.captureReason);
        if (other->type != sakura) co_await callTeacher(who, *other, 4);
        accuse(who, *culprit);
    }
    co_return true;
}

Routine<bool> tellOfBody(Character& who, Ref<Character> other, float patience = 15) {
    if (!canHear(who, other) || !Character::isTeacher(other->type) || other->deadNo >= 0) co_return false;
    if (!co_await catchUp(who, *other, patience)) co_return true;
    Ref<Character> body = person(who.deadNo);
    if (!body || !body->isDead || !other) co_return true;
    other->report(-1, who.deadNo, who.no, who.captureReason);
    tellNear(words("{who}が{other}に遺体のことを伝えた", "{who} told {other} about a body"), who, *other);
    if (other->type != sakura) co_await callTeacher(who, *other, 2);
    who.showTalkText(filled(words("{name}さんが\n殺されました！", "{name} was killed!"), {{"name", called(*body)}}));
    co_return true;
}

/// True if nobody else is still running to tell about this culprit, and no teacher knows.
bool isLastWitness(const Character& who) {
    Ref<Character> culprit = person(who.murderNo);
    if (who.type != student || !culprit || culprit->isDead || culprit->killerFlag || isCaptive(*culprit)) return false;
    for (Character& other : everybody())
        if (&other != &who && other.murderNo == who.murderNo &&
            (other.state == st::escape || Character::isTeacher(other.type)))
            return false;
    return true;
}

/// True if this person found a body that nobody tends, and nobody else is going to report it.
bool isLastFinder(const Character& who) {
    Ref<Character> body = person(who.deadNo);
    if (who.type != student || who.murderNo >= 0 || !body || !body->isDead || body->targetedTeacher >= 0) return false;
    for (Character& other : everybody())
        if (&other != &who && other.deadNo == body->no && isOneOf(other.state, {st::escape, st::gotoAccident}))
            return false;
    return true;
}

/// True if this person may tend the body. Officers only tend other officers.
bool seesTo(const Character& who, const Ref<Character>& body) {
    return !body || (who.deadNo < 0 && (who.type != sakura || body->type == sakura));
}

Ref<Character> nearestTeacher(const Character& who) {
    Ref<Character> found;
    const Ref<Character> body = who.murderNo < 0 ? person(who.deadNo) : nullptr;
    auto away = [&](const Character& one) { return glm::distance(one.object().position(), who.object().position()); };
    for (Character& other : everybody())
        if (Character::isTeacher(other.type) && canHear(who, other) && seesTo(other, body) &&
            (!found || away(other) < away(*found)))
            found = other;
    return found;
}
}  // namespace

Routine<> Character::stateEscape() {
    livePos = -1;
    stackPoint = 0;
    standUp();
    isGoal = true;
    setPace(*this, 0);
    if (murderNo < 0 && deadNo < 0) {
        logNote("stateEscape error");
        co_return goOnWith(st::freetime);
    }
    auto danger = [this] { return murderNo >= 0 ? murderNo : deadNo; };
    start(EmotionMarkMoving("Warn"));
    if (anim) anim->trigger("Surprised");
    for (int i = randomInt(60, 110); i > 0; i--) {
        LookAtNow(danger());
        co_await nextFrame();
    }
    showTalkText(words(sex ? "うわああああ" : "いやあああ", "Oh, my gosh"));
    sadSakura();
    if (type == student)
        runForHelp(*this);
    else
        runTo(*this, getEscapePos(4));
    while (!hasArrived(*this) && (murderNo >= 0 || deadNo >= 0)) {
        Ref<Character> culprit = person(murderNo);
        if (!culprit || !culprit->killerFlag) {  // nobody stops to talk about masked killers
            Ref<Character> other = person(GetNearestHuman());
            const bool told = culprit ? co_await tellOfCulprit(*this, other) : co_await tellOfBody(*this, other);
            if (told) break;
        }
        co_await seconds(0.5);
    }
    for (int tries = 0; tries < 3 && isLastWitness(*this); tries++)
        co_await tellOfCulprit(*this, nearestTeacher(*this), 60);
    for (int tries = 0; tries < 3 && isLastFinder(*this); tries++)
        co_await tellOfBody(*this, nearestTeacher(*this), 60);
    if (murderNo >= 0) LookAtNow(murderNo);
    calmDown(*this);
}

namespace {
Routine<> withdraw(Character& who) {
    who.sadSakura();
    const ObjectRef lair = landmark(who.main2, mark::killersLair);
    for (bool there = false; !there;) {
        runTo(who, who.hp <= 100 && lair ? lair->position() : who.getEscapePos(4));
        while (!hasArrived(who)) co_await nextFrame();
        there = who.isGoal;
        co_await seconds(1);
    }
    if (lair && glm::distance(lair->position(), who.object().position()) < 2) who.hp = who.hpMax;
    who.goOnWith(st::jason);
}

/// Stands and stares for a moment before running.
Routine<> stare(Character& who, int at, float time) {
    who.isGoal = true;
    setPace(who, 0);
    who.LookAtNow(at);
    co_await who.scaledWait(time, time);
}
}  // namespace

Routine<> Character::stateEscape2() {
    if (killerFlag) co_return co_await withdraw(*this);
    stackPoint = 0;
    sadSakura();
    standUp();
    Ref<Character> danger = person(targetNo);
    float away = 4;
    bool forHelp = false;
    if (danger && danger != this) {
        start(EmotionMarkMoving("Warn"));
        if (danger->isMobile) {
            showTalkText(words("あぶない", "Be careful!"));
            if (danger->speed < 2) LookAtNow(targetNo);
            away = 3;
        } else if (danger->nowSwing) {
            showTalkText(words("あぶない", "Be careful!"));
            co_await stare(*this, targetNo, 3);
            away = 3;
        } else if (danger->zomFlag) {
            showTalkText(words("ゾンビだー", "Is that\n a Zombie?!\nRun!"));
            co_await stare(*this, targetNo, 1);
            forHelp = type == student;
            away = 5;
        } else {
            co_await stare(*this, targetNo, 1.5f);
        }
    }
    if (forHelp)
        runForHelp(*this);
    else
        runTo(*this, getEscapePos(away));
    for (int tries = 0; tries < 5; tries++) {
        while (!hasArrived(*this)) co_await nextFrame();
        if (isGoal) break;
        co_await seconds(1);
        runTo(*this, getEscapePos(6));
    }
    if (targetNo >= 0) LookAtNow(targetNo);
    co_await scaledWait(1, 1);
    calmDown(*this);
}
