// The cat of the player's house. It comes to the player now and then, and strolls about otherwise.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "world/animals/animals.h"

namespace {
ComponentType<cat> houseCat("Cat");

/// A walkable point near a place.
vec3 beside(vec3 place) {
    // Draws from a square of 4 m around the place and rejects points closer than 1 m. After 20
    // failures the place itself has to do.
    for (int i = 0; i < 20; i++) {
        const vec3 draw = place + vec3(randomFloat(-2, 2), 0, randomFloat(-2, 2));
        vec3 spot;
        if (glm::distance(draw, place) >= 1 && nav::nearest(draw, 3, spot, nav::open)) return spot;
    }
    return place;
}
}  // namespace

void cat::onStart() {
    main = gameManager();
    audioSource = object().getOrAdd<SoundSource>();
    mesh = object().childNamed("cu_cat_mesh");
    if (mesh) anim = mesh->get<Animator>();
    homePos = object().position();
    if (ObjectRef home = find("/WayPoint/home")) homePos = home->position();
    if (main) start(stateCat());
}

// Chooses where to go and how long to rest, while onFrame() does the walking. They work together
// through isGoal: false here starts the walk, and true from there reports the arrival.
Routine<> cat::stateCat() {
    for (;;) {
        // Stands at the top so that the loop still waits a frame when there is no player;
        // otherwise continue would spin forever.
        co_await nextFrame();
        Ref<Character> player = person(Character::playerNo);
        if (!player) continue;
        const vec3 at = object().position();
        distOwn = glm::distance(at, player->object().position());
        distHome = glm::distance(at, homePos);
        // The cat comes from 10 m away if its home is 30 m off, but not if it is 50 m off, so the
        // player can't lure it far away.
        const bool comes = distOwn > 4 && distOwn < 25 && distHome < 40;
        goal = comes ? player->object().root() : nullptr;
        goalPos = comes ? beside(player->object().position()) : chance(0.3f) ? homePos : beside(at);
        // Keeps the chosen spot relative to the player, so that onFrame() can move the goal along.
        goalBias = comes ? goalPos - player->object().position() : vec3(0);
        // Without a path the cat counts as having arrived and goes straight to its rest.
        isGoal = !trail.seek(at, goalPos);
        const bool walks = !isGoal;
        // Gives up after 10 seconds, in case the cat gets stuck or the player keeps walking.
        for (float budget = 10; !isGoal && budget > 0; budget -= frameTime) co_await nextFrame();
        // Also stops onFrame() from following the trail after such a timeout.
        isGoal = true;
        if (walks && chance(0.1f)) mew();
        co_await seconds((comes && walks ? randomFloat(1, 3) : randomFloat(3, 10)) / Main::speed4);
    }
}

void cat::mew() {
    if (anim) anim->trigger("Cry");
    if (distOwn < 5) audioSource->playOnce(Main::se26);
    if (Ref<Character> player = person(Character::playerNo))
        object().setRotation(lookYaw(player->object().position() - object().position(), object().rotation()));
}

void cat::onFrame() {
    Ref<Character> player = person(Character::playerNo);
    if (!main || !player || main->pause || Main::isTopMenu) return;
    distOwn = glm::distance(object().position(), player->object().position());
    float pace = 0;
    if (!isGoal) {
        if ((timer2 -= frameTime) <= 0 && goal) {  // the person it follows has moved on
            timer2 = 3;
            const vec3 now = goal->position() + goalBias;
            // A new path is sought only if the spot has moved by more than 1 m.
            if (glm::distance(now, goalPos) > 1) trail.seek(object().position(), goalPos = now);
        }
        // The pace equals the distance left, within 1 to 3, so the cat runs from 2.5 m on and
        // walks the rest.
        pace = std::clamp(glm::distance(object().position(), goalPos), 1.f, 3.f);
        trail.follow(object(), pace * Main::speed4);
        isGoal = trail.ended();
    }
    if (!anim) return;
    anim->set("Run", !isGoal && pace >= 2.5f);
    anim->set("Walk", !isGoal && pace < 2.5f);
}
