#include "combat/beside.h"

#include "character/bystanders.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/animation/upright.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/physics/ragdoll.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "world/rides/rides.h"

namespace {
/// Metres between the head and trunk of a person on the ground and people who crouch or lie down.
constexpr float low = 0.9f;
constexpr float arm = 0.8f;     ///< ... who kneel to help them
constexpr float feet = 0.5f;    ///< ... who stand or walk past
constexpr float storey = 1.3f;  ///< people farther above or below are on another floor

Ref<Ragdoll> limbsOf(const Character& who) {
    Ref<Ragdoll> limbs = who.modelObject ? who.modelObject->get<Ragdoll>() : nullptr;
    return limbs && limbs->fallen() ? limbs : nullptr;
}
vec3 headOf(const Character& who) { return who.playerHead->toWorld({0, 0.1f, 0}); }

/// The point of the person's head or trunk that is nearest to `to`.
vec3 nearestPart(const Character& lying, vec3 to) {
    return nearestBetween(lying.playerHipmaster->position(), headOf(lying), to);
}
float awayFrom(const Character& lying, vec3 place) {
    const vec3 part = nearestPart(lying, place);
    return std::abs(part.y - place.y) < storey ? flatDistance(part, place) : 1e5f;
}
}  // namespace

bool liesThere(const Character& who) {
    if (who.isExit || !who.playerHead || !who.playerHipmaster || bearerOf(who)) return false;
    if (!who.isNoRagDoll || isAsleep(who)) return true;
    return restOf(who) == Pose::lie || isGettingUp(who);
}

namespace {
template <class Use>
void eachLying(const Character& but, vec3 place, float around, const Use& use) {
    for (const Ref<Character>& one : Main::chcc)
        if (one && one != &but && flatDistance(one->object().position(), place) < around && liesThere(*one)) use(*one);
}
}  // namespace

float awayFromLying(const Character& who, vec3 place) {
    constexpr float around = 3;
    float least = around;
    eachLying(who, place, around, [&](const Character& one) { least = std::min(least, awayFrom(one, place)); });
    return least;
}
bool isOverSomebody(const Character& who, vec3 place) {
    constexpr float around = 3, hand = 0.4f;
    bool isOver = false;
    eachLying(who, place, around, [&](const Character& one) {
        isOver |= awayFrom(one, place) < low;
        for (Bone wrist : {Bone::leftHand, Bone::rightHand}) {
            const ObjectRef bone = one.anim ? one.anim->bone(wrist) : nullptr;
            isOver |= bone && glm::distance(bone->position(), place) < hand;
        }
    });
    return isOver;
}

bool isGettingUp(const Character& who) {
    constexpr float upright = 1.2f;
    return who.anim && !isUpright(*who.anim) && who.anim->playing("GetUp") && who.playerHead &&
           who.playerHead->position().y - who.object().position().y < upright * sizeOf(who);
}

bool isLainOn(const Object& place) {
    constexpr float across = 0.35f;
    const vec3 at = place.position();
    for (const Ref<Character>& one : Main::chcc)
        if (one && !one->isNoRagDoll && flatDistance(one->object().position(), at) < 3 && liesThere(*one) &&
            awayFrom(*one, at) < across)
            return true;
    return false;
}

std::optional<vec3> placeBeside(const Character& who, const Character& lying) {
    const vec3 here = who.object().position();
    if (!lying.playerHead || !lying.playerHipmaster) return here;
    const vec3 head = lying.playerHead->position(), along = head - lying.playerHipmaster->position();
    const vec3 shoulder = head - along * 0.3f;
    vec3 aside = normalized({along.z, 0, -along.x});
    if (aside == vec3(0)) aside = normalized({here.x - head.x, 0, here.z - head.z});
    if (glm::dot(here - shoulder, aside) < 0) aside = -aside;
    const auto isFree = [&](vec3 place) {
        // Metres to kneeling people, and to people who stand or will get up.
        constexpr float elbows = 0.5f, upright = 0.8f;
        for (const Character& one : everybody()) {
            if (&one == &who || &one == &lying) continue;
            const bool kneels = one.isCrouch || (one.anim && one.anim->playing("ZomEat"));
            if (glm::distance(one.object().position(), place) < (kneels ? elbows : upright)) return false;
        }
        return awayFromLying(who, place) > 0.7f * arm;
    };
    std::optional<vec3> nearly;  // the best place that can be reached
    for (vec3 way : {aside, normalized(aside + normalized(along)), -aside, normalized(normalized(along) - aside)}) {
        const vec3 wish(shoulder.x + way.x * arm, here.y, shoulder.z + way.z * arm);
        const vec3 place = nav::walkStraight(here, wish);
        if ((nearly && flatDistance(place, wish) > 0.1f) || !isFree(place)) continue;
        nearly = place;
        if (flatDistance(place, wish) <= 0.1f) break;
    }
    return nearly;
}

