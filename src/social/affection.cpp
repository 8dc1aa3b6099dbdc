/*
 * Runs confessions, kisses and hugs as routines over many frames, and keeps the partners of both
 * people in step. Each of the three asks `mayBegin`, builds a `Couple`, brings the two together
 * and then asks `last` after every wait, so it stops quietly once the conditions no longer hold. A
 * confession that succeeds goes through `celebrate` and `becomeLovers`; a partner who witnesses a
 * kiss or confession may end the relationship through `partFrom`. `holdInArms` follows the clock
 * of the hug animation and has to match the timing in `hug`.
 */
#include "social/affection.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "combat/deeds.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "social/closeness.h"
#include "social/company.h"
#include "social/onlookers.h"
#include "social/ratings.h"
#include "social/together.h"
#include "ui/missions.h"
#include "ui/texts.h"

namespace {
/// Sets a person's partner, and leaves the other side as it is. The pet name belongs to one partner of the player.
void setLover(Character& who, int lover) {
    const int before = std::exchange(who.lover, lover);
    // Setting the same partner again keeps the pet name and saves nothing.
    if (isPlayer(who) && before != lover && !who.main->env1.loverName.empty()) {
        who.main->env1.loverName.clear();
        who.main->envSave();
    }
    for (const int no : {before, lover})
        if (const Ref<Character> one = person(no)) one->UpdateStatusName();
}

/// Ends a relationship on both sides. The player may still have an earlier partner, who then takes the place.
void endLove(Character& one, Character& other) {
    for (auto [who, of] : {std::pair(&one, &other), {&other, &one}}) {
        // A side that already has somebody else keeps them.
        if (who->lover != of->no) continue;
        setLover(*who, -1);
        // `of` has to be left out: in the first pass their own `lover` isn't cleared yet, so they
        // would be taken back at once. If several earlier partners remain, the last one in
        // `everybody()` wins.
        for (const Character& partner : everybody())
            if (isPlayer(*who) && &partner != of && partner.lover == who->no) setLover(*who, partner.no);
    }
}
}  // namespace

void partFrom(Character& who, Character& love) {
    endLove(who, love);
    // A player who parts only loses the tie. The message and the walking away are for a partner
    // who leaves.
    if (isPlayer(who)) return;
    if (isPlayer(love))
        love.showMessage(filled(words("{name}はあなたと別れました", "{name} does't love you any more"),
                                {{"name", Character::getName(who.no)}}));
    if (comesAlong(who, love)) {
        who.leaderNo = -1;
        send(who, st::freetime);
    }
}

void becomeLovers(Character& one, Character& other) {
    for (auto [who, of] : {std::pair(&one, &other), {&other, &one}}) {
        const Ref<Character> before = person(who->lover);
        // The player's earlier partner isn't told here and still has the player as `lover`.
        // `endLove` and `enjoy` rely on that to find the way back to them.
        if (before && before != of && !isPlayer(*who)) endLove(*who, *before);
        setLover(*who, of->no);
        // Adds only what is missing, so a rating of `fond` or more isn't touched.
        if (const float now = rating(*who, of->no); now < fond) changeRating(*who, *of, fond - now);
    }
}

void celebrate(Character& one, Character& other) {
    becomeLovers(one, other);
    // New partners needn't wait: `KissAskOutInterval` shows a countdown while the timer is above
    // 0.
    one.kissTimer = other.kissTimer = 0;
    cheer(one, 30);
    cheer(other, 30);
    if (isPlayer(one)) {
        one.main->SetMissionComplete(mission::couple);
        one.showMessage(filled(words("{one}と{other}は恋人になりました", "{one} and {other} have become lovers"),
                               {{"one", Character::getName(one.no)}, {"other", Character::getName(other.no)}}));
    }
    if (!comesAlong(other, one)) send(other, st::FollowMe, one);
}

