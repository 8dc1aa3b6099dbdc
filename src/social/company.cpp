#include "social/company.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "character/steps.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/clubs.h"
#include "npc/doing.h"
#include "npc/requests.h"
#include "social/conversations.h"
#include "social/courtship.h"
#include "social/ratings.h"
#include "town/errands.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

bool isBeyondCall(const Character& who) {
    return who.isJailed ||
           isOneOf(who.state, {st::escape, st::escape2, st::gotoAccident, st::gotoCapture, st::gotoPrison});
}

namespace {
/// Not those who have been asked already. Whoever came when called may be asked along.
template <class F>
void askThoseNear(Character& who, int state, F&& each) {
    constexpr float earshot = 6;
    auto isAsked = [&](const Character& one) {
        const int does = activityOf(one);
        return does == st::FollowMe || (does == st::Call && (state == st::Call || one.reportNo != who.no));
    };
    for (Character& one : everybody())
        if (&one != &who && isAwake(one) && one.isDakkoed < 0 && !one.freeze && !isBeyondCall(one) && !isAsked(one) &&
            glm::distance(one.object().position(), who.object().position()) <= earshot)
            each(one);
}
}  // namespace

bool comesAlong(const Character& who, const Character& leader) {
    return activityOf(who) == st::FollowMe && (who.goalNo >= 0 ? who.goalNo : who.leaderNo) == leader.no;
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
    return leader && !who.isBus && who.talkingNo != leader->no && comesAlong(who, *leader) &&
           glm::distance(who.object().position(), leader->object().position()) > near && mayFollow(who, *leader);
}

namespace {
/// At the leader's sides, where they are seen, and hide nobody.
void joinAt(Character& who, const Character& leader, size_t place) {
    const float beside = leader.isMobile ? 3.2f : 1.2f;
    const float side = place % 2 ? -1 : 1, degrees = 60 + 35 * float(place / 2);
    const vec3 there = leader.object().position();
    const vec3 step = yaw(side * degrees) * leader.object().forward() * beside;
    if (who.isCommunicate) who.stopTaklingEachOther();
    leader.main->warp(&who, nav::walkStraight(there, there + step));
    who.newGoal();
}

/// Where one arrives is known after a moment: nobody comes along into the restroom or the bath of the others.
Routine<> arriveAfter(Ref<Character> leader, std::vector<Ref<Character>> friends, std::string left) {
    for (int frames = 0; frames < 2; frames++) co_await nextFrame();
    size_t places = 0;
    for (const Ref<Character>& who : friends) {
        if (!leader) co_return;
        if (!who || who->isDead || !comesAlong(*who, *leader)) continue;
        if (mayFollow(*who, *leader))
            joinAt(*who, *leader, places++);
        else
            left += (left.empty() ? "" : ", ") + Character::getName(who->no);
    }
    if (leader && !left.empty())
        leader->showMessage(filled(words("置いてきた人: {names}", "Stays behind: {names}"), {{"names", left}}));
}
}  // namespace

void gatherCompany(Character& leader) {
    for (Character& who : everybody())
        if (who.leaderNo == leader.no && activityOf(who) == st::Call && comesBack(who)) send(who, st::FollowMe, leader);
}

void goTogether(Character& leader, vec3 to) {
    gatherCompany(leader);
    constexpr float near = 12;
    std::vector<Ref<Character>> friends;
    std::string left;
    for (Character& who : everybody()) {
        const bool isTaken = isOneOf(who.no, {leader.isDakko, leader.isDrag, leader.isDrag2}) || who.object().parent();
        if (!comesAlong(who, leader) || isTaken) continue;
        if (isAwake(who) && who.isDakkoed < 0 && !who.freeze &&
            glm::distance(who.object().position(), leader.object().position()) < near)
            friends.emplace_back(&who);
        else
            left += (left.empty() ? "" : ", ") + Character::getName(who.no);
    }
    leader.main->warp(&leader, to);
    if (!friends.empty() || !left.empty())
        leader.main->start(arriveAfter(&leader, std::move(friends), std::move(left)));
}

bool comesBack(const Character& who) {
    Ref<Character> leader = person(who.leaderNo);
    return isHere(leader) && !leader->killerFlag && who.murderNo != leader->no && rating(who, leader->no) >= 0;
}