namespace {
/// A step to the place beside the body, round people who stand or lie in the way.
vec3 stepRound(const Character& who, const Character& lying, vec3 to, float step) {
    constexpr float elbows = 0.42f, heads = 0.7f;
    const vec3 here = who.object().position();
    const auto goesInto = [&](const Character& one, vec3 next) {
        const bool lies = liesThere(one);
        const auto away = [&](vec3 from) {
            return lies ? awayFrom(one, from) : glm::distance(one.object().position(), from);
        };
        return away(next) < (lies ? heads : elbows) && away(next) < away(here);
    };
    return nextStep(here, to, step, [&](vec3 next) {
        return std::none_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& one) {
            return one && one != &who && one != &lying && !one->isExit && goesInto(*one, next);
        });
    });
}
}  // namespace

bool mayKneel(const Character& who) {
    constexpr float bends = 0.35f;  // how far ahead of the feet the head will be
    constexpr float elbows = 0.65f;
    const vec3 head = who.object().position() + who.object().forward() * bends;
    return std::none_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& one) {  // including zombies
        if (!one || one == &who) return false;
        const vec3 there = one->object().position();
        return flatDistance(there, head) < elbows * std::max(1.f, one->titan) && std::abs(there.y - head.y) < storey &&
               one->isNoRagDoll && !liesThere(*one) && !one->anim->playing("ZomEat");
    });
}

Routine<bool> stepBeside(Character& who, Ref<Character> lying) {
    constexpr float pace = 1.3f, longest = 2;
    bool hasRoom = false;
    for (float left = longest; left > 0 && lying && liesThere(*lying); left -= frameTime) {
        const vec3 here = who.object().position();
        const std::optional<vec3> place = placeBeside(who, *lying);
        hasRoom = place.has_value();
        if (!place || flatDistance(here, *place) < 0.05f) break;
        const float step = pace * std::max(1.f, Main::speed4) * frameTime;
        who.LookAtNow2(*place);
        const vec3 next = stepRound(who, *lying, {place->x, here.y, place->z}, step);
        who.object().setPosition(next);
        if (who.anim) who.anim->set("speed", next == here ? 0 : 0.8f);
        co_await nextFrame();
    }
    if (who.anim) who.anim->set("speed", 0);
    if (lying && lying->playerHead) who.LookAtNow2(lying->playerHead->position());
    const bool kneels = hasRoom && mayKneel(who);
    co_return kneels;
}

void stepToHand(Character& who, const Character& lying, vec3 hand) {
    constexpr float reach = 0.45f, clear = 0.75f;
    const vec3 here = who.object().position(), trunk = nearestPart(lying, hand);
    vec3 out = normalized({hand.x - trunk.x, 0, hand.z - trunk.z});
    if (out == vec3(0)) out = normalized({here.x - trunk.x, 0, here.z - trunk.z});
    const float away = std::max(clear, flatDistance(hand, trunk) + reach);
    const vec3 beside = trunk + out * away * sizeOf(who), place(beside.x, here.y, beside.z);
    // Paths don't lead through a bus.
    who.object().setPosition(carrierOf(who) ? place : nav::walkStraight(here, place));
    who.LookAtNow(trunk);
}

