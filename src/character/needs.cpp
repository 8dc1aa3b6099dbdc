// Hunger, tiredness, breath and mood: how they change, and what people do about them.
#include "character/character.h"
#include "character/everybody.h"
#include "character/steps.h"
#include "combat/bodies.h"
#include "combat/captivity.h"
#include "combat/dying.h"
#include "core/lessons.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "npc/requests.h"
#include "social/company.h"
#include "town/errands.h"
#include "town/purse.h"
#include "town/service.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/sea.h"

namespace {
bool isDrowning(const Character& who);
bool loseBreath(Character& who);

/// True if the person takes part in a ceremony, also while away for a moment. Without the principal it would end for
/// everybody.
bool isAtCeremony(const Character& who) {
    const int state = who.state == st::freetime ? who.event : who.state;
    return isOneOf(state, {st::allSchoolMeetings, st::graduation});
}
}  // namespace

bool changeNeeds(Character& who) {
    bool atHome = who.state == st::afterSchool || who.state == st::home;
    // On a faster day needs grow faster, so that people still need lunch and a break. The player's own needs keep their
    // speed.
    const float time = stepTime() * (isSteered(who) ? 1 : Main::speed4);
    who.hungry += (atHome ? 0.008f : 0.006f) * time;
    if (who.type == clerk || who.type == crowd2 || who.type == naoko) who.hungry = 0;
    if (!who.zomFlag) {
        if (!atHome) who.urine += 0.02f * time;
        who.power += 0.1f * time;
        who.mp += 0.3f * who.magicLevel * stepTime();
    }
    who.o2 += 10 * stepTime();
    bool alive = !isDrowning(who) || loseBreath(who);
    who.o2 = std::clamp(who.o2, 0.f, 100.f);
    who.mp = std::min(who.mp, 100.f);
    who.power = std::clamp(who.power, 0.f, 100.f);
    who.hungry = std::clamp(who.hungry, 0.f, 250.f);
    who.urine = std::min(who.urine, 100.f);
    who.emotion = std::clamp(who.emotion, -100.f, 100.f);
    return alive;
}

namespace {
bool isDragged(const Character& who) {
    Ref<Character> player = person(Character::playerNo);
    return player && draggedBy(*player) == who.no;
}
bool isHeldByPlayer(const Character& who) {
    Ref<Character> player = person(Character::playerNo);
    return isDragged(who) || (player && player->isDakko == who.no);
}

bool isDrowning(const Character& who) {
    vec3 at = who.object().position();
    bool sea = at.z < deepSea && at.y <= -0.7f;
    if (!who.inWater && !sea) return false;
    const bool dragged = isDragged(who);
    if (who.inWater && (who.isCrouch || isHeldByPlayer(who))) return true;
    const float size = std::max(who.titan, 1.f);  // a giant's head is far above the water
    return sea && (dragged || at.y <= -1.972f * size || (who.isCrouch && at.y <= -1 * size));
}

/// Uses up some of the person's breath. False if they drown.
bool loseBreath(Character& who) {
    if (who.o2 < 10)
        who.showTalkText(words("(助けて)", "(Help Me!)"));
    else if (who.o2 < 30)
        who.showTalkText(words("(息ができない)", "(I can’ｔ\nbreathe)"));
    else if (who.o2 < 40)
        who.showTalkText("");
    who.o2 -= 15 * stepTime();
    if (who.o2 > 0) return true;
    who.o2 = 0;
    dieOf(who, DeathBy::breath);
    if (!who.isDead) return true;
    if (!isPlayer(who) && !who.main->isZombie && isHeldByPlayer(who)) Main::humanKillerCount++;
    return false;
}
}  // namespace

void suffer(Character& who) {
    if (who.hungry > 70 || who.power < 20 || who.urine > 79) who.emotion -= 0.05f * stepTime();
    if (who.urine >= 100) who.emotion -= 0.5f * stepTime();
}

namespace {
/// True if the player has asked this person to come along, and they haven't answered yet.
bool owesAnswer(const Character& who) {
    const Ref<Character> leader = person(who.leaderNo);
    return who.state == st::FollowMe && !(leader && comesAlong(who, *leader));
}
}  // namespace

