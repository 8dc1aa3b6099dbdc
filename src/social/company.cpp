#include "social/company.h"
#include "social/side_by_side.h"

#include <algorithm>

#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/privacy.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/activities.h"
#include "npc/clubs.h"
#include "npc/doing.h"
#include "npc/requests.h"
#include "social/conversations.h"
#include "social/ratings.h"
#include "town/errands.h"
#include "ui/texts.h"
#include "world/animals/animals.h"

bool isBeyondCall(const Character& who) { return who.isJailed || hasTrait(who.state, isEmergency); }
bool hasBiggerWorries(const Character& who) { return who.state == st::attack || isBeyondCall(who); }

namespace {
/// True if this person was called, and now waits outside the caller's door.
bool waitsFor(const Character& who, const Character& caller) {
    constexpr float throughTheDoor = 20;
    return comesWhenCalled(who, caller) && !mayFollow(who, caller) && apart(who, caller) < throughTheDoor;
}

/// Calls `each` for everybody nearby who hasn't been asked yet. People who came because they were called may be asked
/// to follow.
template <class F>
void askThoseNear(Character& who, int state, F&& each) {
    constexpr float earshot = 6;
    auto isAsked = [&](const Character& one) {
        const int does = activityOf(one);
        return does == st::FollowMe || (does == st::Call && (state == st::Call || one.reportNo != who.no));
    };
    for (Character& one : everybody())
        if (&one != &who && isAwake(one) && one.isDakkoed < 0 && !one.freeze && !isBeyondCall(one) && !isAsked(one) &&
            (apart(one, who) <= earshot || waitsFor(one, who)))
            each(one);
}
}  // namespace

bool comesAlong(const Character& who, const Character& leader) {
    return activityOf(who) == st::FollowMe && (who.goalNo >= 0 ? who.goalNo : who.leaderNo) == leader.no;
}

bool comesWhenCalled(const Character& who, const Character& caller) {
    return activityOf(who) == st::Call && who.reportNo == caller.no;
}

std::vector<Ref<Character>> companyOf(const Character& leader) {
    std::vector<Ref<Character>> company;
    for (Character& who : everybody())
        if (who.no != leader.no && comesAlong(who, leader)) company.emplace_back(&who);
    std::sort(company.begin(), company.end(), [&](const Ref<Character>& a, const Ref<Character>& b) {
        const float first = rating(*a, leader.no), second = rating(*b, leader.no);
        return first == second ? a->no < b->no : first > second;
    });
    return company;
}

bool fallsBehind(const Character& who) {
    constexpr float near = 5;
    Ref<Character> leader = person(who.leaderNo);
    if (!leader || who.isBus || who.talkingNo == leader->no || !comesAlong(who, *leader)) return false;
    return mayFollow(who, *leader) ? apart(who, *leader) > near || isTooNear(who, *leader) : !isOutside(who, *leader);
}

namespace {
/// Places a follower at the leader's side, where they can be seen and hide nobody.
void joinAt(Character& who, const Character& leader, size_t place) {
    const float beside = leader.isMobile ? 3.2f : 1.2f;
    const float side = place % 2 ? -1 : 1, degrees = 60 + 35 * float(place / 2);
    const vec3 there = leader.object().position();
    const vec3 step = yaw(side * degrees) * leader.object().forward() * beside;
    if (who.isCommunicate) who.stopTaklingEachOther();
    leader.main->warp(&who, nav::stepAside(there, there + step));
    who.newGoal();
}

/// Places the leader's friends after a moment, when the new place is known. Friends don't follow into the other sex's
/// restroom or bath.
Routine<> arriveAfter(Ref<Character> leader, std::vector<Ref<Character>> friends, std::string left) {
    for (int frames = 0; frames < 2; frames++) co_await nextFrame();
    constexpr float doorstep = 6;
    size_t places = 0;
    for (const Ref<Character>& who : friends) {
        if (!leader) co_return;
        if (!who || who->isDead || !comesAlong(*who, *leader)) continue;
        const bool parts = !mayVisit(*who, *leader, doorstep);
        if (!parts && mayFollow(*who, *leader)) {
            joinAt(*who, *leader, places++);
            continue;
        }
        addName(left, *who);
        if (!parts) continue;
        who->leaderNo = -1;
        send(*who, st::freetime);
    }
    if (leader && !left.empty())
        leader->showMessage(filled(words("置いてきた人: {names}", "Left behind: {names}"), {{"names", left}}));
}
}  // namespace

