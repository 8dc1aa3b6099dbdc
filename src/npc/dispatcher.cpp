// Starts activities, one at a time. A new activity ends the current one and gives back everything it had reserved.
#include "character/character.h"
#include "character/everybody.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "npc/clubs.h"
#include "npc/doing.h"
#include "npc/events.h"
#include "social/company.h"
#include "social/conversations.h"
#include "ui/texts.h"
#include "world/games/cards.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
void leaveActivity(Character& who);
void leaveRides(Character& who);
bool changesFirst(const Character& who);
bool landsFirst(const Character& who);
bool isOnTheWay(const Character& who);
void chooseActivity(Character& who);

struct Pace {
    int state;
    float slowest, fastest;
};
constexpr Pace paces[] = {{st::gotoClassRoom, 4, 4},    {st::gotoShop, 1, 3.6f},   {st::gotoShop2, 0.7f, 1.8f},
                          {st::actToilet, 2, 2},        {st::mensToilet, 3, 3},    {st::gotoAccident, 4, 4},
                          {st::gotoCapture, 4, 4},      {st::escape, 3.5f, 3.5f},  {st::escape2, 3.5f, 3.5f},
                          {st::FollowMe, 2.5f, 2.5f},   {st::Call, 2.5f, 2.5f},    {st::gotoLocker, 3.5f, 3.5f},
                          {st::gotoGate, 1, 1.8f},      {st::gotoGate2, 1, 1.8f},  {st::freetime, 0.6f, 1.4f},
                          {st::library, 1.8f, 1.8f},    {st::council, 2.5f, 2.5f}, {st::sea, 3, 3},
                          {st::cleanSchool, 2.5f, 3.5f}};

float paceOf(const Character& who) {
    float pace = 1;
    for (const Pace& row : paces)
        if (row.state == who.state) pace = randomFloat(row.slowest, row.fastest);
    if (who.state == st::gotoClassRoom && who.type == classTeacher) pace = 4.2f;
    if (who.state == st::gotoCapture && who.type == sakura) pace = 1.5f;
    if (who.zomFlag) pace = 0.7f;
    return pace * randomFloat(0.9f, 1.2f) * (who.sex ? 1.1f : 1) * (who.isCrouch ? 0.5f : 1);
}

/// A random offset from places where many people meet, so that they don't stand on one spot.
vec3 spreadFor(Character& who) {
    float reach = 0, least = 0;
    if (isOneOf(who.state, {st::FollowMe, st::Call, st::toCookingClub, st::toMusicClub, st::toGardeningClub,
                            st::toSoccerClub, st::toTennisClub, st::toSwimmingClub, st::toGameClub, st::toKarateClub,
                            st::toBaskeClub, st::gotoCapture, st::actToilet, st::library, st::physicalMeasure,
                            st::mensToilet, st::busStop1, st::busStop2, st::sea}))
        reach = 1.5f, least = 0.7f;
    else if (who.state == st::freetime && who.goalNo >= 0 && !who.goal)
        reach = 1, least = 0.3f;
    vec3 spread(0);
    for (int tries = 0; reach > 0 && tries < 100 && glm::length(spread) <= least; tries++) {
        spread = who.getEscapePos(reach) - who.object().position();
        if (spread == vec3(0)) break;  // no ground near: in a vehicle, or high up
    }
    return spread;
}

/// Makes a student who sat through the lesson cleverer. False if they were elsewhere.
bool finishLesson(Character& who, const std::string& relief) {
    ObjectRef desk = who.main->getMyDesk(who.no);
    if (who.type != student || !desk || glm::distance(desk->position(), who.object().position()) > 2) return false;
    who.showTalkText(relief);
    learn(who);
    return true;
}

/// Removes the tool of the last activity. Near the camera the person moves it behind their back first, if there is
/// time.
Routine<> putAside(Character& who) {
    constexpr float seen = 25, letsGo = 0.3f;
    who.pose("Sanity", false);
    if (who.tempItem && who.tempItem->parent() == who.playerRightHand && who.distCamera < seen &&
        !hasBiggerWorries(who) && isFree(who)) {
        co_await seconds(letsGo);
        who.reachesFor = nullptr;
        who.reachAt = who.object().toWorld({0.25f, 0.85f, -0.28f});
        who.reach = Character::reachTime;
        co_await seconds(Character::reachTime / 2);
    }
    ::destroy(who.tempItem);
    who.tempItem = nullptr;
}