namespace {
/// True for people who stand freely and can step away.
bool stands(const Character& who) {
    return isAlive(who) && who.isNoRagDoll && !who.object().parent() && !who.isMobile && !who.isBus && !who.isJump &&
           !who.isJump2 && !isOffFeet(who) && !isPetrified(who);
}

/// True if the person lies in the bed or on the lounger they have reserved. Some people keep a seat elsewhere.
bool isInBed(const Character& lying) {
    constexpr float there = 0.3f;
    return lying.seat.place && flatDistance(lying.seat.place->position(), lying.object().position()) < there;
}

bool walks(const Character& who) {
    return who.speed > 0.2f && !who.isCommunicate &&
           (isSteered(who) ? who.ax != 0 || who.ay != 0 : !who.isGoal && !who.wait);
}

/// Moves a standing person away from a body part that is `lacks` metres too close.
void stepAwayFrom(Character& who, const Character& lying, vec3 place, vec3 part, float lacks) {
    const bool isOnIt = flatDistance(part, place) <= 0.01f;
    const vec3 way = isOnIt ? who.object().right() : normalized({place.x - part.x, 0, place.z - part.z});
    const vec3 goal = who.object().position() + way;
    who.object().setPosition(stepRound(who, lying, goal, std::min(lacks + 0.02f, stepTime())));
}

/// Leads a walking person round the head and trunk of somebody on the ground: to the side, never back. In a narrow door
/// people step over.
void goRound(Character& who, const Character& lying, float keeps) {
    constexpr float past = 0.78f;  // metres from a head that could look up
    const float looksAhead = who.goalNo == lying.no ? 0.5f : 1.2f;
    const vec3 here = who.object().position(), right = who.object().right();
    vec3 nearest = here;
    for (float share : {0.3f, 0.65f, 1.f})
        if (const vec3 next = here + who.object().forward() * (looksAhead * share);
            awayFrom(lying, next) < awayFrom(lying, nearest))
            nearest = next;
    const float away = awayFrom(lying, nearest), head = std::max(away, flatDistance(headOf(lying), nearest));
    const float size = std::max(1.f, lying.titan), lacks = std::max(keeps * size - away, past * size - head);
    if (lacks <= 0) return;
    const bool strolls = !isSteered(who) && !who.goal && who.goalNo < 0;
    // Somebody now lies where this person was strolling to.
    if (strolls && awayFrom(lying, who.goalPos) < away + lacks) {
        who.isGoal = true;
        return stepAwayFrom(who, lying, nearest, nearestPart(lying, nearest), lacks);
    }
    const vec3 middle = (lying.playerHead->position() + lying.playerHipmaster->position()) / 2.f;
    const vec3 aside = glm::dot(here - middle, right) < 0 ? -right : right;
    const float step = std::min(lacks + 0.02f, std::max(1.f, 1.5f * who.speed) * stepTime());
    who.object().setPosition(nav::stepAside(here, here + aside * step));
}

/// Moves a standing person off the head and trunk. They keep as far from the head as somebody who kneels, except while
/// they drag the body, since it would follow them.
void stepOffBody(Character& who, const Character& lying, float keeps, bool holds) {
    constexpr float same = 0.12f;
    const vec3 here = who.object().position();
    const float away = awayFrom(lying, here);
    const bool isAtHead = flatDistance(headOf(lying), here) < away + same;
    const float lacks = (isAtHead && !holds ? std::max(keeps, arm) : keeps) * std::max(1.f, lying.titan) - away;
    if (lacks > 0) stepAwayFrom(who, lying, here, nearestPart(lying, here), lacks);
}

/// Moves people off the legs of a person on the ground if they stop there. Stepping over is fine, and people who are
/// already making room go on with that.
void stepOffLegs(Character& who, const Character& lying) {
    constexpr float done = 0.05f;
    if (walks(who) || glm::length(who.makesRoom) > done || !lying.anim) return;
    const vec3 here = who.object().position(), hips = lying.playerHipmaster->position();
    const float room = 0.35f * std::max(1.f, lying.titan);
    for (Bone foot : {Bone::leftFoot, Bone::rightFoot}) {
        const vec3 part = nearestBetween(hips, lying.anim->bone(foot)->position(), here);
        const float away = flatDistance(part, here);
        if (away < room) return stepAwayFrom(who, lying, here, part, room - away);
    }
}

/// Lets the player stand up when they sneak up to a person on the ground. They stay low to drag the body, or to dig.
void standUpBeside(Character& player, const Character& lying) {
    const bool works = hasBurden(player) || isCalled(player.holdItem, {"Shovel"}) || player.freeze;
    if (!player.isCrouch || works || awayFrom(lying, player.object().position()) >= low) return;
    constexpr float upright = 1.2f;
    if (player.cc && !player.cc->fits(upright)) return;  // below a table
    takePose(player, Pose::stand);
}

/// Keeps a dragged body an arm's length behind the right hand that holds it.
void leadLimbs(Ragdoll& limbs, const Character& lying, const Ref<Character>& holder) {
    constexpr float armLong = 1.05f, aside = 0.35f;
    limbs.hangs = holder && isHeldUp(lying, *holder);
    if (holder && holder->isCrouch && !lying.object().parent())
        limbs.leadTo(holder->object().position() + holder->object().right() * (aside * sizeOf(*holder)),
                     armLong * sizeOf(*holder));
    else
        limbs.leaveWay();
}

constexpr float dragged = 0.75f;  ///< metres between a dragged body and the person who drags it

void giveWay(Character& who, const Character& lying, bool holds) {
    if (stands(who) && (!holds || who.isCrouch)) {  // a wall may prevent the body from trailing behind
        if (isSteered(who)) standUpBeside(who, lying);
        const float keeps = holds ? 0.8f * dragged : feet;
        walks(who) ? goRound(who, lying, keeps) : stepOffBody(who, lying, keeps, holds);
        if (!holds) stepOffLegs(who, lying);
    } else if (isSteered(who) && who.isBus && isInCar(lying) && !holds) {
        stepAwayAboard(who, nearestPart(lying, who.object().position()), arm);
    }
}

/// Reserves the space of the dragging person's feet and hips, so that the body stays out of it.
void keepOffHolder(Ragdoll& limbs, const Character& holder) {
    constexpr float hips = 0.36f;
    limbs.taken.push_back({holder.object().position(), dragged * sizeOf(holder)});
    if (holder.playerHipmaster) limbs.taken.push_back({holder.playerHipmaster->position(), 0, hips * sizeOf(holder)});
}

/// Pushes a falling or dragged body to the side of other people, so that it doesn't lie on them.
void keepOff(Ragdoll& limbs, const Character& who) {
    constexpr float trunk = 0.5f, hand = 0.3f, limb = 0.35f, clear = 0.7f;
    if (!liesThere(who)) {
        if (!who.object().parent() || isInCar(who)) limbs.taken.push_back({who.object().position(), clear});
        return;
    }
    const vec3 crown = who.playerHead->position(), hips = who.playerHipmaster->position();
    for (float share : {0.f, 0.5f, 1.f}) limbs.taken.push_back({hips + (crown - hips) * share, trunk, hand});
    if (!who.anim) return;
    for (Bone end : {Bone::leftLeg, Bone::rightLeg, Bone::leftFoot, Bone::rightFoot, Bone::leftHand, Bone::rightHand})
        limbs.taken.push_back({who.anim->bone(end)->position(), limb});
}
}  // namespace