namespace {
/// Long enough to be read, whatever it does next, and whatever else there is to say.
Routine<> sayGoodbye(Ref<Character> who) {
    const std::string text = words("そろそろ行くね\nまたね", "I have to go\nSee you");
    for (float left = 3; left > 0 && who && !who->isDead && who->leaderNo < 0; left -= frameTime) {
        if (who->fukidasi && who->fukidasi->text() != text) who->showTalkText(text);
        co_await nextFrame();
    }
    if (who && who->leaderNo < 0) who->showTalkText("");
}
/// Also to whoever looks elsewhere. Several who go at once share a line, below what the bell has announced.
void tellWhoLeaves(Character& player, const Character& who) {
    static std::string news, forGood, forNow;
    static double at = 0;
    if (std::abs(timeNow() - at) > 1) {
        forGood.clear(), forNow.clear();
        news = player.gameMessage ? player.gameMessage->text() : "";
    }
    at = timeNow();
    std::string& names = who.leaderNo < 0 ? forGood : forNow;
    names += (names.empty() ? "" : ", ") + Character::getName(who.no);
    std::string text = news;
    auto add = [&](const std::string& line, const std::string& whom) {
        if (!whom.empty()) text += (text.empty() ? "" : "\n") + filled(line, {{"names", whom}});
    };
    add(words("またね: {names}", "Have to go: {names}"), forGood);
    add(words("すぐ戻るね: {names}", "Back soon: {names}"), forNow);
    player.showMessage(text);
}
}  // namespace

void takeLeave(Character& who, Character& leader) {
    who.leaderNo = -1;
    if (who.main) who.main->start(sayGoodbye(who));
    if (leader.no == Character::playerNo) tellWhoLeaves(leader, who);
}

bool returnsAfter(const Character& who, int duty) {
    if (!comesBack(who)) return false;
    const bool hasClub = clubHourOf(who.clubNo);
    return isOneOf(duty, {st::finStudy, st::gotoShop}) ||
           (!hasClub && isOneOf(duty, {st::cleanSchool, st::finStudyAll}));
}

void excuse(const Character& who, int duty) {
    const Ref<Character> leader = person(who.leaderNo);
    const bool stays = isOneOf(duty, {st::finStudy, st::finStudyAll}) || (duty == st::gotoShop && !wantsSnack(who));
    if (!stays && leader && leader->no == Character::playerNo) tellWhoLeaves(*leader, who);
}

void sendFollowMe(Character& who) {
    who.showTalkText(words("ついてきて", "跟我来"));
    askThoseNear(who, st::FollowMe, [&](Character& one) { send(one, st::FollowMe, who); });
}

void sendCall(Character& who) {
    who.showTalkText(words("こっちにきて", "Call"));
    askThoseNear(who, st::Call, [&](Character& one) {
        one.reportNo = who.no;
        send(one, st::Call, who.object().position());
    });
}

void sendByeBye(Character& who) {
    who.showTalkText(words("Bye Bye", "Bye Bye"));
    for (Character& one : everybody()) {
        if (&one == &who || !isAwake(one) || one.isDakkoed >= 0) continue;
        const bool came = activityOf(one) == st::Call || comesAlong(one, who);
        if (one.leaderNo == who.no) one.leaderNo = -1;
        if (came) send(one, st::freetime);
    }
}

namespace {
/// At its own desk, in a lesson. Nobody stands round it then.
bool sitsInClass(const Character& who) {
    constexpr float near = 2;
    const ObjectRef desk = who.main->getMyDesk(who.no);
    return who.isSitdown && who.hasLesson() && desk && glm::distance(desk->position(), who.object().position()) < near;
}
}  // namespace

bool invitesToSit(const Character& who) {
    return (who.isSitdown || (who.isCrouch && who.isPoseDanceAnime)) && !sitsInClass(who);
}