std::string wordFor(int state) {
    std::string name = st::name(state);
    return name.empty() ? std::to_string(state) : name;
}
}  // namespace

void Character::newGoal() {
    if (!main) return;
    if (isDead || isExit) return;
    // Masked killers have no duties, and nobody chases them. The caller has already set the state.
    const Ref<Character> culprit = person(murderNo);
    const bool keepsOrder = outlastsBells(state) || state == st::attack;
    if ((state == st::gotoCapture && culprit && culprit->killerFlag) || (killerFlag && keepsOrder)) {
        forgetDeed();
        state = st::freetime;
    }
    if (isSteered(*this)) return;
    if (bearsPlayer(*this)) getDown(*person(playerNo));
    if (isCommunicate) stopTaklingEachOther();
    stopAll();
    start(eventSystem());
}

void Character::newGoal0(int state0, ObjectRef goal0) {
    if (!main || isDead || isExit) return;
    if (isCaptive(*this)) return;  // bells don't reach prisoners
    if (Ref<Character> player = person(playerNo); player && player->isDakko == no) return;
    if (isSteered(*this)) return;
    if (outlastsBells(state)) return;
    if (state == st::escape2 && killerFlag) return;
    const Ref<Character> leader = person(leaderNo);
    const bool returns = returnsAfter(*this, state0), parts = comesBack(*this) && !returns;
    if (returns)
        excuse(*this, state0);
    else
        leaderNo = -1;
    goalNo = -1;
    state = state0;
    goal = goal0;
    if (!sleep) newGoal();  // while asleep: starts after waking up
    if (parts) takeLeave(*this, *leader);
}

Routine<> Character::eventSystem() {
    if (!main) co_return;
    co_await putAside(*this);
    do {
        // The caller's code goes on first. After a bell people start in different frames.
        for (int i = no % 16; i >= 0; i--) co_await nextFrame();
        if (isPetrified(*this)) giveBackClaims();
        while (isPetrified(*this)) co_await nextFrame();
        if (state == st::freetime && isBus) state = st::mobile;
        while (isOnTheWay(*this)) co_await nextFrame();
        if (main->MiniGameMode >= 1 && main->trumpGame && main->trumpGame->has(no)) co_return;
        leaveActivity(*this);
        if (isDead || isExit) co_return;
        while (freeze) co_await nextFrame();
        leaveRides(*this);
        // The player started a talk between two activities.
        while (partnerOf(*this) && partnerOf(*this) == person(playerNo)) co_await nextFrame();
        if (isCommunicate) stopTaklingEachOther();

        if (state == st::finStudyAll) {
            if (type == classTeacher) showTalkText(words("本日の授業はここまで", "That's enough for today."));
            if (finishLesson(*this, words("全部終わったあ！", "We've finished at last."))) co_await scaledWait(2, 5);
        }
        chooseActivity(*this);
        if (changesFirst(*this)) co_await changeAfterSports(*this);
        if (landsFirst(*this)) co_await stateSakura2();
        while (isCommunicate) co_await nextFrame();  // somebody has begun a talk meanwhile, as at the lockers
        goalBias = spreadFor(*this);
        speed = paceOf(*this);

        const ActivityRow* row = activity(state);
        if (!row || !row->begin) {
            logNote("#" + std::to_string(no) + " state" + wordFor(state) + " clubNo=" + std::to_string(clubNo) +
                    "type=" + std::to_string(type) + " no=" + std::to_string(no));
            if (zomFlag) co_return;
            if (row) state = st::freetime;
            row = activity(st::freetime);
        }
        if (row->traits & plansWay) calcPath();
        newGoalTanomu = false;
        routine = start(row->begin(*this));
        co_await routine;
    } while (newGoalTanomu);
}

