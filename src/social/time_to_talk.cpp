// Who has time for a talk, and when: with each other people take what there is, and whoever the player comes to waits
// for it.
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

/// Whatever the player looks at or plays has all its attention.
bool isPlayerBusy(const Main& main) {
    return isCameraUp(main) || main.isSniper || Main::isBlackBoard > 0 || main.MiniGameMode > 0;
}
bool canListen(const Character& who) {
    const bool isOnShoulder = who.mayuFlag && who.isDakkoed >= 0;
    return isAwake(who) && !who.isKuji && (!who.freeze || who.mayuFlag) && !isOnShoulder && who.isNoRagDoll &&
           who.state != st::none && !who.killerFlag;
}
/// Whoever stops on the stairs, or right before them, stops everybody else.
bool isOnStairs(const Character& who) {
    const float near = who.isGoal || who.isGoal2 ? 2.5f : 6;  // whoever has arrived stays
    const vec3 here = who.object().position();
    const int last = int(who.path.corners.size()) - 1;
    for (int i = std::max(who.index - 1, 0); i <= std::min(who.index + 1, last); i++)
        if (const vec3 corner = who.path.corners[size_t(i)];
            std::abs(corner.y - here.y) > 0.3f && flatDistance(corner, here) < near)
            return true;
    if (who.isSakamichi) return true;
    constexpr float aside = 0.7f;  // from the middle of a landing one looks at the wall between its flights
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
    // Who sneak along are close together, and quiet.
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
/// Chats with somebody who isn't the player.
bool chatsWithOthers(const Character& who, const Character& player) {
    const Ref<Character> partner = partnerOf(who);
    return partner && partner != &player;
}

/// Walks with the player, sits at its table, or was called by it.
bool isThereFor(const Character& who, const Character& player) {
    return comesAlong(who, player) || comesWhenCalled(who, player);
}

/// Has talked with the player a moment ago, and doesn't know it well enough to go on at once.
bool hasHadEnough(const Character& who, const Character& player) {
    return who.timer2 > 0 && who.lastCommunicateNo == player.no && !talksOn(who, player);
}

/// Waits for the food that the player has promised, or sees a dish that a friend brings.
bool hopesForFood(const Character& who, const Character& player) {
    const bool isWish = who.wantAny >= 0 && !who.isWantAny;
    return isWish || (isMeal(player.holdItem) && comesAlong(who, player));
}
}  // namespace

bool isExpected(const Character& who) {
    if (!isOfSchool(who.type) || comesBack(who)) return false;  // along with a friend they stay out
    if (who.main->isBetween(clockAt(20), clockAt(7))) return !isAtOwnHome(who);
    const ClubHour* elsewhere = clubHourOf(who.taikuNo);
    const bool attends = isOneOf(activityOf(who), {st::gotoClassRoom, st::gotoLocker}) || who.event != st::none ||
                         (elsewhere && activityOf(who) == elsewhere->state);
    return isMissedInClass(who) && !attends;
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
/// Whoever stands on a slope, as at the beach, is in nobody's way there.
bool isWithinWord(const Character& who, const Character& player) {
    constexpr float slope = 0.5f;
    const float apart = std::abs(who.object().position().y - player.object().position().y);
    return apart <= (who.isGoal ? slope : sameFloor);
}

/// Whom the player waits for: it has asked for a word, reads when there is time for one, or comes along for it.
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

/// From one flight of stairs to the next: whoever stops there holds up the player who only wants to get past.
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

/// Nobody stops who is late, runs, or has just talked with the player.
bool hasTimeToStop(const Character& who) {
    const Character& player = *person(Character::playerNo);
    return !hurries(who) && !hasNoTime(activityOf(who)) && !hasHadEnough(who, player) && !who.wait;
}

/// Nobody is stopped on the stairs.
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
    constexpr float before = 10, onItsWay = 30;  // when the player arrives, most of it is over
    if (who.timer2 <= 0 || (!isBefore && !isApproached(who)) || hasHadEnough(who, *person(Character::playerNo)))
        return boost;
    return (isBefore ? before : onItsWay) * boost;
}