namespace {
constexpr float fastest = 5;

/// Faster the farther, and from a few steps on at least as fast as the leader.
float paceBehind(float distance, float leaders = 0) {
    constexpr float someSteps = 2.5f;
    float least = distance > someSteps ? std::min(1.1f * leaders, fastest) : 0;
    for (auto [beyond, pace] : {std::pair(30.f, fastest), {20.f, 4.f}, {10.f, 3.f}, {5.f, 2.f}})
        if (distance > beyond) return std::max(pace, least);
    return std::max(1.5f, least);
}

/// The free place that is nearest to somebody who sits.
Seat seatBeside(const Character& who, const Character& leader) {
    constexpr float near = 4;
    if (!who.main2) return {};
    std::vector<ObjectRef> places;
    for (const auto* list : {&Main::freeSeat, &who.main->CafeChair, &who.main2->BuffetsChairs, &who.main2->libChairs,
                             &who.main2->CouncilChairs, &who.main2->SeaChairs})
        for (const ObjectRef& place : *list)
            if (place && !isTaken(*place, who) && glm::distance(place->position(), leader.object().position()) < near)
                places.push_back(place);
    auto nearer = [&](const ObjectRef& a, const ObjectRef& b) {
        return glm::distance(a->position(), leader.object().position()) <
               glm::distance(b->position(), leader.object().position());
    };
    const auto best = std::min_element(places.begin(), places.end(), nearer);
    return best == places.end() ? Seat() : takeSeat(who, *best);
}

/// Sits down, too, as long as the leader sits.
Routine<> sitAlong(Character& who, int leader) {
    auto leaderRests = [&] { return person(leader) && invitesToSit(*person(leader)); };
    if (Seat seat = seatBeside(who, *person(leader))) {
        who.goal = seat.place;
        who.goalNo = -1;
        const bool arrived = co_await who.walkNear(seat.place->position());
        if (arrived && leaderRests()) {
            who.sitDown(*seat.place);
            while (leaderRests() && activityOf(who) == st::FollowMe) co_await seconds(0.3);
            who.standUp();
        }
        who.goal = nullptr;
        who.goalNo = leader;
    } else {
        co_await who.stateKaguChair2();
    }
}

/// What comes before any walk together; empty if nothing does.
std::string urgentNeed(const Character& who) {
    if (who.hungry >= farTooHungry) return words("腹減ったあ", "I'm hungry.");
    return who.urine >= 80 ? words("トイレ行きたい", "I need\n the restroom.") : std::string();
}

Ref<Character> sweetheartOf(const Character& who) {
    Ref<Character> love = person(who.lover);
    return love && love->lover == who.no && mayCourt(who, *love) ? love : nullptr;
}

/// So far from the leader somebody stops: sweethearts stand close, and nobody stands before a bonnet.
vec3 placeFor(const Character& who, const Character& leader, vec3 usual) {
    constexpr float clear = 3.2f, close = 0.5f;
    const vec3 to = who.object().position() - leader.object().position(), right = leader.object().right();
    if (leader.isMobile) return right * std::copysign(clear, glm::dot(to, right));
    return sweetheartOf(who) == &leader ? normalized({to.x, 0, to.z}) * close : usual;
}

/// Whoever has arrived at the player stands at a side, near enough to be spoken to, and hides nobody from the eye that
/// follows.
void standBeside(Character& who, const Character& leader) {
    constexpr float aside = 0.8f, hidden = 0.6f, inReach = 0.95f, apart = 0.6f;
    if (!isSteered(leader) || !leader.cameraTransform) return;
    if (who.isCommunicate || leader.isMobile || leader.speed > 0) return;
    const vec3 here = who.object().position(), there = leader.object().position(), to = here - there;
    vec3 look = there - leader.cameraTransform->position();
    look = normalized({look.x, 0, look.z});
    const vec3 right(look.z, 0, -look.x);
    const float side = glm::dot(to, right);
    const bool hides = glm::dot(to, look) < 0 && std::abs(side) < hidden;
    if (!hides && flatDistance(here, there) < inReach) return;
    auto isTaken = [&](vec3 place) {  // or somebody else is on the way there
        for (const Character& one : everybody())
            if (&one != &who && &one != &leader && !one.object().parent() &&
                flatDistance(one.object().position() + one.makesRoom, place) < apart)
                return true;
        return false;
    };
    for (float before : {0.f, apart})  // a third one stands where it is seen past the player
        for (float way : {std::copysign(aside, side), -std::copysign(aside, side)}) {
            const vec3 wish = there + right * way + look * before;
            if (flatDistance(nav::walkStraight(there, wish), wish) > 0.2f || isTaken(wish)) continue;
            who.makesRoom = nav::walkStraight(here, wish) - here;
            return;
        }
}
}  // namespace