namespace {
/// A partner who sees it takes it badly. Only this partner's rating changes.
void takeItBadly(Character& lover, Character& who, int seen) {
    if (isPlayer(who)) who.main->SetMissionComplete(seen);
    lover.sendEval0(who.no, -float(randomInt(40, 99)));
    lover.showTalkText(words("ふざけんな", "drop dead!"));
    // One sighting needn't end it. The partner leaves only if their rating of `who` is at 0 or
    // below.
    if (rating(lover, who.no) <= 0) partFrom(lover, who);
}

void stopCourting(Character& witness, const Character& who) {
    witness.showTalkText(words("なにやってるの！？", "What are you up to?"));
    // The rebuke is shown in any case, but only a witness who is free and within call gives chase.
    if (!isFree(witness) || isBeyondCall(witness)) return;
    giveChase(witness, {.murderNo = who.no, .captureReason = reason::kiss});
}

void kissIsSeen(Character& who, const Character& other) {
    forWitnesses(who, &other, 15, [&](Character& one) {
        if (isPlayer(one)) return;
        // Staff come before partners here: a member of staff who is also the partner steps in and
        // doesn't take it badly.
        if (isStaff(one.type)) return stopCourting(one, who);
        if (one.lover == who.no) return takeItBadly(one, who, mission::seenKissing);
        if (!keepsOrder(one.clubNo)) comeAndSee(one, who);
    });
}

/// Both enjoy it, and like each other a little more. The player comes back to an earlier partner that way.
void enjoy(Character& who, const Character& other, int points) {
    // The player's `lover` may be B while A still has the player as theirs. Kissing or hugging A
    // makes A the latest partner again.
    if (isPlayer(who) && other.lover == who.no) setLover(who, other.no);
    who.showTalkText("");
    cheer(who, points);
    // The division drops the remainder: 29 points raise the rating by 14.
    changeRating(who, other, float(points / 2));
}

/// Keeps two people in each other's arms until either of them has to stop. Things in their hands are hidden, since they
/// would stick through the other person.
struct Embrace {
    // Remembers the things held at the start, so the destructor shows those same ones again, even
    // if the routine ends early.
    Embrace(const Together& both, const char* pose)
        : one(*both.one, pose), other(*both.other, pose), things{both.one->holdItem, both.other->holdItem} {
        show(false);
    }
    // A copy would show the things again when it is destroyed, while the embrace still lasts.
    Embrace(const Embrace&) = delete;
    Embrace& operator=(const Embrace&) = delete;
    ~Embrace() { show(true); }
    void show(bool on) const {
        for (const ObjectRef& thing : things)
            if (thing) thing->setOn(on);
    }
    const Posing one, other;
    const ObjectRef things[2];
};

bool mayBegin(Closeness deed, const Ref<Character>& who, const Ref<Character>& other) {
    // `isHere` is asked first, before either reference is followed.
    return isHere(who) && isHere(other) && !who->freeze && !other->freeze && may(deed, *who, *other);
}

/// Two people who confess, kiss or hug. False as soon as they may not do it any more.
struct Couple : Together {
    Couple(Closeness deed, Character& who, Character& other) : Together(who, other), deed(deed) {}
    explicit operator bool() const { return Together::operator bool() && may(deed, *one, *other); }
    const Closeness deed;
};

/// Waits so many seconds. False if the two had to stop.
Routine<bool> last(const Couple& both, float time) {
    // The two are checked before the time, also on the last frame. With a time of 0 this is a mere
    // check that takes no frame. With 0.05 s and frames of 0.02 s it waits three frames.
    for (; both; time -= frameTime) {
        if (time <= 0) co_return true;
        co_await nextFrame();
    }
    co_return false;
}
}  // namespace

Routine<> kiss(Ref<Character> who, Ref<Character> other) {
    if (!mayBegin(Closeness::kiss, who, other) || !who->anim) co_return;
    const Couple both(Closeness::kiss, *who, *other);
    // Witnesses react as soon as the kiss is begun, even if the two never reach each other.
    kissIsSeen(*who, *other);

    // The smaller person steps up to the taller one.
    const bool isTaller = who->height > other->height;
    // At equal height `who` does the walking.
    const Ref<Character> comes = isTaller ? other : who, waits = isTaller ? who : other;
    const float gap = who->sex != other->sex ? 0.4f : who->sex ? 0.46f : 0.36f;
    const vec3 there = waits->object().position();
    // The height is left out, so the goal lies level with the waiting person, on the side the
    // other one comes from.
    const vec3 away = normalized({comes->object().position().x - there.x, 0, comes->object().position().z - there.z});
    co_await comeTogether(comes, there + away * gap, waits);
    if (!co_await last(both, 0)) co_return;
    const Embrace embrace(both, "Kiss");
    if (isPlayer(*who) || isPlayer(*other)) who->main->SetMissionComplete(mission::kiss);
    // Both gain only if the kiss lasts this long. A later interruption just cuts the rest short.
    if (co_await last(both, 3.5f / Main::speed4)) {
        enjoy(*who, *other, randomInt(10, 29));
        enjoy(*other, *who, randomInt(10, 29));
        co_await last(both, 1.5f / Main::speed4);
    }
}

