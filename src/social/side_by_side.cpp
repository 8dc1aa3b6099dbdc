#include "social/side_by_side.h"

#include <algorithm>

#include "character/bystanders.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/privacy.h"
#include "character/walking.h"
#include "character/water.h"
#include "combat/bodies.h"
#include "costume/occasions.h"
#include "costume/size.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "social/affection.h"
#include "social/closeness.h"
#include "social/company.h"
#include "world/rides/rides.h"

namespace {
bool isOnSwing(const Character& who) { return isSteered(who) && (who.main->onSwing || who.main->onSwing2); }
}  // namespace

bool keepsOff(const Character& who, const Character& leader) {
    return (leader.sitType > 0 || wearsForBathOrBed(leader) || wearsForBathOrBed(who)) && !areOfOneAge(who, leader);
}

bool isBehindWalls(const Character& leader, const Character& who) { return isInCar(leader) && !isInCar(who); }
bool needsRoom(const Character& leader, const Character& who) {
    return leader.isMobile || isOnSwing(leader) || isBehindWalls(leader, who) || keepsOff(who, leader);
}

bool isTooNear(const Character& who, const Character& leader) {
    constexpr float reach = 1.7f;
    return (isOnSwing(leader) || keepsOff(who, leader)) &&
           glm::distance(who.object().position(), leader.object().position()) < reach;
}

Ref<Character> sweetheartOf(const Character& who) {
    Ref<Character> love = person(who.lover);
    return love && love->lover == who.no && may(Closeness::court, who, *love) ? love : nullptr;
}

namespace {
bool holdHands(const Character& who, const Character& leader) {
    return sweetheartOf(who) == &leader && may(Closeness::holdHands, who, leader);
}

bool isAtSea(vec3 here, vec3 there) { return here.z < pathsEnd && there.z < pathsEnd; }

/// True if no wall or thing is between two places. At sea there is only a motorbike that somebody left there.
bool isOpenBetween(vec3 here, vec3 there) {
    if (!isAtSea(here, there)) return nav::leadsStraight(here, there, 0.2f);
    const float hips = std::min(here.y, there.y) + 0.6f;  // one of the two may be floating while the other stands
    return !lineBlocked({here.x, hips, here.z}, {there.x, hips, there.z});
}

/// The follower's usual place round the leader, or another one on the same side of the walls, so that nobody looks in
/// through a window or stands in the foot bath.
vec3 onThisSide(vec3 leader, vec3 usual) {
    constexpr float belowWindows = 0.5f, offMesh = 1.9f, apart = 0.5f;
    for (float turn : waysRound) {
        const vec3 place = yaw(turn) * usual;
        if (isAtSea(leader, leader + place)) {
            if (isOpenBetween(leader, leader + place)) return place;
            continue;
        }
        vec3 ground;
        if (!nav::nearest(leader + place, offMesh, ground) || isOtherGround(leader, ground)) continue;
        if (flatDistance(ground, leader) < apart) continue;  // between narrow walls
        const vec3 knee = ground + vec3(0, belowWindows, 0);
        if (!lineBlocked({leader.x, knee.y, leader.z}, knee)) return place;
    }
    return usual;
}

/// The next point on the way to a place beside somebody, round that person instead of through them.
vec3 stepRound(vec3 here, vec3 there, vec3 wish) {
    constexpr float body = 0.45f, round = 0.8f;
    const vec3 way = normalized(flat(wish - here)), to = flat(there - here);
    const float along = glm::dot(to, way);
    const vec3 past = way * along - to;  // from the person to the nearest point of the way
    if (along <= 0 || along >= flatDistance(here, wish) || flatLength(past) >= body) return wish;
    const vec3 side = rightOf(way);
    return there + side * std::copysign(round, glm::dot(past, side));
}

/// The direction that is right in the player's picture.
vec3 rightInView(const Character& player) {
    const vec3 feet = player.object().position(), eye = player.cameraTransform->position();
    const vec3 look = flatDistance(feet, eye) < 0.2f ? player.object().forward() : feet - eye;  // seen from right above
    return normalized({look.z, 0, -look.x});
}
}  // namespace

