// What is still missing: calls that the game already makes, each with a result that does no harm. Whoever builds the
// real thing deletes its line; the game is done when this file is gone.
#include "character/character.h"
#include "combat/mines.h"
#include "core/main_manager.h"

// --- combat/
void Mime::Explore() {}
void Character::AimWeaponOff() {}
