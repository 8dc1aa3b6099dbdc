#include "player/stance.h"

#include "character/character.h"
#include "character/elbow_room.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/steering.h"
#include "world/rides/parking.h"

void fitController(Character& player) {
    if (!player.cc) return;
    Mover& capsule = *player.cc;
    bool tiny = player.titan == 0.3f;
    const bool inAir = player.isJump || player.isJump2;  // in flight the head can touch ceilings
    const float standing = tiny ? 0.6f : 1.2f;
    float height = inAir ? 1.3f * standing : standing;
    if (player.isCrouch) height = tiny ? 0.25f : 0.5f;
    // Swimmers climb out at the rim of a pool. Stairs and rims have the same height for small people.
    constexpr float rim = 1.5f;  // the deepest pool has 1.4 m
    const bool climbs = player.inPool && player.waterDepth() > 0 && !inAir;
    capsule.stepHeight = climbs ? rim / sizeOf(player) : (tiny ? 0.2f : 0.4f) / player.height;
    if (capsule.height == height) return;
    const bool seated = player.seat || player.isSitdown;  // gets up beside the table
    if (height > capsule.height && !seated && !capsule.fits(height)) {
        if (capsule.height >= standing) return;
        crouch(player);
        player.sitType = 1;
        return;
    }
    capsule.height = height;
    capsule.centre = {0, height / 2, 0};
}

bool rests(const Character& player) {
    // On a stool in the baths, or on a lounger.
    const bool washesOrLies = player.seat && player.isPoseDanceAnime && !dances(player);
    return (player.isSitdown || player.isSleep || player.isBath || washesOrLies) && !player.isJump && !player.isJump2;
}

bool fallsDeep(const Character& player) {
    constexpr float lift = 0.05f, deep = 1.2f;
    if (rests(player) || player.isJump2 || !player.cc || player.cc->grounded()) return false;
    return !castRay(player.object().position() + vec3(0, lift, 0), {0, -1, 0}, lift + deep * sizeOf(player));
}

void comeDown(Character& player) {
    if (rests(player) || isDriving(player) || player.object().parent() || !player.cc || !player.cc->enabled()) return;
    if (player.anim) player.anim->set("FlyMove", fallsDeep(player) ? 2 : 0);
    player.isJump = player.isJump2 = false;
    constexpr float fall = 6;  // metres a second
    // Also updates where the player last stood, which may have been in a vehicle high up.
    if (!player.inSeaWater(player.no)) player.cc->move({0, -fall * frameTime, 0});
}

bool isOnSeat(const Character& player) {
    return player.isSitdown || player.isSleep || (player.seat && (player.isBath || player.isPoseDanceAnime));
}

bool isLow(const Character& player) { return player.isCrouch || player.sitType > 0; }

bool isUpToTheNeck(const Character& player) {
    constexpr float inWater = -0.3f;  // height of the feet of a person who stands in a pool
    return player.titan < 1 && !player.zomFlag && isInBaths(player) && player.object().position().y < inWater;
}

bool mustGetUpFirst(const Character& player) {
    return restOf(player) == Pose::lie || player.isSleep || (player.isBath && player.seat);
}

void getUp(Character& player) {
    if (isOnSeat(player)) leavePlaces(player);
    player.standUp();
    player.seat.giveBack();
}

vec3 placeForGiant(Character& giant, vec3 from) {
    constexpr float farthest = 40, between = 2;
    Object& body = giant.object();
    const auto hasRoom = [&](vec3 at) {
        const vec3 here = body.position();
        body.setPosition(at);
        const bool fits = giant.cc->fits(giant.cc->height);
        body.setPosition(here);
        return fits;
    };
    if (!giant.cc || giant.isMobile || isBelowSky(from)) return from;
    vec3 place;
    const bool isFound = tryAround(from, {0, 0, 1}, {between, farthest, between}, [&](vec3 at) {
        return nav::nearest({at.x, 0, at.z}, 1, place, nav::open) && isBelowSky(place) && hasRoom(place);
    });
    return isFound ? place : from;
}
