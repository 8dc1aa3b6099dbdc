// Who may fall in love with whom. Every confession, kiss, hug and heart asks here.
#pragma once
class Character;

bool isGrownUp(const Character& who);

/// Only two students, or two grown-ups, and nobody who is locked up.
bool mayCourt(const Character& one, const Character& other);
