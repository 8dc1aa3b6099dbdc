// What people see of crimes and accidents, and how they react: they run, tell a teacher, or chase the culprit.
#include "character/everybody.h"
#include "character/privacy.h"
#include "character/reaching.h"
#include "character/steps.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "combat/deeds.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "social/company.h"
#include "social/rumours.h"
#include "ui/texts.h"

namespace {
bool findBody(Character& who, Character& corpse, bool timid);

bool isBystander(const Character& c) { return isOneOf(c.type, {crowd, crowd2, naoko, reimu}); }

/// Shows one message for all witnesses of the same crime: one after the other they would take half a minute.
void tellOfWitness(const std::string& text, const Character& one) {
    const Ref<Character> player = person(Character::playerNo);
    constexpr double sameDeed = 15;
    if (!player || timeNow() - player->deedTold < sameDeed) return;
    player->deedTold = timeNow();
    tellPlayer(filled(text, {{"who", Character::getName(one.no)}}));
}
/// Tells the player who saw their crime. Other people's crimes are no news.
void tellOfDeed(const Character& one, bool now) {
    if (now || (Main::English && one.murderNo == Character::playerNo))
        tellOfWitness(words("{who}に見られた", "It was seen by {who}"), one);
}
void tellOfSwing(const Character& one) { tellOfWitness(words("{who}に見られました", "It was seen by {who}"), one); }

/// The nearest visible person of this kind, or -1.
int inSight(Character& who, int kind) {
    const int found = who.GetNearest0(kind);
    return found >= 0 && who.lookable(found, 15) ? found : -1;
}

bool isPupil(const Character& who) { return who.type == student && !keepsOrder(who.clubNo); }
bool isGuard(const Character& who) {
    return Character::isTeacher(who.type) || (who.type == student && keepsOrder(who.clubNo));
}

bool dodge(Character& who, const Character& driver) {
    constexpr float tooNear = 1.3f;
    if (who.state == st::escape2 || apart(driver, who) >= tooNear) return false;
    who.showTalkText(words("あぶない", "Be careful!"));
    who.setReputation2(who.no, driver.no, -10);
    fleeFrom(who, driver.no);
    return true;
}

/// True if the person flees from a monster. Crimes have to wait, or the person would keep changing direction and stay
/// in place.
bool runsFromMonster(const Character& who) {
    const Ref<Character> danger = who.state == st::escape2 ? person(who.targetNo) : nullptr;
    return danger && !danger->isDead && (danger->zomFlag || danger->killerFlag);
}

/// Reacts to a crime that the player has just committed, or to one the person remembers. True if they run away.
bool answerDeed(Character& who, bool now) {
    Deed deed = now ? Deed{.murderNo = Character::playerNo, .captureReason = reason::violence} : who;
    auto react = [&](const std::string& text) {
        if (deed.murderNo == Character::playerNo)
            Main::humanKillerCount = 0;  // once somebody knows of it, the murder is no secret
        who.showTalkText(text);
    };
    if (isBystander(who) && !isOneOf(who.state, {st::escape, st::escape2, st::gotoCapture})) {
        react(words("きゃー", "Oh god!"));
        fleeFrom(who, deed.murderNo);
        return true;
    }
    if (isPupil(who) && !isOneOf(who.state, {st::escape, st::gotoCapture, st::gotoPrison}) && !runsFromMonster(who)) {
        react(words(who.sex ? "うわ\n先生に言わないと" : "きゃー\n先生に伝えないと",
                    "Oh god!\nI'm gonna go\ntell the teachers"));
        tellOfDeed(who, now);
        if (now) deed.deadNo = inSight(who, Character::humanDead);
        runToTell(who, deed);
        return true;
    }
    if (isGuard(who) && !isOneOf(who.state, {st::gotoCapture, st::gotoPrison})) {
        react(words("なにやってるの！？", "What are you up to?"));
        tellOfDeed(who, now);
        giveChase(who, deed);
    }
    return false;
}

/// Reacts to a weapon that the player swings without hitting anybody. True if they run away.
bool answerSwing(Character& who) {
    constexpr Deed deed{.murderNo = Character::playerNo, .captureReason = reason::weapon};
    const bool chases = isOneOf(who.state, {st::gotoCapture, st::gotoPrison});
    if (isGuard(who) && !chases && who.murderNo < 0) {
        who.targetNo = Character::playerNo;
        who.showTalkText(words(who.sex ? "あぶないだろ" : "あぶないでしょ", "Watch out!"));
        tellOfSwing(who);
        who.setReputation(who.no, Character::playerNo, -10);
        giveChase(who, deed);
    } else if ((isBystander(who) || isPupil(who)) && !chases && !isOneOf(who.state, {st::escape, st::escape2})) {
        who.showTalkText(words("あぶない", "Be careful!"));
        fleeFrom(who, Character::playerNo);
        return true;
    } else if (isDelinquent(who.type) && who.state != st::gotoCapture && who.murderNo < 0 &&
               who.lookable(Character::playerNo, 5)) {
        who.targetNo = Character::playerNo;
        who.showTalkText(words("なんだお前？", "Watch out!"));
        tellOfSwing(who);
        giveChase(who, deed);
    }
    return false;
}
}  // namespace

