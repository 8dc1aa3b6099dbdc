/*
 * Measures people against `waterSurface` and `swimmersFeet`, so that being in the water, being
 * afloat and the height of the feet agree for all sizes.
 */
#include "character/water.h"

#include "engine/physics/physics.h"

float Character::waterDepth() const {
    const vec3 at = object().position();
    return inWater || isSwim || at.z < seaBegins ? std::max(waterSurface - at.y, 0.f) : 0;
}

bool isOpenSea(vec3 at, const Character& who) { return at.z < openSea && at.y <= swimmersFeet(who); }

bool Character::inSeaWater(int no2) {
    Ref<Character> c = person(no2);
    return c && isOpenSea(c->object().position(), *c);
}

bool isAfloat(const Character& who) { return who.waterDepth() > 0 && who.object().position().y <= swimmersFeet(who); }

vec3 footing(const Character& who, vec3 at) {
    const Hit ground = castRay({at.x, waterSurface, at.z}, {0, -1, 0}, 3);
    const float deepest = swimmersFeet(who);
    // The higher of the two wins: over a deep or missing floor, people float at swimming height.
    at.y = ground ? std::max(ground.point.y, deepest) : deepest;
    return at;
}
