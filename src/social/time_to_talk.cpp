// When people have time for a talk. They talk to each other when they can, and wait if the player comes to them.
#include "social/conversations.h"

#include <cmath>

#include "character/bystanders.h"
#include "character/character.h"
#include "character/everybody.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/activities.h"
#include "npc/clubs.h"
#include "npc/states.h"
#include "player/steering.h"
#include "social/approach.h"
#include "social/company.h"
#include "social/ratings.h"
#include "town/errands.h"
#include "town/pastimes.h"
#include "town/service.h"
#include "ui/phone.h"
#include "ui/texts.h"

namespace {
constexpr float sameFloor = 0.25f;

bool isOnOneLevel(const Character& one, const Character& other) {
    return std::abs(one.object().position().y - other.object().position().y) <= sameFloor;
}
bool isInReach(const Character& one, const Character& other) {
    const float distance = apart(one, other);
    return distance >= 0.2f && distance <= 1;
}

/// True while the player is busy with a camera, a scope, a blackboard or a game.
bool isPlayerBusy(const Main& main) {
    return isCameraUp(main) || main.isSniper || Main::isBlackBoard > 0 || main.MiniGameMode > 0;
}
bool canListen(const Character& who) {
    const bool isOnShoulder = who.mayuFlag && who.isDakkoed >= 0;
    return isAwake(who) && !who.isKuji && (!who.freeze || who.mayuFlag) && !isOnShoulder && who.isNoRagDoll &&
           who.state != st::none && !who.killerFlag;
}
/// True on stairs or right in front of them, where a standing person would stop everybody else.
bool isOnStairs(const Character& who) {
    // Metres to the stairs; people who have arrived don't walk on to them.
    const float near = who.isGoal || who.isGoal2 ? 2.5f : 6;
    const vec3 here = who.object().position();
    const int last = int(who.path.corners.size()) - 1;
    for (int i = std::max(who.index - 1, 0); i <= std::min(who.index + 1, last); i++)
        if (const vec3 corner = who.path.corners[size_t(i)];
            std::abs(corner.y - here.y) > 0.3f && flatDistance(corner, here) < near)
            return true;
    if (who.isSakamichi) return true;
    constexpr float aside = 0.7f;  // from the middle of a landing, the wall between its flights hides the stairs
    for (vec3 way : {vec3(2, 0, 0), vec3(-2, 0, 0), vec3(0, 0, 2), vec3(0, 0, -2)})
        for (float side : {0.f, aside, -aside}) {
            const vec3 from = nav::walkStraight(here, here + vec3(way.z, 0, way.x) / 2.f * side);
            if (vec3 ground;
                nav::nearest(nav::walkStraight(from, from + way), 1.2f, ground) && std::abs(ground.y - here.y) > 0.3f)
                return true;
        }
    return false;
}
bool hurries(const Character& who) { return !who.isGoal && !who.isGoal2 && who.speed > 2.2f; }
bool hasNoTime(int state) {
    return hasTrait(state, isEmergency) ||
           isOneOf(state, {st::gotoClassRoom, st::finStudy, st::finStudyAll, st::gotoShop, st::waitShop, st::actToilet,
                           st::talking, st::allSchoolMeetings, st::physicalMeasure, st::mensToilet, st::ski,
                           st::StandStore, st::graduation, st::buffets});
}
}  // namespace

bool Talkable(const Character& who, const Character& asking) {
    const Main& main = *who.main;
    if (&who == &asking || isPlayerBusy(main) || who.isCommunicate || !canListen(who) || who.isBus != asking.isBus)
        return false;
    const bool isForPlayer = isPlayer(who) || isPlayer(asking);
    auto isMeant = [](const Character& one) { return isAddressed(one) || isApproached(one); };
    // People who crouch are close together and stay quiet.
    auto keepsQuiet = [&](const Character& one) { return isMeant(one) || getsUp(one) || one.isCrouch; };
    if (!isForPlayer && (keepsQuiet(who) || keepsQuiet(asking))) return false;
    if (asking.killerFlag || asking.zomFlag || asking.isDead || asking.isCommunicate || asking.freeze) return false;
    if (who.isMobile || asking.isMobile || hasCustomer(who) || hasCustomer(asking)) return false;
    if (!isOnOneLevel(who, asking) || !isInReach(who, asking)) return false;
    if (hurries(who) || hurries(asking) || fallsBehind(who) || fallsBehind(asking)) return false;
    if (asking.no == who.lastCommunicateNo || who.no == asking.lastCommunicateNo || who.timer2 > 0) return false;
    const bool cutsHair = who.type == hairdresser || asking.type == hairdresser;
    auto bathes = [](const Character& one) { return one.state == st::onsen && one.wait; };
    if (who.state == st::catchball || cutsHair || main.barber == asking.no || bathes(who) || bathes(asking))
        return false;
    return !hasNoTime(who.state) && !hasNoTime(asking.state) && !who.isAnime("Sleep") && !isOnStairs(who) &&
           !isOnStairs(asking);
}

