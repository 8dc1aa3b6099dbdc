/*
 * Registers the animal components under the names used in data and prepares them when they start.
 * A pet first reads its type, which then decides the body created for it; the others look up what
 * they need in their own objects or in the scene.
 */
#include "world/animals/animals.h"

#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"

namespace {
ComponentType<animal> pets("Animal");
ComponentType<cat> houseCat("Cat");
ComponentType<Goat> goats("Goat");
ComponentType<esa> noses("Esa");
}  // namespace

void animal::read(const Data& data) { type = data.whole("type", type); }

void animal::onStart() {
    constexpr const char* bodies[] = {"animal/cat", "animal/goat", "animal/dog"};
    // Types out of range get the nearest body: -1 becomes the cat, 7 the dog.
    obj = create(bodies[std::clamp(type, 0, 2)], object());
    anim = obj->get<Animator>();
    audioSource = object().getOrAdd<SoundSource>();
}

void cat::onStart() {
    main = gameManager();
    audioSource = object().getOrAdd<SoundSource>();
    mesh = object().childNamed("cu_cat_mesh");
    if (mesh) anim = mesh->get<Animator>();
    if (ObjectRef home = find("/WayPoint/home")) homePos = home->position();
}

void Goat::onStart() {
    hp = hpMax;
    goal = object().position();
    anim = object().get<Animator>();
}

void esa::onStart() { goat = object().root()->get<Goat>(); }
