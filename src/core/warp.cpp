// Moves people to another place at once.
#include <optional>

#include "character/bystanders.h"
#include "character/claims.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/information.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/menus.h"
#include "player/stance.h"
#include "ui/texts.h"
#include "world/animals/animals.h"
#include "world/games/cards.h"
#include "world/rides/parking.h"
#include "world/rides/rides.h"
#include "world/scenery/building.h"

namespace {
/// A free place for the vehicle near `wish`, between things and people and under the open sky. Nothing if there is
/// none.
std::optional<vec3> clearPlace(const Object& vehicle, vec3 wish) {
    constexpr float kerb = 0.3f, shoulder = 0.3f, storey = 2;
    const Ref<Collider> body = vehicle.get<Collider>();
    // Half the size of the body, wider by the shoulder at each side: a body 2 wide gives 1.3. A
    // vehicle without a collider counts as 2 wide and 2 long before that.
    const vec3 room = (body ? body->size / 2.f : vec3(1)) + vec3(shoulder, 0, shoulder),
               middle = body ? body->centre : vec3(0);
    auto isOnSomebody = [&](vec3 at) {
        for (const Character& one : everybody()) {
            // Turns the person's position into the vehicle's own axes, measured from the middle of
            // its body, so that a plain comparison works for a vehicle facing any way. People on
            // another storey don't count, nor do those aboard, who hang below the vehicle in the
            // scene.
            const vec3 there = glm::abs(glm::inverse(vehicle.rotation()) * (one.object().position() - at) - middle);
            if (there.x < room.x && there.z < room.z && there.y < storey && !one.object().isBelow(vehicle)) return true;
        }
        return false;
    };
    auto isFree = [&](vec3 at) {
        if (isOnSomebody(at)) return false;
        for (const Ref<Collider>& part : vehicle.getAllBelow<Collider>()) {  // a helicopter has a long tail
            // Only colliders on the vehicle's own object are tested, not those of its child
            // objects.
            if (&part->object() != &vehicle) continue;
            // Lifts the box until its underside is at least a kerb's height above the ground, or
            // the ground itself would be in the way. A part 1 high with its centre at 0.5 is
            // tested at 0.8, so it begins at 0.3.
            const vec3 centre(part->centre.x, std::max(part->centre.y, kerb + part->size.y / 2), part->centre.z);
            for (const Ref<Collider>& one : touchingBox(at + vehicle.rotation() * centre, part->size,
                                                        vehicle.rotation(), seesStandard | seesItems, false))
                if (!one->object().isBelow(vehicle)) return false;
        }
        return true;
    };
    vec3 ground;
    // The order matters: nearest() writes the walkable point to `ground`, and the other two tests
    // then judge that point instead of `at`.
    const auto suits = [&](vec3 at) { return nav::nearest(at, 0.7f, ground) && isBelowSky(ground) && isFree(ground); };
    if (suits(wish) || tryAround(wish, {0, 0, 1}, {1.5f, 12, 1.5f}, suits)) return ground;
    return {};
}

/// Moves the vehicle along as far as it can drive, clear of others. The driver walks from there.
void bringVehicle(Character& driver, vec3 to) {
    const ObjectRef vehicle = driver.Mobile;
    const vec3 stop = endOfDrive(*vehicle, to);
    const std::optional<vec3> place = clearPlace(*vehicle, stop);
    if (place) vehicle->setPosition(*place + vec3(0, 0.8f, 0));
    constexpr float there = 1;
    // Without a free place the vehicle stays where it was. In that case, or if the drive ends more
    // than 1 from the goal, the driver gets off, and warp() then places them on foot.
    if (!place || glm::distance(stop, to) > there) getOff(driver);
}

/// A free place for a person on foot.
vec3 clearPlace(const Character& who, vec3 wish) {
    auto isFree = [&](vec3 at) { return !isAnybodyAt(at, 0.6f, who); };
    vec3 ground = wish;
    const auto suits = [&](vec3 at) {
        // A candidate counts only if the step from the wish ends within 0.05 of it; one that ends
        // short is refused.
        ground = nav::stepAside(wish, at);
        return flatDistance(ground, at) < 0.05f && isFree(ground);
    };
    // Returns the wish itself if it is free, but also if nothing around it suits: a person is then
    // put among others rather than not moved at all.
    return !isFree(wish) && tryAround(wish, {0, 0, 1}, {0.7f, 1.9f, 0.6f}, suits) ? ground : wish;
}
}  // namespace

