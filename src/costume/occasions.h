// Which outfit is worn where. What one swims, bathes and sleeps in is worn at the beach, the pool, the hot spring and
// at home while nobody visits. Everywhere else the day's clothes are on, however somebody has come there: on foot, in
// somebody's arms, on a ride, by "Go", or out of a saved game, whose number stays.
#pragma once

class Character;

/// Swimwear, a bathrobe or pajamas, as that body numbers them?
bool isForBathOrBed(const Character& who, int outfit);
bool wearsForBathOrBed(const Character& who);
/// Is somebody where swimwear, bathrobes and pajamas are worn?
bool isAtBathOrHome(const Character& who);
/// What somebody wears in place of an outfit where it is now: mostly that itself.
int outfitHere(const Character& who, int outfit);
/// Into the day's clothes, as soon as somebody has left.
void dressForPlace(Character& who);