void Character::goOnWith(int next) {
    state = next;
    newGoalTanomu = true;
}

namespace {
/// Ends what the last activity has left: reservations, the pose, marks over the head.
void leaveActivity(Character& who) {
    who.giveBackClaims();
    // Other activities start with free hands.
    if (who.isDakko >= 0 && who.state != st::gotoPrison && who.state != st::jason) letGo(who);
    if (who.state == st::freetime && (who.type == killer || who.killerFlag)) who.state = st::jason;
    if (who.anim) {
        if (who.type == student) who.anim->set("Sanity", false);
        if (!who.anim->rises()) who.anim->fadeTo("idle");
    }
    if (who.isPoseDanceAnime && isOffFeet(who)) who.standUp();  // gets up from the knees first
    Holding::release(who, &Character::wait);
    for (const Ref<Sprite>& mark : {who.SmileImage, who.NamidaImage, who.WarnImage})
        if (mark) mark->setEnabled(false);
}

/// True while the person rides somewhere. The next activity starts after the ride.
bool isOnTheWay(const Character& who) {
    return who.strapped || (who.isBus && !who.zomFlag && !goesOnAboard(who, who.state));
}

/// Takes the person off everything that carries or holds them.
void leaveRides(Character& who) {
    const bool drives = who.isMobile && !isPlayer(who) &&
                        (who.state == st::bad || who.mobileNo == vehicle::helicopter);  // has to land first
    if (!who.isBus && !drives) {
        getOff(who);
        who.object().setParent(nullptr);
    }
}

/// True if a helicopter pilot has to land before this activity.
bool landsFirst(const Character& who) {
    return who.isMobile && who.mobileNo == vehicle::helicopter && !isSteered(who) && who.state != st::attack &&
           !hasTrait(who.state, isEmergency);
}

/// True if the person wears an outfit that doesn't fit the next activity. Swimwear fits hardly any. Sportswear is fine
/// for a meal with the player.
bool changesFirst(const Character& who) {
    const ActivityRow* row = activity(who.state);
    if (who.zomFlag || !row) return false;
    if (row->traits & isOuting && !isPlayer(who) && !comesBack(who) && isInSportswear(who)) return true;
    return isDressedToSwim(who) && !(row->traits & (inAnyOutfit | isEmergency));
}

/// Replaces the requested activity where another one has to come first: a lesson's end, a club without its outfit, or
/// the way home in swimwear.
void chooseActivity(Character& who) {
    auto meet = [&](int club) {
        const ClubHour* hour = clubHourOf(club);
        return hour && hour->isDressed(who) ? hour->state : int(st::none);
    };
    if (who.state == st::finStudy) {
        if (who.type == classTeacher) who.showTalkText(words("今日はここまで", "I'll finish\n my lecture."));
        finishLesson(who, words("終わったあ", "We've finished."));
        who.state = st::freetime;
    } else if (who.state == st::finStudyAll) {
        const ClubHour* hour = clubHourOf(who.clubNo);
        const bool needsOutfit = hour && !hour->isDressed(who);
        who.state = needsOutfit ? int(st::gotoLocker) : meet(who.clubNo);
        if (who.state == st::none) who.state = st::freetime;
    }
    if (who.state == st::gotoLocker && who.taikuNo != 0)
        if (int lesson = meet(who.taikuNo); lesson != st::none) who.state = lesson;
    if (who.state == st::gotoGate2 && who.type == student && takesOutfits(who.model) && !who.isUniform(who.no))
        who.state = st::gotoLocker2;
    if (who.state == st::none) {
        logNote("state is -1 error");
        who.state = st::freetime;
    }
    if (who.state == st::freetime) who.state = afterInterruption(who);
    const bool hasSports = who.hasLesson() && lessonElsewhere(who) != st::none;  // returns to the sports lesson first
    if (who.state != st::freetime || hasSports || !comesBack(who)) return;
    if (isInSportswear(who) && !isDressedToSwim(who)) who.setSchoolUniform();  // swimmers change away from the pool
    who.state = st::FollowMe;
    who.goal = nullptr;
    who.goalNo = who.leaderNo;
}
}  // namespace
