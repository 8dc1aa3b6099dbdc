#include "character/bystanders.h"

#include <algorithm>
#include <cmath>

#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/beside.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/animation/upright.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

bool isAnybodyAt(vec3 place, float within, const Character& but) {
    constexpr float sameFloor = 1;
    return awayFromLying(but, place) < within ||
           std::any_of(
               Main::chcc.begin(), Main::chcc.end(),
               [&](const Ref<Character>& one) {
                   if (!one || one == &but || one->isExit) return false;
                   const vec3 there = one->object().position();
                   return flatDistance(there, place) < within && std::abs(there.y - place.y) < sameFloor;
               });
}

bool staysThere(const Character& who) { return who.isCommunicate || who.wait || who.freeze; }

bool isWalking(const Character& who) { return who.anim && who.anim->value("speed") > 0.1f; }

bool isBentLow(const Character& who) {
    constexpr float hips = 1;
    if (who.titan >= 1 && who.anim && isUpright(*who.anim)) return false;
    const bool isOnChair = isOneOf(restOf(who), {Pose::sit, Pose::write, Pose::type});
    return isAlive(who) && who.isNoRagDoll && !who.zomFlag && !isOnChair && !who.isMobile && who.playerHead &&
           !liesThere(who) &&
           who.playerHead->position().y - who.object().position().y < hips * std::max(1.f, who.titan);
}

vec3 belowHead(const Character& who) {
    const vec3 head = who.playerHead->toWorld({0, 0.1f, 0});
    return {head.x, who.object().position().y, head.z};
}

vec3 belowHips(const Character& who) {
    const vec3 feet = who.object().position(), hips = who.playerHipmaster ? who.playerHipmaster->position() : feet;
    return who.isSitdown ? feet : vec3(hips.x, feet.y, hips.z);
}

namespace {
constexpr float before = 0.9f;  ///< metres to keep between a low head and the front of a standing person
constexpr float behind = 0.7f;  ///< ... and their back or side
constexpr float chair = 0.35f;  ///< ... and a sitting person
/// Closer than this nobody bends down; people who stand farther away make room in time.
constexpr float touches = 0.5f;
constexpr float storey = 1.3f;  ///< people farther above or below are on another floor

/// Larger people need more room in front of their hips.
float tallness(const Character& who) { return std::max(1.f, who.object().localSize().y); }

bool standsOrSits(const Character& who) {
    const bool isOnGround = isAlive(who) && who.isNoRagDoll && !who.zomFlag && !who.isMobile && !who.isJump;
    return isOnGround && !bearerOf(who) && !who.isBath && !isBentLow(who) && !liesThere(who);
}

/// Calls `use` for each person who stands or sits near `place`, with the horizontal vector to them and its length.
/// Bones are costly to place, so the hips of people far away aren't looked up.
template <class Use>
void eachBystander(const Character& but, vec3 place, const Use& use) {
    constexpr float leans = 0.6f;  // how far the hips can be from the feet
    for (const Ref<Character>& one : Main::chcc) {
        if (!one || one == &but) continue;
        const float size = tallness(*one);
        if (flatDistance(one->object().position(), place) > (before + leans) * size) continue;
        const vec3 there = belowHips(*one);
        const float away = flatDistance(there, place);
        if (away < before * size && std::abs(there.y - place.y) < storey && standsOrSits(*one))
            use(*one, flat(there - place), away);
    }
}
}  // namespace

float roomBefore(const Character& who, vec3 head) {
    const vec3 there = belowHips(who), way = normalized(flat(head - there));
    const float seen = glm::smoothstep(0.2f, 0.7f, glm::dot(way, who.object().forward()));
    return glm::mix(who.isSitdown ? chair : behind, before, seen) * tallness(who);
}

bool isCrowded(const Character& who, vec3 place) {
    bool isNear = false;
    eachBystander(who, place, [&](const Character& one, vec3, float away) {
        isNear |= away < std::min(touches, roomBefore(one, place));
    });
    return isNear;
}

std::optional<float> floorOfOthers(const Character& but, vec3 from, vec3 to, float reach) {
    constexpr float above = 2.5f, farther = 1.5f, step = 0.4f, beside = 0.3f;
    const vec3 way = flat(to - from);
    const float length = std::max(glm::dot(way, way), 1e-4f);
    std::optional<float> highest;
    for (const Ref<Character>& one : Main::chcc) {
        if (!one || one == &but || one->isSitdown) continue;
        const vec3 there = one->object().position();
        const float up = there.y - from.y, share = std::clamp(glm::dot(there - from, way) / length, 0.f, 1.f);
        if (up < -storey || up > above || up <= highest.value_or(-storey)) continue;
        if (flatDistance(there, from + way * share) >= reach + farther * std::max(0.f, up) || !standsOrSits(*one))
            continue;
        // The next flight of the stairs is elsewhere. No walk leads out of a pool, but people at its rim count.
        const bool isInPool = from.y < 0;
        if (up > step && !isInPool && !nav::leadsStraight(from, there, beside)) continue;
        highest = up;
    }
    return highest;
}

