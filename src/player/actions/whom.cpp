// Finds the person the player means: by distance, by the direction of the body, or by the direction of the camera.
#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "combat/bodies.h"
#include "costume/size.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/actions/actions.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/side_by_side.h"

namespace {
constexpr float rightBefore = 0.85f;  // cosine of 32 degrees, for body and camera

/// 1 if the person is straight in front of the player, 0 beside, -1 behind.
float howFarAhead(const Character& player, const Character& who) {
    const vec3 way = who.object().position() - player.object().position();
    return glm::dot(player.object().forward(), normalized({way.x, 0, way.z}));
}

/// The nearest person in front of the player. People close beside the player don't hide the person in front, and
/// followers hide nobody.
Ref<Character> whomPlayerMeans(Character& player) {
    constexpr float reach = 1;
    const Ref<Character> nearest = person(player.GetNearestAll());
    if (!nearest) return nearest;
    const bool isFriend = comesAlong(*nearest, player), isFaced = faces(player, *nearest);
    if (!isFriend && isFaced) return nearest;
    auto mayBeMeant = [&](const Character& one) {
        const bool isOneMoreFriend = comesAlong(one, player) && (isFaced || !faces(player, one));
        return !isOneMoreFriend && !isCarried(one, player);
    };
    Ref<Character> found = nearest;
    float best = rightBefore;
    if (isFriend) best = isFaced ? howFarAhead(player, *nearest) : 0;
    for (Character& one : everybody()) {
        if (&one == &player || apart(one, player) >= reach || !mayBeMeant(one)) continue;
        const float ahead = howFarAhead(player, one);
        if (ahead <= best || !player.lookable(one.no, reach)) continue;
        found = one;
        best = ahead;
    }
    return found;
}

bool isInReach(const Character& player, const Character& who) {
    constexpr float room = 0.9f;         // more than people leave between them if they differ in size
    constexpr float farther = 0.5f;      // lets the player call back a person who walks away
    constexpr float acrossTable = 1.6f;  // followers can talk from any seat of a table
    constexpr float roundCaller = 2;     // the distance at which called people stop
    const float away = apart(player, who);
    // Rules out most people quickly.
    if (away > farthestTalk * std::max({1.f, sizeOf(player), sizeOf(who)})) return false;
    const bool isAtTable = !player.isBus && isOffFeet(player) && isOffFeet(who) && comesAlong(who, player);
    float usual = player.isBus || !isAddressed(who) ? 1 : hasBeenAsked(who) ? farthestTalk : 1 + farther;
    if (isAtTable) usual = std::max(usual, acrossTable);
    if (!player.isBus && !isWalking(who) && comesWhenCalled(who, player)) usual = std::max(usual, roundCaller);
    return away > 0.1f && away < std::max(usual, room * spaceBetween(player, who));
}

/// The camera's horizontal direction.
vec3 viewOf(const Character& player) {
    if (!player.cameraTransform) return player.object().forward();
    const vec3 ahead = player.cameraTransform->forward();
    return normalized({ahead.x, 0, ahead.z});
}

/// True for a person who walks past, without having been spoken to.
bool passesBy(const Character& who) { return isWalking(who) && !isAddressed(who) && !waitsForWord(who); }

/// The most visible person who would listen. `ahead` returns how central they are.
Ref<Character> whomPlayerSees(Character& player, float& ahead) {
    constexpr float steady = 0.03f;  // prevents jumping between two equally visible people
    constexpr float passing = 0.6f;  // passers-by don't come before standing people
    const vec3 view = viewOf(player);
    Ref<Character> found;
    float best = -2;
    for (Character& one : everybody()) {
        if (&one == &player || !isInReach(player, one) || isCarried(one, player) || !listensTo(one, player)) continue;
        const vec3 way = one.object().position() - player.object().position();
        const float seen = glm::dot(view, normalized({way.x, 0, way.z}));
        const float now = seen + (isAddressed(one) ? steady : passesBy(one) ? -passing : 0);
        if (now <= best || lineBlocked(facePoint(player), facePoint(one))) continue;
        best = now, ahead = seen, found = one;
    }
    return found;
}

/// True if `one` stands behind `other` in the same line, so that the nearer person is meant.
bool standsBehind(const Character& one, const Character& other, const Character& player) {
    constexpr float inLine = 0.9f, behind = 0.2f;
    const auto way = [&](const Character& who) {
        const vec3 to = who.object().position() - player.object().position();
        return vec3(to.x, 0, to.z);
    };
    const vec3 far = way(one), near = way(other);
    return glm::length(far) > glm::length(near) + behind && glm::dot(normalized(far), normalized(near)) > inLine;
}
}  // namespace

Ref<Character> Moment::nearest() {
    if (!std::exchange(looked_, true)) nearest_ = whomPlayerMeans(player);
    return nearest_;
}

float Moment::distance() {
    Ref<Character> who = nearest();
    return who ? glm::distance(who->object().position(), player.object().position()) : 0;
}

Ref<Character> Moment::other() {
    const Ref<Character> who = nearest();
    return who && isInReach(player, *who) ? who : nullptr;
}

Ref<Character> Moment::listener() {
    if (std::exchange(listened_, true)) return listener_;
    const Ref<Character> seen = whomPlayerSees(player, seen_), near = other(), clerk = person(player.ordered.clerk);
    const bool isFaced = near && faces(player, *near);
    const bool isHidden =
        seen && near && listensTo(*near, player) && !passesBy(*near) && standsBehind(*seen, *near, player);
    const bool isMeant = seen && !isHidden && (seen_ > rightBefore || !isFaced || waitsForWord(*seen));
    listener_ = clerk && isInReach(player, *clerk) ? clerk : isMeant ? seen : near;
    const Ref<Character> meant = whomPressed();
    if (meant && apart(player, *meant) < farthestTalk * spaceBetween(player, *meant) && listensTo(*meant, player))
        listener_ = meant;
    return listener_;
}

bool Moment::looksAt(const Character& who) {
    // A partner who walks hand in hand is half a step ahead, so a smaller turn is enough.
    constexpr float halfAhead = 0.7f;
    const bool isHandInHand = sweetheartOf(who) == &player && comesAlong(who, player);
    return howFarAhead(player, who) > (isHandInHand ? halfAhead : rightBefore) ||
           (listener() == &who && seen_ > rightBefore);
}

bool faces(const Character& player, const Character& who) { return howFarAhead(player, who) > rightBefore; }

bool turnsBackTo(Moment& now, const Object& place) {
    const vec3 way = place.position() - now.player.object().position();
    if (glm::dot(now.player.object().forward(), way) >= 0) return false;
    const Ref<Character> who = now.listener();
    return who && faces(now.player, *who) && listensTo(*who, now.player);
}

void lookFromHead(const Character& player) {
    const vec3 feet = player.object().forward();
    if (glm::dot(viewOf(player), feet) < 0) turnView(player, yawOf(feet));
}