namespace {
/// True if the person is talking to somebody other than the player.
bool chatsWithOthers(const Character& who, const Character& player) {
    const Ref<Character> partner = partnerOf(who);
    return partner && partner != &player;
}

/// True if the person follows the player, sits at the same table, or was called by the player.
bool isThereFor(const Character& who, const Character& player) {
    return comesAlong(who, player) || comesWhenCalled(who, player);
}

/// True if the person has just talked to the player, and doesn't like them enough to go on at once.
bool hasHadEnough(const Character& who, const Character& player) {
    return who.timer2 > 0 && who.lastCommunicateNo == player.no && !talksOn(who, player);
}

/// True if the person waits for food from the player, or sees the player bring a dish.
bool hopesForFood(const Character& who, const Character& player) {
    const bool isWish = who.wantAny >= 0 && !who.isWantAny;
    return isWish || (isMeal(player.holdItem) && comesAlong(who, player));
}
}  // namespace

bool isExpected(const Character& who) {
    if (!isOfSchool(who.type) || comesBack(who)) return false;  // people who are out with a friend stay out
    if (who.main->isBetween(clockAt(20), clockAt(7))) return !isAtOwnHome(who);
    const ClubHour* elsewhere = clubHourOf(who.taikuNo);
    const bool attends = isOneOf(activityOf(who), {st::gotoClassRoom, st::gotoLocker}) || who.event != st::none ||
                         (elsewhere && activityOf(who) == elsewhere->state);
    return who.hasLesson() && !attends;
}

bool talksOn(const Character& who, const Character& player) {
    constexpr float trusts = 60;
    return rating(who, player.no) >= trusts || who.main->env1.greenTimer > 0 || isThereFor(who, player);
}

bool isAddressed(const Character& who) {
    constexpr double blink = 0.15;
    const Ref<Character> player = person(Character::playerNo);
    return player && player->addressee == who.no && timeNow() - player->addressedAt < blink;
}

namespace {
/// True if the two stand at about the same height. The difference may be larger if the person has stopped: on a slope,
/// as at the beach, they are in nobody's way.
bool isWithinWord(const Character& who, const Character& player) {
    constexpr float slope = 0.5f;
    const float apart = std::abs(who.object().position().y - player.object().position().y);
    return apart <= (who.isGoal ? slope : sameFloor);
}

/// The person that the player is waiting for: they have been asked to talk, have told the player how long it takes, or
/// have seen the player come.
struct Asked {
    Ref<Character> who;
    double at = -100, until = -100;
    bool isAloud = false;
} asked;

void waitFor(const Character& who, double patience) {
    const double until = timeNow() + patience;
    if (asked.who != &who || asked.at > timeNow()) asked = {person(who.no), timeNow(), until};
    asked.until = std::max(asked.until, until);
}

/// True if the person is crossing a landing. Stopping there would block the player, who only wants to pass.
bool crossesLanding(const Character& who) {
    constexpr float wide = 2.2f, high = 0.5f;
    const std::vector<vec3>& way = who.path.corners;
    bool comesFromFlight = false, comesToFlight = false;
    for (size_t i = 0; i + 1 < way.size() && !who.isGoal; i++) {
        if (std::abs(way[i + 1].y - way[i].y) < high) continue;
        const bool isBehind = i < size_t(who.index);
        (isBehind ? comesFromFlight : comesToFlight) |=
            glm::distance(who.object().position(), way[isBehind ? i + 1 : i]) < wide;
    }
    return comesFromFlight && comesToFlight;
}

/// False for people who are late, run, or have just talked to the player.
bool hasTimeToStop(const Character& who) {
    const Character& player = *person(Character::playerNo);
    return !hurries(who) && !hasNoTime(activityOf(who)) && !hasHadEnough(who, player) && !who.wait;
}

/// False on stairs and landings.
bool mayStopHere(const Character& who) { return !who.isSakamichi && !crossesLanding(who); }
}  // namespace

