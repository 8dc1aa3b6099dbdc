// Who may fall in love with whom. Every confession, kiss, hug and heart asks here, from its beginning to its end.
#pragma once
class Character;

bool isGrownUp(const Character& who);
/// Two students, or two grown-ups.
bool areOfOneAge(const Character& one, const Character& other);

/// A pupil in an officer's or a clerk's body, or in what the staff wears: whoever looks on takes it for a grown-up.
bool passesForGrownUp(const Character& who);
/// Two students, or two grown-ups, who are taken for it.
bool lookOfOneAge(const Character& one, const Character& other);

/// Of one age, and looking it, of usual size, and both awake, free and on their own feet, with nobody in their
/// arms; and not in a restroom, a changing room or the bath.
bool mayCourt(const Character& one, const Character& other);
