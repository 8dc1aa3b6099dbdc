// Talks between people who are near each other: compliments, teasing, rumours, and sometimes more.
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "social/affection.h"
#include "social/closeness.h"
#include "social/conversations.h"
#include "social/courtesies.h"
#include "social/ratings.h"
#include "social/rumours.h"
#include "ui/texts.h"

namespace {
constexpr float inLove = 140;  ///< the rating from which a person confesses their love and is accepted

/// How often a talk turns into teasing, by the rating of the other person.
float teasing(float rating) {
    for (auto [above, often] : {std::pair(80.f, 0.2f), {30.f, 0.4f}, {10.f, 0.45f}})
        if (rating > above) return often;
    for (auto [below, often] : {std::pair(-80.f, 0.9f), {-30.f, 0.7f}, {-10.f, 0.6f}})
        if (rating < below) return often;
    return 0.5f;
}

void flatterOrTease(Character& who, Character& other) {
    const float course = randomFloat(0, 1);
    constexpr float short_ = 0.1f;
    if (course <= short_) {
        who.talkTimer = other.talkTimer = 4;
    } else if (course > teasing(rating(who, other.no))) {
        who.showTalkText(who.praise(other));
        who.emotion -= 3;
        other.sendEval(who.no, float(randomInt(5, 14)));
    } else {
        who.showTalkText(who.insult(other));
        who.emotion += 20;
        other.sendEval(who.no, -float(randomInt(5, 14)));
    }
}

bool confess(Character& who, Character& other) {
    if (isPlayer(who) || isPlayer(other)) return false;  // players decide that themselves
    const bool areLovers = who.lover == other.no || other.lover == who.no;
    if (areLovers || !may(Closeness::confess, who, other) || rating(who, other.no) < inLove) return false;
    who.showTalkText(words("好きです", "I love you"));
    const bool agrees = rating(other, who.no) >= inLove;
    if (agrees) {
        other.showTalkText(words("ありがとう", "Of Course!"));
        becomeLovers(who, other);
    } else {
        other.showTalkText(words("ごめんなさい", "I’m sorry"));
        other.sendEval0(who.no, float(randomInt(5, 14)));
    }
    showGesture(other, agrees ? "Greet2" : "Greet");
    who.talkTimer = other.talkTimer = 4;
    return true;
}

/// The course of a talk between two people other than the player.
Routine<> stateTalk(Ref<Character> who) {
    const int talk = who->talk;
    co_await who->scaledWait(6, 6);
    Ref<Character> other = partnerOf(*who);
    if (!other || who->talk != talk) co_return;
    if (who->type != sakura && other->type != sakura) {
        if (chance(0.5f)) {
            if (who->lover == other->no && other->lover == who->no && may(Closeness::kiss, *who, *other)) {
                who->start(kiss(who, other));
                co_return;
            }
            if (confess(*who, *other)) co_return;
        }
        if (tellRumour(*who, *other)) {
            who->timer2 = float(randomInt(5, 19));
            other->timer2 = float(randomInt(5, 19));
            co_return;
        }
    }
    flatterOrTease(*who, *other);
}

/// True for officers who have their hands free and aren't driving or flying.
bool canSalute(const Character& who) {
    const bool isOfficer = who.type == sakura || (isPlayer(who) && who.model == build::officer);
    return isOfficer && isFree(who) && !who.isMobile && !who.isJump && !hasBurden(who);
}

bool greetsComrade(Character& who, Character& other, float distance) {
    if (distance > 2 || who.type != sakura || !canSalute(other) || (who.timer7 > 0 && other.timer7 > 0)) return false;
    who.timer7 = float(randomInt(20, 59));
    other.timer7 = float(randomInt(20, 59));
    who.start(Keirei(who, other));
    return true;
}

/// True if staff are watching. Kissing is forbidden at school, so nobody starts then.
bool isWatched(const Character& who) {
    for (const Character& one : everybody())
        if (Character::isTeacher(one.type) && one.lookable(who.no, 15)) return true;
    return false;
}

/// The player's partner asks for a kiss, and the player answers.
bool asksForKiss(Character& who, Character& player) {
    if (who.sex != 1 || Main::Auto || who.lover != player.no || !may(Closeness::kiss, who, player) || who.kissTimer > 0)
        return false;
    if (!Talkable(who, player) || !Talkable(player, who) || !chance(0.2f) || isWatched(who)) return false;
    if (!startTalk(who, player, words("キスしてもいい？", "May I kiss you?"))) return false;
    stepBefore(who, player);
    who.kissTimer = betweenKisses;
    player.isConfess = true;  // uses the window for confessions
    return true;
}

/// True if the player is in danger nearby. The rest of the town knows nothing of it.
bool isInDanger(const Character& who) {
    constexpr float near = 20;
    const Ref<Character> player = person(Character::playerNo);
    return who.main->isZombie && player && apart(who, *player) < near;
}

const char* invitation(const Character& who, const Character& other) {
    return isGrownUp(other) && !isGrownUp(who) ? "お話ししてもいいですか" : "お話しよう";
}

/// Starts a talk with the player: a wish, a confession, or just a chat. The player answers.
void talkToPlayer(Character& who, Character& player) {
    constexpr float adores = 320;
    std::string text = words(invitation(who, player), "Can we talk?");
    const bool wishes = !who.isWantAny && who.wantAny < 0 && chance(0.1f) && !Character::foods.empty();
    const bool confesses = !wishes && who.lover != player.no && who.type == student &&
                           may(Closeness::confess, who, player) && rating(who, player.no) >= adores;
    int wish = -1;
    if (wishes) {
        while (!Character::isBuyFood(wish)) wish = randomInt(0, int(Character::foods.size()) - 1);
        const std::string food = thingName(Character::foods[size_t(wish)]);
        text = filled(words("{food}が欲しい", "I want {food}"), {{"food", food}});
    } else if (confesses) {
        text = words("好きです", "I love you");
    }
    if (!startTalk(who, player, text)) return;
    stepBefore(who, player);
    player.isConfess = confesses;
    if (wishes) who.isWantAny = true, who.wantAny = wish;
}

/// People that the player has sent away since the last bell.
struct WavedOff {
    Ref<Character> player;
    int day = -1;
    float period = -1;
    std::vector<int> who;

