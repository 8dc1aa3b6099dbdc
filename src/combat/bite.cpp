/*
 * Lets a zombie seize a person, bite them and eat beside the fallen body, until the victim rises
 * as a zombie too. Character::ZombieAttack runs these steps as one routine and owns a Bite, which
 * stays in the shared list all_ as long as the routine lasts. The queries of Bite search that list
 * to tell who is held and who is close to a bite. useClaws works frame by frame beside the
 * routine: it finds the biter's entry and moves the arms to suit the animation. The rise is a
 * routine of its own, so it goes on when the attack is over.
 */
#include "combat/bite.h"

#include <algorithm>
#include <optional>

#include "character/claims.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/afflictions.h"
#include "combat/beside.h"
#include "combat/blood.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "core/played_time.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"

Bite::Bite(Character& biter, Character& victim) : biter_(biter), victim_(victim) { all_.push_back(this); }
Bite::~Bite() { std::erase(all_, this); }

// The victim's death doesn't end a bite, but the biter's does. Either of them may be gone after a
// wait, so ask this before using biter_ or victim_.
bool Bite::isOn() const { return biter_ && victim_ && isAlive(*biter_); }

bool Bite::isHeld(const Character& victim) {
    return std::any_of(all_.begin(), all_.end(),
                       [&](const Bite* one) { return one->victim_ == &victim && one->isOn(); });
}

// Looks at both people of each bite that `who` has no part in. `reach` shrinks to the nearest
// distance so far; the result is null if nobody is closer than the reach passed in.
Ref<Character> Bite::beside(const Character& who, float reach) {
    Ref<Character> nearest;
    for (const Bite* one : all_) {
        if (!one->isOn() || one->biter_ == &who || one->victim_ == &who) continue;
        for (const Ref<Character>& each : {one->victim_, one->biter_})
            if (const float away = apart(who, *each); away < reach) nearest = each, reach = away;
    }
    return nearest;
}

// The result points into a running attack, so don't keep it across a wait.
Bite* Bite::of(const Character& biter) {
    const auto found =
        std::find_if(all_.begin(), all_.end(), [&](const Bite* one) { return one->biter_ == &biter && one->isOn(); });
    return found == all_.end() ? nullptr : *found;
}

Routine<> Bite::lunge() {
    constexpr float arm = 0.85f, lasts = 0.3f;  // metres, seconds
    // Degrees from the victim's direction, so that the attack comes beside one of the shoulders.
    constexpr float nearest = 40, farthest = 100;
    const vec3 there = victim_->object().position(), here = biter_->object().position();
    const float ahead = yawOf(victim_->object().forward());
    const float from = angleBetween(ahead, yawOf(here - there));
    // Keeps the side the biter comes from, but not from straight ahead or behind: -10 degrees
    // becomes -40, and 170 becomes 100.
    const float side = std::copysign(std::clamp(std::abs(from), nearest, farthest), from);
    const vec3 place = placeToStand(*biter_, there, yaw(ahead + side) * vec3(0, 0, arm));
    // Angle and distance are blended separately, which makes the path an arc. Both are measured
    // from where the victim stood at the start.
    const float begins = yawOf(here - there), turns = angleBetween(begins, yawOf(place - there));
    const float near = flatDistance(here, there), ends = flatDistance(place, there);
    // Moves round the victim, not through them.
    for (float time = 0; time < lasts && isOn(); co_await nextPlayedFrame()) {
        time += frameTime;
        const float share = std::min(1.f, time / lasts);
        const vec3 next = there + yaw(begins + turns * share) * vec3(0, 0, blend(near, ends, share));
        const vec3 now = biter_->object().position();
        // Walks from the present position instead of jumping to the arc, so that the navigation
        // can stop the biter at obstacles.
        biter_->object().setPosition(nav::walkStraight(now, {next.x, now.y, next.z}));
        biter_->LookAtNow(victim_->no);
    }
}

// Brings the victim's arm on the biter's side to the mouth, and both of the biter's hands to that
// forearm. `firm` runs from 0 to 1; at 0.5 the victim's hand is still aimed 0.25 metres above the
// mouth.
void Bite::holdArm(float firm) {
    const Object& body = biter_->object();
    const vec3 towards = normalized(victim_->object().position() - body.position()), up(0, 1, 0);
    const float size = sizeOf(*biter_);
    const bool isRight = glm::dot(body.position() - victim_->object().position(), victim_->object().right()) > 0;
    const vec3 mouth = biter_->anim->bone(Bone::head)->position() + (body.forward() * 0.13f + up * 0.02f) * size;
    const vec3 elbow = victim_->anim->bone(isRight ? Bone::rightForeArm : Bone::leftForeArm)->position();
    const vec3 lifted = up * (0.5f * (1 - firm));  // lifts the arm first, and then moves it to the mouth
    victim_->anim->reach(isRight ? Limb::rightHand : Limb::leftHand, mouth + lifted - towards * (0.04f * size), firm);
    const vec3 along = normalized(elbow - mouth), across = normalized(glm::cross(up, along));
    for (auto [hand, side] : {std::pair(Limb::rightHand, 1.f), {Limb::leftHand, -1.f}})
        biter_->anim->reach(hand, mouth + along * (0.02f * size) + (across * (0.05f * side) - up * 0.06f) * size, firm);
}