vec3 offsetFromLeader(const Character& who, const Character& leader, vec3 usual) {
    constexpr float close = 0.5f;
    const bool isInside = isBehindWalls(leader, who);
    const vec3 to = who.object().position() - leader.object().position();
    const vec3 right = isInside ? carrierOf(leader)->right() : leader.object().right();
    if (needsRoom(leader, who)) return right * std::copysign(isOnSwing(leader) ? 2.1f : 3.2f, glm::dot(to, right));
    return holdHands(who, leader) ? normalized(flat(to)) * close
                                  : onThisSide(leader.object().position(), usual * spaceBetween(who, leader));
}

// Followers spread out in their order from left to right, so that nobody crosses another one's way.
vec3 laneBeside(const Character& who, const Character& player, vec3 velocity) {
    constexpr float aside = 1.1f, apart = 0.7f, soon = 0.35f;
    const vec3 there = player.object().position(), right = rightInView(player);
    const auto isOnTheRight = [&](const Character& one, float of) {
        return glm::dot(one.object().position() - there, right) > of;
    };
    int place = 0, onTheLeft = 0, company = 0;  // counted from the left
    const float here = glm::dot(who.object().position() - there, right);
    for (const Character& one : everybody())
        if (comesAlong(one, player)) {
            company++;
            if (!isOnTheRight(one, 0)) onTheLeft++;
            if (one.no != who.no && !isOnTheRight(one, here)) place++;
        }
    // Equal numbers on both sides. If the number is odd, the one in the middle stays on their side.
    const int half = std::clamp(onTheLeft, company / 2, (company + 1) / 2);
    const bool side = place >= half;
    const int lanes[2] = {side ? half : half - 1 - place, side ? place - half : company - half};
    for (bool on : {side, !side})
        for (float ahead : {soon, 0.f}) {
            const float away = (aside + apart * float(lanes[on])) * spaceBetween(who, player);
            const vec3 way = right * (on ? away : -away) + velocity * ahead;
            if (isOpenBetween(there, there + way)) return way;
        }
    return vec3(0);
}

void standBeside(Character& who, const Character& leader) {
    const float size = spaceBetween(who, leader), hidden = 0.6f * size, inReach = 0.95f * size;
    constexpr float arrived = 0.1f;
    const bool isSweetheart = holdHands(who, leader);
    // Heads would touch while crouching.
    const float apart = size * (leader.isCrouch ? 0.8f : isSweetheart ? 0.45f : 0.6f);
    if (!isSteered(leader) || !leader.cameraTransform || leader.speed > 0 || needsRoom(leader, who)) return;
    if (who.wait || who.isCommunicate || who.isPoseDanceAnime) return;  // stays in place for pictures and dances
    const vec3 here = who.object().position(), there = leader.object().position(), to = here - there;
    // Beside a kneeling or sitting leader the follower stands at the side: in front, the leader's face would be at the
    // follower's hips.
    const bool isAbove = isBentLow(leader) && !isBentLow(who);
    const vec3 right = isAbove ? leader.object().right() : rightInView(leader), look(-right.z, 0, right.x);
    const float side = glm::dot(to, right), away = flatDistance(here, there);
    const float aside = size * (isAbove ? 1 : leader.isCrouch ? 0.9f : 0.8f);  // low people need more room
    constexpr float besides = 0.8f;
    const bool hides = isAbove ? std::abs(side) < besides * away : glm::dot(to, look) < 0 && std::abs(side) < hidden;
    if (!hides && away >= apart && away < inReach) return;
    const vec3 beside = right * std::copysign(aside, side), before = isAbove ? vec3(0) : look * apart;
    // A third person stands where they can be seen past the player. People who already have one of these places stay
    // there.
    const vec3 places[] = {there + beside, there - beside, there + beside + before, there - beside + before};
    if (std::any_of(std::begin(places), std::end(places), [&](vec3 one) { return flatDistance(here, one) < arrived; }))
        return;
    for (vec3 wish : places) {
        if (!isOpenBetween(there, wish) || lacksRoomAt(who, wish) > 0 || isOtherGround(there, wish)) continue;
        const vec3 round = stepRound(here, there, wish),
                   place = isAtSea(here, round) ? round : nav::stepAside(here, round);
        if (lacksRoomAt(who, place) > 0) continue;  // otherwise the follower would step back again
        if (isAtSea(here, place) && !isOpenBetween(here, place)) continue;
        who.makesRoom = place - here;
        return;
    }
}