void waitIfPlayerComes(const Character& who) {
    constexpr double patience = 3;
    if (asked.who == &who && !isAddressed(who) && !isApproached(who)) asked = {};  // the player has turned away
    if (seesPlayerCome(who) && hasTimeToStop(who)) waitFor(who, patience);
}

bool waitsForWord(const Character& who) {
    return asked.who == &who && (isAddressed(who) || isApproached(who)) && timeNow() >= asked.at &&
           timeNow() < asked.until && mayStopHere(who) && isWithinWord(who, *person(Character::playerNo));
}

bool hasBeenAsked(const Character& who) { return waitsForWord(who) && asked.isAloud; }

namespace {
float hasteOfPause(const Character& who, bool isBefore) {
    const float boost = who.main->env1.greenTimer > 0 ? 2 : 1;
    // Faster while the player comes closer, so that little is left on arrival.
    constexpr float before = 10, onItsWay = 30;
    if (who.timer2 <= 0 || (!isBefore && !isApproached(who)) || hasHadEnough(who, *person(Character::playerNo)))
        return boost;
    return (isBefore ? before : onItsWay) * boost;
}

/// The waiting time shown to the player. Whatever happens, it doesn't get longer while the player stays.
struct Promise {
    Ref<Character> who;
    int talk = 0;  ///< number of the last talk before it
    double until = 0;

    bool isTo(const Character& other) const {
        constexpr double glance = 2;
        return who == &other && talk == other.talk && (timeNow() < until + glance || isAddressed(other));
    }
} promise;

float pauseBefore(const Character& who, const Character& player, bool isBefore) {
    if (who.timer2 <= 0 || hopesForFood(who, player)) return 0;
    // Followers always have time, however much they chatted with others.
    if (who.lastCommunicateNo != player.no && isThereFor(who, player)) return 0;
    const float pause = who.timer2 / hasteOfPause(who, isBefore);
    return promise.isTo(who) ? std::clamp(float(promise.until - timeNow()), 0.f, pause) : pause;
}
}  // namespace

float hasteOfPause(const Character& who) { return hasteOfPause(who, who.timer2 > 0 && isAddressed(who)); }

float pauseBefore(const Character& who, const Character& player) { return pauseBefore(who, player, isAddressed(who)); }

bool mayBeAsked(const Character& who, const Character& player) {
    const bool staysHere = !isWalking(who) || mayStopHere(who);
    return !who.isKuji && isWithinWord(who, player) && (staysHere || pauseBefore(who, player, true) <= 0);
}

float promisedPause(const Character& who, const Character& player) {
    // People wait for the player if their pause is shorter than this, as it is before a first talk.
    constexpr float soon = 10;
    constexpr double patience = 6;
    // From the first moment on, the player counts as standing in front of them.
    const float pause = pauseBefore(who, player, true);
    if (pause <= 0 || (isWalking(who) && !waitsForWord(who) && !hasHadEnough(who, player))) return 0;
    if (!promise.isTo(who)) promise = {person(who.no), who.talk, timeNow() + double(pause)};
    if (pause < soon && player.ax == 0 && player.ay == 0) waitFor(who, double(pause) + patience);
    return pause;
}

void passPauses(float seconds) {
    constexpr float soon = 10;  // otherwise everybody would start to talk at the same moment
    for (Character& who : everybody()) {
        for (float Talk::* pause : {&Talk::timer7, &Talk::kissTimer})
            who.*pause = std::min(who.*pause, std::max(who.*pause - seconds, 0.f));
        if (!who.isCommunicate) who.showTalkText("");  // said long ago
        if (who.timer2 <= 0) continue;
        who.timer2 -= seconds;
        if (who.timer2 > 0) continue;
        who.timer2 = randomFloat(0, soon);
        who.lastCommunicateNo = -1;
    }
}