Routine<> hug(Ref<Character> who, Ref<Character> other) {
    // A hug has no conditions of its own and shares those of a kiss. Unlike a kiss, it doesn't
    // alert witnesses.
    if (!mayBegin(Closeness::kiss, who, other) || !who->anim) co_return;
    const Couple both(Closeness::kiss, *who, *other);
    const vec3 here = who->object().position(), to = other->object().position() - here;
    const vec3 ahead = normalized(flat(to)), right = rightOf(ahead);
    const vec3 close = here + ahead * 0.25f - right * 0.2f;
    // The other person first stops 0.3 further out than `close`, to leave room for the arms to
    // open.
    co_await comeTogether(other, close + ahead * 0.3f, who);
    if (!co_await last(both, 0)) co_return;
    who->object().setRotation(lookYaw(ahead, who->object().rotation()));
    other->object().setRotation(lookYaw(-ahead, other->object().rotation()));
    const Embrace embrace(both, "Hug");
    constexpr float opens = 0.3f, closes = 0.9f;  // seconds; waits until the arms are out of the way
    const vec3 from = other->object().position(), place = nav::walkStraight(from, close);
    for (float time = 0; time < closes && co_await last(both, 0); time += frameTime) {
        // Stands still for the first 0.3 s, is halfway at 0.6 s and arrives at 0.9 s. If the two
        // have to stop, the loop ends and the check below fails too, so nobody gains anything.
        both.other->object().setPosition(from + (place - from) * glm::smoothstep(opens, closes, time));
        co_await nextFrame();
    }
    // The step closer counts towards the 3 s: at a `speed4` of 1, 2.1 s remain. A negative rest
    // means no wait.
    if (co_await last(both, 3 / Main::speed4 - closes)) {
        enjoy(*who, *other, randomInt(5, 14));
        enjoy(*other, *who, randomInt(5, 14));
        constexpr float pause = 0.6f, backs = 0.7f;
        co_await last(both, pause / Main::speed4);
        // Steps back before the arms sink.
        for (float time = 0; time < backs && co_await last(both, 0); time += frameTime) {
            both.other->object().setPosition(place + (from - place) * glm::smoothstep(0.f, backs, time));
            co_await nextFrame();
        }
        co_await last(both, pause / Main::speed4);
    }
}

void holdInArms(const Character& who) {
    if (!who.anim->playing("Hug")) return;
    for (const Character& other : everybody()) {
        if (&other == &who || !other.anim || !other.playerTorso || !other.anim->playing("Hug")) continue;
        // The two start the hug 0.55 ahead and 0.2 aside, about 0.585 apart, which is just within
        // this limit. Changing the distances in `hug` may need a change here.
        if (distance(other.object().position(), who.object().position()) > 0.6f) continue;
        // Opens the arms, closes them round the other person, and opens them again above the shoulders. They sink after
        // the other person has stepped back.
        const float time = who.anim->stateTime(), size = sizeOf(other);
        // How strongly the hands are pulled to their goals: not at all until 0.35 s, fully from
        // 0.9 to 4.6 s, and no more from 4.9 s. With `speed4` at 1, `hug` ends at 0.9 + 2.1 + 0.6
        // + 0.7 + 0.6 = 4.9 s as well.
        const float near = glm::smoothstep(0.35f, 0.9f, time) * (1 - glm::smoothstep(4.6f, 4.9f, time));
        // The step back runs from 3.6 to 4.3 s, so the arms begin to open before it and are down
        // after it.
        const float parts = glm::smoothstep(3.3f, 3.8f, time), sinks = glm::smoothstep(4.1f, 4.6f, time);
        const vec3 back = other.playerTorso->position() - other.object().forward() * 0.14f * size;
        const vec3 right = who.object().right(), up(0, 1, 0);
        // The two face each other, so the right hand goes with the other person's left arm. The
        // right hand lies 0.14 higher on the back, which keeps the hands apart.
        for (auto [hand, side, high, arm] :
             {std::tuple(Limb::rightHand, 1.f, 0.14f, Bone::leftArm), {Limb::leftHand, -1.f, 0.f, Bone::rightArm}}) {
            const vec3 closed = back + (right * (0.065f * side) + up * high) * size;
            const vec3 shoulder = other.anim->bone(arm)->position() + (right * (0.06f * side) + up * 0.1f) * size;
            const vec3 hangs = who.object().position() + (right * (0.27f * side) + up * 0.82f) * sizeOf(who);
            // The goal moves from the back to the shoulder and then to the hanging arm. At 4.35 s
            // `parts` is 1 and `sinks` 0.5, so the hand is halfway down from the shoulder.
            who.anim->reach(hand, glm::mix(glm::mix(closed, shoulder, parts), hangs, sinks), near);
        }
        return;
    }
}