// Ends whatever ties the person to the old place, moves them, and then brings along those they
// held. What is needed after the move is noted before the ties are cut.
void Main::warp(Ref<Character> cc, vec3 pos) {
    if (!cc) return;
    if (isPlayer(*cc)) {
        closeMenus(*cc);
        if (cc->informationWindow) lookOver(*cc, cc->informationNo);
    }
    if (trumpGame && cc && trumpGame->has(cc->no)) trumpGame->endGame();
    // Returns before anybody is let go or moved.
    if (cc->isMobile && cc->mobileNo == vehicle::boat)
        return cc->showMessage(words("船は海から出られません", "A boat stays at sea: get off first"));
    if (cc->isCommunicate) cc->stopTaklingEachOther();
    if (cc->isSki) getOff(*cc);  // the board stays behind
    // Noted first because bringVehicle() may make the player get off. Below, this together with
    // isMobile tells whether the vehicle has already carried them.
    const bool drives = isPlayer(*cc) && cc->isMobile && cc->Mobile;
    if (drives) bringVehicle(*cc, pos);

    // Anybody the player holds comes along and is free there. Living people stay behind if the place is a bath or a
    // home.
    const int held[] = {cc->isDakko, draggedBy(*cc), cc->isStraddle};
    constexpr float doorway = 0.5f;
    // Relies on the order of Privacy: home and everything above it count as shut.
    const bool isShut = privacyAt(pos, doorway) >= Privacy::home;
    // Noted before setFree() lets go of the animal, so that it can be dropped at the new place.
    const Ref<animal> pet = cc->isDakko == petInArms ? cc->dakkoAnimal : nullptr;
    setFree(*cc);
    ObjectRef root = cc->object();
    if (!isDriving(*cc)) stepOff(*cc);
    cc->isJump = cc->isJailed = false;
    const bool bends = isPlayer(*cc) && isLow(*cc);
    // Somebody who drives keeps their pose; others stand up and give back their seat, which would
    // otherwise stay taken.
    if (!isDriving(*cc) && (bends || isOffFeet(*cc) || cc->isPoseDanceAnime)) {
        takePose(*cc, Pose::stand);
        cc->seat.giveBack();
        // Clears the flag while reading it. It doesn't tell which of the two is worn, so both are
        // looked for.
        if (std::exchange(cc->TowelOrShampooHat, false))
            for (const char* worn : {"HandTowel", "ShampooHat"}) destroy(root->findNamed(worn));
    }
    if (cc->anim && !cc->isMobile) {
        cc->anim->set("FlyMove", 0);
        cc->anim->fadeTo("idle");
    }
    Holding::release(*cc);
    inPrecra = false;  // the zones that the player leaves reset the rest

    if (!drives || !cc->isMobile) {
        // Detached from any parent first, so that the old surroundings no longer carry the person
        // along.
        root->setParent(nullptr);
        if (isPlayer(*cc) && cc->titan > 1) pos = placeForGiant(*cc, pos);
        putAt(*cc, clearPlace(*cc, pos));
    }
    for (int one : held) {
        Ref<Character> other = person(one);
        // The dead come along even to a shut place. Each looks for their own free spot around the
        // goal.
        if (other && (other->isDead || !isShut)) putAt(*other, clearPlace(*other, pos));
    }
    if (pet) pet->drop(cc->no);
    if (cc->cc) cc->cc->setEnabled(cc->isNoRagDoll);
    cc->personalSpace();

    // On autopilot the player chooses a new goal after any warp, even if somebody else was moved.
    if (Auto)
        if (Ref<Character> player = person(playerNo)) {
            player->state = st::freetime;
            player->newGoal();
        }
}