    void keepUp(const Main& main) {
        const Ref<Character> now = person(Character::playerNo);
        if (player == now && day == main.day && period == main.timeSchedule) return;
        player = now, day = main.day, period = main.timeSchedule;
        who.clear();
    }
} wavedOff;

bool isWavedOff(const Character& who) {
    wavedOff.keepUp(*who.main);
    return std::ranges::find(wavedOff.who, who.no) != wavedOff.who.end();
}
}  // namespace

void leavePlayerAlone(const Character& who) {
    if (!isWavedOff(who)) wavedOff.who.push_back(who.no);
}

void Character::talkNearest() {
    if (isKuji || isCommunicate || wait || timer2 > 0 || isInDanger(*this)) return;
    Ref<Character> other = person(GetNearest());
    if (!other) return;
    const float distance = glm::distance(other->object().position(), object().position());
    if (distance >= 1 && distance <= 4 && isPetrified(*other))
        return showTalkText(other->isIced ? words("凍ってる！？", "Are you frozen?!")
                                          : words("石化してる！？", "Are you petrified!?"));
    if (distance >= 1 && greetsComrade(*this, *other, distance)) return;
    const bool isPlayed = isSteered(*other);
    if (isPlayed && isWavedOff(*this)) return;
    if (isPlayed && asksForKiss(*this, *other)) return;
    if ((isPlayed && !main->env1.autoTalk) || !Talkable(*other, *this)) return;
    if (isPlayed) {
        if (type != clerk) talkToPlayer(*this, *other);
    } else if (startTalk(*this, *other, words(invitation(*this, *other), "Can we talk?"))) {
        stepBefore(*this, *other);
        start(stateTalk(*this));
    }
}