bool isHeldUp(const Character& who, const Character& by) { return who.titan <= 0.6f * by.titan; }

void keepApart(Character& lying) {
    const bool sits = isBentLow(lying) && isOffFeet(lying);
    if (sits && !isSteered(lying)) return keepPlayerOff(lying);
    const Ref<Ragdoll> limbs = limbsOf(lying);
    const Ref<Character> holder = bearerOf(lying);
    if (limbs) {
        limbs->taken.clear();
        leadLimbs(*limbs, lying, holder);
    }
    const bool isOnFloor = limbs || (liesThere(lying) && !isInBed(lying));
    if (!isOnFloor || !lying.playerHead || !lying.playerHipmaster) return;
    if (lying.isExit || (lying.object().parent() && !isInCar(lying)) || lying.main->pause) return;
    const bool moves = limbs && !limbs->atRest();
    constexpr float near = 3;
    const vec3 here = lying.object().position();
    for (const Ref<Character>& one : Main::chcc) {
        if (!one || one == &lying || one->isExit) continue;
        const vec3 there = one->object().position();
        const float size = std::max(1.f, one->titan);
        if (flatDistance(here, there) > near * size || std::abs(here.y - there.y) > storey * size) continue;
        const bool holds = one == holder;
        if (holds && limbs)
            keepOffHolder(*limbs, *one);
        else if (moves)
            keepOff(*limbs, *one);
        giveWay(*one, lying, holds);
    }
}