namespace {
/// On which side of its love somebody goes: where it is already, but not between the player and the eye.
float sideBeside(const Character& love, vec3 to) {
    constexpr float sideways = 0.6f;
    const vec3 right = love.object().right();
    if (isSteered(love) && love.cameraTransform) {
        const vec3 eye = love.cameraTransform->position() - love.object().position();
        const float towardsEye = glm::dot(normalized({eye.x, 0, eye.z}), right);
        if (std::abs(towardsEye) > sideways) return -towardsEye;
    }
    return glm::dot(to, right);
}
}  // namespace

bool walkHandInHand(Character& who) {
    if (who.state != st::FollowMe || who.lover < 0 || who.wait || who.isBus || who.isSitdown || who.isMobile ||
        who.isPoseDanceAnime)
        return false;
    Ref<Character> love = sweetheartOf(who);
    if (!love || !comesAlong(who, *love) || !mayFollow(who, *love)) return false;
    if (love->isMobile || love->isJump || love->isSki || love->isSitdown || love->isCrouch || love->isSleep ||
        love->isBath || love->sitType > 0 || love->isPoseDanceAnime || love->isStraddle >= 0 ||
        love->object().parent() || love->waterDepth() > 0)
        return false;
    constexpr float near = 1.4f, beside = 0.5f, fastest = 5.5f, turning = 500;
    const vec3 here = who.object().position(), there = love->object().position(), to = here - there;
    if (flatDistance(here, there) > near || std::abs(to.y) > 0.4f) return false;
    const vec3 wish = there + love->object().right() * std::copysign(beside, sideBeside(*love, to));
    if (flatDistance(nav::walkStraight(there, wish), wish) > 0.05f) return false;  // a door: one after the other
    const vec3 place = nav::walkStraight(here, wish);
    const vec3 at = moveTowards(here, place, fastest * frameTime);
    const float pace = flatDistance(here, at) / std::max(frameTime, 0.001f);
    who.isGoal = true;
    who.makesRoom = vec3(0);
    setPace(who, pace < 0.2f ? 0 : pace);
    const quat turn = who.object().rotation();
    who.object().setPose(at,
                         love->speed > 0 ? rotateTowards(turn, love->object().rotation(), turning * frameTime) : turn);
    return true;
}

namespace {
/// A walk behind somebody.
struct Following {
    Character& who;
    const int leader;
    float patience;
    const vec3 usual = who.goalBias;  ///< its place among those who come along
    const ObjectRef pool = find("/WayPoint/pool");
    vec3 door = who.object().position(), seen = door;  ///< where the leader was last: 2 m before the room that it is in