void addName(std::string& names, const Character& who) {
    names += (names.empty() ? "" : ", ") + Character::getName(who.no);
}

void gatherCompany(Character& leader) {
    for (Character& who : everybody())
        if (who.leaderNo == leader.no && activityOf(who) == st::Call && comesBack(who)) send(who, st::FollowMe, leader);
}

void goTogether(Character& leader, vec3 to) {
    gatherCompany(leader);
    constexpr float near = 12;
    for (Character& who : everybody())  // people who eat with the leader
        if (who.leaderNo == leader.no && isOneOf(activityOf(who), {st::cafe, st::buffets}) && comesBack(who) &&
            apart(who, leader) < near)
            send(who, st::FollowMe, leader);
    std::vector<Ref<Character>> friends;
    std::string left;
    for (Character& who : everybody()) {
        const bool isTaken = isCarried(who, leader) || who.object().parent();
        if (!comesAlong(who, leader) || isTaken) continue;
        if (isAwake(who) && who.isDakkoed < 0 && !who.freeze && apart(who, leader) < near)
            friends.emplace_back(&who);
        else
            addName(left, who);
    }
    std::vector<Ref<animal>> pets;
    for (const Ref<animal>& pet : everyOf<animal>())
        if (pet->goalNo == leader.no && !pet->wait &&
            glm::distance(pet->object().position(), leader.object().position()) < near)
            pets.push_back(pet);
    leader.main->warp(&leader, to);
    for (const Ref<animal>& pet : pets) pet->drop(leader.no);
    if (!friends.empty() || !left.empty())
        leader.main->start(arriveAfter(&leader, std::move(friends), std::move(left)));
}

bool comesBack(const Character& who) {
    Ref<Character> leader = person(who.leaderNo);
    return isHere(leader) && !leader->killerFlag && who.murderNo != leader->no && rating(who, leader->no) >= 0;
}

namespace {
/// Keeps a goodbye on the screen long enough to read it, whatever the person does next.
Routine<> sayGoodbye(Ref<Character> who, std::string text) {
    for (float left = 3; left > 0 && who && !who->isDead && who->leaderNo < 0; left -= frameTime) {
        if (who->fukidasi && who->fukidasi->text() != text) who->showTalkText(text);
        co_await nextFrame();
    }
    if (who && who->leaderNo < 0) who->showTalkText("");
}
/// Tells the player who is leaving, wherever the player looks. If several leave at once, they share one message below
/// the bell's.
void tellWhoLeaves(Character& player, const Character& who) {
    static std::string news;
    static std::vector<int> leaving;  // slots of the people who are leaving
    static double at = 0;
    if (std::abs(timeNow() - at) > 1) {
        leaving.clear();
        news = player.gameMessage ? player.gameMessage->text() : "";
    }
    at = timeNow();
    // Some people have two reasons to leave.
    if (std::ranges::find(leaving, who.no) == leaving.end()) leaving.push_back(who.no);
    std::string forGood, forNow;
    for (const int no : leaving)
        if (const Ref<Character> one = person(no)) addName(one->leaderNo < 0 ? forGood : forNow, *one);
    std::string text = news;
    auto add = [&](const std::string& line, const std::string& whom) {
        if (!whom.empty()) text += (text.empty() ? "" : "\n\n") + filled(line, {{"names", whom}});
    };
    add(words("またね: {names}", "Have to go: {names}"), forGood);
    add(words("すぐ戻るね: {names}", "Back soon: {names}"), forNow);
    player.showMessage(text);
}
}  // namespace

void takeLeave(Character& who, Character& leader) {
    who.leaderNo = -1;
    const bool staysHome = isAtOwnHome(who);
    if (who.main)
        who.main->start(sayGoodbye(who, staysHome || liesInBed(leader)
                                            ? words("おやすみ", "Good night")
                                            : words("そろそろ行くね\nまたね", "I have to go\nSee you")));
    if (isPlayer(leader) && !staysHome) tellWhoLeaves(leader, who);
}

bool returnsAfter(const Character& who, int duty) {
    if (!comesBack(who)) return false;
    // For people who aren't students or class teachers, free time means work.
    if (duty == st::freetime) return isOneOf(who.type, {student, classTeacher});
    const bool hasClub = clubHourOf(who.clubNo);
    return duty == lessonElsewhere(who) ||
           isOneOf(duty, {st::finStudy, st::gotoShop, st::allSchoolMeetings, st::physicalMeasure}) ||
           (!hasClub && isOneOf(duty, {st::cleanSchool, st::finStudyAll}));
}

