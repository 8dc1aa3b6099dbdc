#pragma once

class Character;

/// Changes the person's club or office, and the armband with it.
void belongTo(Character& who, int club);
