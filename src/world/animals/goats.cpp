// The goats of the farm. They graze, and eat feed from people's hands.
#include "character/character.h"
#include "character/unobserved.h"
#include "combat/blood.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "world/animals/animals.h"

namespace {
ComponentType<Goat> goats("Goat");
ComponentType<esa> noses("Esa");

constexpr float hurry = 2.5f, muzzle = 0.6f, pasture = 14;
}  // namespace

void Goat::onStart() {
    hp = hpMax;
    home = object().position();
    anim = object().get<Animator>();
}

void Goat::show(const char* movement) {
    if (anim) anim->fadeTo(movement, 0.2f);
}

void Goat::onFrame() {
    if (state == dead || isPaused()) return;
    stepAsSeen(object());
    // A running timer holds the goat in place, for a rest as well as for a meal; eats tells which
    // of them is ending.
    if (timer > 0) {
        timer -= stepTime();
        if (timer <= 0 && eats) finishMeal();
        return;
    }
    // This state lasts a single frame, so the sound is played once per find.
    if (state == smells) {
        if (Ref<Main> main = gameManager()) main->playSound(Main::se16);
        state = hurries;
    }
    // The feed can disappear while the goat is on its way, for instance when another goat has
    // eaten it.
    if (state == hurries && !esa) {
        state = grazes;
        trail.stop();
    }
    if (state == hurries) return chase();
    if (trail.ended()) return stroll();
    show("Arm_goat|walk");
    trail.follow(object(), speed);
}

void Goat::stroll() {
    if (chance(0.2f)) {
        timer = randomFloat(4, 15);
        return show("Idle_1.001");
    }
    const vec3 at = object().position(), goal = at + vec3(randomInt(-10, 9), 0, randomInt(-10, 9));
    const vec3 eyes(0, 0.5f, 0);
    // Stays on the pasture. A goat that was lured away finds its way back.
    if (flatDistance(goal, home) > std::max(pasture, flatDistance(at, home) - 1)) return;
    // Returning here leaves the trail ended, so another goal is drawn in the next frame.
    if (lineBlocked(at + eyes, goal + eyes, seesStandard)) return;
    // The straight line is acceptable as a fallback because the ray above has just found it clear.
    if (!trail.seek(at, goal)) trail.straight(goal);
}

void Goat::chase() {
    const vec3 at = object().position(), feed = esa->position();
    // The height is tested separately because flatDistance ignores it: feed held 1.5 m above the
    // goat isn't eaten, however near it is.
    if (flatDistance(at, feed) <= muzzle && std::abs(feed.y - at.y) < 1.2f) return eat();
    // Feed in a hand moves, so the goat turns to its new position.
    if (trail.ended() || flatDistance(trail.goal(), feed) > muzzle / 2) trail.straight({feed.x, at.y, feed.z});
    show("run");
    trail.follow(object(), speed * hurry);
}

void Goat::eat() {
    // The feed is freed from the hand, from physics and from its parent before it is laid down, so
    // that none of them moves it away from the muzzle during the meal.
    takeFromHolder(esa);
    if (Ref<Body> body = esa->get<Body>()) body->setKinematic(true);
    esa->setParent(nullptr);
    const vec3 ahead = object().forward();
    esa->setPosition(object().position() + ahead * muzzle + vec3(0, 0.2f, 0));
    trail.stop();
    show("eat");
    if (Ref<Main> main = gameManager()) main->playSound(Main::se16);
    eats = true;
    // onFrame() counts these seconds down and then calls finishMeal().
    timer = 5;
}

void Goat::finishMeal() {
    eats = false;
    if (esa) {
        takeFromHolder(esa);  // somebody has picked it up again
        esa->destroy();
        hp = hpMax;
    }
    esa = nullptr;
    state = grazes;
    // Takes back the haste from earlier hits.
    speed = 1;
}

void Goat::getDamage(float damage, vec3 at) {
    if (state != dead) {
        hp = std::max(hp - damage, 0.f);
        // Hits add up until the next meal: after two of them the speed is 1.69 times as high.
        speed *= 1.3f;
        show("hit");
        if (eats && hp > 0) finishMeal();
        // Ends a rest, so a goat that was hit moves on in the next frame.
        timer = 0;
        if (hp <= 0) {
            state = dead;
            speed = 1;
            show("die");
        }
        if (chance(0.5f))
            if (Ref<Main> main = gameManager()) main->playSound(Main::se16);
    }
    // Outside the condition, so a dead goat bleeds too.
    splashBlood(at);
}

void esa::onStart() { goat = object().root()->get<Goat>(); }

void esa::onTouch(const Touch& touch) {
    // Only a grazing goat reacts. One that is already running or eating keeps its feed, and a dead
    // one ignores it.
    if (!goat || goat->state != Goat::grazes || !touch.otherObject || touch.otherObject->name() != "esa") return;
    if (!touch.otherObject->parent()) return;
    // The touched object is only the zone called "esa"; the feed itself is its parent.
    goat->esa = touch.otherObject->parent();
    goat->state = Goat::smells;
    // Lets the goat set off at once instead of finishing its rest.
    goat->timer = 0;
}
