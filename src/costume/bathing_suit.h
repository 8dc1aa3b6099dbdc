// What officers and those who serve at the cafe bathe in. `costumeEyeChange` dresses them again.
#pragma once

class Character;

/// False for everybody else: they have outfits for it.
bool putOnBathingSuit(Character& who);
