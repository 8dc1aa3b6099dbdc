// Explosions: one row for each kind, and one function for all.
//     explode(blast::mine, object().position(), who.no);
#pragma once
#include "engine/base/maths.h"

struct BlastKind {
    float reach = 4;  ///< metres
    float damage = 110;
    float push = 70;  ///< force of the push; 5 less for each metre of distance
    float cars = 0;   ///< metres within which cars are destroyed
};
namespace blast {
constexpr BlastKind rocket{4, 110, 70, 6}, timeBomb{2, 150, 80}, bigTimeBomb{6, 150, 80}, mine{2.5f, 150, 80},
    bigMine{6, 150, 80}, dynamite{2.5f, 150, 80};
}  // namespace blast

/// Hurts and throws everybody near. The player dies, and dead bodies are thrown up. `by` is a slot, or -1.
void explode(const BlastKind& kind, vec3 at, int by);