/// When there is time for the player, as it has read: whatever ends meanwhile, it gets no later while it stays.
struct Promise {
    Ref<Character> who;
    int talk = 0;  ///< the last one before it
    double until = 0;

    bool isTo(const Character& other) const {
        constexpr double glance = 2;
        return who == &other && talk == other.talk && (timeNow() < until + glance || isAddressed(other));
    }
} promise;

float pauseBefore(const Character& who, const Character& player, bool isBefore) {
    if (who.timer2 <= 0 || hopesForFood(who, player)) return 0;
    if (who.lastCommunicateNo != player.no && isThereFor(who, player)) return 0;  // however much the others chatted
    const float pause = who.timer2 / hasteOfPause(who, isBefore);
    return promise.isTo(who) ? std::clamp(float(promise.until - timeNow()), 0.f, pause) : pause;
}
}  // namespace

float hasteOfPause(const Character& who) { return hasteOfPause(who, who.timer2 > 0 && isAddressed(who)); }

float pauseBefore(const Character& who, const Character& player) { return pauseBefore(who, player, isAddressed(who)); }

bool mayBeAsked(const Character& who, const Character& player) {
    const bool staysHere = !isWalking(who) || mayStopHere(who);
    return isWithinWord(who, player) && (staysHere || pauseBefore(who, player, true) <= 0);
}

float promisedPause(const Character& who, const Character& player) {
    constexpr float soon = 10;  // as long as it takes whoever hasn't talked with the player yet
    constexpr double patience = 6;
    const float pause = pauseBefore(who, player, true);  // from the first look on, the player stands before it
    if (pause <= 0 || (isWalking(who) && !waitsForWord(who) && !hasHadEnough(who, player))) return 0;
    if (!promise.isTo(who)) promise = {person(who.no), who.talk, timeNow() + double(pause)};
    if (pause < soon && player.ax == 0 && player.ay == 0) waitFor(who, double(pause) + patience);
    return pause;
}

void passPauses(float seconds) {
    constexpr float soon = 10;  // or all would begin to talk in the same moment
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
    if (isBeyondCall(who) && !isCaptive(who)) return false;  // chases, runs or tends a body: no time for words
    if (who.object().isHidden()) return false;               // in a cabin of a restroom
    return isAwake(who) && partnerOf(who) != &player && (who.mayuFlag || (!who.freeze && !isMasked));
}

namespace {
/// "Just a moment (8 s)" counts down as long as it stands there.
Routine<> countDown(Ref<Character> who, std::string form, int seconds) {
    auto withSeconds = [&] { return filled(form, {{"seconds", std::to_string(seconds)}}); };
    while (who && who->fukidasi && who->fukidasi->text() == withSeconds()) {
        const Ref<Character> player = person(Character::playerNo);
        const int left = player ? int(std::ceil(pauseBefore(*who, *player))) : 0;
        if (left <= 0) co_return who->showTalkText("");
        if (left < seconds) {  // it takes longer once the player looks away, but nobody counts upwards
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
    // The long way was made with the player: that tires nobody of its words.
    const bool isTired = who.type == student && who.power < 30 && !isThereFor(who, player);
    if (Main::English && isTired) return refuse(words("", "Sorry\nI'm tired"));
    if (who.isAnime("Sleep")) return refuse(words("眠い", "I'm sleepy "));
    // In a crowd somebody may stand as good as in the same place.
    return apart(who, player) <= farthestTalk * spaceBetween(who, player);
}

namespace {
constexpr float aMoment = 2;  ///< by so much a press may come too early

/// Whoever is asked then stops for it, and the talk begins by itself, unless something comes between: another name on
/// the screen, too.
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
    if (other.isCommunicate) other.stopTaklingEachOther();  // the chat has had its time
    if (startTalk(player, other)) stepBefore(other, player);
}