namespace {
/// Where a person walks beside their partner: on the side where they are now. If the camera looks from the side, they
/// are also half a step ahead or behind, so that neither hides the other.
vec3 handInHand(const Character& love, vec3 to) {
    constexpr float arm = 0.55f, seen = 0.8f, level = 0.35f;
    const vec3 right = love.object().right(), ahead = love.object().forward();
    const vec3 beside = right * std::copysign(1.f, glm::dot(to, right));
    if (!isSteered(love) || !love.cameraTransform) return arm * beside;
    const vec3 inView = rightInView(love);
    const float apart = glm::dot(inView, beside);  // in the picture, where half a step makes the distance larger
    if (std::abs(apart) > seen) return arm * beside;
    const float more = std::abs(apart) < level ? glm::dot(to, ahead) : apart * glm::dot(inView, ahead);
    return arm * (0.6f * beside + std::copysign(0.8f, more) * ahead);
}

bool isInChair(vec3 place) {
    constexpr float shins = 0.35f, leg = 0.15f;
    return !touchingSphere(place + vec3(0, shins, 0), leg, seesItems, false).empty();
}

/// A place beside the partner where no chair stands. People who walk may pass chairs.
vec3 besideChairs(const Character& love, vec3 usual) {
    if (love.speed > 0) return usual;
    for (float turn : waysRound)
        if (const vec3 way = yaw(turn) * usual; !isInChair(love.object().position() + way)) return way;
    return usual;
}

/// True for people who are on their feet, on dry ground.
bool strolls(const Character& who) {
    const bool rests = isOffFeet(who) || who.isCrouch || who.sitType > 0;
    return !rests && !isDriving(who) && !who.isJump && !who.isPoseDanceAnime && who.isStraddle < 0 &&
           !who.object().parent() && who.waterDepth() <= 0;
}
}  // namespace

bool walkHandInHand(Character& who) {
    if (who.state != st::FollowMe || who.lover < 0 || who.wait || who.isBus || who.isSitdown || who.isMobile ||
        who.isPoseDanceAnime)
        return false;
    Ref<Character> love = sweetheartOf(who);
    if (!love || !holdHands(who, *love) || !comesAlong(who, *love) || !mayFollow(who, *love)) return false;
    if (!strolls(*love)) return false;
    constexpr float near = 1.4f, fastest = 5.5f, turning = 500;
    const vec3 here = who.object().position(), there = love->object().position(), to = here - there;
    if (flatDistance(here, there) > near || std::abs(to.y) > 0.4f) return false;
    const vec3 wish = there + besideChairs(*love, handInHand(*love, to));
    if (!nav::leadsStraight(there, wish, 0.05f)) return false;  // a door, which they pass one after the other
    const vec3 place = nav::walkStraight(here, stepRound(here, there, wish));
    const vec3 at = moveTowards(here, place, fastest * stepTime());
    const float pace = flatDistance(here, at) / std::max(stepTime(), 0.001f);
    who.isGoal = true;
    who.makesRoom = vec3(0);
    setPace(who, pace < 0.2f ? 0 : pace);
    const quat now = who.object().rotation();
    const quat wanted = love->speed > 0       ? love->object().rotation()
                        : love->isCommunicate ? lookYaw(there - at, now)  // looks at the partner, who is talking
                                              : now;
    who.object().setPose(at, rotateTowards(now, wanted, turning * stepTime()));
    return true;
}
