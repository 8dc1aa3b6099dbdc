// What comes to mind now and then: the time of day, somebody who is no longer loved, a word to a friend.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "social/courtship.h"
#include "world/landmarks.h"

namespace {
constexpr float hour = 3600;

/// Near the camera people think often, far away hardly ever.
float thinkingPause(float distance) {
    for (auto [within, pause] : {std::pair(4.f, 0.1f), {6.f, 0.2f}, {10.f, 0.5f}, {15.f, 1.3f}, {20.f, 2.f}})
        if (distance < within) return pause;
    return 5;
}
}  // namespace

int Character::dueClub() const {
    const ClubHour* club = type == CharaType::student ? clubHourOf(clubNo) : nullptr;
    const bool meets = main->datetime >= 14.5f * hour && main->datetime < 18 * hour;
    return meets && club && club->isDressed(sex, cosNo) && canDo(club->state) ? club->state : int(st::none);
}

bool Character::think() {
    if (timer5 >= 0 && (timer5 -= frameTime) >= 0) return false;
    bool isPlayer = no == playerNo;
    if (anim && (isPlayer ? !holdItem : type == CharaType::student && !tempItem)) anim->set("Sanity", false);

    if (lover >= 0 && (size_t(lover) >= reputation.size() || reputation[size_t(lover)] <= 0)) {
        if (Ref<Character> other = person(lover); other && other->lover == no) other->lover = -1;
        lover = -1;
    }

    float now = main->datetime;
    bool atSchool = state == st::freetime || state == st::gotoGate || state == st::gotoClassRoom;
    bool ownBody = type == CharaType::student && !sex && (model == 4 || model == 5);  // bought with the outfit
    if (!isPlayer && atSchool && type <= CharaType::lecturer && now >= 7 * hour && now < 14 * hour &&
        (ownBody || !isUniform(no)))
        setSchoolUniform();

    stateCheckUpdate();

    if (const int club = dueClub(); state == st::freetime && club != st::none) {
        state = club;
        newGoal();
    }
    if (type <= CharaType::lecturer && state == st::freetime && shoes == 1 && (now >= 18 * hour || now < 6 * hour)) {
        state = st::gotoGate2;
        newGoal();
        return true;
    }
    timer5 = thinkingPause(distCamera);
    return false;
}

void Character::refreshHandles() {
    if (anim) anim->set("Zombie", zomFlag);
    updateKasa();
    setupNPC2();
    if (Ref<Character> culprit = person(murderNo); culprit && (culprit->zomFlag || culprit->isDead)) murderNo = -1;
    showLove();
    if (distCamera < 15) LookNearestCharacter();
    informationUpdate();
}

/// Hearts rise over somebody who sees a great love.
void Character::showLove() {
    if (!heart) return;
    Ref<Character> love = person(LoveMaxNo);
    bool shown = LoveMax >= 100 && love && mayCourt(*this, *love) && !main->isZombie && !unknown(LoveMaxNo) &&
                 lookable(LoveMaxNo, 6);
    if (shown == isHeartMoving) return;
    isHeartMoving = shown;
    if (shown)
        heart->play();
    else
        heart->stop();
}

/// About once a second; true when a decision ends the frame.
bool Character::decide() {
    if (noticeAlarms()) return true;
    if (hungry >= 250 && !zomFlag) {
        kill(object().forward(), 0, 0);
        return true;
    }
    if (goToRestroom()) return true;
    bool busy = state >= st::escape && state <= st::gotoCapture;
    for (int other : {st::gotoClassRoom, st::actToilet, st::mensToilet, st::gotoPrison, st::buffets})
        busy = busy || state == other;
    if (timer2 <= 0 && !busy) talkNearest();
    grumble();
    return feedMyself();
}