Routine<> LoveYou(Ref<Character> who, Ref<Character> other) {
    if (!mayBegin(Closeness::confess, who, other)) co_return;
    // Outlives the block below, so that the `Couple` is gone before `celebrate` sends the second
    // person after the first.
    bool agrees = false;
    {
        const Couple both(Closeness::confess, *who, *other);
        if (isPlayer(*who)) who->main->SetMissionComplete(mission::confess);
        co_await comeTogether(who, roomToBow(*who, *other), other);
        if (!co_await last(both, 0)) co_return;
        who->showTalkText(words("好きです", "I love you"));
        forWitnesses(*who, other.get(), 13, [&](Character& one) {
            if (one.lover == who->no) return takeItBadly(one, *who, mission::seenConfessing);
            if (!isPlayer(one)) comeAndSee(one, *who);
        });
        // The one who asks has to be fond of the other, while the other's rating sets the odds: 60
        // * 25 = 1500 of 10000, or 15%. The panel shows the same quarter of the rating.
        agrees = other->type != sakura && rating(*who, other->no) >= fond &&
                 float(randomInt(0, 9999)) < rating(*other, who->no) * 25;
        if (!co_await last(both, agrees ? 2 : 4)) co_return;
        other->exclaim(agrees ? words("ありがとう", "Of Course!") : words("ごめんなさい", "I’m sorry"));
        if (other->anim) other->anim->trigger(agrees ? "Greet2" : "Greet");
        if (!agrees) {
            who->showTalkText(".....");
            if (who->anim) who->anim->trigger("Sad");
            cheer(*who, -30);
        }
        // If they are interrupted here, even a yes doesn't make them partners.
        if (!co_await last(both, agrees ? 2 : 5)) co_return;
    }
    if (agrees) celebrate(*who, *other);
}

std::string KissAskOutInterval(const Character& player, const Character& who) {
    const bool isLover = who.lover == player.no;
    if (player.main->isZombie || who.freeze || !canRate(player, who.no)) return {};
    if (!isLover && rating(player, who.no) < fond) return {};
    if (const Closeness wish = isLover ? Closeness::kiss : Closeness::confess; !may(wish, player, who)) {
        const std::string reason = whyNot(wish, player, who);
        // Some conditions have no text for the player. The line then stays empty, without the
        // leading space.
        return reason.empty() ? reason : " " + reason;
    }
    const bool waits = who.kissTimer > 0;
    if (waits)
        return filled(isLover ? words(" キス可能まで{left}秒", " kiss interval {left}sec")
                              : words(" 告白可能まで{left}秒", " AskOut interval {left}sec"),
                      {{"left", formatNumber(double(who.kissTimer))}});
    if (isLover) return words(" キス可能", " kiss possible");
    // Here the person's rating of the player counts, not the player's own: 130 gives 32%.
    const float odds = std::clamp(std::floor(rating(who, player.no) / 4), 0.f, 100.f);
    return filled(words(" 告白可能 (確率{odds}%)", " AskOut possible (success{odds}%)"),
                  {{"odds", formatNumber(double(odds))}});
}

namespace {
/// Kneels beside the partner for as long as the partner kneels.
Routine<> kneelBeside(Ref<Character> lover, Ref<Character> who) {
    const Holding still(*lover, &Character::wait);
    const int posture = who->sitType;
    const vec3 place = who->object().position() + who->object().right() * 0.9f;
    co_await comeTogether(lover, place, lover);
    // Either may have gone during the walk.
    if (!isHere(lover) || !isHere(who)) co_return;
    lover->object().setRotation(who->object().rotation());
    // If the partner got up during the walk, the loop below ends at once and the lover stands up
    // again.
    takePose(*lover, Pose::kneel);
    while (isHere(lover) && isHere(who) && who->sitType == posture) co_await nextFrame();
    if (isHere(lover)) takePose(*lover, Pose::stand);
}
}  // namespace

void Character::loverComeOn() {
    Ref<Character> love = person(lover);
    if (!love || !isFree(*love) || !may(Closeness::court, *this, *love) || unknown(no) || unknown(lover)) return;
    // A partner who is dragging this person doesn't kneel down beside them.
    if (draggedBy(*this) == lover) return;
    if (glm::distance(love->object().position(), object().position()) <= 3) love->start(kneelBeside(love, *this));
}
