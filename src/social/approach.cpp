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
    Ref<Character> player;  ///< who comes; another world begins with nobody on the way
    Ref<Character> who;
    double since = -100, last = -100;  ///< the player has come towards it
    long lookedAt = -100;              ///< the frame
    vec3 place{0};                     ///< where the player was then
} approach;

/// How far off the player's way somebody stands: 0 in its middle, above 1 it isn't meant.
float howFarOff(const Character& player, vec3 way, const Character& one) {
    constexpr float farthest = 12, body = 0.5f, slant = 0.08f, sidestep = 0.6f, close = 2;
    const vec3 there = one.object().position() - player.object().position();
    const float ahead = there.x * way.x + there.z * way.z, beside = std::abs(there.x * way.z - there.z * way.x);
    const bool meets = approach.who == &one && ahead < close;
    if (ahead < (meets ? -0.3f : 0) || ahead > farthest || std::abs(there.y) > 0.5f) return 2;
    // Whoever has been meant makes room, as everybody does for whom it meets.
    return beside / (body + slant * ahead + (meets ? sidestep : 0));
}

/// In the middle of the way, and of two who stand there the nearer one.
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
    constexpr long often = 4;       // frames
    constexpr float aStep = 0.06f;  // whoever runs against a wall comes to nobody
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
    constexpr double stands = 2;  // until it is clear that the player has only stopped there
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
    return glm::length(way) < behind && !pushesStick(player);  // steps behind one that go on mean nothing
}