bool witnessCrime(Character& who) {
    const Ref<Character> player = person(Character::playerNo);
    if (!player || isPlayer(who) || who.killerFlag || isCaptive(who)) return false;
    const bool isAboard = who.ridesWith == player->no;
    const bool racing = player->isMobile && player->speed > 0.5f && !isAboard && !comesAlong(who, *player);
    if (!player->nowMurder && !player->nowSwing && who.murderNo < 0 && !racing) return false;  // an ordinary day
    if (racing && dodge(who, *player)) return true;

    const bool peace = !who.main->isZombie;
    const bool swing = peace && player->nowSwing && !player->nowMurder && who.lookable(Character::playerNo, 12);
    const bool murder = peace && player->nowMurder &&
                        (isAboard || who.lookable(Character::playerNo, 15) ||
                         (who.isAimWeapon() && who.getDistance(Character::playerNo) <= 20));
    const bool remembers = who.murderNo >= 0 && who.lookable(who.murderNo, 15);
    if ((murder || remembers) && answerDeed(who, murder)) return true;
    return swing && answerSwing(who);
}

void guardPrivacy(Character& who) {
    // Men only mind in the bath.
    const bool minds = isInBaths(who) || (!who.sex && (who.inWomensToilet || who.inDressingArea));
    if (!minds || who.killerFlag || isBeyondCall(who) || !isRoomFor(who.sex, who.object().position())) return;
    const float reach = isInBaths(who) ? 8 : 5;
    for (const Ref<Character>& other : Main::chcc) {
        if (!other || other->sex == who.sex || !isHuman(*other) || other->isJailed ||
            (!who.sex && isBeyondCall(*other)) || !who.lookable(other->no, reach) ||
            !isRoomFor(who.sex, other->object().position()))
            continue;
        if (who.anim) who.anim->trigger("Surprised");
        who.LookAtNow(other->no);
        if (who.sex == 1) return who.showTalkText(Character::getName(other->no) + words("\nなんでいるの?", "\nWhy？"));
        who.showTalkText(words(comesAlong(who, *other) ? "入っちゃだめ" : "きゃー\n男がいる", "Get out!"));
        const Deed deed{.murderNo = other->no, .captureReason = reason::offLimits};
        if (!Character::isTeacher(who.type)) return runToTell(who, deed);
        who.reportNo = other->no;
        return giveChase(who, deed);
    }
}

namespace {
bool attackWhoeverThreatens(Character& who, int undeadNo, int humanNo) {
    Ref<Character> monster = person(undeadNo), other = person(humanNo);
    bool slayer = other && other->killerFlag;
    if (!monster && !slayer) return false;
    who.targetNo = monster ? undeadNo : humanNo;
    who.showTalkText(monster ? words("ゾンビだ", "zombie!") : words("殺人鬼だ", "killer!"));
    who.state = st::attack;
    who.newGoal();
    return true;
}

/// The danger that people at this person's side run from, even if it is behind the person's back.
int heardOf(const Character& who) {
    constexpr float earshot = 6, near = 15;
    for (const Character& other : everybody()) {
        if (other.state != st::escape2 || &other == &who || apart(who, other) > earshot) continue;
        const Ref<Character> danger = person(other.targetNo);
        if (danger && danger != &who && danger->killerFlag && isAlive(*danger) && apart(who, *danger) < near &&
            !lineBlocked(facePoint(who), facePoint(other)))
            return danger->no;
    }
    return -1;
}

/// The nearest masked killer that the person has noticed, even if other people are nearer: a neighbour is no reason to
/// stay seated.
int nearestKiller(const Character& who) {
    int seen = -1;
    bool isPeace = true;
    for (const Character& one : everybody()) {
        if (!one.killerFlag) continue;
        isPeace = false;
        const bool isNearer = seen < 0 || who.getDistance(one.no) < who.getDistance(seen);
        if (isNearer && who.lookable(one.no, 15)) seen = one.no;
    }
    return seen >= 0 || isPeace ? seen : heardOf(who);
}

bool meetsBloodyPlayer(Character& who) {
    const Ref<Character> player = person(Character::playerNo);
    return player && player->bloody > 2 && inSight(who, Character::human) == player->no;
}
}  // namespace

