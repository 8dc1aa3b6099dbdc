#pragma once

class Character;

/// Its club or office is now this one, and so is the armband.
void belongTo(Character& who, int club);
