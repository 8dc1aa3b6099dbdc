// What those bathe in whose body is made with its clothes: officers, who serves at the cafe, and whoever wears a dress
// of the title. `costumeEyeChange` dresses them again.
#pragma once

class Character;

/// False for everybody else: they have outfits for it.
bool putOnBathingSuit(Character& who);
/// Pupils, staff, and those who have one by `putOnBathingSuit`: others go into the sea as they come.
bool changesToBathe(const Character& who);
