// When danger is on: a living zombie or masked killer is near the player.
#include "character/everybody.h"
#include "core/main_manager.h"

void Character::ZombieModeCheck() {
    constexpr float near = 20, floors = 3;
    main->isZombie = false;
    for (Character& other : everybody()) {
        if (&other == this || (!other.zomFlag && !other.killerFlag)) continue;
        const vec3 here = object().position(), there = other.object().position();
        if (std::abs(here.y - there.y) < floors && flatDistance(here, there) < near) main->isZombie = true;
    }
}