void excuse(const Character& who, int duty) {
    const Ref<Character> leader = person(who.leaderNo);
    const bool stays =
        isOneOf(duty, {st::freetime, st::finStudy, st::finStudyAll}) || (duty == st::gotoShop && !wantsSnack(who));
    if (!stays && leader && isPlayer(*leader)) tellWhoLeaves(*leader, who);
}

void sendFollowMe(Character& who) {
    who.showTalkText(words("ついてきて", "Follow me"));
    askThoseNear(who, st::FollowMe, [&](Character& one) { send(one, st::FollowMe, who); });
}

void sendCall(Character& who) {
    who.showTalkText(words("こっちにきて", "Call"));
    askThoseNear(who, st::Call, [&](Character& one) {
        one.reportNo = who.no;
        send(one, st::Call, who.object().position());
    });
}

namespace {
/// A guest who is sent home gets up, turns round, waves beside the seat, and then leaves.
Routine<> waveBack(Ref<Character> guest, Ref<Character> host) {
    constexpr float moment = 1.5f, getsUp = 1;
    for (float left = getsUp; left > 0 && guest && (left > getsUp - 0.3f || guest->isSitdown); left -= frameTime)
        co_await nextFrame();
    if (!isHere(guest) || !isHere(host) || guest->leaderNo >= 0 || guest->isSitdown || guest->wait) co_return;
    const Holding still(*guest, &Character::wait);
    if (guest->anim) guest->anim->trigger("Greet2");
    for (float left = moment; left > 0 && isHere(guest) && isHere(host); left -= frameTime) {
        guest->LookAtNow(host->no);
        co_await nextFrame();
    }
}

/// False during a card game and on rides, where guests can't leave.
bool hasTimeToWave(const Character& guest, const Character& host) {
    constexpr float near = 6;
    return host.main->MiniGameMode == 0 && !guest.isBus && !guest.object().parent() && apart(guest, host) < near;
}
}  // namespace

void sendByeBye(Character& who) {
    who.showTalkText(words("Bye Bye", "Bye Bye"));
    for (Character& one : everybody()) {
        if (&one == &who || !isAwake(one) || one.isDakkoed >= 0) continue;
        const bool came = activityOf(one) == st::Call || comesAlong(one, who);
        if (one.leaderNo == who.no) one.leaderNo = -1;
        if (!came) continue;
        if (one.reportNo == who.no) one.reportNo = -1;  // the visit is over
        send(one, st::freetime);
        if (!hasTimeToWave(one, who)) continue;
        who.main->start(sayGoodbye(&one, words("Bye Bye", "Bye Bye")));
        who.main->start(waveBack(&one, &who));
    }
}

namespace {
/// True if this person has to wait at the door instead. Dead or arrested callers can be visited.
bool isShutOut(const Character& who, int caller) {
    const Ref<Character> one = person(caller);
    return isHere(one) && !Main::isGameOver && !mayFollow(who, *one);
}

Routine<> comeToMeet(Character& who, int caller) {
    constexpr float sight = 12, elsewhere = 4, atTheDoor = 15;
    who.isGoal = who.isGoal2 = false;
    while (!who.isGoal && !who.isGoal2) {
        const Ref<Character> met = who.lookable(caller, sight) ? person(caller) : nullptr;
        if (isShutOut(who, caller) && apart(who, *person(caller)) < atTheDoor) co_return;
        // Runs to the caller if they are in sight and no longer where they called.
        if (met && glm::distance(met->object().position(), who.goalPos) > elsewhere)
            runTo(who, met->object().position());
        co_await seconds(0.2);
    }
}
}  // namespace

Routine<> Character::stateCall() {
    const int caller = reportNo;
    float patience = randomFloat(10, 30);
    LookAtNow(caller);
    standUp();
    co_await comeToMeet(*this, caller);
    auto isLeftBehind = [&] {  // the leader has gone on
        constexpr float tooFar = 5;
        const Ref<Character> leader = person(leaderNo);
        return leader && glm::distance(leader->object().position(), object().position()) > tooFar;
    };
    for (; (patience > 0 && !isLeftBehind()) || Main::isGameOver; patience -= frameTime) {
        if (isShutOut(*this, caller)) {
            co_await waitOutside(*this, *person(caller));
            if (!person(caller) || isShutOut(*this, caller)) break;
            runTo(*this, person(caller)->object().position());
            co_await comeToMeet(*this, caller);
        }
        if (!isCommunicate) LookAtNow(caller);
        co_await nextFrame();
    }
    goOnWith(st::freetime);
}
