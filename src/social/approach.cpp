#include "social/approach.h"

#include <cmath>

#include "character/everybody.h"
#include "character/reaching.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/steering.h"
#include "social/company.h"
#include "social/conversations.h"

namespace {
struct Approach {
    Ref<Character> player;  ///< the approaching player; another player means that a new game has begun
    Ref<Character> who;
    double since = -100, last = -100;  ///< when the player started to come closer, and when they last did
    long lookedAt = -100;              ///< the frame of the last check
    vec3 place{0};                     ///< the player's place at that check
} approach;

/// How far a person stands off the player's way: 0 in the middle; above 1 the player isn't coming to them.
float howFarOff(const Character& player, vec3 way, const Character& one) {
    constexpr float farthest = 12, body = 0.5f, slant = 0.08f, sidestep = 0.6f, close = 2;
    const vec3 there = one.object().position() - player.object().position();
    const float ahead = there.x * way.x + there.z * way.z, beside = std::abs(there.x * way.z - there.z * way.x);
    const bool meets = approach.who == &one && ahead < close;
    if (ahead < (meets ? -0.3f : 0) || ahead > farthest || std::abs(there.y) > 0.5f) return 2;
    // The person may already be stepping aside for the player.
    return beside / (body + slant * ahead + (meets ? sidestep : 0));
}

/// The person that the player is walking towards. If there are two, the nearer one.
Ref<Character> whomPlayerComesTo(const Character& player) {
    constexpr float perMetre = 0.1f, steady = 0.3f;
    const vec3 way = wayOf(player);
    Ref<Character> found;
    float least = 100;
    for (Character& one : everybody()) {
        if (&one == &player) continue;
        const float off = howFarOff(player, way, one);
        const float now = off + perMetre * apart(one, player) - (approach.who == &one ? steady : 0);
        if (off > 1 || now >= least || !listensTo(one, player) || comesAlong(one, player)) continue;
        if (lineBlocked(facePoint(player), facePoint(one))) continue;
        least = now, found = &one;
    }
    return found;
}

void look() {
    constexpr long often = 4;       // frames between two checks
    constexpr float aStep = 0.06f;  // metres; a player who runs against a wall isn't coming closer
    const Ref<Character> player = person(Character::playerNo);
    if (approach.player != player) approach = {.player = player};
    if (std::abs(frameNumber() - approach.lookedAt) < often) return;
    approach.lookedAt = frameNumber();
    if (!player || !isSteered(*player) || !isFree(*player) || player->isMobile || player->isBus || player->isSitdown)
        approach.who = nullptr;
    else if (pushesStick(*player) && flatDistance(player->object().position(), approach.place) > aStep) {
        const Ref<Character> now = whomPlayerComesTo(*player);
        if (now != approach.who) approach.who = now, approach.since = timeNow();
        approach.last = timeNow();
    }
    if (player) approach.place = player->object().position();
}
}  // namespace

bool isApproached(const Character& who) {
    constexpr double stands = 2;  // seconds after which a standing player no longer counts as approaching
    look();
    return approach.who == &who && std::abs(timeNow() - approach.last) < stands;
}

bool seesPlayerCome(const Character& who) {
    constexpr double longEnough = 0.25;
    constexpr float before = 5, behind = 2;
    if (!isApproached(who) || timeNow() - approach.since < longEnough) return false;
    const Character& player = *person(Character::playerNo);
    const vec3 way = player.object().position() - who.object().position();
    if (glm::dot(way, who.object().forward()) > 0) return glm::length(way) < before;
    return glm::length(way) < behind && !pushesStick(player);  // steps behind the person mean nothing if they go on
}
