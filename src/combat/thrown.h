// What is thrown or shot by hand: arrows, knives, the star that comes back, and the wire.
#pragma once
#include "combat/shots.h"

namespace shot {
extern const ShotKind arrow, throwingKnife, blade, star, wire;
}  // namespace shot

/// Draws and looses; the player's own arrow, at the aim point.
void shootArrow(Character& who);
void throwKnife(Character& who);
void throwStar(Character& who);
/// Out of a wall or a body, into the bundle in the hand.
void restock(Character& who, const ObjectRef& thing);

/// A shell that somebody has put there: it goes off when anything touches it.
class bullet2 final : public Component {
public:
    void onTouch(const Touch& touch) override;
};