namespace {
/// Turns a velocity away from a person who is `tooNear` metres too close: by some metres a second per missing metre, up
/// to a limit.
vec3 ledOff(const Character& who, vec3 way, vec3 there, float tooNear) {
    constexpr float steady = 4, quickest = 1;
    const float away = flatLength(there);
    const vec3 out = away > 0.01f ? -flat(there) / away : -who.object().forward();
    return way + out * (std::max(0.f, -glm::dot(way, out)) + std::min(steady * tooNear, quickest));
}
/// Leads the player round people who sit, kneel or soak on the ground, since these don't move away.
vec3 roundSitting(const Character& player, vec3 way) {
    constexpr float trunk = 0.65f, legs = 0.4f, reach = 2;
    const vec3 here = player.object().position();
    for (const Ref<Character>& one : Main::chcc) {
        if (!one || one == &player || flatDistance(one->object().position(), here) > reach * one->titan) continue;
        if (!one->anim || std::abs(one->object().position().y - here.y) > storey) continue;
        if (!isOffFeet(*one) || !isBentLow(*one)) continue;
        const vec3 hips = belowHips(*one);
        const vec3 feet =
            (one->anim->bone(Bone::leftFoot)->position() + one->anim->bone(Bone::rightFoot)->position()) / 2.f;
        for (const auto& [end, room] : {std::pair(belowHead(*one), trunk), {feet, legs}}) {
            const vec3 part = nearestBetween(hips, end, here);
            const float tooNear = room * std::max(1.f, one->titan) - flatDistance(part, here);
            if (tooNear > 0) way = ledOff(player, way, part - here, tooNear);
        }
    }
    return way;
}
}  // namespace

vec3 roundOthers(const Character& low, vec3 way) {
    const vec3 here = belowHead(low);
    const bool rests = way == vec3(0);
    way = roundSitting(low, way);
    eachBystander(low, here, [&](const Character& one, vec3 to, float away) {
        if (rests && !staysThere(one)) return;  // the other person steps aside
        const float tooNear = roomBefore(one, here) - away;
        if (tooNear > 0) way = ledOff(low, way, to, tooNear);
    });
    return way;
}

bool hasRoomBeside(vec3 there, vec3 right) {
    constexpr float past = 0.45f, nearly = 0.05f;
    return nav::leadsStraight(there, there + right * past, nearly) ||
           nav::leadsStraight(there, there - right * past, nearly);
}

bool isPassage(vec3 place) { return !hasRoomBeside(place, {1, 0, 0}) || !hasRoomBeside(place, {0, 0, 1}); }

namespace {
/// Stops people before they walk into a standing person. If they already overlap and the other can't make room, this
/// person steps back.
vec3 outOfOthers(const Character& who, vec3 way) {
    constexpr float bodies = 0.38f;
    const vec3 ahead = normalized(flat(way));
    eachBystander(who, who.object().position(), [&](const Character& one, vec3 to, float away) {
        const float tooNear = bodies * std::min(1.f, one.titan) - away;
        if (tooNear <= 0 || one.isSitdown || one.object().parent() != who.object().parent()) return;
        const bool stays = ahead == vec3(0) ? staysThere(one)
                                            : !isWalking(one) && hasRoomBeside(one.object().position(), rightOf(ahead));
        if (stays) way = ledOff(who, way, to, tooNear);
    });
    return way;
}
}  // namespace

vec3 pastOthers(const Character& who, vec3 way) {
    constexpr float shoulders = 0.5f, looksAhead = 0.9f, steep = 1.3f;
    if (way.x == 0 && way.z == 0) return outOfOthers(who, way);
    way = roundSitting(who, way);
    const float pace = std::hypot(way.x, way.z);
    if (pace == 0) return way;
    const vec3 ahead = flat(way) / pace, right = rightOf(ahead);
    float aside = 0, on = 1, round = 0;
    eachBystander(who, who.object().position(), [&](const Character& one, vec3 to, float away) {
        if (one.isSitdown || one.object().parent() != who.object().parent()) return;
        const float size = std::max(1.f, one.titan), front = glm::dot(to, ahead), there = glm::dot(to, right);
        const float room = shoulders * size, lacks = room - std::abs(there);
        if (front < 0 || front > looksAhead * size || lacks <= 0) return;
        constexpr float straight = 0.05f;  // if both come straight at each other, each goes left
        const float side = there > -straight ? -1 : 1;
        if (isWalking(one)) {
            aside += side * steep * lacks / room;
            return;
        }
        constexpr float slow = 0.2f;
        const float near = 1 - glm::smoothstep(1.1f * room, 1.8f * room, away);
        on *= 1 - near * std::min(1.f, 2 * lacks / room);
        round += side * slow * near;
    });
    if (aside == 0 && on == 1) return outOfOthers(who, way);
    constexpr float squeezes = 0.1f;  // squeezes past somebody who stands in a narrow door
    const vec3 past = normalized(ahead + right * std::clamp(aside, -steep, steep)) * std::max(on, squeezes);
    return outOfOthers(who, vec3(0, way.y, 0) + (past + right * round) * pace);
}

void keepPlayerOff(const Character& sitting) {
    const Ref<Character> player = person(Character::playerNo);
    if (!player || player == &sitting || !isSteered(*player) || player->ax != 0 || player->ay != 0) return;
    if (!standsOrSits(*player) || isOffFeet(*player) || isPetrified(*player) || player->object().parent()) return;
    const vec3 here = player->object().position(), head = belowHead(sitting);
    const float away = flatDistance(belowHips(*player), head), room = roomBefore(*player, head);
    if (away >= room || std::abs(here.y - head.y) > storey) return;
    const vec3 way = away > 0.01f ? normalized(flat(here - head)) : -player->object().forward();
    const float step = std::min(room - away, frameTime);
    // A fence behind the player may block the way back.
    const vec3 next = nextStep(here, here + way, step, [&](vec3 place) {
        return flatDistance(place, head) > flatDistance(here, head) + 0.1f * step;
    });
    if (next != here) return player->object().setPosition(next);
    if (player->cc) player->cc->move(way * step);  // where the navigation mesh doesn't reach, as in the basement
}
