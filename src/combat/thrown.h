// Weapons that are thrown or shot by hand: arrows, knives, the star that returns, and the wire.
#pragma once
#include "combat/shots.h"

namespace shot {
extern const ShotKind arrow, throwingKnife, blade, star, wire;
}  // namespace shot

/// Draws the bow and shoots. The player's arrow flies to the crosshair.
void shootArrow(Character& who);
void throwKnife(Character& who);
void throwStar(Character& who);
/// Takes a knife or arrow out of a wall or body into the bundle in the hand.
void restock(Character& who, const ObjectRef& thing);

/// A shell that lies in the world. It explodes when anything touches it.
class bullet2 final : public Component {
public:
    void onTouch(const Touch& touch) override;
};