bool listensTo(const Character& who, const Character& player) {
    const bool isMasked = player.killerFlag || who.killerFlag;
    if (isBeyondCall(who) && !isCaptive(who)) return false;  // people who chase, flee or tend a body have no time
    if (who.object().isHidden()) return false;               // in a restroom's cabin
    return isAwake(who) && partnerOf(who) != &player && (who.mayuFlag || (!who.freeze && !isMasked));
}

namespace {
/// Counts down "Just a moment (8 s)" while the balloon shows it.
Routine<> countDown(Ref<Character> who, std::string form, int seconds) {
    auto withSeconds = [&] { return filled(form, {{"seconds", std::to_string(seconds)}}); };
    while (who && who->fukidasi && who->fukidasi->text() == withSeconds()) {
        const Ref<Character> player = person(Character::playerNo);
        const int left = player ? int(std::ceil(pauseBefore(*who, *player))) : 0;
        if (left <= 0) co_return who->showTalkText("");
        if (left < seconds) {  // the time gets longer if the player looks away, but the shown number never rises
            seconds = left;
            who->fukidasi->setText(withSeconds());
        }
        co_await nextFrame();
    }
}
}  // namespace

bool Talkable2(Character& who, const Character& player) {
    const Main& main = *who.main;
    if (isPlayerBusy(main) || !canListen(who) || who.state == st::ski || who.isBus != player.isBus) return false;
    if (who.isCommunicate && !chatsWithOthers(who, player)) return false;
    if (main.barber == player.no || (who.type == hairdresser && main.barber >= 0) || player.killerFlag) return false;

    const float pause = pauseBefore(who, player);
    auto refuse = [&](const std::string& text) {
        const int seconds = int(std::ceil(pause));
        who.exclaim(filled(text, {{"seconds", std::to_string(seconds)}}));
        if (pause > 0) who.start(countDown(&who, text, seconds));
        return false;
    };
    const bool isEnough = pause > 0 && hasHadEnough(who, player);
    constexpr double patience = 25;
    if (!isEnough && (pause > 0 || !isWithinWord(who, player))) {
        waitFor(who, patience);
        asked.isAloud = true;
    }
    if (isEnough)
        return refuse(words(who.sex ? "さっき話したじゃん\n({seconds}秒)" : "さっき話したでしょ\n({seconds}秒)",
                            "I'm sorry\nWe already talked\n({seconds}sec)"));
    if (pause > 0)
        return refuse(words(who.sex ? "ちょっと\n待っててよ\n({seconds}秒)" : "ちょっと待って\n({seconds}秒)",
                            "just a moment\n({seconds}sec)", "sólo un momento\n({seconds}sec)"));
    if (!isWithinWord(who, player)) return refuse(words("ここでは邪魔になるよ", "It's disturbing others"));
    // Followers don't get tired of talking by a long walk with the player.
    const bool isTired = who.type == student && who.power < 30 && !isThereFor(who, player);
    if (Main::English && isTired) return refuse(words("", "Sorry\nI'm tired"));
    if (who.isAnime("Sleep")) return refuse(words("眠い", "I'm sleepy "));
    // In a crowd two people may stand almost in the same place.
    return apart(who, player) <= farthestTalk * spaceBetween(who, player);
}

namespace {
constexpr float aMoment = 2;  ///< seconds by which a press may come too early

/// Stops the person and starts the talk a moment later, unless something comes between. If the screen offers another
/// person by then, the talk doesn't start.
Routine<> talkSoon(Ref<Character> player, Ref<Character> other) {
    const double start = timeNow(), givesUp = start + 2 * aMoment;
    const auto isAnotherNamed = [&] { return player->addressee != other->no && player->addressedAt > start; };
    while (player && other && isFree(*player) && timeNow() < givesUp && !isAnotherNamed() &&
           (isAddressed(*other) || !pushesStick(*player))) {
        if (pauseBefore(*other, *player) <= 0) co_return talkTo(*player, *other);
        co_await nextFrame();
    }
}
}  // namespace

void talkTo(Character& player, Character& other) {
    const float pause = pauseBefore(other, player);
    asked = {};
    if (pause > 0 && pause <= aMoment) {
        waitFor(other, 2 * aMoment);
        asked.isAloud = true;
        player.start(talkSoon(&player, &other));
        return;
    }
    if (!Talkable2(other, player)) return;
    if (other.isCommunicate) other.stopTaklingEachOther();  // the current chat has lasted long enough
    if (startTalk(player, other)) stepBefore(other, player);
}
