/*
 * Shows and sounds an explosion, then works outwards from its centre: people first, then cars,
 * then panes. The living are hurt through takeHarm, while dead bodies are only pushed. Cars have a
 * radius of their own in the row, and at 0 they are left alone.
 */
#include "combat/blasts.h"

#include "character/character.h"
#include "character/everybody.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "world/glass.h"
#include "world/rides/traffic.h"

namespace {
void wreckCars(vec3 at, float reach) {
    const ObjectRef streets = reach > 0 ? find("/CarAI") : nullptr;
    if (!streets) return;
    for (const Ref<Car>& car : streets->getAllBelow<Car>())
        if (const vec3 away = car->object().toWorld(car->offset) - at; glm::length(away) <= reach)
            car->fire(normalized(away), 30);
}
}  // namespace

void explode(const BlastKind& kind, vec3 at, int by) {
    for (const char* seen : {"Smoke", "Explosion"}) {
        ObjectRef effect = create(seen, at);
        effect->setLocalSize(vec3(kind.reach * 0.45f));
        effect->destroy(6);
    }
    if (Ref<Main> main = gameManager()) main->playSound(Main::se34);
    Ref<Character> owner = person(by);
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isExit || who->isGone || (owner && owner->type == sakura && who->type == sakura)) continue;
        const vec3 away = who->object().position() - at;
        // At the edge of a rocket's reach, 4 metres, a push of 70 has fallen to 50.
        const float distance = glm::length(away), push = kind.push - 5 * distance;
        if (distance > kind.reach) continue;
        if (who->isDead) {
            pushBody(*who, vec3(0), push, 1);
            continue;
        }
        const bool dies = isPlayer(*who);
        if (dies) who->timer3 = 0;  // a blow just before the explosion doesn't protect the player
        // The damage exceeds the player's health times titan: with 100 and 2 it is 201 instead of
        // a rocket's 110.
        const float damage = dies ? std::max(kind.damage, who->hp * who->titan + 1) : kind.damage;
        // The upward part lifts people, and gives a direction even to somebody exactly at the
        // centre.
        takeHarm(*who, harm::blast,
                 {.by = by, .at = at, .along = normalized(away + vec3(0, 0.8f, 0)), .push = push, .damage = damage});
    }
    wreckCars(at, kind.cars);
    breakPanes(at, kind.reach);
}