    Character& ahead() const { return *person(leader); }
    float away() const { return glm::distance(ahead().object().position(), who.object().position()); }
    bool isAsked() const {
        return isOneOf(who.state, {st::FollowMe, st::talking}) && who.goalNo >= 0 && patience > 0 && person(leader);
    }
    bool mustLearn() const { return isOneOf(who.type, {student, classTeacher}) && sitsInClass(ahead()); }
    bool goesOn() const { return isAsked() && !mustLearn(); }
    bool mayComeIn() const { return mayFollow(who, ahead()); }
    /// Also as long as both turn to each other.
    bool talks() const { return who.isCommunicate || who.state == st::talking; }
    /// So far off it stops.
    float room() const { return ahead().isMobile ? 5.f : sweetheartOf(who) == &ahead() ? 1.2f : 2.f; }
    void copyLeader();
};

void Following::copyLeader() {
    who.isCrouch = ahead().isCrouch && who.waterDepth() == 0;  // nobody dives for as long as the leader can
    who.pose("Crouch", who.isCrouch && !who.isPoseDanceAnime);
    patience -= frameTime;
    constexpr float byThePool = 30;
    const bool swims =
        who.inBeach || who.inOnsen || (pool && flatDistance(pool->position(), who.object().position()) < byThePool);
    if (!swims && isDressedToSwim(who)) who.setSchoolUniform();
    const vec3 there = ahead().object().position();
    if (mayComeIn() && glm::distance(there, seen) > 1) door = std::exchange(seen, there);
}

/// Before a room that is not for it.
Routine<> waitOutside(Following& now) {
    now.who.showTalkText(words("ここで待ってるね", "I'll wait here"));
    now.who.speed = paceBehind(now.away());
    now.who.goalBias = vec3(0);
    co_await now.who.walkNear(now.door);
    now.who.goalNo = now.leader;
    while (now.goesOn() && !now.mayComeIn()) co_await seconds(0.3);
}

/// Until it has caught up, or sits where the leader sits.
Routine<> walkBehind(Following& now) {
    Character& who = now.who;
    who.goal = nullptr;
    who.goalBias = placeFor(who, now.ahead(), now.usual);
    who.calcPath();
    who.isGoal = who.isGoal2 = false;
    while (!who.isGoal && !who.isGoal2 && now.goesOn() && now.mayComeIn()) {
        now.copyLeader();
        constexpr float look = 0.2f;
        const vec3 from = now.ahead().object().position();
        co_await seconds(look);
        if (!now.goesOn()) co_return;
        const float leaders = flatDistance(from, now.ahead().object().position()) / look;
        who.speed = paceBehind(now.away(), leaders) * (who.isMobile ? 2 : 1);
        if (now.away() < 10 && invitesToSit(now.ahead()) && !now.ahead().isMobile)
            co_return co_await sitAlong(who, now.leader);
    }
}

Routine<> stayBeside(Following& now) {
    now.who.showTalkText("");
    if (now.who.anim) now.who.anim->set("speed", 0);
    now.who.LookAtNow(now.leader);
    while (now.goesOn() && now.away() < now.room() && (!invitesToSit(now.ahead()) || now.ahead().isMobile) &&
           now.mayComeIn()) {
        now.copyLeader();
        standBeside(now.who, now.ahead());
        co_await seconds(0.3);
    }
}
}  // namespace

Routine<> Character::stateFollowMe() {
    const float patience = randomFloat(30, 60);
    if (goalNo < 0) goalNo = leaderNo;  // a chat came between it and its seat
    const bool comesByItself = leaderNo == goalNo;
    const int leader = leaderNo = goalNo;
    if (const std::string need = urgentNeed(*this); !need.empty() && !comesByItself) {
        showTalkText(need);
        leaderNo = -1;
        co_return goOnWith(st::freetime);
    }
    if (!comesByItself) showTalkText("OK");
    standUp();
    Following now{*this, leader, patience};
    constexpr float tooFar = 8;
    while (!isDead) {
        while (wait) co_await nextFrame();
        if (!now.goesOn()) break;
        LookAtTarget(leader);
        if (!now.mayComeIn()) {
            co_await waitOutside(now);
            continue;
        }
        co_await walkBehind(now);
        while (now.talks()) co_await nextFrame();
        if (!now.goesOn()) break;
        co_await stayBeside(now);
        while (now.talks()) co_await nextFrame();
        if (!now.goesOn()) break;
        co_await nextFrame();
        if (now.away() <= tooFar) continue;
        showTalkText(words("待ってよ", "please\nwait"));
        angrySakura();
    }
    isCrouch = false;
    if (now.isAsked() && now.mustLearn()) {  // and comes back at the end of it
        showTalkText(words("授業だね\nまたあとで", "Time for class\nSee you later"));
        co_await seconds(2);
        co_return goOnWith(st::gotoClassRoom);
    }
    leaderNo = -1;
    if (now.patience <= 0 && person(leader)) takeLeave(*this, *person(leader));
    goOnWith(st::freetime);
}

Routine<> Character::stateCall() {
    const int caller = reportNo;
    float patience = randomFloat(10, 30);
    LookAtNow(caller);
    standUp();
    isGoal = isGoal2 = false;
    while (!isGoal && !isGoal2) co_await seconds(0.2);
    auto isLeftBehind = [&] {  // by whom it comes along with
        constexpr float tooFar = 5;
        const Ref<Character> leader = person(leaderNo);
        return leader && glm::distance(leader->object().position(), object().position()) > tooFar;
    };
    for (; (patience > 0 && !isLeftBehind()) || Main::isGameOver; patience -= frameTime) {
        if (!isCommunicate) LookAtNow(caller);
        co_await nextFrame();
    }
    goOnWith(st::freetime);
}