void useClaws(Character& who) {
    constexpr float grips = 0.3f, fast = 5;  // seconds into the attack until the hands grip; speed of the grip
    const bool isUp = !who.isCrouch && !isOffFeet(who) && !who.isMobile && !who.anim->playing("ZomEat");
    if (Bite* bite = Bite::of(who)) {
        const Character& victim = *bite->victim_;
        const bool attacks = who.anim->playing("ZomAttack");
        // The grip can only begin during the attack animation. Once begun, it outlasts the
        // animation, until the victim goes limp or the two are a metre apart.
        const bool holds = isUp && victim.isNoRagDoll && victim.anim && apart(who, victim) < 1 &&
                           (attacks ? who.anim->stateTime() > grips : bite->firm_ > 0);
        // Takes 0.2 seconds from loose to firm. This counts on one call per frame.
        bite->firm_ = moveTowards(bite->firm_, holds, fast * frameTime);
        if (holds) return bite->holdArm(bite->firm_);
    }
    if (!isUp) return;
    constexpr float near = 0.85f, clear = 1.05f;
    float away = clear;
    for (const Ref<Character>& one : Main::chcc) {
        if (!one || one == &who || one->isExit) continue;
        const vec3 way = one->object().position() - who.object().position();
        if (std::abs(way.x) > clear || std::abs(way.z) > clear || std::abs(way.y) > 1) continue;
        away = std::min(away, flatDistance(way, vec3(0)));
    }
    if (away >= clear) return;
    // Lowers the hands to the sides as somebody comes near: not at all at 1.05 metres, half at
    // 0.95, fully from 0.85.
    const float hangs = std::min(1.f, (clear - away) / (clear - near));
    const Object& body = who.object();
    for (auto [hand, side] : {std::pair(Limb::rightHand, 1.f), {Limb::leftHand, -1.f}})
        who.anim->reach(hand, body.position() + (vec3(0, 0.8f, 0) + body.right() * (0.24f * side)) * sizeOf(who),
                        hangs);
}

// Sleepers are limp as well, but they can be bitten.
bool canBeBitten(const Character& who) {
    const bool lies = !who.isNoRagDoll && !who.sleep;  // bitten already, or still falling
    return isHuman(who) && !lies;
}
namespace {
/// Lets a bitten person lie for a while, and then get up as a zombie without anybody's help.
Routine<> rise(Character& who, float after) {
    const Holding turning(who, &Character::isTurning);
    co_await seconds(after);
    const bool isDead = !isPlayer(who);                                    // a bitten player lies there alive
    if (who.isExit || who.isNoRagDoll || who.isDead != isDead) co_return;  // buried, healed or killed in the meantime
    bringToLife(who);
    who.makeZombie(who.no);
}

/// Lets a bitten person fall. The player isn't dead, since the game goes on.
void fallBitten(Character& victim, vec3 along) {
    victim.kill(along, 0);
    if (!isPlayer(victim)) return;
    // Has to come after kill. rise takes a player who is dead by then for one who was killed in
    // the meantime, and gives up.
    victim.isDead = false;
    Main::isGameOver = false;
}

}  // namespace

Routine<> Character::ZombieAttack(int no2) {
    constexpr float lunge = 2.3f;
    Ref<Character> victim = person(no2);
    if (freeze || !victim || !canBeBitten(*victim) || Bite::isHeld(*victim) || apart(*this, *victim) > lunge) co_return;
    Bite mine(*this, *victim);
    const Holding still(*this, &Character::freeze);
    {
        // Ends with this block, before the victim falls, while the biter's own freeze lasts for
        // the whole routine.
        std::optional<Holding> gripped;  // the player may still tear loose, but the bite counts
        if (!isPlayer(*victim)) gripped.emplace(*victim, &Character::freeze);
        emotion += 10;
        LookAtNow(no2);
        co_await mine.lunge();
        if (!victim) co_return;
        clearMurderNo(no2);
        victim->killedVoice();
        takeHarm(*victim, harm::bite, {.by = no, .at = chestOf(*victim)});
        // useClaws watches for this animation to close the grip.
        co_await gesture("ZomAttack");
        co_await seconds(2);
        while (isPaused()) co_await nextFrame();  // nobody is bitten while a menu is open
    }
    if (!victim || !canBeBitten(*victim)) co_return;  // another zombie was faster
    splashBlood(chestOf(*victim));
    // At speed 1 the victim lies for 5 seconds, or 4 if the player bites; at speed 2 for 3 or 2.5.
    const float eats = (isPlayer(*this) ? 3.f : 4.f) / Main::speed4 + 1;
    fallBitten(*victim, object().forward());
    if (isPlayer(*victim))
        victim->showMessage(
            words("ゾンビにかまれた。\nもうすぐ仲間入りだ", "A zombie has bitten you.\nSoon you'll be one, too"));
    befall(*victim, rise(*victim, eats));
    // If the meal is cut short below, the biter stays half as hungry. Only a finished one sets
    // this to 0.
    hungry *= 0.5f;
    constexpr float falls = 2;  // seconds until the body has stopped falling
    co_await seconds(falls);
    if (!victim || apart(*this, *victim) > lunge) co_return;
    bool kneels = co_await stepBeside(*this, victim);
    showTalkText(words("むしゃむしゃ", "Om nom nom nom"));
    if (main->caniOS()) playSound(Main::se15);
    pose("ZomEat", kneels);
    // The steps to the body aren't taken off the time left, so the victim may rise first;
    // isNoRagDoll then ends the meal.
    for (float left = eats - falls; left > 0 && victim && !victim->isNoRagDoll; left -= frameTime) {
        if (kneels && !mayKneel(*this)) pose("ZomEat", kneels = false);  // somebody has come too close
        co_await nextFrame();
    }
    pose("ZomEat", false);
    showTalkText("");
    hungry = 0;
}
