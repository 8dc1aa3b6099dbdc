/*
 * Flies the drone beside the player and sends it at a target for a while after main->droneAttack
 * has been set to a future time. Each frame either attacks the person in goalNo or, if there is
 * none, looks for one and keeps the player company. Both behaviours share the trail and
 * researchTimer, which limits how often a new path is sought.
 */
#include "world/animals/drone.h"

#include "character/everybody.h"
#include "combat/harm.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "social/company.h"

namespace {
// Turns a forward offset by a random angle, so the point lies on a ring around the place and at
// the same height.
vec3 beside(vec3 at, float nearest, float farthest) {
    return at + yaw(randomFloat(0, 360)) * vec3(0, 0, randomFloat(nearest, farthest));
}
}  // namespace

void drone::onStart() { anim = object().get<Animator>(); }

void drone::onFrame() {
    const Ref<Main> main = gameManager();
    const Ref<Character> player = person(Character::playerNo);
    if (!main || !player || main->pause) return;
    if (Ref<Character> target = person(goalNo)) {
        // Stops attacking when the player has been caught, so that the player isn't caught again for it.
        if (isAlive(*target) && !Main::isGameOver) return attack(*main, *target);
        // Ends the attack period. Otherwise the check below could choose the next victim in this
        // very frame.
        main->droneAttack = 0;
        goalNo = -1;
        trail.stop();
    }
    if (timeNow() < main->droneAttack) {
        goalNo = getNearest(*player);
        researchTimer = attackTimer = 0;
    }
    accompany(*player);
}

/// The slot of the nearest person that the player can see, within 15 m; -1 none. People within 1.5 m of the drone count
/// even out of sight. Friends who follow the player are left alone.
int drone::getNearest(const Character& player) const {
    constexpr float farthest = 15, close = 1.5f;
    int found = -1;
    float best = farthest;
    for (const Character& who : everybody()) {
        if (who.no == player.no || !isAlive(who) || !who.playerHead || comesAlong(who, player)) continue;
        const vec3 away = glm::abs(who.object().position() - object().position());
        // A rough distance without a square root. 10 m along both x and z give 14, close to the
        // true 14.1, but 20 m along one axis also give 14 and so still count as within reach.
        const float distance = (away.x + away.y + away.z) * 0.7f;
        if (distance > best) continue;
        // Comes after the distance test, so that rays are cast only for people who could still
        // become the nearest. Without a head on the player, nobody counts as hidden.
        if (distance >= close && player.playerHead &&
            lineBlocked(player.playerHead->position(), who.playerHead->position()))
            continue;
        best = distance;
        found = who.no;
    }
    return found;
}

void drone::accompany(const Character& player) {
    constexpr float company = 2, around = 5, offFace = 1.5f;
    const vec3 here = object().position(), there = player.object().position();
    const auto seekPlace = [&] {
        trail.seek(here, drawFreePlace(player, there, [there] { return beside(there, offFace, around); }));
    };
    if (!trail.ended()) {
        researchTimer -= frameTime;
        if (researchTimer <= 0) {
            researchTimer = 2;
            // The old goal is kept while it is within 5 m of the player, so small movements don't
            // cause a new path.
            if (glm::distance(trail.goal(), there) > around) seekPlace();
        }
        const float left = glm::distance(here, trail.goal());
        // Slows down on approach: with 12 m left the speed is 5, with 7 m it is 2, with 4 m 1.5
        // and with 2 m 0.5.
        return fly(left > 10 ? 5 : left > 5 ? 2 : left > 3 ? 1.5f : 0.5f);
    }
    if (anim) anim->set("speed", 0);
    LookAtMe(there);
    pause -= frameTime;
    if (pause > 0) return;
    // Set before the distance test, so a drone that is close enough also waits before it checks
    // again.
    pause = randomFloat(2, 6);
    if (glm::distance(here, there) < company) return;
    seekPlace();
}

void drone::attack(const Main& main, Character& target) {
    constexpr float near = 0.3f, hurry = 5;
    const vec3 there = target.object().position();
    researchTimer -= frameTime;
    if (researchTimer <= 0) {
        researchTimer = 2;
        // Aims beside the target rather than at it. At most 0.9 m plus the 0.3 m of tolerance on
        // arrival is still within the striking distance of 1.5 m.
        trail.seek(object().position(), beside(there, 0.7f, 0.9f));
    }
    attackTimer -= frameTime;
    const bool arrived = trail.ended() || glm::distance(object().position(), trail.goal()) <= near;
    if (!arrived) return fly(hurry);
    LookAtMe(there);
    // The target may have walked away since the path was sought, so arriving isn't enough.
    if (attackTimer > 0 || glm::distance(object().position(), there) > 1.5f) return;
    attackTimer = 2.5f;
    target.playSound(main.se5);
    if (anim) anim->trigger("attack");
    // The player is named as the one who strikes, not the drone.
    takeHarm(target, harm::blow,
             {.by = Character::playerNo,
              .at = target.playerTorso ? target.playerTorso->position() : there,
              .along = object().forward(),
              .push = 10,
              .damage = 4});
}

void drone::fly(float speed) {
    if (anim) anim->set("speed", speed);
    // Only the movement is scaled by the game's speeds; the animator gets the plain value.
    trail.follow(object(), speed * Main::speed2 * Main::speed4);
}

void drone::LookAtMe(vec3 at) {
    constexpr float turn = 180;
    const quat facing = object().rotation();
    object().setRotation(rotateTowards(facing, lookYaw(at - object().position(), facing), turn * frameTime));
}