bool goToRestroom(Character& who) {
    if (who.urine < 80 || who.zomFlag || isBeyondCall(who)) return false;
    if (isOneOf(who.state, {st::home, st::home2}) || isCaptive(who) || isBelowHouse(who)) {  // a restroom is next door
        who.urine = 0;
        return false;
    }
    if (isOneOf(who.state, {st::actToilet, st::mensToilet, st::mobile})) return false;
    if (who.wait) return false;  // busy with a game, a photograph or a bath
    // People who are on their way to the player arrive first, and may use the host's restroom.
    if (who.state == st::Call || owesAnswer(who)) return false;
    // At 100 nothing else counts any more.
    if (who.urine < 100 && (who.isCommunicate || hasCustomer(who) || isAtCeremony(who) ||
                            isOneOf(who.state, {st::live, st::buffets, st::gotoGate, st::gotoGate2, st::catchball})))
        return false;

    const bool inLesson = who.type == student && who.state == st::gotoClassRoom && isLessonOpen(who);
    if (who.sex) {
        who.state = st::mensToilet;
    } else {
        bool school = isOfSchool(who.type) || who.type == badGirl;
        who.state = st::actToilet;
        who.headFor(school ? who.toilet03 : landmark(who.main2, mark::girlsRoom2));
    }
    who.newGoal();
    who.showTalkText(inLesson ? words("先生\nトイレに\n行ってきます", "Teacher\nI'm going\n to the restroom.")
                              : words("トイレに行こう", "I need\n the restroom."));
    return true;
}

namespace {
/// What the person says about an unmet need. Nothing if they can't do anything about it.
std::string complaintOf(const Character& who) {
    const int restroom = who.sex ? st::mensToilet : st::actToilet;
    if (who.hungry > 75) return words("腹減ったあ", "I'm hungry.");
    if (who.power < 15) return words("疲れた", "I'm tired.");
    return who.urine > 75 && who.state != restroom ? words("トイレ行きたい", "I need\n the restroom.") : std::string();
}
}  // namespace

void grumble(Character& who) {
    if (who.distCamera >= 15 || who.isCommunicate || isCaptive(who)) return;
    if (who.isBarabara >= 1) {
        who.emotion -= stepTime();
        return who.exclaim(words("痛い", "Ouch!"));
    }
    constexpr double pause = 120;  // a friend may stay hungry for hours
    constexpr float lasts = 10;
    if ((who.fukidasi && !who.fukidasi->text().empty()) || timeNow() - who.grumbled < pause) return;
    const std::string complaint = complaintOf(who);
    if (complaint.empty()) return;
    who.grumbled = timeNow();
    who.showTalkText(complaint);
    who.ballonTalkTimer = lasts;
}

namespace {
/// How hungry a person gets before looking for food.
float bearableHunger(const Character& who, bool isAlong) {
    // Invited guests arrive first, a ball is thrown back first, and a ticket is used first.
    const bool usesTicket = isOneOf(who.state, {st::clothes, st::barber}) && whereToTakeTicket(who) == who.state;
    if (isAlong || usesTicket || isOneOf(who.state, {st::Call, st::catchball})) return farTooHungry;
    // At lunch people have time for a second helping, unless they leave for the sea.
    const bool isLunch = who.main->state == st::gotoShop && !isOneOf(who.state, {st::busStop1, st::sea});
    return isLunch ? 50 : 80;
}
}  // namespace

bool feedMyself(Character& who) {
    const Ref<Character> leader = person(who.leaderNo);
    const bool isAlong = leader && comesAlong(who, *leader);
    // Answers come first, even if the answer is "I'm hungry".
    if (owesAnswer(who) || who.isCommunicate || who.wait || isBeyondCall(who) || isCaptive(who) ||
        hasTrait(who.state, beforeMeals))
        return false;
    const float limit = bearableHunger(who, isAlong);
    if (isMeal(who.holdItem)) {  // also food that a bell has kept them from eating
        const bool isItsOwn = !isOneOf(who.state, {st::cafeMaid, st::buffetsMaid, st::StandStoreClerk});
        if (isItsOwn && (who.hungry >= limit || chance(0.05f))) who.start(who.eatFood());
        return false;
    }
    if (who.hungry < limit) return false;
    const bool isNeeded = who.hasLesson() || isAtCeremony(who) || hasCustomer(who);
    if (isNeeded && who.hungry < farTooHungry) return false;  // eats later
    if (who.money < snackPrice || (who.main->isNight() && isOneOf(who.state, {st::home, st::home2}))) return false;

    auto go = [&](int meal, ObjectRef there = nullptr) {
        if (isAlong) {
            who.showTalkText(words("何か食べてくるね", "I'll go and\nget some food"));
            excuse(who, meal);
        }
        send(who, meal, there);
        return true;
    };
    const bool evening = who.main->isBetween(clockAt(18), clockAt(7)),
               strolls = who.main->isWeekend() && who.state == st::freetime;
    if (chooseStand(who)) return go(st::StandStore);
    if (who.type == sakura) return go(st::gotoShop2, find("/WayPoint/shop2"));
    const Ref<Character> clerk = person(Main::shopperNo);
    if (chance(0.5f) && (evening || strolls || isHere(clerk))) {
        if (evening || strolls) return go(st::gotoShop2, find("/WayPoint/shop2"));
        return go(st::gotoShop, landmark(who.main2, mark::schoolStore));
    }
    return go(chooseMeal(who));
}