bool noticeAlarms(Character& who) {
    if (who.killerFlag || who.zomFlag || isCaptive(who)) return false;
    const int monster = inSight(who, Character::undead), slayer = nearestKiller(who),
              body = inSight(who, Character::humanDead);
    const Ref<Character> walkingDead = person(monster), corpse = person(body);

    bool fights = isOneOf(who.state, {st::gotoCapture, st::attack});
    bool turned = walkingDead && !isBornZombie(walkingDead->type);
    if (who.type == naoko && turned && who.state != st::attack) return attackWhoeverThreatens(who, monster, -1);
    if (!fights && (who.type == sakura || who.isAimWeapon()) && attackWhoeverThreatens(who, monster, slayer))
        return true;
    if (!fights && who.state != st::escape2 && (walkingDead || slayer >= 0)) {
        who.showTalkText(walkingDead ? words("ゾンビだ", "zombie!") : words("殺人鬼だ", "Killer!"));
        fleeFrom(who, walkingDead ? monster : slayer);
        return true;
    }
    bool calm = !isOneOf(who.state, {st::escape, st::escape2, st::gotoAccident, st::gotoCapture, st::attack});
    bool timid = who.type == student || who.type == naoko;
    if (timid && calm && meetsBloodyPlayer(who)) {
        who.showTalkText(words(who.sex ? "血まみれだ!" : "血まみれよ!", "You have\nbloood!"));
        fleeFrom(who, Character::playerNo);
        return true;
    }
    return corpse && body != who.deadNo && who.murderNo < 0 && findBody(who, *corpse, timid);
}

namespace {
bool findBody(Character& who, Character& corpse, bool timid) {
    if (timid) {
        if (isOneOf(who.state, {st::escape, st::escape2, st::gotoCapture, st::attack})) return false;
        who.showTalkText(words("死んでる", "Oh my gosh!\n What have you done!"));
        who.state = st::escape;
    } else {
        bool staffMember = isStaff(who.type);
        bool comrade = who.type == sakura && corpse.type == sakura;
        const bool isTheirs = comrade || (staffMember && (corpse.type != sakura || who.type == nurse));
        if (!isTheirs) return false;  // officers tend their own
        if (isOneOf(who.state, {st::gotoAccident, st::gotoCapture, st::attack, st::gotoPrison})) return false;
        if (who.type != nurse && corpse.targetedTeacher != -1) {
            who.exclaim(words("まかせる", "It’s up to you"));
            return false;
        }
        who.showTalkText(words("死んでる", "Oh my!\nThat's horrible!\nWho could have done this!"));
        who.state = st::gotoAccident;
    }
    who.deadNo = corpse.no;
    who.murderNo = -1;
    who.newGoal();
    return true;
}
}  // namespace

void Character::report(int murderNo2, int deadNo2, int talkNo, int reason) {
    Ref<Character> culprit = person(murderNo2), witness = person(talkNo), body = person(deadNo2);
    if (!witness || !isTeacher(type) || isOneOf(no, {talkNo, murderNo2, deadNo2})) return;
    if (culprit && (culprit == witness || culprit->killerFlag)) return;
    if (body && body == witness) return;
    if (isOneOf(state, {st::gotoCapture, st::gotoPrison}) || murderNo >= 0) return;
    if (!culprit &&
        (!body || deadNo >= 0 || state == st::gotoAccident || !anim || (type == sakura && body->type != sakura)))
        return;

    setPace(*this, 0);
    isGoal = true;
    LookAtNow(talkNo);
    reportNo = talkNo;
    if (culprit) {
        const std::string me = getName(no), who = getName(talkNo);
        const std::string news =
            filled(words("{me}が{who}から報告を受けた", "{me} got a report from {who}"), {{"me", me}, {"who", who}});
        isPlayer(*culprit) ? tellPlayer(news) : tellGossip(news);
        return giveChase(*this, {murderNo2, deadNo2, reason});
    }
    deadNo = deadNo2;
    send(*this, st::gotoAccident, body->object().position());
}
