// What people think of now and then: the time of day, a love that has ended, a word to a friend.
#include "character/character.h"
#include "character/everybody.h"
#include "character/steps.h"
#include "combat/dying.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/render/effects.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "social/affection.h"
#include "social/closeness.h"
#include "social/company.h"
#include "social/ratings.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
/// Seconds between two decisions: short near the camera, long far away.
float thinkingPause(float distance) {
    for (auto [within, pause] : {std::pair(4.f, 0.1f), {6.f, 0.2f}, {10.f, 0.5f}, {15.f, 1.3f}, {20.f, 2.f}})
        if (distance < within) return pause;
    return 5;
}
}  // namespace

int Character::dueClub() const {
    const ClubHour* club = type == student ? clubHourOf(clubNo) : nullptr;
    const bool meets = main->isBetween(clockAt(14, 30), clockAt(18));
    return meets && club && club->isDressed(*this) ? club->state : int(st::none);
}

void thinkAtOnce(Character& who) { who.timer5 = -1; }

bool think(Character& who) {
    if (who.timer5 >= 0 && (who.timer5 -= stepTime()) >= 0) return false;
    bool isPlayer = ::isPlayer(who);
    if (who.anim && (isPlayer ? !who.holdItem : who.type == student && !who.tempItem)) who.anim->set("Sanity", false);

    if (const Ref<Character> love = person(who.lover); love && rating(who, love->no) <= 0) {
        who.showTalkText(words("もう別れよう", "It's over\nbetween us"));
        partFrom(who, *love);
    }

    // Students change at their lockers, unless a lesson is about to begin.
    bool atSchool = (who.state == st::freetime && who.type != student) || who.state == st::gotoGate ||
                    who.state == st::gotoClassRoom;
    // These bodies came with an outfit, or with clothes from the shrine.
    bool ownBody = !who.sex && dressesOf(who.model);
    if (!isPlayer && atSchool && isOfSchool(who.type) && who.main->isBetween(clockAt(7), clockAt(14)) &&
        (ownBody || !who.isUniform(who.no)))
        who.setSchoolUniform();

    who.stateCheckUpdate();

    if (const int club = who.dueClub(); who.state == st::freetime && club != st::none && !comesBack(who)) {
        who.state = club;
        who.newGoal();
    }
    if (isOfSchool(who.type) && who.state == st::freetime && who.shoes == 1 &&
        who.main->isBetween(clockAt(18), clockAt(6))) {
        who.state = st::gotoGate2;
        who.newGoal();
        return true;
    }
    who.timer5 = thinkingPause(who.distCamera);
    return false;
}

void updateEachSecond(Character& who) {
    if (who.anim) who.anim->set("Zombie", who.zomFlag);
    who.updateKasa();
    fitShoes(who);
    who.setupNPC2();
    if (Ref<Character> culprit = person(who.murderNo); culprit && (culprit->zomFlag || culprit->isDead))
        who.murderNo = -1;
    showLove(who);
    constexpr float near = 15;
    if (who.distCamera < near) who.LookNearestCharacter();
    // Ratings between people far away don't have to be up to date.
    constexpr long span = 64, often = 4;  // in frames; one check in four is enough there
    if (who.distCamera < near || (frameNumber() / span + who.no) % often == 0) who.informationUpdate();
}

void showLove(Character& who) {
    if (!who.heart) return;
    const float near = isSteered(who) ? 4 : 6;
    Ref<Character> love = person(who.LoveMaxNo);
    bool shown = who.LoveMax >= 100 && love && may(Closeness::court, who, *love) && !who.main->isZombie &&
                 !Character::unknown(who.LoveMaxNo) && who.lookable(who.LoveMaxNo, near);
    if (shown == who.isHeartMoving) return;
    who.isHeartMoving = shown;
    if (shown)
        who.heart->play();
    else
        who.heart->stop();
}

/// Runs about once a second. True if a decision ends the frame.
bool decide(Character& who) {
    if (noticeAlarms(who)) return true;
    if (who.hungry >= 250 && !who.zomFlag) {
        dieOf(who, DeathBy::hunger);
        return true;
    }
    if (goToRestroom(who)) return true;
    const bool busy = hasTrait(who.state, isEmergency) ||
                      isOneOf(who.state, {st::gotoClassRoom, st::actToilet, st::mensToilet, st::buffets});
    if (who.timer2 <= 0 && !busy) who.talkNearest();
    grumble(who);
    return feedMyself(who);
}
