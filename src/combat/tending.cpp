// Staff who hear of a body or see one go there, and one of them tends it.
#include "combat/tending.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "character/walking.h"
#include "combat/beside.h"
#include "combat/bodies.h"
#include "ui/texts.h"

namespace {
/// Marks a body as one person's task while this lives.
struct Care {
    Ref<Character> body;
    int by;
    Care(Character& body, const Character& by) : body(body), by(by.no) { body.targetedTeacher = by.no; }
    Care(const Care&) = delete;
    ~Care() {
        if (body && body->targetedTeacher == by) body->targetedTeacher = -1;
    }
};
bool isTended(const Character& body, const Character& by) {
    Ref<Character> keeper = person(body.targetedTeacher);
    return keeper && keeper != &by && !keeper->isDead;
}

constexpr float atHand = 3;         ///< metres; if somebody has dragged the body farther away, they keep it
constexpr float kneelsFrom = 1.4f;  ///< metres at which the person steps beside the body

void leaveItToOthers(Character& who) { who.exclaim(words("まかせる", "I'll Leave it\n to you")); }

bool canHeal(const Character& who, const Character& body) {
    return who.type == nurse || body.type == sakura || body.type == naoko;  // these two wake up at a touch
}

Routine<> heal(Character& who, Character& body) {
    who.exclaim(filled(words("{name}を\n治療しました", "I heal {name}"), {{"name", Character::getName(body.no)}}));
    who.smileSakura();
    co_await who.scaledWait(1, 1);
    who.Heal(body.no);
}

Routine<> tend(Character& who, Character& body) {
    if (isTended(body, who) && who.type != nurse) co_return leaveItToOthers(who);
    Care care(body, who);
    co_await stepBeside(who, body);
    takePose(who, Pose::crouch);
    co_await who.scaledWait(5, 5);
    if (!isBody(body)) co_return;
    who.showTalkText(filled(words("{name}さんが\n死んでる", "Oh My Gosh\n{name} is Dead!\n"),
                            {{"name", Character::getName(body.no)}}));
    co_await who.scaledWait(5, 5);
    if (!isBody(body) || apart(who, body) > atHand) co_return;
    setFree(body);
    if (canHeal(who, body)) co_return co_await heal(who, body);
    if (isTended(body, who)) co_return leaveItToOthers(who);
    co_await who.scaledWait(6, 6);
    if (!isBody(body) || bearerOf(body) || apart(who, body) > atHand) co_return;
    bury(body);
    who.exclaim(words("死体は\n埋葬しました", "I buried the body."));
}

/// Walks to the body, or as near as possible.
Routine<> goToBody(Character& who) {
    Ref<Character> body = person(who.deadNo);
    runTo(who, body->object().position());
    for (;;) {
        Ref<Character> seen = person(who.GetNearestHumanDead());
        if (seen && !seen->isExit && who.lookable(seen->no, 15)) {
            if (who.type != nurse && who.type != sakura) {
                if (seen->type == sakura) co_return;  // officers see to their own
                if (isTended(*seen, who)) co_return leaveItToOthers(who);
            }
            body = seen;
            break;
        }
        if (!body || !isBody(*body)) co_return;
        if (hasArrived(who) || apart(who, *body) < kneelsFrom) {
            if (apart(who, *body) > 5) co_return;  // the body was moved elsewhere
            break;
        }
        co_await nextFrame();
    }
    who.start(who.EmotionMarkMoving("Warn"));
    runTo(who, *body);
    while (!hasArrived(who) && body && body->isDead && apart(who, *body) > kneelsFrom) co_await nextFrame();
    if (!body || !isBody(*body) || apart(who, *body) > atHand) co_return;
    who.isGoal = true;
    setPace(who, 0);
    co_await tend(who, *body);
}
}  // namespace

Routine<> Character::stateGotoAccident() {
    livePos = -1;
    stackPoint = 0;
    standUp();
    if (murderNo < 0 && person(deadNo)) {
        isGoal = true;
        setPace(*this, 0);
        co_await scaledWait(3, 3);
        if (Ref<Character> body = person(deadNo); body && body->isDead) co_await goToBody(*this);
        standUp();
        NormalFace();
    }
    forgetDeed();
    goOnWith(st::freetime);
}

Routine<> helpComrade(Character& who, Character& body) {
    who.start(who.EmotionMarkMoving("Warn"));
    runTo(who, body.object().position());
    while (!hasArrived(who) && body.isDead && apart(who, body) > kneelsFrom) co_await nextFrame();
    if (!body.isDead || apart(who, body) > atHand) co_return;
    if (isTended(body, who)) co_return leaveItToOthers(who);
    Care care(body, who);
    setFree(body);
    co_await stepBeside(who, body);
    takePose(who, Pose::crouch);
    co_await who.scaledWait(2, 2);
    if (isBody(body)) co_await heal(who, body);
    co_await who.scaledWait(1, 1);
    who.standUp();
}

Ref<Character> fallenComrade(Character& who) {
    Ref<Character> body = person(who.GetNearestHumanDead());
    const bool needsHelp = body && body->type == sakura && !isTended(*body, who) && who.lookable(body->no, 10);
    return needsHelp ? body : nullptr;
}
